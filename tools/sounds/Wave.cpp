/*
 * Computes sounds from formulas, sample by sample, as mono waves at kRate samples a second. The
 * instruments shape noise or sines with envelopes and second-order filters, and fade out where a
 * cut would click. Stereo mixes such waves at a time and a side, and the room adds echoes of one
 * such mix to another. Filters keep state between calls, so each needs its samples in order and
 * serves one signal only. Level measuring, added bass overtones and soft limiting work on finished
 * waves or single samples.
 */
#include "Wave.h"
#include <bit>
#include <utility>

Filter::Filter(Kind kind, float hertz, float q, float decibels) {
    // The cap at 0.45 of the rate keeps w below half a turn, so alpha stays positive for a
    // positive q.
    const float w = kTurn * std::min(hertz, kRate * 0.45f) / kRate, c = std::cos(w), alpha = std::sin(w) / (2 * q);
    // Divided by 40, not 20, because lift acts twice, above and below the fraction. With 4
    // decibels lift is 1.26, and the gain at the peak or above the shelf is its square, 1.58.
    const float lift = std::pow(10.f, decibels / 40);
    float a0 = 1 + alpha;
    a1 = -2 * c;
    a2 = 1 - alpha;
    switch (kind) {
        case Kind::Low: b0 = b2 = (1 - c) / 2; b1 = 1 - c; break;
        case Kind::High: b0 = b2 = (1 + c) / 2; b1 = -1 - c; break;
        case Kind::Band: b0 = alpha; b1 = 0; b2 = -alpha; break;
        case Kind::Peak:
            b0 = 1 + alpha * lift; b1 = -2 * c; b2 = 1 - alpha * lift;
            a0 = 1 + alpha / lift; a2 = 1 - alpha / lift;
            break;
        case Kind::Shelf: {
            const float more = lift + 1, less = lift - 1, slope = 2 * std::sqrt(lift) * alpha;
            b0 = lift * (more + less * c + slope); b1 = -2 * lift * (less + more * c); b2 = lift * (more + less * c - slope);
            a0 = more - less * c + slope; a1 = 2 * (less - more * c); a2 = more - less * c - slope;
            break;
        }
    }
    // With a0 scaled to 1 it need not be stored. This must follow the switch, since Peak and Shelf
    // replace a0.
    for (float* value : {&b0, &b1, &b2, &a1, &a2}) *value /= a0;
}

// Counts back from the end, so the last sample becomes exactly 0. With a length of 4 the last four
// samples are multiplied by 0.75, 0.5, 0.25 and 0. A length of 0 skips the loop and with it the
// division.
void fadeOut(Wave& wave, float seconds) {
    const size_t length = std::min(samples(seconds), wave.size());
    for (size_t i = 0; i < length; ++i) wave[wave.size() - 1 - i] *= float(i) / float(length);
}

float peak(const Wave& wave) {
    // The floor lets callers divide by the peak of a silent wave.
    float most = 1e-6f;
    for (const float x : wave) most = std::max(most, std::abs(x));
    return most;
}

// Gives the level in decibels of the loudest stretch of the given length, not of the whole wave. A
// wave shorter than that counts as if silence filled the rest.
float loudness(const Wave& wave, float seconds) {
    Filter head = Filter::shelf(1682, 4), ear = Filter::high(38, 0.5f);  // the measure's weighting, as people hear
    const size_t length = std::max<size_t>(1, samples(seconds));
    double power = 0, most = 0;
    std::vector<double> parts(length, 0.);             // of the last so many samples, whose sum is `power`
    for (size_t i = 0; i < wave.size(); ++i) {
        const double heard = ear(head(wave[i])), now = heard * heard;
        // Swaps the newest square for the one that leaves the window, so the sum is kept up
        // without adding the whole window again.
        power += now - std::exchange(parts[i % length], now);
        most = std::max(most, power);
    }
    // The tiny addend keeps the logarithm finite: silence gives -120.7.
    return float(10 * std::log10(most / double(length) + 1e-12)) - 0.7f;  // the scale's own offset
}

