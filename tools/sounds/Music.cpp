/*
 * Turns the scores below into Ogg files, one job for each row of kPieces. A job runs perform(),
 * which counts the bars, builds a Band with room for them, has it play section after section and
 * writes what finished() returns. play() gets notes from read() or chordNote() and passes them to
 * strike() or sing(); beats go straight to beatOf(). All three end in Band::add(), which fills two
 * stereo buffers: the direct sound and what the room echoes. One noise source serves the whole
 * piece, so a change in an early part alters the chance details of what follows.
 */
#include "Wave.h"
#include <stdexcept>

// The music, as scores. Tunes are written in numbered notation: 1 to 7 from the key's do, 0 a rest; ' and , an octave
// up and down; a note is a beat, _ half and = a quarter of one, . half as much again, - one beat more; ~ a run of the
// strings up to the note. Bars are parted by | and have four beats.
// Figures are chord notes (0 root, 1 third, 2 fifth, 3 the root above ...) and beats (X x o from strong to soft) in
// equal steps of a bar, where . is silence; their bars are used in turn, as long as the section lasts.

namespace {

// In this order: plucked; blown, bowed or sung (Xiao to Choir: see Band::play); struck, which play only beats.
enum Player { Guzheng, Pipa, Ruan, Xiao, Dizi, Erhu, Choir, BigDrum, SmallDrum, Wood, Cymbal, Gong };
// How the text of a part is read: Tune by read(), Figure by chordNote() against the chord of the
// bar, Beat as strokes for beatOf(). Beat goes with the struck players, the other two with the
// rest.
enum Kind { Tune, Figure, Beat };

// What one player does throughout a section. The same player may stand in several parts, as where
// two Choir parts hold different notes of the chord.
struct Part {
    Player player;
    Kind kind;
    float volume, side;                // side: -1 left .. 1 right
    int octave;                        // played so many octaves above what is written
    const char* text;                  // tune, figures or beats, as told above
};
// Its chords also set its length: "1 5" lasts two bars. Figures and beats are repeated or cut to
// fit, but a tune is played as written and must fill the same number of bars.
struct Section {
    const char* chords;                // the root of each bar, 1 to 7; M = a major third whatever the key says
    std::vector<Part> parts;
};
struct Piece {
    const char* name;
    // In half tones, 12 to the octave.
    int key;                           // of do, as pitchOf() takes it
    float tempo;                       // beats a minute
    bool loop;
    float room;                        // seconds of echo
    float loudness;                    // LUFS
    std::vector<Section> sections;
};

// Half tones above do for the digits 1 to 7. It is indexed with digit - '1', so 8 and 9 must not
// appear in a tune, nor as the root of a chord.
constexpr int kScale[] = {0, 2, 4, 5, 7, 9, 11};

std::vector<std::string> split(const std::string& text, char at) {
    // Begins with one empty part, so the result is never empty, and n separators give n + 1 parts.
    // play() relies on this when it divides by the number of figures. Two separators in a row give
    // an empty part.
    std::vector<std::string> parts{""};
    for (const char c : text) {
        if (c == at) parts.emplace_back();
        else parts.back() += c;
    }
    return parts;
}

// Start counts from the beginning of the section, not of the piece; strike() and sing() add the
// rest.
struct Note {
    float start, length;               // beats
    int key;
    bool run;                          // of the strings up to it
};

// Reads a tune into notes without the rests. at is the running time in beats, and the signs after
// a digit change length and key one by one. With key 62, "2'_" becomes key 76 (62 + 12 + 2) and
// half a beat; "3'." becomes 78 and one and a half.
std::vector<Note> read(const char* text, int key) {
    std::vector<Note> notes;
    float at = 0;
    int bar = 0;
    for (const std::string& part : split(text, '|')) {
        ++bar;
        for (const std::string& token : split(part, ' ')) {
            if (token.empty()) continue;
            if (token == "-") {
                // Lengthens the last note if it reaches up to here. After a rest it does not, and
                // the beat stays silent: in "6 0 0 -" the 6 keeps its one beat.
                if (!notes.empty() && notes.back().start + notes.back().length > at - 0.01f) notes.back().length += 1;
                at += 1;
                continue;
            }
            Note note{at, 1, key, token[0] == '~'};
            // run counts as 0 or 1 here, which steps over a leading ~ to the digit.
            const char digit = token[note.run];
            for (const char c : token) {
                if (c == '_') note.length /= 2;
                if (c == '=') note.length /= 4;
                if (c == '.') note.length *= 1.5f;
                if (c == '\'') note.key += 12;
                if (c == ',') note.key -= 12;
            }
            at += note.length;
            // A rest has moved the time on above, and that is all it does.
            if (digit == '0') continue;
            note.key += kScale[digit - '1'];
            notes.push_back(note);
        }
        // Measured from the beginning of the tune, so the message names the first bar that is
        // wrong. A | at the very end would open one more, empty bar and fail here, too. The small
        // margin is for rounding.
        if (std::abs(at - float(bar * 4)) > 0.01f) throw std::runtime_error(std::string("not four beats: ") + part);
    }
    return notes;
}

// index: as figures write it; key: of do.
int chordNote(const std::string& chord, int index, int key) {
    // Chord notes lie two steps of the scale apart, and past 7 the scale starts again an octave
    // higher. For chord 5 in key 62, the indices 0, 1 and 2 give 57, 61 and 64.
    const int root = chord[0] - '1', step = index % 3 * 2;
    int note = kScale[(root + step) % 7] + (root + step) / 7 * 12;
    // Four half tones above the root make a major third. In "3M" that is 8 instead of 7 above do;
    // root and fifth stay as they are.
    if (index % 3 == 1 && chord.back() == 'M') note = kScale[root] + 4;
    // Goes by the root, so the chord moves as a whole: 5, 6 and 7 go down to -5, -3 and -1, while
    // 1 to 4 stay at 0 to 5.
    if (kScale[root] > 5) note -= 12;  // all roots lie within one octave around do
    // Each three indices are an octave: 8 is the fifth, two octaves up.
    return key + note + index / 3 * 12;
}

// Plays one piece into buffers of fixed length. Call play() for each section in order, then
// finished() once, since that gives the buffers away.
class Band {
public:
    Band(const Piece& piece, float beats) : piece(piece), beat(60 / piece.tempo) {
        // A piece that ends gets three more seconds for its last notes to die away. A loop must be
        // exactly as long as its bars, or the beat would stumble at the seam.
        const size_t length = samples(beats * beat + (piece.loop ? 0 : 3));
        dry.left = dry.right = sent.left = sent.right = Wave(length);
        dry.loop = sent.loop = piece.loop;
    }

