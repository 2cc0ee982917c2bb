/*
 * Turns the call descriptions of the game server into HTTP requests and hands each reply to the
 * asker's action. A send picks the address, fills the form from the call's template, its arguments
 * and the current game state, and chooses a timeout. When the reply arrives, the state of the line
 * is updated before the action runs, so listeners to the return of the line are told first. A few
 * calls need more than a template: they choose between two scripts, take over an account or count
 * progress.
 */
#include "online/web/MyWebRequest.h"
#include "config/C.h"
#include "config/Daily.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/object/Time.h"
#include "online/web/Account.h"
#include "state/Cloud.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/Saves.h"

// ---- Requests -----------------------------------------------------------------------------------------------------

namespace {

// Looked up at each send, so a form carries the name, level and save of that moment. An unknown
// source throws, so a new "@" word in a form needs its own line here.
std::string valueOf(std::string_view source) {
    if (source == "@id") return MyWebRequest::GetOpenId();
    if (source == "@name") return MyWebRequest::nickname();
    if (source == "@anyName") return MyWebRequest::nickname().empty() ? Helper::RandPlayerName() : MyWebRequest::nickname();
    if (source == "@lv") return std::to_string(game.lv);
    if (source == "@title") return std::to_string(getCurChengHaoId(game));
    if (source == "@version") return std::to_string(game.curAndrionVersion);
    if (source == "@now") return DatetimeHelper::formatTime(LocalTime::now().date);
    if (source == "@snapshot") {
        // The saver must be prepared before it is converted, since the JSON is made from what it
        // holds.
        cloudSaver saver;
        saver.preparData();
        return cloudSaver::convertToJson(saver);
    }
    throw Failure("a form asks for " + std::string(source));
}

}  // namespace

// Walks the template from left to right; "?" and "*" each use up one argument, so there must be as
// many arguments as such marks, in the same order. With the argument 7, "openid=@id zmid=?" gives
// the account id and zmid=7. Only the template is split and searched for marks, so an argument may
// itself hold spaces or begin with "@".
WebForm WebRequest::filled(const List<WebForm>& arguments) const {
    WebForm fields;
    int next = 0;
    for (const std::string& field : text::split(form, ' ')) {
        if (field.empty()) continue;
        if (field == "*") {
            // One argument brings a whole record here: all its pairs go in under their own names.
            const WebForm& all = arguments[next++];
            fields.insert(fields.end(), all.begin(), all.end());
            continue;
        }
        const size_t cut = field.find('=');
        const std::string value = field.substr(cut + 1);
        fields.emplace_back(field.substr(0, cut), value == "?"             ? arguments[next++].front().second
                                                  : value.starts_with('@') ? valueOf(value)
                                                                           : value);
    }
    return fields;
}

// The guild's scripts lie at the top of their host, whatever folder the server root is.
std::string webAddress(const std::string& path, bool guildHost) {
    if (!guildHost) return C::WEB_URL_ROOT + path;
    if (!C::GUILD_URL_HOST.empty()) return C::GUILD_URL_HOST + path;
    const size_t host = C::WEB_URL_ROOT.find("://");
    return C::WEB_URL_ROOT.substr(0, host == std::string::npos ? host : C::WEB_URL_ROOT.find('/', host + 3)) + path;
}

// Once the line is good again, whatever waits for it goes on at once.
void MyWebRequest::noteAnswer(const std::string& path, const HttpReply& reply) {
    // The old state is swapped out first, so the event is raised only when a good answer follows a
    // failed one. The state starts as reached, so the first good answer of a session raises
    // nothing.
    const bool wasReached = std::exchange(isReached, reply.ok);
    if (reply.ok) Log::debug(path + ": " + std::to_string(reply.body.size()) + " bytes");
    else Log::warn(path + ": " + reply.error), strError = reply.error;
    if (reply.ok && !wasReached) backOnline.raise();
}

// A server that needs a little longer than a call's time would never be heard, however often it is asked. So an answer that was
// long in coming, or didn't come, gives the next calls more.
static bool lineIsSlow = false;
static float patienceOf(const WebRules& rules) {
    constexpr float kOnSlowLine = 9;
    return lineIsSlow && rules.seconds > 0 ? std::max(rules.seconds, kOnSlowLine) : rules.seconds;
}