// Bends the deep part of the wave so that it gains overtones, and adds only what lies above the
// bass itself. Dividing by the peak and multiplying by it again makes the effect the same at any
// volume.
Wave withOvertones(Wave wave, bool loops) {
    constexpr float kUneven = 0.6f;    // gives even overtones too
    Filter deep = Filter::low(170), rest = Filter::high(140), audible = Filter::high(190);
    const float most = peak(wave);
    const auto change = [&](float x) {
        // Subtracting tanh(kUneven), the curve's value at rest, makes silence stay 0.
        return rest(x) + audible(std::tanh(5 * deep(x) / most + kUneven) - std::tanh(kUneven)) * most * 0.8f;
    };
    // The results are dropped here; only the filters' state counts. It has to run before the wave
    // is changed below.
    if (loops)                         // the filters have heard its end when it starts
        for (size_t i = wave.size() - std::min(wave.size(), samples(0.2f)); i < wave.size(); ++i) change(wave[i]);
    for (float& x : wave) x = change(x);
    return wave;
}

// Leaves x alone up to `straight`, then bends it towards 1 without a kink, as the slope there is 1
// on both sides. With straight 0.8, an x of 1 becomes 0.8 + 0.2 * tanh(1) = 0.95.
float bent(float x, float straight) {
    const float size = std::abs(x), left = 1 - straight;
    return size <= straight ? x : std::copysign(straight + left * std::tanh((size - straight) / left), x);
}

// ---- Instruments

// A burst of noise runs round a delay line as long as the string's period and loses its highs on the way.
Wave pluck(const Strings& strings, float hertz, float strength, float hold, float slide, Noise& noise) {
    // Higher strings die sooner: at 880 hertz the time is 0.54 of that at 220.
    const float ring = strings.ring * std::pow(220 / hertz, 0.45f);
    const float period = kRate / hertz - strings.damp;        // samples of the line; the loss of highs delays by the rest
    const float keep = std::pow(0.001f, 1 / (hertz * ring));  // of its height in each period: a thousandth is left after `ring`
    const size_t size = std::bit_ceil(size_t(period * 1.3f) + 8), mask = size - 1;  // room for a slide of 4 halftones
    Wave burst(size_t(period), 0.f), wave(samples(std::min(ring, hold + 0.5f)));

    float soft = 0, softer = 0, mean = 0;
    // Harder strokes are brighter, but twice the pitch always gets through, so soft high notes
    // keep some tone.
    const float highest = std::max(strings.bright * (0.4f + 0.7f * strength), hertz * 2);
    const float follow = 1 - std::exp(-kTurn * highest / kRate);
    for (float& x : burst) {
        soft += follow * (noise() - soft);
        // Here `mean` is still the sum; the division comes in the next loop. A constant offset has
        // to go, because the line's smoothing would not wear it down.
        mean += x = softer += follow * (soft - softer);
    }
    for (float& x : burst) x -= mean / float(burst.size());
    const Wave stroke = burst;
    // Subtracting the burst shifted by this part of the period removes the overtones that have a
    // node where the string is plucked: at 0.25, every fourth. A shift of 0 would cancel the whole
    // burst, hence at least 1.
    const size_t pick = std::max<size_t>(1, size_t(period * strings.pick));
    for (size_t i = 0; i < burst.size(); ++i) burst[i] -= stroke[(i + burst.size() - pick) % burst.size()];
    float power = 0;
    for (const float x : burst) power += x * x;
    // Brings the burst to a set effective height, so chance in the noise does not change the
    // volume.
    const float scale = strength * 0.35f / std::sqrt(power / float(burst.size()) + 1e-9f);

    Wave string(size, 0.f);
    float before = 0;
    for (size_t i = 0; i < wave.size(); ++i) {
        const float t = float(i) / kRate;
        // A positive slide lengthens the delay, so the note starts that many halftones low, stays
        // for 0.05 s and reaches its pitch at 0.18 s, before the trembling begins.
        const float pressed = slide ? slide * (1 - std::clamp((t - 0.05f) / 0.13f, 0.f, 1.f)) : 0;
        const float trembling = t > 0.3f ? 0.07f * std::min(1.f, (t - 0.3f) * 2) * std::sin(kTurn * 5.2f * t) : 0;
        const float delay = pressed || trembling ? period * std::exp2((pressed - trembling) / 12) : period;

        // Between four samples: straight lines would dull the tone.
        const size_t back = size_t(delay) + 1, whole = i + size - back;
        const float k = float(back) - delay;
        const auto x = [&](size_t offset) { return string[(whole + offset - 1) & mask]; };
        const float a = x(0), b = x(1), c = x(2), d = x(3);
        const float now = b + 0.5f * k * (c - a + k * (2 * a - 5 * b + 4 * c - d + k * (3 * (b - c) + d - a)));

        // The two weights add up to 1, so slow movement loses only `keep` per round while quick
        // movement is averaged away. The burst enters during the first period alone.
        string[i & mask] = keep * ((1 - strings.damp) * now + strings.damp * before) + (i < burst.size() ? burst[i] * scale : 0);
        before = now;
        wave[i] = string[i & mask];
    }
    if (strings.nail > 0) {
        Filter tick = Filter::band(3200, 1.2f);
        for (size_t i = 0; i < std::min(wave.size(), samples(0.02f)); ++i)
            wave[i] += tick(noise()) * strings.nail * strength * std::exp(-float(i) / kRate * 260);
    }
    wave = Filter::peak(210, 1.2f, 4)(Filter::peak(480, 1.5f, 2.5f)(std::move(wave)));  // the wooden body
    // A ramp over 24 samples avoids a click at the start.
    for (size_t i = 0; i < std::min<size_t>(24, wave.size()); ++i) wave[i] *= float(i) / 24;
    fadeOut(wave, std::min(0.45f, ring * 0.5f));
    return wave;
}