    // Goes through the parts one after the other, each over the whole section, and not bar by bar.
    // They meet in the buffers, so the order of parts matters for the noise they draw but not for
    // the time at which they sound.
    void play(const Section& section, float from, int bars) {  // from: beats since the piece began
        const std::vector<std::string> chords = split(section.chords, ' ');
        for (const Part& part : section.parts) {
            std::vector<Note> notes;
            if (part.kind == Tune) {
                notes = read(part.text, piece.key);
            } else {
                const std::vector<std::string> figures = split(part.text, '|');
                for (int bar = 0; bar < bars; ++bar) {
                    // Starts again with the first figure in each section. With two figures, bars
                    // 0, 2, 4 take the first and bars 1, 3, 5 the second.
                    const std::string& figure = figures[size_t(bar) % figures.size()];
                    // The number of signs sets the pace, for each bar by itself: "0232" moves in
                    // beats, sixteen signs in quarters of a beat, and a single sign lasts the
                    // whole bar.
                    const float step = 4 / float(figure.size());
                    for (size_t i = 0; i < figure.size(); ++i) {
                        const float start = float(bar * 4) + float(i) * step;
                        if (figure[i] == '.') continue;
                        // Strokes are sounded at once and leave notes empty. They take no heed of
                        // chord or octave.
                        if (part.kind == Beat) beatOf(part, (from + start) * beat, figure[i]);
                        else notes.push_back({start, step, chordNote(chords[size_t(bar)], figure[i] - '0', piece.key), false});
                    }
                }
            }
            for (Note& note : notes) note.key += part.octave * 12;
            // Compares places in the enum, so a new blown, bowed or sung player has to stand
            // between Xiao and Choir.
            if (part.player >= Xiao && part.player <= Choir) sing(part, from, notes);
            else if (part.kind != Beat) strike(part, from, notes);
        }
    }

    Stereo finished() {
        // The echo goes in first, so that overtones and loudness are reckoned from the full sound.
        addRoom(dry, sent, piece.room);
        for (Wave* side : {&dry.left, &dry.right}) *side = withOvertones(std::move(*side), piece.loop);
        // Back from decibels to power, because decibels of two sides cannot be added. Two sides of
        // -27 each make about -24. The window is the whole length, so this is an average over the
        // piece, whereas effects are measured by their loudest 0.4 s.
        const auto power = [](const Wave& side) { return std::pow(10.f, loudness(side, float(side.size()) / kRate) / 10); };
        const float now = 10 * std::log10(power(dry.left) + power(dry.right));
        // One factor for both sides, which keeps the balance between left and right.
        const float scale = std::pow(10.f, (piece.loudness - now) / 20);
        for (Wave* side : {&dry.left, &dry.right})
            for (float& x : *side) x = bent(x * scale, 0.5f);
        // Moves the buffers out instead of copying minutes of sound. The Band cannot play on after
        // this.
        return std::move(dry);
    }

private:
    // at: seconds since the piece began; echo: how much of it the room hears.
    void add(const Part& part, float at, const Wave& wave, float volume, float echo) {
        dry.add(at, wave, volume * part.volume, part.side);
        // The echo stands nearer to the middle than its source: a side of 0.4 becomes 0.24.
        sent.add(at, wave, volume * part.volume * echo, part.side * 0.6f);
    }

    // For plucked strings: each note is a sound of its own, placed by its time in the piece.
    void strike(const Part& part, float from, const std::vector<Note>& notes) {
        const Strings& strings = part.player == Guzheng ? kGuzheng : part.player == Pipa ? kPipa : kRuan;
        for (const Note& note : notes) {
            const float at = (from + note.start) * beat, length = note.length * beat;
            // The first beat of a bar is strongest, other full beats come next, and what lies
            // between is weakest: 0.8, 0.704 and 0.608 before chance. Comparing with == works
            // because halves, quarters and their sums are exact in a float.
            const float accent = std::fmod(note.start, 4.f) == 0 ? 1 : std::fmod(note.start, 1.f) == 0 ? 0.88f : 0.76f;
            const float strength = noise.around(0.8f * accent, 0.07f);
            // Seven quick notes lead up to the note, the farthest lowest and faintest. The seventh
            // starts 0.315 s early with strength 0.25, so the run reaches into the bar before. In
            // key 62 a run to 71 climbs through 54, 57, 59, 62, 64, 66 and 69.
            if (note.run)
                for (int i = 1; i <= 7; ++i)
                    add(part, at - 0.045f * float(i), pluck(strings, pitchOf(below(note.key, i)), 0.6f - 0.05f * float(i), 0.3f, 0, noise), 0.7f, 0.5f);
            if (part.player == Pipa && part.kind == Tune && note.length >= 1) {
                // Long notes are kept up by rolling fingers.
                const int strokes = std::max(1, int(std::lround(length * 12)));
                // About twelve strokes a second: at 126 beats a minute, one beat lasts 0.476 s and
                // gets six. The first keeps the accent, and the others are softer and uneven. Each
                // is held 0.1 s into the next, so no gaps are heard.
                for (int i = 0; i < strokes; ++i)
                    add(part, at + length * float(i) / float(strokes),
                        pluck(strings, pitchOf(note.key), i ? noise.around(0.42f, 0.15f) : strength, length / float(strokes) + 0.1f, 0, noise), 1, 0.35f);
                continue;
            }
            // Long notes of a Guzheng tune are bent at times, as chance has it. The draw stands
            // last, so notes that fail the other tests use up no noise.
            const bool pressed = part.player == Guzheng && part.kind == Tune && note.length >= 1.5f && noise() > -0.2f;
            // A few milliseconds early or late, as by hand; the first note of a piece must not
            // slip before its beginning. Strings are held longer than written and ring into the
            // next note.
            add(part, std::max(0.f, at + noise() * 0.006f), pluck(strings, pitchOf(note.key), strength, length * 1.3f + 0.15f, pressed ? 2 : 0, noise), 1,
                part.player == Ruan ? 0.15f : 0.45f);
        }
    }

