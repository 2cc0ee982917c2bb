// Dragons of twenty links that roam the view.
#include "battle/hero/HeroSteps.h"
#include "battle/weapon_skills/DivineArt.h"
#include "engine/draw/Drawable.h"

namespace {

// The head runs on and wavers; each link steps into the place of the one before it. The head and the two links with
// claws hit, bounce off the edges of the view, and are never spent.
class DragonChain : public Component {
public:
    static constexpr int rank = Rank::Movers, kLinks = 20;
    std::string link;                  // template of each
    Picture headPicture, bodyPicture, clawPicture, tailPicture;
    FIELDS(link, headPicture, bodyPicture, clawPicture, tailPicture)
    float runDistancePerFrame = 0.3f;  // units a step

    void build(Vec2 at, bool isPlayer) {               // isPlayer: it is on the hero's side
        runDistancePerFrame = 0.3f;
        turnTorward = moveCount = 0;
        for (int i = 0; i < kLinks; ++i) boxList[i] = makeLink(i, at, isPlayer);
        boxList[0]->setRight({1, 2});
        asynTurn();
    }

    void arm(auto&& setDragonBullet) {                 // readies each link that hits: the caller's part first
        for (const int i : kStrikers) {
            setDragonBullet(*boxList[i]);
            simpleButtleControll& hit = boxList[i]->need<simpleButtleControll>();
            hit.throughNumbber = 1999999999;
            hit.setIsWindowReflex(true);
        }
    }

    void step() override {
        if (!boxList[0]) return;
        Object& head = *boxList[0];
        if ((head.position() - boxList[1]->position()).length() > 0.5f) otherPartMove();
        head.moveAlong(runDistancePerFrame);
        head.setAngle(head.angle() + Global::RDFloat(0.5f, 2) * (turnTorward % 2 ? -1 : 1));
        keepUpright(head);
    }

    void hidden() override {
        for (Ref<Object>& one : boxList) FactroyManager::Despawn(std::exchange(one, nullptr));
    }

private:
    static constexpr int kStrikers[] = {0, 5, 13};     // the head and the links with claws

    static Sprite& lookOf(const Object& one) { return *one.getBelow<Sprite>(); }
    static void keepUpright(const Object& one) { lookOf(one).object().setLocalScale({1, one.right().x < 0 ? -1.f : 1.f}); }

    Object* makeLink(int i, Vec2 at, bool isPlayer) {
        Object* one = FactroyManager::CreactSkillBullet(link, &object(), at, 0, isPlayer);
        if (!one) throw Failure("a dragon lacks its links");
        const bool hits = std::ranges::find(kStrikers, i) != std::end(kStrikers), isEnd = i == 0 || i == kLinks - 1;
        one->setLocalScale(isEnd ? 1 : 1 - 0.032f * float(std::max(0, 5 - std::min(i, kLinks - 1 - i))));  // slimmer towards its ends
        one->need<Collider>().enable(hits);
        one->need<Collider>().setRadius(i == 0 ? 0.8f : 0.5f);
        one->find("aura")->activate(hits);
        Sprite& look = lookOf(*one);
        look.picture = i == 0 ? headPicture : isEnd ? tailPicture : hits ? clawPicture : bodyPicture;
        look.order = kLinks - i;
        look.setAlpha(i == 0 ? 1 : 0);
        return one;
    }

    void otherPartMove() {
        for (int i = kLinks - 1; i > 0; --i) {
            boxList[i]->setPosition(boxList[i - 1]->position());
            boxList[i]->setAngle(boxList[i - 1]->angle());
            keepUpright(*boxList[i]);
        }
        if (moveCount < kLinks - 1) lookOf(*boxList[++moveCount]).setAlpha(1);
    }

    Task asynTurn() {
        for (;; ++turnTorward) co_await seconds(Global::RDFloat(0.3f, 1.3f));
    }

    Ref<Object> boxList[kLinks];
    int turnTorward = 0;               // changes of its bend so far; after an even number it bends left
    int moveCount = 0;                 // links that have come out
};
const Registered<DragonChain> chainEntry("DragonChain");

void eachDragon(Object& skill, auto&& visit) {
    skill.eachChild([&](Object& chain) { visit(chain.need<DragonChain>()); });
}

// The hero's dragons come out of him. As he grows stronger they are armed anew: every two seconds, some at each new level.
class DragonArt : public DivineArt {
protected:
    virtual int dragons() const { return row().buttleNum; }
    virtual void sharpen(DragonChain&, simpleButtleControll&) {}       // what is special to each link that hits
    virtual bool goesByLevel() const { return false; } // armed anew at each new level

