#include "modes/rooms/RoomThings.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/AudioManager.h"
#include "core/pure/Picks.h"
#include "engine/draw/Figure.h"
#include "modes/rooms/RoomRules.h"
#include "sect/disciples/npcCtrl.h"

// What stands in the rooms: shop, gathering points, gate, study and statue.

using namespace dungeon;
using namespace rooms;

// ---- Shop ----------------------------------------------------------------------------------------------------------

namespace {

// The question whether to buy.
class zldgBuy : public Component {
public:
    Ref<Button> buttonBuy;
    Ref<Image> imgIcon;
    Ref<Text> textName, txtDesc, txtAllTool, txtNeedTool;
    FIELDS(buttonBuy, imgIcon, textName, txtDesc, txtAllTool, txtNeedTool)

    void Show(const zldg_shop& item, const Ref<Object>& good) {
        imgIcon->setPicture(item.icon);
        textName->set(item.name);
        txtDesc->set(item.desc + (fight().isZLDG_ZLS() ? "\n余下的刀币，一枚折一分。" : ""));
        txtNeedTool->set("售价 " + std::to_string(item.price));
        txtAllTool->shows([] { return "持有刀币 " + std::to_string(fight().getZldgItemCount(kCoins)); });
        buttonBuy->onTap([this, &item, good] { buy(item, good); });
    }

private:
    void buy(const zldg_shop& item, const Ref<Object>& good) {
        if (const std::string why = buyGood(fight(), item); !why.empty()) return showTips(why);
        hud().freshZLDGBeiBao();
        AudioManager::PlayUISound("get_itemAwardB");
        FactroyManager::Despawn(good);
        object().activate(false);
    }
};
const Registered<zldgBuy> buy("zldgBuy");

}  // namespace

static const Registered<zldgShopItem> good("zldgShopItem");

void zldgShopItem::Init(const zldg_shop& item) {
    curItem = &item;
    thisRander->picture = Picture(item.icon);
    price->need<WorldText>().text = std::to_string(item.price);
}

void zldgShopItem::touched(const Touch& touch) {
    if (!isHero(touch) || !curItem) return;
    hud().zldgBuyUI->activate(true);
    hud().zldgBuyUI->need<zldgBuy>().Show(*curItem, object());
}

static const Registered<zldgMMNvLang> keeper("zldgMMNvLang");

void zldgMMNvLang::Init() {
    num = 0;
    words->need<WorldText>().text = "客官，随意看看。";
    figure->play("stand");
}

void zldgMMNvLang::touched(const Touch& touch) {
    if (!isHero(touch) || Time::now() - lastTrigger < 0.5) return;
    lastTrigger = Time::now();
    if (++num <= 3) answer();
}

Task zldgMMNvLang::answer() {
    constexpr const char* kLines[] = {"货在台上，人可不卖。", "刀币揣久了，会生锈的。", "别挤，灯要灭了。", "有备无患，不吃亏。", "越往里走，越不太平。", "概不赊账。"};
    if (num == 3) {
        words->need<WorldText>().text = "不做你的生意了！";
        figure->play("exit", 1);
        co_return FactroyManager::Despawn(object(), 1);
    }
    const int line = Global::RDInt(1, 6);
    words->need<WorldText>().text = kLines[line - 1];
    if (co_await figure->play("talk_" + std::to_string(line), 1)) figure->play("stand");
}

namespace {

// ---- Gathering -----------------------------------------------------------------------------------------------------

// A gathering point: it yields while the hero stands near, until it is spent. Work is counted in hits of his ring.
class zldgCaiJiDian : public Component {
public:
    int id = 0;                        // row of zldg_reward
    FIELDS(id)

    void shown() override { reduceHP = 0, object().need<Sprite>().paint.tint = kWhite; }

