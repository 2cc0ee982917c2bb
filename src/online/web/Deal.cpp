#include "online/web/Deal.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/GetItemPanel.h"
#include "core/widgets/InReach.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Cipher.h"
#include "engine/data/FieldList.h"
#include "engine/net/Http.h"
#include "engine/object/Time.h"
#include "online/web/Events.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Reply.h"
#include "state/Cloud.h"
#include "state/GameRuning.h"
#include "state/OnDisk.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"

// A deal without an answer (kFile), or one that a save has missed (cloudSaver::kMissed...). In the file kMissedByCloud a note
// without a deal marks an upload: `number` is its mark, `names` are the numbers of the deals that were then open.
struct AnyDeal::Note {
    std::string number;                // UTC s at which it was made, "-", a random id
    std::string deal, terms;           // name of the deal; see Deal.h
    std::string path;                  // of the request, as the next three
    bool guildHost = false;
    List<std::string> names, values;   // of the form's fields, in its order
    std::string fee, answer;           // answer: only in notes of what a save has missed
    std::string about;                 // see DealOptions
    FIELDS(number, deal, terms, path, guildHost, names, values, fee, answer, about)

    bool isSame(const Note& other) const {             // asks for the same
        return deal == other.deal && terms == other.terms && path == other.path && values == other.values;
    }
    HttpRequest request() const {
        constexpr double kPatience = 20;               // s; a later answer is given again
        HttpRequest asks{.url = webAddress(path, guildHost), .timeout = kPatience};
        for (int i = 0; i < names.count(); ++i) asks.form.emplace_back(names[i], values[i]);
        asks.form.emplace_back("dealClock", std::to_string(int64_t(Clock::utcNow() / 1000)));  // so the server sees how old the number is
        asks.form.emplace_back("dealNumber", number);
        return asks;
    }
    bool isOld() const {                               // too late to count for its own day
        const auto madeAt = text::whole(std::string_view(number).substr(0, number.find('-')));
        return OpenEvent::dayOf(double(madeAt.value_or(0)) * 1000) < OpenEvent::today() - 1;
    }
    // An old deal counts for the day on which it arrives, and must not take the place of what was done then or the day before.
    bool letsPass(const List<Note>& open) const {
        return isOld() && std::ranges::any_of(open, [this](const Note& one) { return one.path == path && !one.isOld(); });
    }
};

namespace {

constexpr char kFile[] = "dealData";   // the notes without an answer

struct Asked {                         // a deal that was asked in this run of the game
    DealOptions options;
    Task task;                         // its settle()
    bool hurried = false;              // the next try shall not wait for the end of the pause
    int tries = 0;                     // that found no answer
};
Dict<std::string, Asked> asked;        // by number
int waiting = 0;                       // deals that wait for the disk

bool isAsked(const std::string& number) { return asked.has(number) && asked.at(number).task.running(); }

Dict<std::string, const AnyDeal*>& deals() {
    static Dict<std::string, const AnyDeal*> deals;
    return deals;
}

// A payment that comes late says what it is about, and opens no window over a battle or another screen. After a restart no
// screen hears the answer: then a window tells what was won before.
struct LateWords {
    const bool late;                   // the screen that asked is not in front
    LateWords(const DealOptions& options, const std::string& about) : late(!about.empty() && !(options.asker && isInFront(options.asker->object()))) {
        lateNews = {.about = late ? about : "", .goodsAsTip = game.fightCtrl || (late && options.heard && frontWindow())};
    }
    ~LateWords() { lateNews = {}; }
    // A receipt for what was granted, and nothing has named yet.
    void tellGoods() const { if (late) showGetItem(Helper::packed(std::exchange(lateNews.untold, {}))); }
};

bool mayInterrupt() { return !game.fightCtrl || game.isFightStop; }  // no battle is running

struct WaitsForDisk {
    WaitsForDisk() { ++waiting; }
    ~WaitsForDisk() { --waiting; }
};

}  // namespace

AnyDeal::AnyDeal(const char* name, Reader knows) : name(name), knows(knows) {
    if (deals().has(name)) Log::error("the deal " + std::string(name) + " is registered twice");
    deals().set(name, this);
}

// None: nobody knows whether the server has heard. A call that it will never take has the answer "".
std::optional<std::string> AnyDeal::answerIn(const HttpReply& reply, const std::string& deal) {
    if (!reply.ok) return reply.body.starts_with(kNeverTaken) ? std::optional<std::string>("") : std::nullopt;
    const AnyDeal* asking = deals().get(deal, nullptr);
    return !asking || asking->knows(reply.body) ? std::optional(reply.body) : std::nullopt;
}

