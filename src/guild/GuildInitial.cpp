#include "guild/GuildScreens.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"
#include <cmath>

// For a player without a guild: joining one, or founding his own.

namespace guild {
namespace {

constexpr char kFoundingFee[] = "6:200";
constexpr int kRefreshSeconds = 5;

struct UI_GuildInitial : Component {
    Ref<TabBar> tabs;
    Ref<GuildForm> form;
    Ref<ListView> list;
    Ref<Input> input_search;
    Ref<Button> btn_find, btn_fresh, btn_checkPersons, btn_applyJoin;
    Ref<CostButton> btn_createGuild;
    Ref<Image> panle_guildInfo, img_flag;
    Ref<Text> text_name, text_notice, text_foundTip;
    FIELDS(tabs, form, list, input_search, btn_find, btn_fresh, btn_checkPersons, btn_applyJoin, btn_createGuild, panle_guildInfo,
           img_flag, text_name, text_notice, text_foundTip)
    static void messages(auto&& on) { on("Init", &UI_GuildInitial::Init); }
    List<GuildBaseData> baseDatas;                     // the recommended ones
    GuildBaseData current;
    double freshTime = 0;
    PendingCall founding;

    void made() override {
        btn_find->onTap([this] { search(); });
        btn_fresh->onTap([this] { refresh(); });
        btn_checkPersons->onTap([this] {
            if (Object* screen = openScreen("guildVisit", this)) screen->send("Init", current.id);
        });
        btn_applyJoin->onTap([this] { apply(); });
        btn_createGuild->costs([] { return Cost(kFoundingFee); }).onTap([this] { create(); });
        panle_guildInfo->visibleIf([this] { return current.id != 0; });
    }
    void Init() {
        own() = {};
        founding.forget();
        tabs->choose(tabs->chosen());
        form->show({});
        showGuilds({}, "");
        recommend();
    }

    void recommend() {
        freshTime = Time::real() + kRefreshSeconds;
        MyWebRequest::GetAllGuildInfo(*this, game.lv, answered<GuildInfosResponse>(*this, [this](const auto& found) {
            showGuilds(baseDatas = found.data, "暂无可加入仙盟");
        }));
    }
    void refresh() {
        if (const double left = freshTime - Time::real(); left > 0) return showTips("刷新冷却:" + std::to_string(std::lrint(left)) + "秒");
        showTips("刷新成功");
        recommend();
    }
    void search() {
        if (input_search->text.empty()) return showGuilds(baseDatas, "暂无可加入仙盟");
        MyWebRequest::GuildFindByName(*this, input_search->text, answered<GuildInfosResponse>(*this, [this](const auto& found) {
            showGuilds(found.data, "搜索失败，请确认仙盟名称");
        }));
    }
    void showGuilds(const List<GuildBaseData>& found, const char* whenNone) {
        current = {};
        text_foundTip->set(found.empty() ? whenNone : "");
        list->fill<Object>(found, [](Object& row, const GuildBaseData& one) {
            partOf<Image>(row, "flag").setPicture(flagPicture(one.flagID));
            partOf<Text>(row, "text_guildName").set(one.name);
            partOf<Text>(row, "text_guildLv").set(std::to_string(one.level) + "级");
            partOf<Text>(row, "text_condition").set(tierText(one.levelRequire));
            partOf<Text>(row, "text_joinType").set(joinText(one.joinMethod));
            partOf<Text>(row, "text_guildMemberNum").set(std::to_string(one.memberCount) + "/5 ");
        }, [this](const GuildBaseData& one) {
            current = one;
            img_flag->setPicture(flagPicture(one.flagID));
            text_name->set(one.name);
            text_notice->set(one.introduction);
        });
    }

    void apply() {
        if (game.lv / 10 < current.levelRequire) return showTips("境界不足");
        const GuildJoinRequest request{.openid = MyWebRequest::GetOpenId(), .userName = myPlayerPrefs::GetString("nickname"),
                                       .xianmengID = std::to_string(current.id), .level = std::to_string(game.lv)};
        MyWebRequest::GuildJoin(*this, request, answered<GuildJoinResponse>(*this, [this](const auto& joined) {
            showTips(joined.message);
            if (!joined.xianmengName.empty()) enter(*this);
        }));
    }
    void create() {
        if (founding) return;
        if (!Wallet::canPay(Cost(kFoundingFee))) return showTips("无尽瓦片数量不足");
        if (form->input_guildName->text.empty()) return showTips("名称不能为空");
        const GuildCreateRequest request{
            .flagId = std::to_string(form->flag), .introduction = form->input_notice->text,
            .joinMethod = std::to_string(form->tabs_join->chosen()), .level = std::to_string(game.lv),
            .levelRequire = std::to_string(form->tabs_condition->chosen() * 10), .name = form->input_guildName->text,
            .openid = MyWebRequest::GetOpenId()};
        MyWebRequest::GuildCreate(patientAsker(), request, founding.until(*this, onSuccess([self = Ref<UI_GuildInitial>(this)](const auto& made) {
            if (Wallet::pay(Cost(kFoundingFee))) saveData();
            showTips(made.message);
            if (self) enter(*self);
        })));
    }
};

// The members of a guild that he looks at.
struct guildVisit : Component {
    Ref<ListView> list;
    FIELDS(list)
    static void messages(auto&& on) { on("Init", &guildVisit::Init); }

    void Init(int id) {
        list->fill<Object>(List<GuildMemberData>{}, showMemberLine);
        MyWebRequest::GetGuildMemberInfo(*this, id, answered<GuildMemberInfoResponse>(*this, [this](const auto& members) {
            list->fill<Object>(members.data, showMemberLine);
        }));
    }
};

const Registered<UI_GuildInitial> initialEntry("UI_GuildInitial");
const Registered<guildVisit> visitEntry("guildVisit");

}  // namespace
}  // namespace guild