    void ReduceHP(int amount) {
        const zldg_reward& row = SD::zldg_reward_dic.at(id);
        const int capacity = row.hp - toInt(float(std::max(fight().curSteal, 0)) / 100 * float(row.hp));
        reduceHP += amount;
        object().need<Sprite>().paint.tint = reduceHP < capacity ? kWhite : kEmptied;
        if (reduceHP > capacity) return;
        punchScale(object(), {0.08f, -0.08f}, 0.1f);
        if (row.get == 0 || reduceHP % row.get != 0) return;   // a find for every `get` hits
        const std::optional<ItemInfo> find = drawFind(row, fight().isZLDG_ZLS());
        if (!find) return;
        const Vec2 at = object().position();
        showFind(find->itemId, object());
        fight().curWarnVal += float(row.warnper);
        throwItem(*find, at, at + Helper::GetRandomInCircle(float(Global::RDInt(1, 2))), 0.3f, false);
    }

private:
    static constexpr Colour kEmptied{0.38f, 0.42f, 0.46f, 1};  // dark, and still to be made out
    int reduceHP = 0;                  // hits so far
};
const Registered<zldgCaiJiDian> point("zldgCaiJiDian");

// The ring around the hero. It hits the gathering points inside.
class zldgCaiJiControll : public Component {
    void step() override {
        constexpr float kRadius = 3.5f, kPause = 0.1f; // s; each quick ring takes a fifth off it
        const float pause = float(100 - 20 * fight().getZldgItemCount(kQuickRing)) / 100 * kPause;
        if ((lastCheckTick += Time::delta()) < pause - Time::kStep / 2) return;    // steps don't add up exactly
        lastCheckTick = 0;
        const List<Collider*> near = Contacts::inCircle(object().position(), kRadius * gatheringReach(fight()), Layers::of({On::zl_caiji}));
        for (Collider* one : near)
            if (zldgCaiJiDian* found = one->object().get<zldgCaiJiDian>()) found->ReduceHP(1);
    }
    float lastCheckTick = 0;           // s since the last hit
};
const Registered<zldgCaiJiControll> ring("zldgCaiJiControll");

// The way out: near it the hero is offered to leave.
class zldgGate : public Component {
    void touched(const Touch& touch) override { offer(touch, true); }
    void parted(const Touch& touch) override { offer(touch, false); }
    static void offer(const Touch& touch, bool near) {
        if (isHero(touch) && game.fightCtrl) hud().btnLeaveZLDG->object().activate(near);
    }
};
const Registered<zldgGate> gate("zldgGate");

// Shows the way to the nearest enemy once a room's waves are over: some of them never come by themselves.
class LastEnemyPointer : public Component {
    void lateFrame() override {
        if (!game.fightCtrl || !fight().inited) return;
        if (!pointer) pointer.emplace(object());
        const bool last = fight().listallWave.empty() && fight().listWaveing.empty();
        const auto nearest = std::ranges::find_if(battleField.targets, [](const Ref<Object>& one) { return one && one->active(); });
        pointer->pointAt(last && nearest != battleField.targets.end() ? nearest->get() : nullptr);
    }
    std::optional<EnemyPointer> pointer;
};
const Registered<LastEnemyPointer> stragglers("LastEnemyPointer");

// ---- Stories -------------------------------------------------------------------------------------------------------

// A room that is led by a dialogue: the step on which it ends says what follows.
class StoryRoom : public Component {
protected:
    void tell(int event) {             // a dialogue
        fight().curSelectTalkId = 0;
        showJuQing(event, hud().object().parent(), [self = Ref(*this)] {
            Log::debug("juQing End:" + std::to_string(fight().curSelectTalkId));
            self->dealWithJuQing(fight().curSelectTalkId);
        });
    }
    // Waves come, the hero's skills begin after so many s, and the next dialogue follows when all enemies are dead.
    Task fightThen(List<int> waves, float skillsAfter, int gotoEventId) {
        for (const int wave : waves) fight().addMonsterWave(wave, 0, 0, 0);
        after(skillsAfter, [] { fight().chSkillSys->setBeenSkill(false); });
        do co_await seconds(2);
        while (!fight().getIsZLDGAllMosterBeenKilled());
        cancelAll();                   // his skills, if they were still to begin
        fight().chSkillSys->setBeenSkill(true);
        fight().chSkillSys->removeAllSkills();
        tell(gotoEventId);
    }
    virtual void dealWithJuQing(int last) = 0;         // last: the step on which the dialogue ended
};

// The study: its books fly at whoever touches them.
class zldgShuFang : public StoryRoom {
public:
    int startEventId = 0;              // its first dialogue
    FIELDS(startEventId)