// Neither forms nor replies go to the log: they carry the account id, which is all it takes to be this player.
void WebRequest::send(Component& asker, const List<WebForm>& arguments, WebAction action) const {
    HttpRequest request{.url = webAddress(path, rules.guildHost),
                        .form = filled(arguments),
                        .post = !rules.get,
                        .timeout = patienceOf(rules)};
    // The reply comes after this function has returned, so the lambda owns a copy of the call and
    // the action, and the time of asking.
    Http::send(asker, std::move(request), [call = *this, action = std::move(action), asked = Time::real()](const HttpReply& reply) {
        constexpr double kLong = 2.5;
        lineIsSlow = Time::real() - asked > kLong;
        const auto answer = [&](const std::string& text) { if (action) action(text); };
        MyWebRequest::noteAnswer(call.path, reply);
        if (reply.ok) return answer(reply.body);
        switch (call.rules.onFailure) {
            // The action never runs, so an asker that must react to a failure needs one of the
            // other two rules.
            case OnFailure::Silence: return;
            case OnFailure::SaysError: return answer("error");
            // Askers look for "success" in it, and a page about an error may well contain the word.
            case OnFailure::GivesBody: return answer(reply.body.find("success") == std::string::npos ? reply.body : "error");
        }
    });
}

// ---- The asker ----------------------------------------------------------------------------------------------------

MyWebRequest& MyWebRequest::instance() {
    static Ref<MyWebRequest> made;
    if (!made) {
        Object& object = Object::make("MyWebRequest");
        object.surviveScenes();
        made = object.add<MyWebRequest>();
    }
    return *made;
}

std::string MyWebRequest::GetOpenId() { return accountId(); }
std::string MyWebRequest::nickname() { return myPlayerPrefs::GetString("nickname"); }

// ---- Calls that do more than ask ----------------------------------------------------------------------------------

void MyWebRequest::DouYinOpenID(Component& asker, const std::string& code, WebAction action) {
    // The action runs only if the reply holds a whole number as its error; a refusal or an
    // unusable id still reaches it, but leaves the account as it was.
    static constexpr WebCall<std::string> call{"/douyin/douyinOpenId.php", "code=?"};
    call(asker, code, [action = std::move(action)](const std::string& text) {
        const std::optional<ChannelAccount> account = reply::mapped<ChannelAccount>(text);
        const std::optional<int> error = reply::whole(account ? account->error : "");
        if (!error) return;
        const std::string id = text::replaced(account->unionid, "-", "");
        // The id has lost its dashes by now, so "ab-12" is tested as "ab12". It must have 1 to 64
        // ASCII letters, digits or underscores; the test against 128 keeps the locale from
        // admitting other bytes.
        const bool sound = !id.empty() && id.size() <= 64 && std::all_of(id.begin(), id.end(), [](unsigned char c) {
            return c < 128 && (std::isalnum(c) || c == '_');
        });
        // The change comes before the action, which can therefore already work with the new
        // account.
        if (*error == 0 && sound) changeAccountId(id);
        else Log::error("/douyin/douyinOpenId.php names no account");
        action(text);
    });
}

void MyWebRequest::SendBaiduRequest(Component& asker) {
    // Goes past WebRequest::send, so this probe changes neither the reached state nor the patience
    // for later calls.
    Http::send(asker, {.url = C::PROBE_URL, .post = false, .timeout = 5}, [](const HttpReply& reply) {
        showTips(reply.ok ? "baidu请求成功" : "baidu请求失败：" + reply.error);
    });
}

void MyWebRequest::JJGetRanks(Component& asker, int zmid, WebAction action) {
    static constexpr WebCall<> ofAll{"/jiujie/JJ_rank.php", ""};
    static constexpr WebCall<int> ofSect{"/jiujie/JJ_rank_zongmen.php", "zmid=?"};
    // Any sect number below 1 means the ranking of all, and is not sent; 7 asks the sect's script
    // with zmid=7.
    if (zmid < 1) ofAll(asker, std::move(action));
    else ofSect(asker, zmid, std::move(action));
}

void MyWebRequest::JJGetMyRank(Component& asker, int zmid, WebAction action) {
    static constexpr WebCall<> amongAll{"/jiujie/JJ_myRank.php", "openid=@id"};
    static constexpr WebCall<int> inSect{"/jiujie/JJ_myRank_zongmen.php", "openid=@id zmid=?"};
    if (zmid < 1) amongAll(asker, std::move(action));
    else inSect(asker, zmid, std::move(action));
}

GoodsRequest MyWebRequest::costJiTui() {
    constexpr int kPassTask = 3;
    // Counted as soon as the request is made, so making it twice adds 6, and a failed call takes
    // nothing back.
    countPassTask(game, kPassTask);                    // whatever the server will answer
    return payEssence();
}

GoodsRequest MyWebRequest::UploadGuildActiveStageDamageInfo(int fateId, double damage, const std::string& buffInfo) {
    // The call takes the damage as text, hence the conversion to a form without decimals.
    return challengeFate(fateId, text::format(damage, "F0"), buffInfo);
}