// The list holds the strengths of the partials from the lowest up. They are divided by their sum
// later, so only their ratios matter.
const Breath kXiao{{1, 0.28f, 0.16f, 0.05f, 0.03f}, 0.05f, 0.09f, 0.05f, 0.16f};
const Breath kDizi{{1, 0.62f, 0.42f, 0.3f, 0.17f, 0.1f, 0.06f, 0.03f}, 0.04f, 0.035f, 0.03f, 0.2f};
const Breath kErhu{{1, 0.8f, 0.62f, 0.5f, 0.28f, 0.26f, 0.14f, 0.12f, 0.07f, 0.05f}, 0.02f, 0.07f, 0.07f, 0.3f};
const Breath kChoir{{1, 0.5f, 0.2f, 0.12f, 0.04f}, 0.02f, 0.5f, 0.2f, 0.1f};

// One tone goes through all notes; between them it glides and takes a short breath.
Wave line(const Breath& breath, const std::vector<Pitch>& notes, Noise& noise) {
    if (notes.empty()) return {};
    constexpr size_t kTable = 4096;
    // One cell more than the table's length, so that reading cell + 1 needs no wrap.
    Wave table(kTable + 1);
    float sum = 0;
    for (const float partial : breath.partials) sum += partial;
    for (size_t i = 0; i <= kTable; ++i)
        for (size_t p = 0; p < breath.partials.size(); ++p)
            table[i] += breath.partials[p] / sum * 1.6f * std::sin(kTurn * float(i * (p + 1)) / kTable);

    Wave wave(samples(notes.back().start + notes.back().length + 0.4f));
    float phase = 0, loud = 0, wander = 0;
    float pitch = std::log2(notes.front().hertz) - 0.04f;      // octaves; the first note is reached from half a halftone below
    Filter air = Filter::band(notes.front().hertz * 2, 1.5f);
    size_t at = 0;
    for (size_t i = 0; i < wave.size(); ++i) {
        const float t = float(i) / kRate;
        while (at + 1 < notes.size() && t >= notes[at + 1].start) {
            ++at;
            air = Filter::band(notes[at].hertz * 2, 1.5f);
        }
        const Pitch& note = notes[at];
        const float age = t - note.start;
        // Ends a note early to leave the breath: by 0.03 s for a note of 0.2 s, by 0.05 s at most.
        const bool sounds = age >= 0 && age < note.length - std::min(0.05f, note.length * 0.15f);
        // Works in octaves, so glides sound even. After `glide` seconds about a twentieth of the
        // interval is left.
        pitch += (std::log2(note.hertz) - pitch) / (breath.glide * kRate / 3);
        // A held note swells a little.
        const float wanted = sounds ? note.strength * (0.82f + 0.18f * std::sin(std::min(1.f, age / note.length) * 3.1416f)) : 0;
        loud += (wanted - loud) / (kRate * (wanted > loud ? breath.attack : 0.06f) / 2);
        wander += (noise() - wander) * 0.0004f;

        // The vibrato waits 0.25 s into each note and is full at 0.65 s, so short notes stay
        // plain.
        const float trembling = breath.vibrato / 12 * std::clamp((age - 0.25f) * 2.5f, 0.f, 1.f) * std::sin(kTurn * 5.4f * t);
        phase += std::exp2(pitch + trembling + wander * 0.05f) / kRate;
        // Keeps the phase within one cycle, which the table index relies on.
        phase -= std::floor(phase);
        const float place = phase * kTable;
        const size_t cell = size_t(place);
        const float sound = table[cell] + (table[cell + 1] - table[cell]) * (place - float(cell));
        wave[i] = loud * (sound + air(noise()) * breath.air * 6) * 0.5f;
    }
    return wave;
}

