#pragma once
#include "engine/contact/Collider.h"

// Opens its object's circle some time after the object was switched on.
class enableCollider : public Component {
public:
    Ref<Collider> circleCollider;
    float dealyScondesToOpenCollider = 1.67f;

    static void fields(auto& self, auto&& field) { field("dealyScondesToOpenCollider", self.dealyScondesToOpenCollider); }
    void made() override;
    void shown() override;
    void hidden() override;
};
