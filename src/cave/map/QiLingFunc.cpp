#include "cave/map/BuildingFunc.h"

namespace {

// The spirit hall. All that is done there is its panel's work (equipment/spirits).
class QiLingFunc : public BuildingFunc {
    std::string StateInfoText() const override { return "招募器灵"; }
};

const Registered<QiLingFunc> entry("QiLingFunc");

}  // namespace