// A hard stroke is also brighter and bends more: at strength 1 the pitch starts at 1.9 times hertz
// and is within 5 percent of it after 0.1 s.
Wave bigDrum(float hertz, float strength, Noise& noise) {
    Wave wave = tone(1.1f, [&](float t) { return hertz * (1 + 0.9f * strength * std::exp(-t * 30)); },
                     [&](float t) { return std::min(1.f, t * 900) * std::exp(-t * 5.5f); });
    add(wave, 0, tone(0.5f, [&](float t) { return hertz * 1.59f * (1 + 0.5f * std::exp(-t * 30)); },
                      [](float t) { return 0.4f * std::exp(-t * 13); }));
    Filter skin = Filter::low(500 + 1600 * strength);
    add(wave, 0, draw(0.12f, [&](float t) { return skin(noise()) * 0.7f * std::exp(-t * 55); }));
    for (float& x : wave) x *= strength * 0.8f;
    fadeOut(wave, 0.2f);
    return wave;
}

// The higher the partial, the faster it dies. The slowest has fallen to about 0.0005 by the end,
// so no fade is needed.
Wave woodBlock(float hertz, float strength) {
    return draw(0.16f, [&](float t) {
        const float click = std::min(1.f, t * 6000);
        return strength * click * (0.7f * std::sin(kTurn * hertz * t) * std::exp(-t * 48) +
                                   0.35f * std::sin(kTurn * hertz * 1.63f * t) * std::exp(-t * 75) +
                                   0.15f * std::sin(kTurn * hertz * 2.9f * t) * std::exp(-t * 130));
    });
}

Wave cymbal(float seconds, float strength, Noise& noise) {
    Filter high = Filter::high(5200), ring = Filter::band(7400, 1.4f);
    Wave wave = draw(seconds, [&](float t) {
        // Drawn once, so that both filters hear the same noise.
        const float x = noise();
        return strength * (high(x) * 0.3f + ring(x) * 0.5f) * std::min(1.f, t * 400) * std::exp(-t * 5 / seconds);
    });
    fadeOut(wave, seconds * 0.3f);
    return wave;
}

