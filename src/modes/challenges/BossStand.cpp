#include "modes/challenges/BossStand.h"
#include "config/C.h"
#include "config/Stages.h"
#include "core/Bundle.h"
#include "engine/object/Templates.h"

static const Registered<BossStand> entry("BossStand");

namespace {

struct Looks {
    std::string figure, skin;
    float height = 0;                                  // world units
};

// How the stage's boss looks; none while the monsters are being loaded.
std::optional<Looks> looksOf(int stage) {
    const std::string& names = bossOfStage(stage).monsterPre;
    const std::string name = names.substr(0, names.find(','));
    if (!Templates::has(name)) return {};
    Object& boss = *Templates::make(name);
    const Figure& figure = *boss.getBelow<Figure>();
    const Looks looks{figure.figure, figure.skin, figure.height};
    boss.destroy();
    return looks;
}

}  // namespace

const monsterInfo& bossOfStage(int stage) { return SD::monster_Dic.at(SD::stage_Dic.at(stage).bossid); }

void showPortrait(Image& image, int stage, std::string part) {
    Bundle::open(C::AB_MONSTER);
    image.shows([stage, part, picture = std::string()]() mutable {
        if (const auto looks = picture.empty() ? looksOf(stage) : std::nullopt) picture = part + ":" + looks->figure + ":" + looks->skin;
        return picture;
    });
}

void BossStand::show(int stage) {
    Bundle::open(C::AB_MONSTER);
    awaited = stage;
    txtBoss->set(bossOfStage(stage).name);
    for (const Ref<Figure>& part : {look, tail}) part->object().activate(false);
    frame();
}

void BossStand::frame() {
    constexpr float kGreat = 5.8f;                     // world units: who is as high as that gets all of `tall`
    constexpr float kLeast = 0.7f, kTail = 0.73f;      // shares: of `tall`, for small ones; of the dragon, for its tail
    const auto looks = awaited ? looksOf(awaited) : std::nullopt;
    if (!looks) return;
    awaited = 0;
    look->figure = looks->figure;
    look->skin = tail->skin = looks->skin;
    look->height = tall * std::clamp(looks->height / kGreat, kLeast, 1.f);
    tail->height = look->height * kTail;
    look->object().activate(true);
    tail->object().activate(looks->figure == "boss_dragon");
}
