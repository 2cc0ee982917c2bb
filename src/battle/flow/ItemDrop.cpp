/*
 * Sets up a drop for its kind, brings it back onto the map if it was placed outside, and gives the
 * hero its effect on touch. Objects are used again, so `Init` has to run at each use: it
 * overwrites the state, gives back the old lights and attaches new ones. The drop's place and
 * picture are settled by two tasks that may finish in a later frame, after `Init` has returned.
 */
#include "battle/flow/ItemDrop.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/HeroSteps.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "engine/base/Random.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"

const Registered<ItemDrop> entry("ItemDrop");

static void sound(const char* clip) {  // in place of the last drop's, if that still plays
    if (game.fightUIAB) AudioManager::playUISound(clip, false, 2);
}

void ItemDrop::made() {
    // A sprite or collider already set in the template's fields is kept.
    if (!spriteRender) spriteRender = object().getBelow<Sprite>();
    if (!box2D) box2D = object().get<Collider>();
}

void ItemDrop::Init(dropType type, int zbid, ZhuangBeiQuality zhuangbeiQualiey, int itemcount) {
    dropTick = float(Time::now());
    flying = false;
    thistype = type;
    thiszbid = zbid;
    thiszbQuality = zhuangbeiQualiey;
    itemCount = itemcount;
    if (zbid == 0) CheckDropPosition();                // all others stay where their makers put them
    // Reads the kind and id set above, as `shine` does, so both must come after those assignments.
    showIcon();
    // Must come before `shine`, which overwrites these references: a light still attached could
    // then no longer be given back.
    loseLights();
    shine();
    // Set in both directions, because the object's last use may have been of another kind.
    if (box2D) box2D->enable(type != dropType::exp && type != dropType::hzlh);
    if (type == dropType::baoxiang || type == dropType::item) {
        AudioManager::StopNormalAudioSource(1);        // pick-ups make way for it
        sound(type == dropType::baoxiang ? "baoxiangDrop" : "ItemDrop");
    }
}

// ---- Its place ---------------------------------------------------------------------------------------------------

// A drop's maker places it after Init. The battle may be left in the same frame.
Task ItemDrop::CheckDropPosition() {
    co_await endOfFrame();
    if (game.fightCtrl && !game.fightCtrl->isNoRangeMap) object().setPosition(GetNewPosition(object().position()));
}

Vec2 ItemDrop::GetNewPosition(Vec2 p) {
    const TileScene* map = game.fightCtrl->curtilescent.get();
    // Without a map or bounds there is no outside, and the point stays as it is.
    if (!map || !map->mapBounds || map->mapBounds->contains(p)) return p;
    const Rect& box = *map->mapBounds;
    const Vec2 edge{clamp(p.x, box.x, box.x + box.width), clamp(p.y, box.y, box.y + box.height)};
    // Goes from the nearest point of the edge towards the centre. With bounds of 40 by 20 from the
    // origin, a drop at (50, 10) has its edge point at (40, 10); a draw of 3 puts it at (37, 10).
    return edge - (edge - box.centre()).unit() * Random::shared().real(0, 5);
}

// ---- Its looks ---------------------------------------------------------------------------------------------------

static std::string iconOf(dropType type, int id) {
    switch (type) {
        case dropType::zhuangbei: return SD::zhuangbei_Dic.at(id).icon;
        case dropType::hzlh: return "img_mingzuo_13_2_" + std::to_string(id) + "_1";
        case dropType::item: {
            const Item& item = SD::Item_Dic.at(id);
            return item.dropIcon.empty() ? item.icon : item.dropIcon;
        }
        case dropType::exp: return "img_fight_exp";
        case dropType::yao: return "img_fight_item_caoyao_1";
        case dropType::get1exp: return "img_fight_item_getexp_1";
        case dropType::exp_jianmo: return "img_fight_item_shenbing_xixue_caoyao_1";
        // Of the kinds in `dropType`, only the chest gets here.
        default: return "img_fight_treasure";
    }
}

Task ItemDrop::showIcon() {
    constexpr float kSmall = 0.7f, kLarger = 1.5f;  // units; gems and pills would be lost on the ground
    if (!game.iconAB || !spriteRender) co_return;
    spriteRender->picture = Picture(iconOf(thistype, thiszbid));
    while (spriteRender->picture && !Pictures::ready(spriteRender->picture)) co_await nextFrame();
    // The size can be read only once the picture is loaded, hence the wait. At 100 pixels to a
    // unit, 60 by 80 pixels give 0.6 by 0.8; that is narrower than 0.7, so it becomes 0.9 by 1.2.
    // The width alone decides.
    const Vec2 size = spriteRender->picture.size() / 100;
    spriteRender->size = size.x < kSmall ? size * kLarger : size;
}

void ItemDrop::shine() {
    // Hangs a light on the drop, centred, so that it moves along. A null passes through and leaves
    // the field null.
    const auto light = [this](Object* made) {
        if (!made) return made;
        made->moveTo(&object());
        made->setLocalPosition({});
        return made;
    };
    const auto skill = [&](std::string_view name) { return light(FactroyManager::CreactSkill(name, {}, 0, true)); };
    switch (thistype) {
        case dropType::baoxiang:
            gameBaoXiang1 = skill("tx_fight_item_red_1");
            gameBaoXiang2 = skill("tx_fight_item_red_2");
            if (gameBaoXiang2) gameBaoXiang2->setLocalScale(Vec2{0.6f, 8});
            break;
        case dropType::item:
            gameItemVX = light(FactroyManager::CreactSkillBullet("tx_fight_ziyuanben_danyao_item_bg_1", {}, 0, true));
            break;
        case dropType::zhuangbei:
            strZhuangBeiVX = "tx_fight_zhuangbei_quality" + std::to_string(int(thiszbQuality));
            gameZhuangBeiVX = skill(strZhuangBeiVX);
            break;
        case dropType::yao: gameYaoVX = skill("tx_fight_item_caoyao_1"); break;
        default: break;
    }
}

void ItemDrop::loseLights() {
    for (Ref<Object>* light : {&gameBaoXiang1, &gameBaoXiang2, &gameYaoVX, &gameZhuangBeiVX, &gameItemVX}) {
        // The references are cleared below, so a second call, such as the `Init` after an opened
        // chest, doesn't give back a light that may be in use elsewhere by then.
        if (*light) FactroyManager::Despawn(*light);
        *light = nullptr;
    }
}

// ---- Touched -----------------------------------------------------------------------------------------------------

void ItemDrop::touched(const Touch& touch) {
    // Only the layer of the feet takes drops; touches by anything else are ignored.
    if (touch.object().layer != On::feet) return;
    charStatus& hero = *game.fightCtrl->chinfo;
    switch (thistype) {
        case dropType::yao: hero.onAddYao(); break;
        case dropType::exp_jianmo: hero.onAddYaoJianMo(); break;
        case dropType::baoxiang:
            game.fightCtrl->showBaoXiang();
            loseLights();              // at once: the other kinds keep theirs until their next use
            break;
        case dropType::get1exp: pullAllDrops(hero); break;
        // Returns rather than breaks: the drop stays on the ground and no sound is played.
        default: return;               // the motor's scan takes the rest
    }
    FactroyManager::Despawn(object());
    sound(thistype == dropType::baoxiang ? "baoxiangOpen" : "heroUpagrad");
}
