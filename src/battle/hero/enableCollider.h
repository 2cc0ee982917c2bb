#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

// Opens its object's circle some time after the object was switched on.
class enableCollider : public Component {
public:
    Ref<Collider> circleCollider;
    float dealyScondesToOpenCollider = 1.67f;
    FIELDS(dealyScondesToOpenCollider)
    void made() override;
    void shown() override;
    void hidden() override;
};