    DragonChain& createLong() {
        DragonChain& dragon = hang(bulletName(), object()).need<DragonChain>();
        dragon.build(caster().position(), true);
        arm(dragon);
        return dragon;
    }

    Task DeploySkill() override {
        curCharstatusLV = hero().lv;
        for (int left = dragons(); left > 0; --left) createLong();
        if (!goesByLevel()) repeat("arm", 2, 2, [this] { armAll(); });
        co_return;
    }

private:
    void arm(DragonChain& dragon) {
        dragon.arm([&](Object& one) { BulletSetting::setBullet(one, row()), sharpen(dragon, hits(one)); });
    }
    void armAll() { eachDragon(object(), [this](DragonChain& dragon) { arm(dragon); }); }
    void step() override {
        if (goesByLevel() && std::exchange(curCharstatusLV, hero().lv) != hero().lv) armAll();
    }
    int curCharstatusLV = 0;           // the hero's level when they were armed last
};

// 40302: fire dragons that poison. Every three seconds one comes or the oldest goes, as the hero's bonuses say.
class shenBin40302 : public DragonArt {
    int dragons() const override {
        return swordCases() + std::max(1, row().buttleNum + attr(AttrType::ammonumber)) + countOf(art(kMoreFlames)) + ShenTongCtrl::getShenBinAttonBulletNum(row());
    }
    bool goesByLevel() const override { return true; }

    void sharpen(DragonChain& dragon, simpleButtleControll& hit) override {
        dragon.runDistancePerFrame = 0.3f * (1 + float(std::min(hero().getBallisticSpeed(), 200)) / 100);
        dragon.object().setLocalScale(byArt(kLargerFlames));
        lay(hit, BUFF::HUODU, row().getCastEffect());
    }

    Task DeploySkill() override {
        repeat("count", 3, 3, [this] {
            if (object().childCount() < dragons()) createLong();
            else if (object().childCount() > dragons()) giveBack(object().child(0));
        });
        return DragonArt::DeploySkill();
    }
};

// 403022, of a formation: each hit brings sword qi.
class shenBin403022 : public DragonArt {
    bool goesByLevel() const override { return true; }
    void sharpen(DragonChain&, simpleButtleControll& hit) override {
        hit.callback = [this] {
            gain(BUFF::JIANQI, !gift(Gift::DragonForThreeHundred) ? 1 : gainsDoubleSwordQi() ? 10 : 5);
        };
    }
};

class shenBin403023 : public DragonArt {};  // the black dragons that thunder waves may bring

// 403024: there for the whole fight; each hit brings much sword qi.
class shenBin403024 : public DragonArt {
    void sharpen(DragonChain&, simpleButtleControll& hit) override { hit.callback = [this] { gain(BUFF::JIANQI, 50); }; }
};

const Roster roster{
    {.ids = {40302}, .script = script<shenBin40302>},   {.ids = {403022}, .script = script<shenBin403022>},
    {.ids = {403023}, .script = script<shenBin403023>}, {.ids = {403024}, .script = script<shenBin403024>},
};

// The twin: its dragons are carried along with their unit.
class shenBin40302_NPC : public INpcSkill {
    Task DeploySkill() override {
        for (int left = std::max(1, count()); left > 0; --left) make().need<DragonChain>().build(owner().position(), isPet());
        // At their plain pace for the first two seconds, then up to twice as fast. The hero's reach three times.
        for (float faster = 1; hasUnit(); faster = 1 + float(std::min(hero().getBallisticSpeed(), 100)) / 100) {
            eachDragon(object(), [&](DragonChain& dragon) {
                dragon.runDistancePerFrame = 0.3f * faster;
                dragon.arm([this](Object& one) { withTraits(one); });
            });
            co_await seconds(2);
        }
    }
    void step() override {
        if (hasUnit()) follow();
    }
};
const NpcRoster twins{{.ids = {10302}, .script = script<shenBin40302_NPC>}};

}  // namespace