bool AnyDeal::waitsForDisk() { return waiting > 0; }

List<AnyDeal::Note> AnyDeal::notes(const std::string& file) {
    return FileDataStorageHelper::LoadData<List<Note>>(file).value_or(List<Note>());
}

// Screens ask this in each frame: without the file nothing is read, and nothing logged.
int AnyDeal::unanswered(const GoodsRequest& like) {
    const auto isLike = [&like](const Note& one) {
        return one.path == like.path && std::ranges::equal(one.values, like.form, {}, {}, &WebForm::value_type::second);
    };
    return FileDataStorageHelper::isExist(kFile) ? int(std::ranges::count_if(notes(kFile), isLike)) : 0;
}

List<std::string> AnyDeal::openTerms() const {
    List<std::string> terms;
    for (const Note& one : notes(kFile))
        if (one.deal == name) terms.add(one.terms);
    return terms;
}

void AnyDeal::save(const std::string& file, const List<Note>& notes) {
    if (notes.empty()) FileDataStorageHelper::DeleteSavedData(file);
    else FileDataStorageHelper::SaveData(file, notes);
}

void AnyDeal::note(GoodsRequest request, std::string terms, DealOptions options) const {
    Note wanted{.deal = name, .terms = std::move(terms), .path = std::move(request.path), .guildHost = request.guildHost};
    for (auto& [field, value] : request.form) wanted.names.add(std::move(field)), wanted.values.add(std::move(value));
    List<Note> all = notes(kFile);
    const auto open = std::ranges::find_if(all, [&](const Note& one) { return one.isSame(wanted); });
    if (open != all.end() && isAsked(open->number)) {
        asked[open->number].options = std::move(options);
        asked[open->number].hurried = true;
        return;
    }
    if (open != all.end()) wanted.number = open->number;
    else {
        if (!options.fee.empty() && !Wallet::pay(options.fee)) return;
        wanted.number = std::to_string(int64_t((doneAt > 0 ? doneAt : Clock::utcNow()) / 1000)) + "-" + cipher::guid();  // late, it counts for its own day
        wanted.fee = options.fee;
        wanted.about = options.about;
        all.add(wanted);
        save(kFile, all);
    }
    asked[wanted.number].options = std::move(options);
    asked[wanted.number].task = settle(MyWebRequest::instance(), wanted.number);
}

// Where uploads don't arrive for long, the oldest notes go; but not an upload's mark in front, which is that of the cloud's copy.
void AnyDeal::append(const std::string& file, const Note& note) {
    constexpr int kMost = 500;
    List<Note> all = notes(file);
    all.add(note);
    while (all.count() > kMost) all.removeAt(all[0].deal.empty() ? 1 : 0);
    save(file, all);
}

void AnyDeal::noteMissed(const Note& done, const std::string& answer) {
    const Note missed{.number = done.number, .deal = done.deal, .terms = done.terms, .fee = done.fee, .answer = answer};
    for (const std::string& file : cloudSaver::missing()) append(file, missed);
}

void AnyDeal::markUpload(const std::string& mark) {
    Note upload{.number = mark};
    for (const Note& open : notes(kFile)) upload.names.add(open.number);
    append(cloudSaver::kMissedByCloud, upload);
    myPlayerPrefs::SetString(cloudSaver::kMark, mark);
}

void AnyDeal::uploaded(const std::string& mark) {
    List<Note> since = notes(cloudSaver::kMissedByCloud);
    const auto upload = std::ranges::find(since, mark, &Note::number);
    if (upload == since.end()) return;
    since.erase(since.begin(), upload);
    save(cloudSaver::kMissedByCloud, since);
}

bool AnyDeal::knowsCopy(const std::string& mark) {
    return mark == myPlayerPrefs::GetString(cloudSaver::kTook) || std::ranges::count(notes(cloudSaver::kMissedByCloud), mark, &Note::number) > 0;
}

