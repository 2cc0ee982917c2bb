#pragma once
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

// Keeps the collider of its object off at first, each time the object is shown: a mark warns before it hurts.
class enableCollider : public Component {
public:
    Ref<Collider> circleCollider;      // of any shape
    float dealyScondesToOpenCollider = 1.67f;  // s
    FIELDS(dealyScondesToOpenCollider)
    void made() override;
    void shown() override;
    void hidden() override;
};