    void shown() override { after(0.5f, [this] { tell(startEventId); }); }

private:
    void dealWithJuQing(int last) override {
        constexpr int kBooksWake = 120111002, kAfterwards = 120111003, kBooks = 91011;  // step, dialogue, wave
        constexpr int kOver = 1;                       // the step on which that talk ends
        if (last == kBooksWake) fightThen({kBooks, kBooks}, 0, kAfterwards);
        else if (last == kOver) fight().showSelectArea(true);
    }
};
const Registered<zldgShuFang> study("zldgShuFang");

// The statue, in which a disciple sleeps: four visits set her free.
class zldgYuRenShiXiang : public StoryRoom {
public:
    int id = 0;                        // its dialogue
    Ref<Object> stone;
    Ref<Figure> animtionDuNiChuShi;    // the disciple who steps out
    FIELDS(id, stone, animtionDuNiChuShi)

    void shown() override {
        bhit = false;
        stone->activate(true);
        animtionDuNiChuShi->object().activate(false);
    }
    void touched(const Touch& touch) override {
        if (isHero(touch) && !std::exchange(bhit, true)) tell(id);
    }

private:
    enum class Then { GoOn, Won, Lost };               // to the next room, or the run ends

    void dealWithJuQing(int last) override {
        constexpr int kEye = 100101, kHeart = 100102, kOldLetter = 100103, kRecipe = 100104;  // tokens: see nextStatue()
        switch (last) {
            case 120011005: case 120011036: case 120012012: case 120012018: case 120014005: return end(Then::GoOn);
            case 120011058: return end(Then::GoOn, {kEye});
            case 120011029: return void(fightThen({2100102}, 3, 120011030));
            case 120011037: return void(fightThen({2100102}, 3, 120011038));
            case 120011039: return void(fightThen({2100101}, 3, 120011040));
            case 120012010: return end(Then::Won);
            case 120012017: return end(Then::Won, {kHeart});
            case 120012011: return end(Then::Lost);
            case 120013009: return end(Then::Won, {kOldLetter, kRecipe});
            case 120013010: return end(Then::GoOn, {kOldLetter, kRecipe});
            case 120014011: return npcCtrl::createSpecNpc(1, npcCtrl::NPC_YUREN), void(burst());
            case 120014016: return end(Then::Won);
        }
    }

    static void end(Then then, const List<int>& tokens = {}) {
        for (const int token : tokens) fight().addZldgItem(token, 1), hud().listAllGetItemInZLDG.add({token, 1});
        hud().freshZLDGBeiBao();
        if (then == Then::GoOn) fight().showSelectArea(true);
        else fight().onEndZldg(then == Then::Won);
    }

    Task burst() {
        shakePosition(*stone, 1.8f, 0.2f, 40);
        co_await seconds(1.8f);
        stone->activate(false);
        showEffect("statueBurst", object().position(), 8);
        animtionDuNiChuShi->object().activate(true);
        after(8, [this] { tell(120014012); });
        co_await animtionDuNiChuShi->play("dengchang", 1);
        animtionDuNiChuShi->play("stand");
    }

    bool bhit = false;                 // it has been touched
};
const Registered<zldgYuRenShiXiang> statue("zldgYuRenShiXiang");

}  // namespace