// A copy from another device has a mark that is unknown here. What this one was paid since it sent the copy that the other had
// taken can't be in it; where that is unknown, too, what it was paid since it last sent its own.
void AnyDeal::downloaded(const std::string& mark, const std::string& took) {
    const List<Note> since = notes(cloudSaver::kMissedByCloud);
    const std::string& sent = std::ranges::count(since, mark, &Note::number) ? mark : took;
    int first = 0;                                     // the note behind that upload, or behind the last one
    List<std::string> openThen;                        // numbers of deals whose fee that copy has paid already
    for (int i = 0; i < since.count(); ++i) {
        if (!since[i].deal.empty()) continue;
        first = i + 1, openThen = since[i].names;
        if (since[i].number == sent) break;
    }
    const auto hasPaid = [&](const Note& one) { return openThen.contains(one.number); };
    List<Note> missed;
    for (int i = first; i < since.count(); ++i) {
        if (since[i].deal.empty()) continue;           // an upload that didn't arrive
        missed.add(since[i]);
        if (hasPaid(since[i])) missed.back().fee.clear();
    }
    save(cloudSaver::kMissed, missed);
    // Deals without an answer stay open even when the cloud save can't pay their fee: the server may have taken them.
    for (const Note& open : notes(kFile))
        if (!open.fee.empty() && !hasPaid(open) && !Wallet::pay(open.fee)) Log::warn("the cloud save can't pay for " + open.deal);
}

void AnyDeal::payMissed() {
    const List<Note> all = notes(cloudSaver::kMissed);
    save(cloudSaver::kMissed, {});
    for (const Note& one : all)
        if (const auto* deal = deals().find(one.deal); deal && (one.fee.empty() || Wallet::pay(one.fee))) (*deal)->pay(one.terms, one.answer);
}

void AnyDeal::askAgain() {
    payMissed();
    for (const Note& note : notes(kFile)) {
        if (isAsked(note.number)) continue;
        asked[note.number].tries = 1;                  // it was asked before this start, in vain
        asked[note.number].task = settle(MyWebRequest::instance(), note.number);
    }
}

std::string AnyDeal::askedBefore(const std::string& number) {
    Dict<std::string, std::string> last;               // by address
    for (const Note& one : notes(kFile)) {
        if (one.number == number) return last.get(one.path, "");
        if (isAsked(one.number)) last[one.path] = one.number;
    }
    return "";
}

static Task untilOnDisk(Component&) {                  // the note is saved at the end of this frame
    const WaitsForDisk held;
    co_await endOfFrame();
    co_await nextFrame();
    for (const uint64_t round = saveRound(); !isOnDisk(round);) co_await nextFrame();
}

// Strikes the note and pays in one frame: a save holds both or neither.
void AnyDeal::payOnce(const Note& done, const std::string& answer) {
    if (watch) watch(Moment::Answered);
    List<Note> all = notes(kFile);
    if (std::erase_if(all, [&](const Note& one) { return one.number == done.number; }) == 0) return;
    save(kFile, all);
    const Asked asking = asked[done.number];
    asked.remove(done.number);
    noteMissed(done, answer);
    const LateWords words(asking.options, done.about);
    if (const auto* deal = deals().find(done.deal)) (*deal)->pay(done.terms, answer);
    else Log::error("there is no deal " + done.deal);
    words.tellGoods();
    if (asking.options.heard) asking.options.heard(answer);
    if (asking.tries > 0 || words.late) settledLate.raise();
    if (watch) watch(Moment::Paid);
}

Task AnyDeal::settle(Component& owner, std::string number) {
    constexpr float kFirstPause = 3, kLongestPause = 60;
    co_await untilOnDisk(owner);
    MyWebRequest::backOnline.listen(owner, "deals", [] {  // the name: one for all deals
        if (mayInterrupt()) for (auto [each, one] : asked) one.hurried = true;
    });
    for (float pause = kFirstPause;; pause = std::min(2 * pause, kLongestPause)) {
        if (const std::string before = askedBefore(number); !before.empty()) {
            asked[before].hurried = true;
            co_await until([before, tries = asked[before].tries] { return !isAsked(before) || asked[before].tries > tries; });
        }
        const List<Note> all = notes(kFile);
        const auto note = std::ranges::find(all, number, &Note::number);
        if (note == all.end()) co_return;              // settled meanwhile
        if (!note->letsPass(all)) {
            if (watch) watch(Moment::Noted);
            const HttpReply reply = co_await Http::ask(note->request());
            MyWebRequest::noteAnswer(note->path, reply);
            if (const auto answer = answerIn(reply, note->deal)) co_return payOnce(*note, *answer);
        }
        if (const auto lost = std::exchange(asked[number].options.lost, {})) lost();
        asked[number].hurried = false;
        ++asked[number].tries;
        const double end = Time::real() + pause;
        co_await until([=] { return asked[number].hurried || (Time::real() >= end && mayInterrupt()); });
    }
}
