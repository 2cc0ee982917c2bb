#include "config/Sect.h"
#include "config/Skills.h"
#include "core/SceneController.h"
#include "engine/base/Text.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/GrowingBosses.h"
#include "modes/challenges/RankedScreen.h"
#include "modes/copy/CopyMapRules.h"
#include "state/Counters.h"
#include "state/GameRuning.h"

// The nine realms: a boss of the day, ranked by damage among all and in each sect.

namespace {

constexpr int kCopy = 2000;
constexpr int kPassTask = 5;                           // of the season pass: to fight here
const List<int> kSects{1, 2, 3, 4, 5, 11};             // whose rankings can be looked at: all but the smiths'

std::string damageText(double wan) { return shortDamage(wan * 1e4); }  // this ranking counts damage in 万

// Endless tiles that a place of yesterday brings, in each of the two rankings.
int tilesFor(int place) { return place < 1 || place > 15 ? 0 : std::max(5, 11 - place); }
double best() { return nineRealmsBest(game); }         // today's damage, in 万
const skillbuff& affix() { return SD::skillbuff_monster_dic.at(int(jiuJieShuYao::getbuffOnweekDay())); }

class JiuJieBossPanel : public RankedScreen {
public:
    Ref<TabBar> tabs;
    Ref<BossStand> boss;
    Ref<Image> imgBuff;
    Ref<Object> sects;                                 // name of the sect whose ranking is shown, and arrows to the others
    Ref<Object> imgRule;                               // how tiles are earned
    Ref<Text> txtBuffName, txtBuffDesc, txtZmName;
    Ref<Button> btnZm1, btnZm2, btnAsk2;
    FIELDS_AFTER(RankedScreen, tabs, boss, imgBuff, sects, imgRule, txtBuffName, txtBuffDesc, txtZmName, btnZm1, btnZm2, btnAsk2)

    void made() override {
        RankedScreen::made();
        tabs->onChosen([this](int tab) { showSect(tab == 0 ? 0 : kSects.contains(game.zongMenData.zmid) ? game.zongMenData.zmid : kSects.front()); });
        btnAsk2->onTap([this] { imgRule->activate(true); });
        btnZm1->onTap([this] { turn(-1); });
        btnZm2->onTap([this] { turn(1); });
        imgBuff->shows([] { return affix().icon; });
        txtBuffName->shows([] { return "今日煞气 · " + affix().name; });
        txtBuffDesc->shows([] { return affix().desc; });
    }
    void shown() override {
        RankedScreen::shown();
        boss->show(stageOfCopy(kCopy));
        tellToday(best() < 1 ? "今日尚未挑战" : "造成BOSS最高伤害 " + damageText(best()));
        tabs->choose(0);
        freshYesterday();
    }

private:
    void turn(int by) { showSect(kSects[(kSects.indexOf(zmid) + by + kSects.count()) % kSects.count()]); }
    void showSect(int sect) {
        zmid = sect;
        btnPost->object().activate(best() > 0 && mayBeListed());  // the record would go to the list of his own sect
        sects->activate(zmid > 0);
        nodeBelow(object(), "heading").activate(zmid <= 0);
        if (zmid > 0) txtZmName->set(SD::zongmen_dic.at(zmid).name);
        freshRank();
    }

    void askRanks(WebAction action) override { MyWebRequest::JJGetRanks(*this, zmid, action); }
    void askMine(WebAction action) override { MyWebRequest::JJGetMyRank(*this, zmid, action); }
    void askYesterday(WebAction action) override { MyWebRequest::JJGetYesterDayMyRank(*this, game.zongMenData.zmid, action); }
    GoodsRequest askAward() override { return MyWebRequest::JJGetYesterDayRankAwards(); }
    GoodsRequest score(const std::string& name) const override { return MyWebRequest::JJPostRank.later(name, game.zongMenData.zmid, best()); }
    std::string whyNoUpload() const override { return best() < 1 ? "今日九界秘境无记录" : ""; }
    bool beats(double listed) const override { return best() > listed; }
    std::string scoreText(const std::string& score) const override { return damageText(text::number(score).value_or(0)); }
    std::string yesterdayText(Places places) const override { return "昨日大能排行  " + placeText(places.all, 10) + "\n昨日宗门排行  " + placeText(places.sect, 10); }
    std::string awardOf(Places places) const override {
        const int tiles = tilesFor(places.all) + tilesFor(places.sect);
        return tiles > 0 ? std::to_string(Currency::EndlessTiles) + ":" + std::to_string(tiles) : "";
    }
    void awarded() override { freshRank(); }           // though a claim changes no place
    bool mayBeListed() const override { return zmid == 0 || zmid == game.zongMenData.zmid; }
    void fight() override { SceneController::enterCopyMap(kCopy, *this), countPassTask(game, kPassTask); }

    int zmid = 0;                                      // the sect shown; 0: all players
};

const Registered<JiuJieBossPanel> entry("JiuJieBossPanel");

}  // namespace