    // Unlike strike(), makes one sound of all the notes, so that line() can carry the tone from
    // one to the next. Times in it count from the section's start, and the whole is then placed at
    // from.
    void sing(const Part& part, float from, const std::vector<Note>& notes) {
        const Breath& breath = part.player == Xiao ? kXiao : part.player == Dizi ? kDizi : part.player == Erhu ? kErhu : kChoir;
        std::vector<Pitch> pitches;
        for (const Note& note : notes)
            pitches.push_back({note.start * beat, note.length * beat, pitchOf(note.key), noise.around(0.85f, 0.06f)});
        // A note of one bar lasts 4.8 beats, so a chord is still fading when the next one comes.
        if (part.player == Choir)      // held tones run into one another
            for (Pitch& pitch : pitches) pitch.length *= 1.2f;
        add(part, from * beat, line(breath, pitches, noise), 1, 0.6f);
    }

    void beatOf(const Part& part, float at, char force) {
        // X is full strength, x two thirds; o, like any other sign that gets here, is 0.4.
        const float strength = noise.around(force == 'X' ? 1 : force == 'x' ? 0.66f : 0.4f, 0.06f);
        at = std::max(0.f, at + noise() * 0.004f);
        switch (part.player) {
            case BigDrum: return add(part, at, bigDrum(66, strength, noise), 1, 0.25f);
            case SmallDrum: return add(part, at, bigDrum(158, strength, noise), 0.7f, 0.3f);
            case Wood: return add(part, at, woodBlock(noise.around(880, 0.01f), strength), 0.6f, 0.3f);
            case Cymbal: return add(part, at, cymbal(1.6f, strength, noise), 0.6f, 0.3f);
            // gong() takes no strength, so the force of the stroke goes into the volume.
            case Gong: return add(part, at, gong(88, 4), strength * 0.8f, 0.3f);
            default: return;
        }
    }

    // So many steps below in the scale of five.
    int below(int key, int steps) const {
        while (steps > 0) {
            --key;
            // The remainder of a negative number is negative in C++, hence the + 12: key 59 under
            // do 62 gives -3 and so 9, the sixth note.
            const int tone = ((key - piece.key) % 12 + 12) % 12;
            if (tone == 0 || tone == 2 || tone == 4 || tone == 7 || tone == 9) --steps;
        }
        return key;
    }

