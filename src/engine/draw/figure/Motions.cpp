/*
 * Reads the motion texts into families of motions and into lists of rules about animation names,
 * then answers what a name means for a figure. A motion is a set of tracks, and Track::value works
 * out one track at one moment, from its keys or, without keys, from a wave. Motions::animation
 * first looks for a motion of that very name in the family and those it is like; failing that, a
 * rule or the name's seed picks one. Animations point into the lists that Motions::all keeps, so
 * these must not change after reading.
 */
#include "engine/draw/figure/Motions.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Names.h"
#include <iterator>
#include <sstream>

namespace figures {

namespace {

constexpr float kWholeWave = 6.2831853f;               // radians

// Throws rather than assuming 0, so that add() can report the line the text came from.
float numberIn(std::string_view text) {
    const std::optional<double> value = text::number(text);
    if (!value) throw Failure("no number: " + std::string(text));
    return float(*value);
}

// Slopes that run through the keys smoothly and never beyond them; a turning point stands still for a moment.
void smooth(std::vector<Track::Key>& keys) {
    // The first and last key keep the slope they came with, 0 from readTrack, so a track starts
    // and ends gently.
    for (size_t i = 1; i + 1 < keys.size(); ++i) {
        // Divides by the time between keys, which readTrack keeps above zero by refusing keys that
        // do not ascend.
        const auto between = [&](size_t from, size_t to) { return (keys[to].value - keys[from].value) / (keys[to].at - keys[from].at); };
        const float before = between(i - 1, i), after = between(i, i + 1);
        // The harmonic mean leans towards the flatter side: 2 before and 6 after give 2 * 12 / 8 =
        // 3. That keeps the curve from overshooting a key. Where the direction changes or one side
        // is flat the slope is 0, which also avoids dividing by zero.
        keys[i].slope = before * after > 0 ? 2 * before * after / (before + after) : 0;
    }
}

// "torso", "torso.y"
Track trackOf(std::string_view place) {
    // Must stand in the order of Axis, because the index found here becomes the axis: "torso.y"
    // gives 2, which is kY.
    static constexpr std::string_view kNames[kAxes] = {"turn", "x", "y", "wide", "high"};
    Track track;
    const size_t dot = std::min(place.find('.'), place.size());
    track.part = place.substr(0, dot);
    if (dot < place.size()) {
        const auto* axis = std::find(kNames, kNames + kAxes, place.substr(dot + 1));
        if (axis == kNames + kAxes) throw Failure("unknown axis: " + std::string(place));
        track.axis = Axis(axis - kNames);
    }
    return track;
}

// "3~2@.1*2": 2 to both sides of 3, a tenth of a wave late, two waves a pass.
void readWave(std::string_view text, Track& track) {
    // Cuts the text at the mark and returns the number behind it, or `otherwise` when the mark is
    // missing.
    const auto cut = [&](char mark, float otherwise) {
        const size_t at = text.rfind(mark);
        if (at == std::string_view::npos) return otherwise;
        const float value = numberIn(text.substr(at + 1));
        text = text.substr(0, at);
        return value;
    };
    // The marks have to be cut from the back. "3~2@.1*2" yields 2 waves and leaves "3~2@.1", then
    // .1 late and "3~2", then swing 2 and "3" for the middle.
    track.waves = cut('*', 1);
    track.late = cut('@', 0);
    track.swing = cut('~', 0);
    track.middle = text.empty() ? 0 : numberIn(text);
}

// Keys are "seconds:value"; every track starts at rest unless it says otherwise.
Track readTrack(std::istringstream& words, std::string_view place, float seconds) {
    Track track = trackOf(place);
    for (std::string word; words >> word;) {
        const size_t colon = word.find(':');
        // A word without a colon describes the wave, which counts only if the track gets no keys.
        if (colon == std::string::npos) {
            readWave(word, track);
            continue;
        }
        // From seconds to a share of the pass: "0.3:20" in a motion of 0.6 seconds becomes a key
        // at 0.5.
        const float at = numberIn(std::string_view(word).substr(0, colon)) / seconds;
        if (track.keys.empty() && at > 0) track.keys.push_back({0, 0, 0});
        // The little above 1 leaves room for rounding in the division. Two keys at the same time
        // are refused as well.
        if (at > 1.0001f || (!track.keys.empty() && at <= track.keys.back().at)) throw Failure("key out of order: " + word);
        track.keys.push_back({at, numberIn(std::string_view(word).substr(colon + 1)), 0});
    }
    // Needs the neighbours on both sides of a key, so it waits until all are read.
    smooth(track.keys);
    return track;
}

std::vector<std::string> wordsOf(const std::string& text) {
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

}  // namespace

float Track::value(float phase, float behind) const {
    // For "3~2@.1*2" at phase 0.175 the sine gets 0.35 - 0.1 = 0.25 of a wave, its peak, and the
    // value is 3 + 2 = 5.
    if (keys.empty()) return middle + swing * std::sin(kWholeWave * (phase * waves - late - behind));
    // A part that follows late waits at the start until its own time has come.
    phase = std::max(0.0f, phase - behind);
    if (phase <= keys.front().at) return keys.front().value;
    if (phase >= keys.back().at) return keys.back().value;
    // The two returns above leave a phase strictly between the first and last key, so there are at
    // least two keys and the search ends within them.
    size_t i = 1;
    while (keys[i].at < phase) ++i;
    const Key &a = keys[i - 1], &b = keys[i];
    // The cubic curve that has both keys' values and slopes.
    const float span = b.at - a.at, t = (phase - a.at) / span, t2 = t * t, t3 = t2 * t;
    // Slopes are per pass, and `span` converts them to this stretch. Between 0 at 0 and 20 at 0.5,
    // both with slope 0, phase 0.25 gives t = 0.5 and the value 10.
    return a.value * (2 * t3 - 3 * t2 + 1) + b.value * (3 * t2 - 2 * t3) + span * (a.slope * (t3 - 2 * t2 + t) + b.slope * (t3 - t2));
}

const Motions& Motions::all() {
    static const Motions motions = [] {
        Motions read;
        for (const std::string& file : art::textsIn("motions")) read.add(art::fileText(file), file);
        return read;
    }();
    return motions;
}

// One statement a line; a line that is set in belongs to the motion above it. assets/art/motions/common.txt tells all kinds.
void Motions::add(std::string_view text, const std::string& file) {
    Motion* motion = nullptr;
    int number = 0;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        ++number;
        // Here any "#" starts a comment, unlike in the cast files, where it may begin a colour.
        line.resize(std::min(line.find('#'), line.size()));
        std::istringstream words(line);
        std::string first;
        if (!(words >> first)) continue;
        // A Failure costs just its own line: it is logged, and reading goes on with the next.
        try {
            // Only a blank counts as set in; a tab does not.
            if (line[0] == ' ') {
                if (!motion) throw Failure("a track without a motion");
                motion->tracks.push_back(readTrack(words, first, motion->seconds));
                Track& track = motion->tracks.back();
                // One keyed track that ends elsewhere than it began is enough for the whole
                // motion.
                if (!track.keys.empty() && track.keys.back().value != track.keys.front().value) motion->holds = true;
                continue;
            }
            // Cleared before a new family or motion is added, as growing those vectors may move
            // the motion it points to.
            motion = nullptr;
            if (first == "family") {
                Family& family = families.emplace_back();
                words >> family.name >> family.like;
            } else if (first == "rest") {
                if (families.empty()) throw Failure("a rest without a family");
                std::string part;
                words >> part;
                // A rest has no length of its own; with 1 second the times of keys are shares
                // already.
                families.back().rest.push_back(readTrack(words, part, 1));
            } else if (first == "motion") {
                if (families.empty()) throw Failure("a motion without a family");
                motion = &families.back().motions.emplace_back();
                std::string seconds, kind;
                words >> motion->name >> seconds >> kind;
                // Must be known before the tracks below are read, since their times are divided by
                // it.
                motion->seconds = numberIn(seconds);
                motion->endless = kind == "endless";
            } else {
                auto* rules = first == "name" ? &meanings : first == "endless" ? &endless :
                              first == "events" ? &events : first == "optional" ? &optional : nullptr;
                if (!rules) throw Failure("unknown word: " + first);
                // "events hero19/attack: hit 0.5" gives figures "hero19", names "attack" and the
                // values "hit" and "0.5". Without a slash before the colon the rule is for all
                // figures; a slash after it belongs to the values.
                const size_t colon = line.find(':'), slash = line.find('/');  // WORD [FIGURES/]NAMES[: VALUES]
                Rule& rule = rules->emplace_back();
                const size_t from = slash < colon ? slash + 1 : first.size();
                rule.figures = slash < colon ? line.substr(first.size() + 1, slash - first.size() - 1) : "*";
                rule.names = line.substr(from, std::min(colon, line.size()) - from);
                if (colon < line.size()) rule.values = wordsOf(line.substr(colon + 1));
            }
        } catch (const Failure& failure) {
            Log::error(file + ":" + std::to_string(number) + ": " + failure.what());
        }
    }
}

bool Motions::Rule::fits(std::string_view figure, std::string_view name) const {
    return art::fits(name, names) && art::fits(figure, figures);
}

const Motions::Rule* Motions::rule(const std::vector<Rule>& rules, std::string_view figure, std::string_view name) const {
    for (const Rule& rule : rules)
        if (rule.fits(figure, name)) return &rule;
    return nullptr;
}

// A family's own motion hides one of the same name in the family it is like. The chain of `like`
// must not lead back into itself, because each step calls this again.
const Motion* Motions::find(std::string_view family, std::string_view name) const {
    for (const Family& one : families) {
        if (one.name != family) continue;
        for (const Motion& motion : one.motions)
            if (motion.name == name) return &motion;
        return one.like.empty() ? nullptr : find(one.like, name);
    }
    return nullptr;
}

// The last resort has no tracks and lasts a second, so callers get a motion even for an unknown
// family.
const Motion& Motions::motion(std::string_view family, std::string_view name) const {
    static const Motion still;
    if (const Motion* found = find(family, name)) return *found;
    if (const Motion* found = find(family, "attack")) return *found;
    return still;
}

std::vector<std::string> Motions::names(std::string_view family) const {
    std::vector<std::string> all;
    for (const Family& one : families) {
        if (one.name != family) continue;
        for (const Motion& motion : one.motions) all.push_back(motion.name);
        // Names the family has itself are skipped, since find() would give its own motion for
        // them.
        for (const std::string& name : names(one.like))
            if (std::find(all.begin(), all.end(), name) == all.end()) all.push_back(name);
        break;
    }
    return all;
}

// All or nothing: a family with a single rest line of its own takes none from `like`.
const std::vector<Track>& Motions::rest(std::string_view family) const {
    static const std::vector<Track> none;
    for (const Family& one : families)
        if (one.name == family) return one.rest.empty() && !one.like.empty() ? rest(one.like) : one.rest;
    return none;
}

Animation Motions::animation(std::string_view family, std::string_view figure, std::string_view name) const {
    Animation made;
    const uint32_t seed = art::seedOf(name);
    // A motion of that very name goes before any rule, so a "name" line for it has no effect in
    // this family.
    if ((made.motion = find(family, name))) {
        made.seconds = made.motion->seconds;
    } else {
        // The name picks the movement, so it is the same everywhere. Names that no rule knows also get a pace of their own.
        const Rule* meaning = rule(meanings, figure, name);
        if (!meaning)
            Log::once(Log::Level::Warning, "no animation of that name, a made one plays: " + std::string(figure) + " " + std::string(name));
        static const std::vector<std::string> kAny{"attack", "cast", "strike", "leap"};
        // A rule without values still makes the name a known one: it draws from kAny, but without
        // a warning or a changed pace.
        const std::vector<std::string>& choice = meaning && !meaning->values.empty() ? meaning->values : kAny;
        made.motion = &motion(family, choice[seed % choice.size()]);
        made.seconds = made.motion->seconds;
        // With seed 42 the choice is 42 % 4 = 2, "strike"; 42 / 8 % 8 = 5 gives the factor 1.15,
        // so 0.6 seconds become 0.69.
        if (!meaning) made.seconds = clamp(made.seconds * (0.85f + float(seed / 8 % 8) * 0.06f), 0.4f, 1.2f);  // 85 to 127%, by other bits than the choice
    }
    // A rule can make an animation endless although its motion is meant to be played once.
    made.times = made.motion->endless || rule(endless, figure, name) ? 0 : 1;
    // Marks keep the order of the line, and a last event without a share is left out.
    if (const Rule* told = rule(events, figure, name))  // its values: EVENT SHARE EVENT SHARE...
        for (size_t i = 0; i + 1 < told->values.size(); i += 2)
            made.marks.push_back({numberIn(told->values[i + 1]), told->values[i]});
    return made;
}

// All figures have every animation, but an optional one only those that its rule names.
bool Motions::has(std::string_view figure, std::string_view animation) const {
    // The first rule that fits the animation decides. Figures are looked for among its values
    // here, not before a slash.
    for (const Rule& rule : optional)
        if (art::fits(animation, rule.names)) {
            for (const std::string& pattern : rule.values)
                if (art::fits(figure, pattern)) return true;
            return false;
        }
    return true;
}

}  // namespace figures