// Tones at these multiples of the lowest one. bloom: seconds in which they swell; 0: all are struck at once.
static Wave metal(float hertz, float seconds, std::initializer_list<float> ratios, float bloom) {
    Wave wave(samples(seconds));
    float loudness = 0.5f, index = 0;
    for (const float ratio : ratios) {
        const float f = hertz * ratio, fade = (3.2f + index * 1.3f) / seconds, beat = 0.7f + 0.4f * index;
        // The function reads `loudness` and `index` by reference, so each partial must be drawn
        // before they change below.
        add(wave, 0, draw(seconds, [&](float t) {
            // Higher partials swell more slowly: with a bloom of 0.12 the time constant is 0.036 s
            // for the first and 0.216 s for the seventh.
            const float rise = bloom ? 1 - std::exp(-t / (bloom * (0.3f + 0.25f * index)) ) : std::min(1.f, t * 900);
            return loudness * rise * std::exp(-t * fade) * std::sin(kTurn * f * t) * (1 + 0.18f * std::sin(kTurn * beat * t));
        }));
        loudness *= 0.78f;
        ++index;
    }
    fadeOut(wave, seconds * 0.25f);
    return wave;
}
Wave gong(float hertz, float seconds) { return metal(hertz, seconds, {1, 1.52f, 2.03f, 2.74f, 3.51f, 4.43f, 5.9f}, 0.12f); }
Wave bell(float hertz, float seconds) { return metal(hertz, seconds, {1, 2.005f, 2.41f, 3.9f, 5.2f}, 0); }

// ---- Rooms

void Stereo::add(float at, const Wave& what, float volume, float side) {
    // The squares of both sides add up to volume squared, so a sound keeps its power wherever it
    // is placed. Side runs from -1, left, to 1, right.
    const float l = volume * std::sqrt((1 - side) / 2), r = volume * std::sqrt((1 + side) / 2);
    // In a loop a negative time counts back from the end, so an upbeat at -0.5 starts half a
    // second before it and runs on into the beginning.
    size_t place = at < 0 && loop ? left.size() - samples(-at) : samples(at);
    for (const float x : what) {
        if (place >= left.size()) {
            if (!loop) return;
            place -= left.size();
        }
        left[place] += x * l;
        right[place] += x * r;
        ++place;
    }
}

// Combs for the length, all-passes for the density. A loop goes through twice: the second round hears the first's end.
void addRoom(Stereo& music, const Stereo& sent, float seconds) {
    struct Delay {
        Wave line;
        size_t at = 0;
        float soft = 0, keep;
        // Ties the loss to the length, so that long and short combs die together: a line lasting a
        // tenth of `seconds` keeps 0.5 per round, which makes a thousandth after ten.
        Delay(int length, float seconds) : line(size_t(length)), keep(std::pow(0.001f, float(length) / (kRate * seconds))) {}
        float comb(float x) {
            float& cell = line[at];
            const float out = cell;
            // Smoothing what is fed back makes the highs die sooner than the lows, as in a real
            // room.
            soft += 0.62f * (out - soft);
            cell = x + soft * keep;
            if (++at == line.size()) at = 0;
            return out;
        }
        // Turns one echo into a train: an input of 1 gives -0.5 at once, 1 after the line's
        // length, then 0.5, 0.25 and so on.
        float spread(float x) {
            float& cell = line[at];
            const float out = cell - x * 0.5f;
            cell = x + cell * 0.5f;
            if (++at == line.size()) at = 0;
            return out;
        }
    };
    const auto fill = [&](const Wave& from, Wave& to, int offset) {
        std::vector<Delay> combs, spreads;
        // The left lengths are primes, so their echoes seldom coincide.
        for (const int length : {1693, 1559, 1433, 1327, 1213, 1109}) combs.emplace_back(length + offset, seconds);
        for (const int length : {617, 523, 389, 241}) spreads.emplace_back(length + offset, seconds);
        Filter high = Filter::high(180);
        for (int round = music.loop ? 0 : 1; round < 2; ++round)
            for (size_t i = 0; i < from.size(); ++i) {
                const float x = high(from[i]) * 0.12f;
                float y = 0;
                for (Delay& comb : combs) y += comb.comb(x);
                for (Delay& spread : spreads) y = spread.spread(y);
                // The first round of a loop only fills the lines. Adding it too would double the
                // room.
                if (round == 1) to[i] += y;
            }
    };
    fill(sent.left, music.left, 0);
    fill(sent.right, music.right, 23);                 // other lengths than on the left, so that the room is wide
}