    // Only referred to, so the piece has to outlive the Band; kPieces lasts as long as the
    // program.
    const Piece& piece;
    const float beat;                  // seconds
    // A fixed seed: the same score gives the same chance details each time.
    Noise noise{7};
    Stereo dry, sent;                  // what is heard directly, and what the room echoes
};

// ---- The scores

// A quiet evening on the mountain.
constexpr const char* kEvening =
    "3'. 2'_ 1' 6 | 5 - 6_ 1'_ 2' | 3'. 5'_ 3' 2' | 1' - - 0_ 6_ |"
    "1'. 2'_ 3' 5' | 2' - 3'_ 2'_ 1' | 6 1'_ 2'_ 1' 6 | 5 - - -";
// The first five bars are those of kEvening. The rest leads home to 1', where kEvening stops on 5
// and asks for more.
constexpr const char* kEveningEnd =
    "3'. 2'_ 1' 6 | 5 - 6_ 1'_ 2' | 3'. 5'_ 3' 2' | 1' - - 0_ 6_ |"
    "1'. 2'_ 3' 5' | 6'. 5'_ 3' 2' | 2' 1'_ 2'_ 3' 2' | 1' - - -";
// The first and fifth bars open with a run, which needs some music before it, so this tune does
// not suit the start of a piece.
constexpr const char* kStream =
    "~6_ 1'_ 3'_ 6'_ 5' 3' | 2'_ 3'_ 5' 3' - | 3'_ 2'_ 1' 2'_ 1'_ 6 | 5 - - 0 |"
    "~6_ 1'_ 2'_ 3'_ 5' 6' | 5'. 3'_ 2' 3' | 2'_ 3'_ 2'_ 1'_ 6 1' | 2' - - -";

// The march against the horde.
constexpr const char* kMarch =
    "6 6_ 1'_ 2' 3' | 6'. 5'_ 3' - | 2' 2'_ 3'_ 5' 3'_ 2'_ | 3' - - 0_ 2'_ |"
    "1'. 2'_ 1' 6 | 5 5_ 6_ 1' 2' | 3' 2'_ 1'_ 2' 3'_ 2'_ | 6 - - -";
// Four = fill one beat, so a bar such as the first packs eleven notes into four beats. Bars five
// and six repeat the first two.
constexpr const char* kBlades =
    "6= 1'= 2'= 3'= 6'_ 3'_ 5'= 3'= 2'= 1'= 2' | 5= 6= 1'= 2'= 5'_ 2'_ 3'= 2'= 1'= 6= 1' |"
    "6= 1'= 2'= 1'= 3'_ 1'_ 2'= 1'= 6= 5= 6 | 5_ 6_ 1'_ 2'_ 3' - |"
    "6= 1'= 2'= 3'= 6'_ 3'_ 5'= 3'= 2'= 1'= 2' | 5= 6= 1'= 2'= 5'_ 2'_ 3'= 2'= 1'= 6= 1' |"
    "6'_ 5'_ 3'_ 5'_ 3'_ 2'_ 1'_ 2'_ | 3' - 2'_ 3'_ 5'_ 3'_";
constexpr const char* kSky =
    "6' - 5'_ 6'_ 3' | 5' - 3'_ 5'_ 2' | 3' 5'_ 3'_ 2' 1' | 6 - - 0 |"
    "1' - 2'_ 3'_ 5' | 3'. 2'_ 3' 5' | 6' 5'_ 3'_ 5'_ 3'_ 2'_ 1'_ | 2' - - -";

constexpr const char* kBreath =
    "6' - - 5'_ 3'_ | 5' - 3' - | 1'' - 6'_ 5'_ 3' | 5' - - - |"
    "6'_ 5'_ 3' 2' 3' | 1' - 6 - | 1' - 2'_ 3'_ 5' | 3' - - 0";

// The great demon.
constexpr const char* kDemon =
    "6 0_ 6_ 1'_ 2'_ 3' | 2'. 3'_ 2'_ 1'_ 6 | 1' 0_ 1'_ 2'_ 3'_ 5' | 3' - - - |"
    "6' 0_ 6'_ 5'_ 3'_ 5' | 5'. 3'_ 2'_ 3'_ 2' | 1'_ 2'_ 3'_ 2'_ 1'_ 6_ 1' | 3' - - -";
// kBlades with other fourth and eighth bars. Those are played over 3M, whose third lies half a
// tone above 5, so they do without the 5; the fourth bar takes 6 and 7 instead. kDemon and kEye
// likewise hold a plain 3' over that chord.
constexpr const char* kClaws =
    "6= 1'= 2'= 3'= 6'_ 3'_ 5'= 3'= 2'= 1'= 2' | 5= 6= 1'= 2'= 5'_ 2'_ 3'= 2'= 1'= 6= 1' |"
    "6= 1'= 2'= 1'= 3'_ 1'_ 2'= 1'= 6= 5= 6 | 6_ 7_ 1'_ 2'_ 3' - |"
    "6= 1'= 2'= 3'= 6'_ 3'_ 5'= 3'= 2'= 1'= 2' | 5= 6= 1'= 2'= 5'_ 2'_ 3'= 2'= 1'= 6= 1' |"
    "6'_ 5'_ 3'_ 5'_ 3'_ 2'_ 1'_ 2'_ | 3' - 3' -";
constexpr const char* kEye =            // of the storm
    "6' - 5'_ 6'_ 1'' | 5' - 3' - | 2'_ 3'_ 5' 3'_ 2'_ 5 | 6 - - 0 |"
    "1' - 2'_ 1'_ 6 | 3' - 5' - | 6' 5'_ 3'_ 2' - | 3' - - -";
constexpr const char* kVictory =
    "6'. 5'_ 6' 1'' | 5' - 3'_ 5'_ 2' | 3'. 5'_ 3'_ 2'_ 1' | 6 - 1'_ 2'_ 3' |"
    "6' 6'_ 5'_ 6' 1'' | 2'' - 1''_ 6'_ 5' | 6' 5'_ 3'_ 5'_ 3'_ 2' | 6 - - -";

// The herb valley: a walk, and a rest under the old tree. Both go with the same strings.
constexpr const char* kHerbPath =
    "1'_ 2'_ 3' 5' 3' | 6' 5'_ 3'_ 5' - | 6 1'_ 2'_ 1' 6 | 5 - - 0_ 5_ |"
    "5'_ 3'_ 2' 3' 5' | 6'. 5'_ 3' 1' | 2' 3'_ 2'_ 1'_ 6_ 1' | 2' - - - |"
    "6'. 5'_ 6' 1'' | 5' 3'_ 2'_ 3' - | 5'_ 6'_ 5'_ 3'_ 2' 3' | 1' - 6 - |"
    "6_ 1'_ 2' 3' 1' | 2'. 3'_ 5' 3' | 2'_ 3'_ 2'_ 1'_ 6 2' | 1' - - -";
constexpr const char* kOldTree =
    "5 - 6 1' | 3' - - 2' | 1' - 6 - | 5 - - - | 3 - 5 6 | 1' - - 6 | 2' - 1' 6 | 5 - - - |"
    "6 - 1' - | 2' - 3' 2' | 3' - 5' 3' | 1' - - - | 6 - 1' 2' | 2' - - 5 | 6 - 1' 2' | 1' - - -";
// Sixteen bars, like kBrookChords and the four tunes of the valley. They are shared by three
// pieces, so a bar more or less here has to be matched in the tunes.
constexpr const char* kValleyChords = "1 6 4 5 3 6 2 5 4 5 3 6 4 5 6 1";
// Between them: over the stones of a brook, or beside it.
constexpr const char* kStones =
    "3' 5'_ 6'_ 5' 3' | 5'. 3'_ 2' 3' | 1'_ 2'_ 1' 6 1' | 3' - - 0_ 5'_ |"
    "6'. 5'_ 6' 5'_ 3'_ | 5' 2'_ 3'_ 5' - | 3'_ 5'_ 3' 2'_ 3'_ 5 | 6 - - 0 |"
    "6 1' 3' 6' | 5'_ 6'_ 5' 3' - | 6'. 5'_ 3'_ 2'_ 1' | 5' - 3' - |"
    "1' 6_ 1'_ 2' 1' | 2'. 3'_ 2' 6 | 5_ 6_ 1'_ 2'_ 3' 2' | 2' - - -";
// Slow notes, so that it can sound over the same chords as kStones: bgm_valley plays kBrookChords
// while the other two pieces bring in one tune each.
constexpr const char* kStillWater =
    "6 - 1' 3' | 5' - 3' - | 1' - 6 - | 5 - - - | 6 - 2' 3' | 2' - - 5 | 3' - 5 - | 6 - - - |"
    "3' - 6' - | 5' - 3' 5' | 6' - 1' - | 3' - - - | 1' - 2' 1' | 6 - 2' - | 5 - 6 1' | 2' - - -";
constexpr const char* kBrookChords = "6 3 4 1 2 5 3 6 6 3 4 1 4 2 5 5";

// The cave: a spring morning, bamboo and running water.
constexpr const char* kSpring =
    "5'_ 6'_ 5' 3' - | 2'_ 3'_ 5' 2' 1' | 6 1'_ 2'_ 3' 5' | 2' - - - |"
    "3'_ 5'_ 6' 5' 3' | 2'. 3'_ 1' 6 | 5 6_ 1'_ 2' 3'_ 2'_ | 1' - - -";
constexpr const char* kBrook =
    "3'_ 5'_ 6' 1'' 6' | 5'. 3'_ 5' - | 6'_ 5'_ 3' 2' 3' | 5' - - 0 |"
    "1''_ 6'_ 5' 6' 3' | 2'_ 3'_ 5' 3'_ 2'_ 1' | 6 1' 2'_ 1'_ 6 | 5 - - -";

// The stories: partings, and what is remembered of them.
constexpr const char* kParting =
    "6 - 1' 2' | 3' - - 2'_ 1'_ | 2'. 1'_ 6 5 | 6 - - - |"
    "3' - 5' 3' | 2'_ 3'_ 2'_ 1'_ 2' - | 1'. 6_ 5 3 | 6 - - -";
constexpr const char* kMemory =
    "3'_ 5'_ 6' - 5'_ 3'_ | 5' - - 0 | 6'_ 5'_ 3' 2'_ 3'_ 5' | 3' - - - |"
    "1'_ 2'_ 3' - 2'_ 1'_ | 2' - 6 - | 1'_ 2'_ 1'_ 6_ 5 6_ 1'_ | 6 - - -";

// Underground and in the tower: nobody knows what waits behind the next door.
constexpr const char* kHollow =
    "6 - - 1'_ 2'_ | 3' - - - | 2'_ 1'_ 6 - - | 0 0 5 6 | 1' - - 2'_ 1'_ | 6 - 3 - | 5_ 6_ 1' 6 - | 6 - - 0";
constexpr const char* kLantern =
    "6_ 0_ 6_ 1'_ 0_ 2'_ 3' | 2'_ 1'_ 6 0 0 | 3_ 0_ 5_ 6_ 0_ 1'_ 2' | 3' - 0 0 |"
    "6'_ 0_ 5'_ 3'_ 0_ 2'_ 3' | 5'_ 3'_ 2' 0 0 | 1'_ 0_ 2'_ 1'_ 0_ 6_ 5 | 6 - - -";

// One stroke at the start, then seven silent bars. It is used in sections of eight bars and would
// strike again in a ninth.
constexpr const char* kOnce = "X|.|.|.|.|.|.|.";

// In each row: name, key, tempo, loop, seconds of echo, loudness, sections. A section gives its
// chords and then its parts: player, kind, volume, side, octave, text. The sections follow one
// another without a gap, and in a loop the last leads back to the first. Mistakes in a tune's
// beats show up when its job runs, not when this is compiled.
const Piece kPieces[] = {
    {"bgm_home", 62, 72, true, 2.6f, -24,
     {{"1 5",
       {{Guzheng, Figure, 0.8f, -0.25f, 0, "02345678|76543.2."},
        {Choir, Figure, 0.16f, 0.3f, 0, "2"}}},
      {"4 5 3 6 4 5 6 1",
       {{Xiao, Tune, 0.62f, 0.15f, 0, kEvening},
        {Guzheng, Figure, 0.62f, -0.3f, 0, "02345432|0.345.3."},
        {Ruan, Figure, 0.5f, 0, -1, "0...2..."},
        {Choir, Figure, 0.13f, 0.35f, 0, "1"}}},
      {"6 3 4 1 4 3 2 5",
       {{Guzheng, Tune, 1.2f, -0.15f, 0, kStream},
        {Xiao, Tune, 0.3f, 0.3f, 0, "0 - - - | 0 - 5 - | 6 - - - | 5 - 3 - | 1' - - - | 5 - 3 - | 6 - - - | 5 - - -"},
        {Guzheng, Figure, 0.5f, 0.3f, 0, "0.2.3.2."},
        {Ruan, Figure, 0.55f, 0, -1, "0...2.0."},
        {SmallDrum, Beat, 0.16f, 0.2f, 0, "o.....o.|o..o..o."}}},
      {"4 5 3 6 4 5 5 1",
       {{Xiao, Tune, 0.62f, 0.15f, 0, kEveningEnd},
        {Guzheng, Figure, 0.62f, -0.3f, 0, "02345432|02343.2."},
        {Ruan, Figure, 0.55f, 0, -1, "0...2..."},
        {SmallDrum, Beat, 0.14f, 0.2f, 0, "o.....o."},
        {Choir, Figure, 0.15f, 0.35f, 0, "1"},
        {Choir, Figure, 0.12f, -0.35f, 0, "2"}}}}},

    {"bgm_cave", 55, 70, true, 2.4f, -24,
     {{"1 5 6 5 1 4 5 1",
       {{Dizi, Tune, 0.36f, 0.2f, 1, kSpring},
        {Guzheng, Figure, 0.6f, -0.3f, 1, "02345432|02343.2."},
        {Ruan, Figure, 0.5f, 0.1f, 0, "0...2..."},
        {Wood, Beat, 0.12f, 0.45f, 0, "..............x.|..............xo"}}},
      {"6 1 6 5 4 1 2 5",
       {{Guzheng, Tune, 1, -0.15f, 1, kBrook},
        {Ruan, Figure, 0.6f, 0.2f, 0, "0.2.3.2."},
        {Choir, Figure, 0.13f, 0.35f, 1, "1"}}},
      {"1 5 6 5 1 4 5 1",
       {{Xiao, Tune, 0.55f, 0.1f, 1, kSpring},
        {Guzheng, Figure, 0.55f, -0.35f, 1, "0.2.3.4."},
        {Ruan, Figure, 0.5f, 0.1f, 0, "0...2.0."},
        {Choir, Figure, 0.13f, 0.35f, 1, "1"}}},
      {"4 5 1 6 4 5 1 1",
       {{Guzheng, Figure, 0.75f, -0.2f, 1, "02345678|76543.2.|0.234.5.|5.4.3.2."},
        {Ruan, Figure, 0.5f, 0.15f, 0, "0......."},
        {Wood, Beat, 0.12f, 0.45f, 0, "..............x.|..............xo"},
        {Choir, Figure, 0.14f, 0.3f, 1, "2"}}}}},

    {"bgm_story", 62, 60, true, 3, -24,
     {{"6 3 5 6 1 5 4 6",
       {{Xiao, Tune, 0.6f, 0.1f, 0, kParting},
        {Guzheng, Figure, 0.6f, -0.3f, 0, "0.2.3.4.|5.4.3.2."},
        {Choir, Figure, 0.14f, 0.35f, 0, "1"}}},
      {"4 1 6 3 1 5 4 6",
       {{Erhu, Tune, 0.3f, 0.15f, 0, kMemory},
        {Guzheng, Figure, 0.6f, -0.3f, 0, "02345432"},
        {Ruan, Figure, 0.5f, 0, -1, "0...2..."},
        {Choir, Figure, 0.14f, -0.35f, 0, "2"}}},
      {"6 3 5 6 1 5 4 6",
       {{Guzheng, Tune, 1, -0.1f, 0, kParting},
        {Ruan, Figure, 0.5f, 0.2f, -1, "0...2.3."},
        {Choir, Figure, 0.16f, 0.35f, 0, "1"}}}}},

    {"bgm_dungeon", 62, 92, true, 3, -21.5f,
     {{"6 6 4 5",
       {{Ruan, Figure, 0.8f, 0.1f, -1, "0..0..0."},
        {Choir, Figure, 0.22f, -0.2f, -1, "2"},
        {BigDrum, Beat, 0.5f, 0, 0, "X.......|......o."},
        {Gong, Beat, 0.35f, 0, 0, "X|.|.|."}}},
      {"6 6 4 5 4 6 5 6",
       {{Xiao, Tune, 0.55f, 0.15f, 0, kHollow},
        {Ruan, Figure, 0.8f, 0.1f, -1, "0..0..0."},
        {Choir, Figure, 0.2f, -0.3f, -1, "2"},
        {BigDrum, Beat, 0.55f, 0, 0, "X.....o.|X......."},
        {Wood, Beat, 0.2f, 0.4f, 0, "....o..o"}}},
      {"6 4 1 3 6 5 4 6",
       {{Pipa, Tune, 0.8f, -0.15f, 0, kLantern},
        {Ruan, Figure, 0.85f, 0.1f, -1, "0..00.0."},
        {BigDrum, Beat, 0.65f, 0, 0, "X..x..X.|X..x..xx"},
        {Wood, Beat, 0.22f, 0.4f, 0, "..o...o."}}},
      {"6 6 4 5 4 6 5 6",
       {{Erhu, Tune, 0.26f, 0.2f, 0, kHollow},
        {Pipa, Figure, 0.4f, -0.3f, 0, "0.2.3.2."},
        {Ruan, Figure, 0.85f, 0.1f, -1, "0..00.0."},
        {Choir, Figure, 0.18f, 0.3f, 0, "1"},
        {BigDrum, Beat, 0.65f, 0, 0, "X..x..X.|X..x..xx"},
        {SmallDrum, Beat, 0.25f, -0.3f, 0, "....x...|....x.oo"}}},
      {"6 4 1 3 6 5 4 6",
       {{Guzheng, Tune, 0.9f, -0.1f, 0, kLantern},
        {Ruan, Figure, 0.7f, 0.1f, -1, "0..0..0."},
        {Choir, Figure, 0.2f, 0.3f, -1, "2"},
        {BigDrum, Beat, 0.5f, 0, 0, "X.......|......o."}}}}},

    // The valley's three pieces sound together: they have one key, one tempo and as many bars.
    {"bgm_valley", 62, 92, true, 2.2f, -24.5f,
     {{kValleyChords,
       {{Guzheng, Figure, 0.7f, -0.3f, 0, "02345432|02343.2."},
        {Ruan, Figure, 0.6f, 0.1f, -1, "0...2.0."},
        {Choir, Figure, 0.12f, 0.35f, 0, "1"}}},
      {kBrookChords,
       {{Guzheng, Figure, 0.75f, -0.3f, 0, "0.2.3.4.|5.4.3.2."},
        {Ruan, Figure, 0.7f, 0.1f, -1, "0..2..3."},
        {Choir, Figure, 0.16f, 0.35f, 0, "2"}}},
      {kValleyChords,
       {{Guzheng, Figure, 0.7f, -0.3f, 0, "02345678|76543.2."},
        {Ruan, Figure, 0.65f, 0.1f, -1, "0.2.3.2."},
        {Choir, Figure, 0.13f, 0.35f, 0, "1"}}}}},
    {"bgm_valley_way", 62, 92, true, 1.6f, -24.5f,
     {{kValleyChords,
       {{Dizi, Tune, 0.42f, 0.15f, 0, kHerbPath},
        {SmallDrum, Beat, 0.2f, -0.2f, 0, "x..o..x.|x..o..oo"},
        {Wood, Beat, 0.2f, 0.4f, 0, "..o...o."}}},
      {kBrookChords,
       {{Guzheng, Tune, 0.85f, 0.1f, 0, kStones},
        {SmallDrum, Beat, 0.16f, -0.2f, 0, "x.......|x.....o."}}},
      {kValleyChords,
       {{Pipa, Tune, 0.7f, 0.2f, 0, kHerbPath},
        {Dizi, Tune, 0.24f, -0.15f, 0, kOldTree},
        {SmallDrum, Beat, 0.22f, -0.2f, 0, "x..o..x.|x..o.xoo"},
        {Wood, Beat, 0.22f, 0.4f, 0, "..o...o."}}}}},
    {"bgm_valley_rest", 62, 92, true, 3, -24.5f,
     {{kValleyChords,
       {{Xiao, Tune, 0.62f, 0.15f, 0, kOldTree},
        {Choir, Figure, 0.14f, -0.35f, 0, "2"}}},
      {kBrookChords,
       {{Erhu, Tune, 0.62f, 0.1f, 0, kStillWater},
        {Choir, Figure, 0.14f, -0.35f, 0, "1"}}},
      {kValleyChords,
       {{Xiao, Tune, 0.6f, 0.15f, 0, kOldTree},
        {Guzheng, Tune, 0.5f, -0.2f, 0, kOldTree},
        {Choir, Figure, 0.14f, -0.35f, 0, "2"}}}}},

    {"bgm_fight_1", 62, 126, true, 1.3f, -21.5f,
     {{"6 6 6 6",
       {{BigDrum, Beat, 0.9f, 0, 0, "X..x..X...x.x...|X..x..X...x.xxxx"},
        {Pipa, Figure, 0.4f, -0.3f, 0, "0.0.2.0.3.2.0.2."},
        {Ruan, Figure, 0.8f, 0.1f, -1, "0.00.0.0"},
        {Gong, Beat, 0.5f, 0, 0, "X|.|.|."}}},
      {"6 4 5 6 4 1 5 6",
       {{Pipa, Tune, 0.85f, -0.15f, 0, kMarch},
        {BigDrum, Beat, 0.85f, 0, 0, "X..x..X...x.x...|X..x..X...X.x.x."},
        {Wood, Beat, 0.3f, 0.4f, 0, "..o...o...o...o."},
        {Guzheng, Figure, 0.38f, 0.35f, 0, "0232"},
        {Ruan, Figure, 0.85f, 0.1f, -1, "0.00.0.0"},
        {Cymbal, Beat, 0.4f, 0.2f, 0, kOnce}}},
      {"6 4 5 6 4 1 5 6",
       {{Dizi, Tune, 0.42f, 0.15f, 0, kMarch},
        {Pipa, Tune, 0.6f, -0.25f, 0, kMarch},
        {BigDrum, Beat, 0.9f, 0, 0, "X..x..X...x.x...|X..x..X...X.x.x."},
        {SmallDrum, Beat, 0.35f, -0.3f, 0, "....x.......x.oo"},
        {Wood, Beat, 0.3f, 0.4f, 0, "o.o.o.o.o.o.o.o."},
        {Choir, Figure, 0.2f, 0.2f, 0, "1"},
        {Ruan, Figure, 0.85f, 0.1f, -1, "0.00.0.0"},
        {Cymbal, Beat, 0.4f, 0.2f, 0, kOnce}}},
      {"6 3 4 1 6 4 5 3",
       {{Xiao, Tune, 0.6f, 0.15f, 0, kBreath},
        {Guzheng, Figure, 0.5f, -0.3f, 0, "02345432"},
        {BigDrum, Beat, 0.55f, 0, 0, "X.......x...x..."},
        {Ruan, Figure, 0.7f, 0.1f, -1, "0..0..0."}}},
      {"6 5 4 3 6 5 4 5",
       {{Pipa, Tune, 0.9f, -0.1f, 0, kBlades},
        {Erhu, Figure, 0.14f, 0.35f, 0, "2"},
        {BigDrum, Beat, 0.8f, 0, 0, "X.....X...X.....|X.....X...X.x.x."},
        {SmallDrum, Beat, 0.35f, -0.3f, 0, "x.oox.oox.oox.oo"},
        {Ruan, Figure, 0.9f, 0.1f, -1, "0.000.00"},
        {Cymbal, Beat, 0.4f, 0.2f, 0, kOnce}}},
      {"4 5 3 6 4 5 3 5",
       {{Dizi, Tune, 0.46f, 0.1f, 0, kSky},
        {Guzheng, Figure, 0.55f, -0.3f, 0, "0234543202345432"},
        {Choir, Figure, 0.2f, 0.3f, 0, "1"},
        {Choir, Figure, 0.18f, -0.3f, 0, "2"},
        {BigDrum, Beat, 0.8f, 0, 0, "X.......x.......|X.......x...x...|X.......x.......|X...x...x.x.xxxx"},
        {Ruan, Figure, 0.8f, 0.1f, -1, "0...0.2."}}}}},

    // A boss comes: played once, then bgm_fight_3 follows.
    {"bgm_fight_2", 62, 132, false, 1.8f, -20,
     {{"6 6 6 3M",
       {{Gong, Beat, 0.8f, 0, 0, "X|.|X|."},
        {BigDrum, Beat, 0.95f, 0, 0, "X.......X.......|X...x...X...x...|X.x.x.x.X.x.x.x.|xxxxxxxxXXXXXXXX"},
        {Choir, Figure, 0.26f, -0.2f, -1, "0"},
        {Choir, Figure, 0.22f, 0.2f, 0, "2"},
        {Ruan, Figure, 0.8f, 0, -1, "0000"}}},
      {"6 5 4 3M 6 5 4 3M",
       {{Erhu, Tune, 0.4f, 0.1f, 0, kDemon},
        {Pipa, Figure, 0.42f, -0.35f, 0, "0.2.3.2.0.2.3.2."},
        {BigDrum, Beat, 0.95f, 0, 0, "X..X..X...x.x...|X..X..X...x.x.x."},
        {Ruan, Figure, 0.9f, 0.1f, -1, "00.00.00"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}},
      {"6 5 4 3M 6 5 4 3M",
       {{Erhu, Tune, 0.36f, 0.2f, 0, kDemon},
        {Dizi, Tune, 0.3f, -0.2f, 0, kDemon},
        {Pipa, Figure, 0.45f, -0.35f, 0, "0.2.3.2.0.2.3.2."},
        {Choir, Figure, 0.24f, 0.3f, 0, "1"},
        {BigDrum, Beat, 1, 0, 0, "X..X..X...x.x...|X..X..X...X.xxxx"},
        {SmallDrum, Beat, 0.4f, -0.3f, 0, "....X.......X.oo"},
        {Ruan, Figure, 0.9f, 0.1f, -1, "00.00.00"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, "X|.|.|."}}},
      {"6 5 4 3M 6 5 4 3M",
       {{Pipa, Tune, 0.95f, -0.1f, 0, kClaws},
        {Erhu, Figure, 0.2f, 0.3f, 0, "2"},
        {Choir, Figure, 0.24f, -0.3f, -1, "0"},
        {BigDrum, Beat, 1, 0, 0, "X..X..X...x.x...|X..X..X...X.xxxx"},
        {SmallDrum, Beat, 0.4f, -0.3f, 0, "x.oox.oox.oox.oo"},
        {Ruan, Figure, 0.95f, 0.1f, -1, "00000000"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, "X|.|.|."}}},
      {"6 4 3M 6",
       {{Erhu, Tune, 0.42f, 0.15f, 0, "6' - 5'_ 6'_ 3' | 1' - 2'_ 3'_ 5' | 3' - 3' - | 6 0 0 -"},
        {Pipa, Tune, 0.7f, -0.2f, 0, "6' - 5'_ 6'_ 3' | 1' - 2'_ 3'_ 5' | 3' - 3' - | ~6 0 0 -"},
        {BigDrum, Beat, 1, 0, 0, "X...X...X.x.x.x.|X...X...X.x.x.x.|XxxxXxxxXxxxXXXX|X..............."},
        {Ruan, Figure, 0.95f, 0.1f, -1, "00000000|00000000|00000000|0......."},
        {Gong, Beat, 0.8f, 0, 0, ".|.|.|X"},
        {Cymbal, Beat, 0.6f, 0.2f, 0, "X|.|X|X"}}}}},

    {"bgm_fight_3", 62, 138, true, 1.4f, -20.5f,
     {{"6 5 4 3M 6 5 4 3M",
       {{Erhu, Tune, 0.36f, 0.2f, 0, kDemon},
        {Pipa, Tune, 0.65f, -0.2f, 0, kDemon},
        {BigDrum, Beat, 1, 0, 0, "X..X..X...x.x...|X..X..X...X.x.x."},
        {SmallDrum, Beat, 0.4f, -0.3f, 0, "....X.......X.oo"},
        {Ruan, Figure, 0.95f, 0.1f, -1, "00.00.00"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}},
      {"4 5 3 6 4 5 6 6",
       {{Dizi, Tune, 0.4f, 0.1f, 0, kVictory},
        {Guzheng, Figure, 0.5f, -0.3f, 0, "0234543202345432"},
        {Choir, Figure, 0.24f, 0.3f, 0, "1"},
        {Choir, Figure, 0.2f, -0.3f, 0, "2"},
        {BigDrum, Beat, 0.95f, 0, 0, "X..x..X...x.x...|X..x..X...X.x.x."},
        {SmallDrum, Beat, 0.35f, -0.3f, 0, "....x.......x.oo"},
        {Ruan, Figure, 0.9f, 0.1f, -1, "0.00.0.0"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}},
      {"6 5 4 3M 6 5 4 3M",
       {{Pipa, Tune, 0.95f, -0.1f, 0, kClaws},
        {Erhu, Figure, 0.2f, 0.3f, 0, "2"},
        {BigDrum, Beat, 0.95f, 0, 0, "X.....X...X.....|X.....X...X.x.x."},
        {SmallDrum, Beat, 0.4f, -0.3f, 0, "x.oox.oox.oox.oo"},
        {Ruan, Figure, 0.95f, 0.1f, -1, "0.000.00"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}},
      {"4 1 5 6 4 1 2 3M",
       {{Erhu, Tune, 0.4f, 0.1f, 0, kEye},
        {Guzheng, Figure, 0.55f, -0.3f, 0, "02345432|0.345.3."},
        {Choir, Figure, 0.2f, 0.3f, 0, "1"},
        {Ruan, Figure, 0.7f, 0, -1, "0..."},
        {Gong, Beat, 0.5f, 0, 0, kOnce},
        {BigDrum, Beat, 0.8f, 0, 0, ".|x...............|.|x.......o.......|.|x.......o.......|x...x...x...x...|x.x.x.x.xxxxXXXX"}}},
      {"6 5 4 3M 6 5 4 3M",
       {{Dizi, Tune, 0.34f, 0.2f, 0, kDemon},
        {Erhu, Tune, 0.34f, -0.1f, -1, kDemon},
        {Pipa, Figure, 0.45f, -0.35f, 0, "0.2.3.2.0.2.3.2."},
        {Choir, Figure, 0.24f, 0.3f, 0, "1"},
        {BigDrum, Beat, 1, 0, 0, "X..X..X...x.x...|X..X..X...X.xxxx"},
        {Wood, Beat, 0.3f, 0.4f, 0, "o.o.o.o.o.o.o.o."},
        {Ruan, Figure, 0.95f, 0.1f, -1, "00.00.00"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}},
      {"4 5 3 6 4 5 6 6",
       {{Dizi, Tune, 0.38f, 0.15f, 0, kVictory},
        {Pipa, Tune, 0.6f, -0.2f, -1, kVictory},
        {Choir, Figure, 0.26f, 0.3f, 0, "1"},
        {Choir, Figure, 0.22f, -0.3f, 0, "2"},
        {BigDrum, Beat, 1, 0, 0, "X..x..X...x.x...|X..x..X...X.x.x.|X..x..X...x.x...|X..x..X.X.X.xxxx"},
        {SmallDrum, Beat, 0.38f, -0.3f, 0, "....X.......X.oo"},
        {Ruan, Figure, 0.95f, 0.1f, -1, "0.00.0.0"},
        {Cymbal, Beat, 0.45f, 0.2f, 0, kOnce}}}}},
};

void perform(const Piece& piece, const std::string& path) {
    const auto barsOf = [](const Section& section) { return int(split(section.chords, ' ').size()); };
    // The bars are counted first because the Band needs its full length when it is built.
    int bars = 0;
    for (const Section& section : piece.sections) bars += barsOf(section);
    Band band(piece, float(bars * 4));
    int at = 0;
    for (const Section& section : piece.sections) {
        // at counts bars and play() wants beats, hence the 4. Each section starts where the chords
        // of the one before end.
        band.play(section, float(at * 4), barsOf(section));
        at += barsOf(section);
    }
    writeOgg(path, band.finished());
}

}  // namespace

std::vector<Job> pieces() {
    std::vector<Job> jobs;
    // The job keeps a reference to the row, which stays valid after this function returns because
    // the table is static. Each job builds its own Band, so jobs do not affect one another's
    // sound.
    for (const Piece& piece : kPieces)
        jobs.push_back({std::string(piece.name) + ".ogg", [&piece](const std::string& path) { perform(piece, path); }});
    return jobs;
}
