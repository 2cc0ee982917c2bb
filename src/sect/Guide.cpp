#include "sect/Guide.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "sect/SectRules.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/techniques/Techniques.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/service/Rewards.h"

namespace sect::guide {

namespace {

constexpr int kWelcome = 1, kDonating = 2, kLearning = 3, kWearing = 4;  // steps; the last one, 5, is to rise to a post
constexpr int kDonations = 10;                         // asked for; the texts of goalOf() name the figure, too

constexpr const char* kWords[] = {                     // what she says at each step
    "喂！发什么呆呢？（突然从背后拍你肩膀） 刚才长老明明说了要去领入宗奖励...你该不会光顾着看风景完全没听吧？（无奈叹气） 算了算了~反正有我在！走啦走啦！",
    "我刚问过师姐，宗门的神通心法都要贡献才能换的~（神秘兮兮地压低声音） 走！我带你去<color=#FF0000>捐献</color>堂，随便捐点刚才领的金币就能换贡献点。等攒够了...（眼睛发亮地指着最高处的玉简架） ——说不定能换到那本天阶功法呢！（兴奋地晃你手臂）",
    "快看快看！我们攒够贡献点啦！（兴奋地挥舞着宗门玉牌） 走！现在就去<color=#FF0000>宗门宝库</color>！初级神通和心法都在东侧架子上~（拽着你衣袖小跑起来） 记得先选初级心法打基础...诶你跑那么快干嘛！（突然被你反拉着跑，慌慌张张扶正发簪）",
    "（一把按住你胡乱掐诀的手）停停停！哪有这样硬练的！（指尖点着功法按钮） 看到这团青光没？用神识触碰就能打开<color=#FF0000>功法</color>界面...",
    "（突然神秘兮兮地凑近）喂，听说你最近表现不错，声望攒够了吧？ （拽着你往云台方向走）快跟我去<color=#FF0000>议事厅</color>申请晋升内门弟子！走过那三道青玉阶就是... （掏出手帕塞给你）要是晋升成功...可得请我吃灵膳阁的蜜酿丸子！（眨眼）"};

// Ways name controls: the last of them that can be pressed is the next tap (lastInReach). `mark` and `helps` are red dots, which
// stand for their button. This way leads to the guide.
constexpr std::string_view kToHer = "juanZengPanel btnClose,cangjingGePanel btnClose,gongFaPanel btnClose,selectGongFaPanel btnClose,zhiweiPanel btnClose,"
                                   "ZMPanel listContentNpc/cells/cell1,guidePanel btnGetReward";

// The guide asks for a divine ability first, then for a mind art.
bool canStudyNext() {
    const List<Offer> offers = libraryOffers(own(), game.zongMenData.dicShentong.empty() ? Offer::ShenTong : Offer::XinFa);
    return !offers.empty() && offers[0].points <= getBangPoint(game, own());
}

std::string_view wayToGoal(int step) {
    const zongMenData& data = game.zongMenData;
    if (step == kLearning && canStudyNext()) return "juanZengPanel btnClose,ZMPanel btnCangJingGe,cangjingGePanel listContent/cells/cell1/btnStudy,cangjingGePanel mark";
    if (step == kWearing)
        return data.dicEquipShentong.empty() ? "ZMPanel btnGongFa,gongFaPanel listShenTong_1,selectGongFaPanel btnClose,selectGongFaPanel tab1,selectGongFaPanel helps"
                                             : "ZMPanel btnGongFa,gongFaPanel listXinFa_1,selectGongFaPanel btnClose,selectGongFaPanel tab1,selectGongFaPanel helps";
    if (step > kWearing && canRise()) return "juanZengPanel btnClose,ZMPanel btnYiShiDaTing,zhiweiPanel btnButton";
    // All else takes points or reputation, of which he may have none here: he may have come from another sect.
    if (whyNotDonate(Donation::Copper).empty()) return "zhiweiPanel btnClose,ZMPanel btnJuanXian,juanZengPanel btn1";
    return whyNotDonate(Donation::Advert).empty() ? "zhiweiPanel btnClose,ZMPanel btnJuanXian,juanZengPanel btn2" : "";
}

Step goalOf(int step, bool done = false) {
    using std::to_string;
    const auto ofOne = [done](int count) {             // a done step stays done, though the player may have taken off what it asked for
        return "（" + to_string(done ? std::max(count, 1) : count) + "/1）";
    };
    const zongMenData& data = game.zongMenData;
    const std::string copper = "1:1000";
    switch (step) {
        case kWelcome: return {.reward = "1:15000,7:5"};
        case kDonating:
            return {.progress = "完成10次宗门捐献（" + to_string(data.guidTaskCount) + "/10）",
                    .reward = "4940" + to_string(own()) + "1:1,4941" + to_string(own()) + "1:1",  // the sect's letters that recommend him
                    .met = data.guidTaskCount >= kDonations,
                    .where = data.guidTaskCount >= kDonations ? "两封荐书，领取后即记作宗门贡献"
                                                              : "点山上的“捐献”：铜钱与广告每日各可捐" + to_string(kDonationsADay) + "次，未满十次，明日再捐"};
        case kLearning:
            return {.progress = "购买人阶神通" + ofOne(data.dicShentong.count()) + "人阶心法" + ofOne(data.dicXinFa.count()),
                    .reward = copper, .met = !data.dicShentong.empty() && !data.dicXinFa.empty(), .where = "宗门宝库就是山上的“藏经阁”"};
        case kWearing:
            return {.progress = "装备神通" + ofOne(data.dicEquipShentong.count()) + "装备心法" + ofOne(data.dicEquipXinFa.count()),
                    .reward = copper, .met = !data.dicEquipShentong.empty() && !data.dicEquipXinFa.empty()};
        default: return {.progress = "成为内门弟子" + ofOne(post() > 0), .reward = copper, .met = post() > 0};
    }
}

// A letter of recommendation turns into points of the sect as it comes: the player is shown the points.
std::string withPoints(const std::string& came) {
    List<ItemInfo> goods;
    int points = 0;
    for (const ItemInfo& one : Helper::AnalyzeReward(came)) {
        const Item& item = SD::Item_Dic.at(one.itemId);
        if (item.type == ItemKind::PointsOfSect + own()) points += item.value * one.itemCount;
        else goods.add(one);
    }
    if (points > 0) goods.add({ItemKind::PointsOfSect + own(), points});
    return Helper::packed(goods);
}

// The immortals take no donations.
void skipStepThatIsNotThere() {
    if (step() == kDonating && own() == kImmortals) ++game.zongMenData.guidTaskId;
}

Shared<npcInfo> newLeader() {
    const Shared<npcInfo> npc = npcCtrl::createNpc(game.lv, 0);  // her arts are those of the player's level, she herself begins
    npc->lv = npc->xingge = 1;
    npc->haogan = 100;
    game.zongMenData.guidNpcOnlyId = npc->id;
    return npc;
}

}  // namespace

int step() { return game.zongMenData.guidNpcOnlyId > 0 ? game.zongMenData.guidTaskId : 0; }
bool runs() { return step() >= 1 && step() < kDone; }
Shared<npcInfo> leader() { return npcCtrl::getNpc(game.zongMenData.guidNpcOnlyId); }
bool leads(const npcInfo& npc) { return runs() && npc.id == game.zongMenData.guidNpcOnlyId; }

bool leadsOn() { return runs() && !current().way.empty(); }
Control* nextTap() { return runs() ? lastInReach(current().way) : nullptr; }

bool welcomes() { return own() < 1 && game.zongMenData.guidNpcOnlyId < 1 && game.zongMenData.dicShentong.empty(); }

void begin() {
    const bool starts = game.zongMenData.guidNpcOnlyId < 1 && game.zongMenData.dicShentong.empty();
    if (own() < 1 || (!starts && !runs())) return;
    if (starts) game.zongMenData.guidTaskId = kWelcome;
    (leader() ? leader() : newLeader())->zongmen = own();  // she may have died in the room dungeon, or moved to the cave
    skipStepThatIsNotThere();
    saveData();
}

void countDonation() {
    if (step() == kDonating) ++game.zongMenData.guidTaskCount;
}

bool trainingWaits() { return own() > 0 && !(runs() && step() <= kOpensTraining) && techniques::trainingWaits(); }

bool somethingWaits() {
    if (own() < 1) return welcomes();
    if (trainingWaits()) return true;
    // While she leads, only what she asks for counts beside the training.
    const bool bountyIsPaid = bountyWaits() && bountiesToday() < kBountiesADay;
    return runs() ? leadsOn() : own() != kImmortals && (salaryWaits() || bountyIsPaid || choreWaits() || postWaits());
}

Step current() {
    const bool done = staysDone(GuidedBy::Sect, step(), goalOf(step()).met);
    Step now = goalOf(step(), done);
    now.met = done;
    now.way = now.met ? kToHer : wayToGoal(step());
    now.words = kWords[std::clamp(step(), 1, kDone - 1) - 1];
    // The immortals have neither mind arts nor posts to strive for: each step counts as done.
    if (own() == kImmortals) now = {.words = now.words, .reward = now.reward, .met = true, .way = kToHer};
    return now;
}

std::optional<std::string> claim() {
    if (!runs() || !current().met) return {};
    const std::string reward = current().reward;
    ++game.zongMenData.guidTaskId;
    skipStepThatIsNotThere();
    return withPoints(provideRewards(reward));
}

}  // namespace sect::guide
