/*
 * Builds the short sounds by calculation and returns them as jobs, one WAV file for each row of
 * four tables. Small builders (moving bands of noise, strums, bells, thumps, grains) return waves,
 * and a row's function lays several of them over one another with add(). effects() walks the
 * tables and gives each row its own seed. A job does its work when called with a path: it makes
 * the wave, adds overtones, fades the end unless the sound loops, scales it to the row's loudness,
 * tames its peaks and writes it. Jobs share no state, so their order does not change the sound.
 */
#include "Wave.h"

// The short sounds. Each is a few lines that lay notes and noises over one another.

namespace {

// Noise through a band that moves from one pitch to another (hertz): cloth, wind, blades, water. A small width whistles. risePart:
// after which part of its time it is loudest.
Wave rush(float seconds, float from, float to, float width, Noise& noise, float risePart = 0.3f) {
    Wave wave(samples(seconds));
    float low[2] = {}, band[2] = {};   // twice through the same filter: else it hisses
    for (size_t i = 0; i < wave.size(); ++i) {
        const float k = float(i) / float(wave.size());
        // The band moves by equal ratios, as the ear hears pitch: on the way from 700 to 3600 it
        // stands at about 1587 halfway, not at 2150. Both ends must be above zero. f is the
        // filter's step for that frequency and has to be worked out anew for each sample.
        const float f = 2 * std::sin(3.1416f * from * std::pow(to / from, k) / kRate);
        float x = noise();
        for (const int stage : {0, 1}) {
            // The order matters: band uses the old low, and low then uses the new band. Both
            // arrays carry the filter's state from one sample to the next.
            band[stage] += f * (x - low[stage] - width * band[stage]);
            low[stage] += f * band[stage];
            // In the middle of the band the filter amplifies by about 1 / width. The factor takes
            // that back, so a narrow whistle does not come out far louder than broad wind, and the
            // second stage gets a signal of ordinary size.
            x = band[stage] * width;
        }
        // A straight rise to 1 at risePart and a straight fall to 0 at the end, squared below to
        // make both softer. With risePart 0.3, k = 0.15 and k = 0.65 both give 0.5, so a quarter
        // of the full strength.
        const float loud = k < risePart ? k / risePart : 1 - (k - risePart) / (1 - risePart);
        wave[i] = x * 1.5f * loud * loud;
    }
    return wave;
}

// Notes of one string instrument, one after the other, `apart` seconds.
Wave strum(const Strings& strings, std::initializer_list<int> keys, float apart, float strength, Noise& noise, float hold = 1) {
    // Begins empty: the length follows from the notes laid in, so the last one rings out in full.
    Wave wave;
    float at = 0;
    for (const int key : keys) {
        add(wave, at, pluck(strings, pitchOf(key), strength, hold, 0, noise));
        // The next note starts here whether or not the last one has died away, so the strings ring
        // into one another. A step as small as 0.012 s is heard as a chord.
        at += apart;
    }
    return wave;
}

// The same as strum() for bells, which need no noise: calling it leaves the noise of later layers
// as it was. Four keys 0.06 s apart start at 0, 0.06, 0.12 and 0.18 s and overlap from there.
Wave bells(std::initializer_list<int> keys, float apart, float seconds) {
    Wave wave;
    float at = 0;
    for (const int key : keys) {
        add(wave, at, bell(pitchOf(key), seconds));
        at += apart;
    }
    return wave;
}

// A deep blow, whose pitch falls from one to the other (hertz).
Wave thump(float from, float to, float seconds) {
    // The pitch falls at a fixed rate, however long the sound is: from 190 to 62 it is down to
    // about 71.5 after 0.1 s. The loudness does go by the length: it rises within 1.25 ms, which
    // avoids a click, and ends at exp(-5), under one hundredth.
    return tone(seconds, [&](float t) { return to + (from - to) * std::exp(-t * 26); },
                [&](float t) { return std::min(1.f, t * 800) * std::exp(-t * 5 / seconds); });
}

// Many small grains: sparks, splinters, coins, leaves. low, high: their pitches in hertz; each: seconds of one.
Wave grains(float seconds, int count, float low, float high, float each, Noise& noise) {
    Wave wave(samples(seconds));
    for (int i = 0; i < count; ++i) {
        // Brings noise from -1 .. 1 to 0 .. 1. This one number sets both the start and the
        // loudness of a grain.
        const float k = (noise() + 1) / 2;
        // Spread by ratio, so that each octave between low and high gets its fair share of grains.
        const float hertz = low * std::pow(high / low, (noise() + 1) / 2);
        // Squaring k crowds the grains towards the start, and 1 - k makes the late ones fainter.
        // With seconds 0.55 and each 0.03, k = 0.5 starts at 0.13 s with half the strength. Taking
        // off each lets the last grain end in time; seconds must therefore not be smaller than
        // each.
        add(wave, k * k * (seconds - each), draw(each, [&](float t) {
            return (1 - k) * std::sin(kTurn * hertz * t) * std::exp(-t * 6 / each) * std::min(1.f, t * 3000);
        }), 0.5f);
    }
    return wave;
}

// A burst. bright: how much of its high tones is heard.
Wave boom(float seconds, float bright, Noise& noise) {
    Wave wave = thump(190, 62, seconds);
    // The filter remembers earlier samples, so one and the same object has to serve the whole
    // burst. bright 1.6 lets tones up to about 1440 Hz through.
    Filter low = Filter::low(900 * bright);
    add(wave, 0, draw(seconds, [&](float t) { return low(noise()) * 1.6f * std::exp(-t * 6 / seconds) * std::min(1.f, t * 500); }));
    return wave;
}

// A sound that goes on without a seam: what stands beyond its end is heard at its start.
Wave endless(const Wave& wave, float seconds) {
    Wave loop(samples(seconds));
    // The rest is added to the start, not cut off, and a wave longer than two rounds would fold
    // over again. A wave shorter than the loop leaves silence at its end.
    for (size_t i = 0; i < wave.size(); ++i) loop[i % loop.size()] += wave[i];
    return loop;
}

// One row, one file. The volumes inside make() set the balance between its layers, since effects()
// scales the finished sum to the row's loudness.
struct Effect {
    const char* name;                  // of the file, as code and templates ask for it
    float loudness;                    // LUFS at its loudest: what sounds often is soft
    // A plain function pointer, so the lambdas in the tables cannot capture anything. What varies
    // has to come from the noise they are given.
    Wave (*make)(Noise& noise);
    bool loops = false;
};

// clang-format off
const Effect kInterface[] = {
    {"common_clickA", -29, [](Noise& noise) {
        Wave w = woodBlock(1050, 0.8f);
        add(w, 0.004f, pluck(kPipa, pitchOf(86), 0.5f, 0.02f, 0, noise), 0.5f);
        // Cuts off the ringing string, to keep the click short. The fade in effects() smooths the
        // cut.
        w.resize(samples(0.13f));
        return w;
    }},
    {"closePanelA", -28, [](Noise& noise) {
        Wave w = rush(0.2f, 2600, 700, 0.9f, noise, 0.15f);
        add(w, 0.02f, woodBlock(780, 0.35f));
        add(w, 0.09f, woodBlock(560, 0.45f));
        return w;
    }},
    {"OpenUI", -25, [](Noise& noise) {
        // Opening sweeps upwards, where closePanelA sweeps down.
        Wave w = rush(0.3f, 700, 3600, 0.9f, noise, 0.5f);
        add(w, 0.05f, strum(kGuzheng, {74, 81}, 0.07f, 0.6f, noise, 0.15f), 1.2f);
        return w;
    }},
    {"taskSelectA", -26, [](Noise& noise) {
        Wave w = rush(0.12f, 1800, 3800, 0.8f, noise);
        add(w, 0.03f, pluck(kPipa, pitchOf(81), 0.6f, 0.08f, 0, noise));
        return w;
    }},
    {"treePanelA", -22, [](Noise& noise) {
        Wave w = grains(0.55f, 60, 2500, 7000, 0.03f, noise);
        add(w, 0.04f, strum(kGuzheng, {69, 74, 78}, 0.08f, 0.5f, noise, 0.2f), 1.6f);
        return w;
    }},
    {"builder_clickB", -25, [](Noise& noise) {
        Wave w = woodBlock(430, 0.9f);
        add(w, 0, thump(240, 120, 0.12f), 0.5f);
        add(w, 0, rush(0.05f, 3000, 1200, 1, noise, 0.05f), 0.5f);
        return w;
    }},
    {"builder_selectB", -27, [](Noise&) {
        Wave w = woodBlock(620, 0.7f);
        add(w, 0.075f, woodBlock(930, 0.8f));
        return w;
    }},
    {"zhuangbeiEquipA", -21, [](Noise& noise) {
        Wave w = thump(190, 90, 0.2f);
        add(w, 0.01f, bells({93, 100}, 0.035f, 0.45f), 0.35f);
        add(w, 0, rush(0.16f, 2000, 5200, 0.7f, noise), 0.8f);
        return w;
    }},
    {"pickItem", -26, [](Noise& noise) {
        Wave w = strum(kPipa, {69, 74}, 0.03f, 0.7f, noise, 0.06f);
        add(w, 0.03f, bell(pitchOf(86), 0.25f), 0.25f);
        w.resize(samples(0.32f));
        return w;
    }},
    {"get_itemAwardB", -17, [](Noise& noise) {
        // The four notes start at 0, 0.085, 0.17 and 0.255 s, and the bells take over at 0.28 s.
        Wave w = strum(kGuzheng, {74, 78, 81, 86}, 0.085f, 0.8f, noise, 0.5f);
        add(w, 0.28f, bells({90, 93, 98}, 0.07f, 1.0f), 0.35f);
        return w;
    }},
    {"home_start", -16, [](Noise& noise) {
        // Twelve strings, the last struck at 0.605 s, over a gong that sounds from the beginning.
        Wave w = strum(kGuzheng, {50, 57, 62, 64, 66, 69, 71, 74, 76, 78, 81, 86}, 0.055f, 0.65f, noise, 1.2f);
        add(w, 0, gong(130, 2.6f), 0.5f);
        return w;
    }},
    {"zongmenA", -17, [](Noise& noise) {
        Wave w = bell(pitchOf(57), 2.6f);
        add(w, 0.01f, gong(147, 2.4f), 0.35f);
        add(w, 0.2f, strum(kGuzheng, {62, 69, 74}, 0.16f, 0.6f, noise, 1), 1.4f);
        return w;
    }},
    {"enterFightA", -18, [](Noise& noise) {
        // Loudest after 0.7 of 0.45 s, at about 0.315 s. The bells come in just there, and the
        // drum ends the movement.
        Wave w = rush(0.45f, 1800, 7800, 0.35f, noise, 0.7f);     // a blade leaves its sheath
        add(w, 0.3f, bells({88, 95}, 0.02f, 0.7f), 0.3f);
        add(w, 0.42f, bigDrum(72, 0.9f, noise));
        return w;
    }},
    {"BossFightA", -17, [](Noise& noise) {
        Wave w = gong(82, 3);
        // Nine strokes that grow from 0.3 to 0.86, the last at 1.23 s. With the plucked notes
        // below, they lead up to 1.45 s, where drum, gong, cymbal and chord fall together; moving
        // one of these means moving the others.
        for (int i = 0; i < 9; ++i) add(w, 0.35f + 0.11f * float(i), bigDrum(68, 0.3f + 0.07f * float(i), noise), 0.7f);
        add(w, 1.45f, bigDrum(58, 1, noise), 1.2f);
        add(w, 1.45f, gong(123, 1.6f), 0.6f);
        add(w, 1.45f, cymbal(1.4f, 0.8f, noise), 0.5f);
        // One note repeated eighteen times, from strength 0.4 to 0.91. The last starts at 1.37 s,
        // so a short gap is left before the great blow.
        for (int i = 0; i < 18; ++i) add(w, 0.35f + 0.06f * float(i), pluck(kPipa, pitchOf(50), 0.4f + 0.03f * float(i), 0.08f, 0, noise), 0.9f);
        add(w, 1.45f, strum(kPipa, {50, 57, 62}, 0.012f, 1, noise, 0.9f), 1.3f);
        return w;
    }},
    {"win", -15, [](Noise& noise) {
        // Eleven notes, 0.04 s apart: the last starts at 0.4 s, and the chord, drum and cymbal
        // fall on the next step, 0.44 s.
        Wave w = strum(kGuzheng, {62, 64, 66, 69, 71, 74, 76, 78, 81, 83, 86}, 0.04f, 0.7f, noise, 1.1f);
        add(w, 0.44f, strum(kPipa, {74, 78, 81, 86}, 0.012f, 0.9f, noise, 0.6f), 0.9f);
        add(w, 0.44f, bigDrum(78, 0.9f, noise), 0.8f);
        add(w, 0.44f, cymbal(1.3f, 0.7f, noise), 0.5f);
        add(w, 0.9f, strum(kPipa, {78, 81, 86, 90}, 0.012f, 0.9f, noise, 0.8f), 0.9f);
        return w;
    }},
    {"lose", -17, [](Noise& noise) {
        // Start, length, pitch and strength of each note. Each starts where the one before ends,
        // so the tune falls in one unbroken line.
        Wave w = line(kXiao, {{0, 0.5f, pitchOf(74), 0.8f}, {0.5f, 0.5f, pitchOf(72), 0.75f},
                              {1, 0.45f, pitchOf(67), 0.7f}, {1.45f, 1.2f, pitchOf(62), 0.65f}}, noise);
        add(w, 0, gong(87, 2.8f), 0.5f);
        return w;
    }},
    {"breakA", -18, [](Noise& noise) {
        Wave w = boom(0.8f, 1, noise);
        add(w, 0.02f, grains(0.7f, 70, 1800, 7000, 0.05f, noise), 0.8f);
        add(w, 0.15f, bells({74, 81, 86}, 0.09f, 1.3f), 0.45f);
        return w;
    }},
    {"tupo3", -15, [](Noise& noise) {
        // Swells until 0.9 of its 0.7 s, so until 0.63 s. The burst and the bells at 0.64 s break
        // in at the peak; a change of length or risePart has to move them as well.
        Wave w = rush(0.7f, 200, 4200, 0.6f, noise, 0.9f);
        add(w, 0.1f, strum(kGuzheng, {62, 66, 69, 71, 74, 78, 81, 83, 86, 90}, 0.05f, 0.7f, noise, 1.4f), 0.9f);
        add(w, 0.64f, boom(1, 1.2f, noise), 0.8f);
        add(w, 0.64f, bells({74, 81, 86, 90}, 0.04f, 2.2f), 0.5f);
        return w;
    }},
    {"guanXinA", -19, [](Noise& noise) {
        Wave w = bells({86, 93, 90, 98, 95, 102}, 0.13f, 1.6f);
        add(w, 0, line(kChoir, {{0, 1.5f, pitchOf(74), 0.5f}}, noise), 0.5f);
        return w;
    }},
};

const Effect kFight[] = {
    {"monsterDie", -27, [](Noise& noise) {
        Wave w = rush(0.3f, 2400, 260, 0.8f, noise, 0.06f);
        add(w, 0, thump(260, 80, 0.22f), 0.8f);
        return w;
    }},
    {"heroDie", -15, [](Noise& noise) {
        // Begins empty so that the first layer can have a volume, too. A wave taken as the start
        // would go in at full strength.
        Wave w;
        add(w, 0, boom(0.9f, 1.2f, noise), 0.4f);
        add(w, 0.1f, line(kErhu, {{0, 0.55f, pitchOf(69), 0.8f}, {0.55f, 1.1f, pitchOf(62), 0.7f}}, noise), 1.2f);
        add(w, 0.05f, gong(123, 2.2f), 0.3f);
        return w;
    }},
    {"hero_onDamage2", -21, [](Noise& noise) {
        Wave w = thump(300, 95, 0.2f);
        add(w, 0, rush(0.12f, 3600, 900, 0.8f, noise, 0.05f));
        return w;
    }},
    {"heroUpagrad", -18, [](Noise& noise) {
        Wave w = strum(kPipa, {74, 76, 78, 81, 83, 86}, 0.05f, 0.75f, noise, 0.3f);
        add(w, 0.25f, bells({86, 90}, 0.06f, 0.8f), 0.4f);
        return w;
    }},
    {"heroOpenUpagradeUI", -19, [](Noise& noise) {
        Wave w = strum(kGuzheng, {62, 69, 74, 78, 81}, 0.03f, 0.7f, noise, 0.9f);
        add(w, 0.05f, bell(pitchOf(86), 1.2f), 0.45f);
        return w;
    }},
    {"ItemDrop", -25, [](Noise&) {
        // Three bells, each lower, shorter and fainter than the one before, like something that
        // bounces and comes to rest.
        Wave w = bell(pitchOf(90), 0.25f);
        add(w, 0.11f, bell(pitchOf(86), 0.2f), 0.6f);
        add(w, 0.18f, bell(pitchOf(81), 0.16f), 0.4f);
        return w;
    }},
    {"baoxiangDrop", -20, [](Noise& noise) {
        Wave w = thump(240, 110, 0.2f);
        add(w, 0, woodBlock(360, 1.4f));
        add(w, 0.14f, thump(150, 75, 0.2f), 0.5f);
        add(w, 0.05f, grains(0.4f, 16, 3000, 6500, 0.09f, noise), 0.7f);
        return w;
    }},
    {"baoxiangOpen", -17, [](Noise& noise) {
        Wave w;
        // Seven knocks from 260 to 392 Hz, the last at 0.21 s: the creak of the lid. At 0.26 s the
        // bells and grains burst out.
        for (int i = 0; i < 7; ++i) add(w, 0.035f * float(i), woodBlock(260 + 22 * float(i), 0.35f));
        add(w, 0.26f, grains(0.8f, 40, 2600, 7500, 0.12f, noise), 0.8f);
        add(w, 0.26f, bells({81, 86, 90, 93}, 0.06f, 1.1f), 0.5f);
        return w;
    }},
    {"bom1", -21, [](Noise& noise) {
        Wave w = boom(0.85f, 1.6f, noise);
        add(w, 0.05f, grains(0.6f, 40, 500, 2600, 0.04f, noise), 0.5f);
        return w;
    }},
};

const Effect kFishing[] = {
    {"gouLuoShui", -23, [](Noise& noise) {
        // The pitch climbs from 340 to about 1012 Hz within 0.16 s while the sound dies away,
        // which is heard as a drop.
        Wave w = tone(0.16f, [](float t) { return 340 + 4200 * t; }, [](float t) { return std::exp(-t * 22) * std::min(1.f, t * 400); });
        add(w, 0.03f, rush(0.35f, 3200, 700, 0.9f, noise, 0.08f), 0.8f);
        return w;
    }},
    {"yujing", -23, [](Noise&) {
        Wave w = woodBlock(1500, 0.9f);
        add(w, 0.09f, woodBlock(1500, 0.9f));
        return w;
    }},
    {"duanxian", -22, [](Noise& noise) {
        Wave w = pluck(kPipa, pitchOf(62), 1, 0.05f, 3, noise);
        add(w, 0, rush(0.16f, 6500, 1500, 0.8f, noise, 0.03f));
        return w;
    }},
    {"laxian", -24, [](Noise& noise) {                        // loops: the reel draws in
        Wave w;
        // Sixteen clicks, 0.05 s apart, fill exactly the 0.8 s of the loop, so the next round goes
        // on in step. Each fourth is stronger. Change count, distance and loop length together.
        for (int i = 0; i < 16; ++i) add(w, 0.05f * float(i), woodBlock(noise.around(1250, 0.05f), i % 4 ? 0.5f : 0.7f));
        return endless(w, 0.8f);
    }, true},
    {"fangxian", -25, [](Noise& noise) {                      // loops: the line runs out
        Wave w;
        // Again the steps fill the loop: 32 times 0.025 s is 0.8 s.
        for (int i = 0; i < 32; ++i) add(w, 0.025f * float(i), woodBlock(noise.around(1900, 0.04f), 0.4f));
        return endless(w, 0.8f);
    }, true},
    {"yufangsong", -29, [](Noise& noise) {                    // loops: calm water
        Wave w;
        // Each wave lasts 2.2 s but the next comes after 0.8 s, so they overlap. The last runs
        // from 3.2 to 5.4 s, and endless() lays its final 1.4 s over the start.
        for (int i = 0; i < 5; ++i) add(w, 0.8f * float(i), rush(2.2f, noise.around(420, 0.2f), noise.around(800, 0.2f), 0.8f, noise, 0.5f));
        return endless(w, 4);
    }, true},
    {"yukuangbao", -23, [](Noise& noise) {                    // loops: the fish fights
        Wave w;
        // Fourteen steps of 0.143 s make 2.002 s, near enough to the loop of 2 s that the seam
        // keeps the beat.
        for (int i = 0; i < 14; ++i) add(w, 0.143f * float(i), rush(0.4f, noise.around(2200, 0.4f), noise.around(700, 0.3f), 0.9f, noise, 0.1f));
        return endless(w, 2);
    }, true},
};

// By element: what a hit sounds like, and the casting of a skill.
const Effect kElements[] = {
    {"hit_metal", -27, [](Noise& noise) {
        Wave w = bells({86, 93}, 0.006f, 0.22f);
        add(w, 0, rush(0.09f, 3600, 1500, 0.7f, noise, 0.04f), 1.5f);
        return w;
    }},
    {"skill_metal", -24, [](Noise& noise) {
        Wave w = rush(0.32f, 900, 4200, 0.4f, noise, 0.55f);
        add(w, 0.16f, bells({81, 86}, 0.03f, 0.45f), 0.3f);
        return w;
    }},
    {"hit_wood", -27, [](Noise& noise) {
        Wave w = woodBlock(480, 0.9f);
        add(w, 0, grains(0.14f, 14, 900, 3000, 0.02f, noise), 0.6f);
        return w;
    }},
    {"skill_wood", -24, [](Noise& noise) {
        Wave w = grains(0.5f, 70, 1500, 6000, 0.03f, noise);
        add(w, 0, rush(0.45f, 400, 1900, 0.7f, noise, 0.6f), 1.3f);
        add(w, 0.1f, woodBlock(360, 0.6f));
        return w;
    }},
    {"hit_water", -27, [](Noise& noise) {
        Wave w = rush(0.22f, 2600, 600, 0.7f, noise, 0.06f);
        add(w, 0, tone(0.1f, [](float t) { return 420 + 5000 * t; }, [](float t) { return 0.6f * std::exp(-t * 35); }));
        return w;
    }},
    {"skill_water", -24, [](Noise& noise) {
        Wave w = rush(0.6f, 350, 1700, 0.6f, noise, 0.55f);
        for (int i = 0; i < 6; ++i) {
            // Drawn anew for each drop, so the six do not sound like one repeated.
            const float from = noise.around(480, 0.3f);
            add(w, 0.08f * float(i), tone(0.1f, [&](float t) { return from + 4500 * t; }, [](float t) { return 0.22f * std::exp(-t * 30); }));
        }
        return w;
    }},
    {"hit_fire", -27, [](Noise& noise) {
        Wave w = rush(0.26f, 1300, 320, 0.9f, noise, 0.05f);
        add(w, 0, thump(200, 80, 0.18f), 0.7f);
        add(w, 0.02f, grains(0.2f, 18, 1500, 5000, 0.01f, noise), 0.5f);
        return w;
    }},
    {"skill_fire", -24, [](Noise& noise) {
        Wave w = rush(0.6f, 240, 1300, 0.9f, noise, 0.35f);
        add(w, 0.05f, grains(0.5f, 45, 1200, 5200, 0.012f, noise), 0.5f);
        return w;
    }},
    {"hit_earth", -27, [](Noise& noise) {
        Wave w = thump(260, 110, 0.2f);
        add(w, 0, rush(0.16f, 1100, 400, 0.8f, noise, 0.04f), 1.4f);
        add(w, 0.02f, grains(0.22f, 20, 400, 1600, 0.03f, noise), 0.9f);
        return w;
    }},
    {"skill_earth", -24, [](Noise& noise) {
        Wave w;
        add(w, 0, boom(0.7f, 1.4f, noise), 0.5f);
        add(w, 0.02f, rush(0.6f, 900, 350, 0.8f, noise, 0.1f));
        add(w, 0.05f, grains(0.65f, 60, 350, 1500, 0.05f, noise));
        return w;
    }},
    {"hit_thunder", -27, [](Noise& noise) {
        // A 61 Hz sine opens and shuts the noise: it is loud for about 44 percent of each swing
        // and at a tenth otherwise, which gives the crackle its buzz.
        Wave w = draw(0.2f, [&](float t) { return (std::sin(kTurn * 61 * t) > 0.2f ? noise() : 0.1f * noise()) * std::exp(-t * 17); });
        return Filter::low(3200)(Filter::high(600)(w));
    }},
    {"skill_thunder", -24, [](Noise& noise) {
        Wave w = Filter::high(700)(draw(0.22f, [&](float t) { return noise() * std::exp(-t * 22) * std::min(1.f, t * 2000); }));
        add(w, 0.03f, boom(0.9f, 1.3f, noise), 0.45f);
        return w;
    }},
    {"hit_wind", -27, [](Noise& noise) { return rush(0.18f, 2600, 900, 0.45f, noise, 0.15f); }},
    {"skill_wind", -24, [](Noise& noise) {
        Wave w = rush(0.45f, 700, 2900, 0.3f, noise, 0.45f);
        // The second gust falls while the first, which rose, is fading.
        add(w, 0.14f, rush(0.4f, 2600, 900, 0.3f, noise, 0.35f), 0.7f);
        return w;
    }},
    {"hit_ice", -27, [](Noise& noise) { return grains(0.24f, 26, 1700, 4600, 0.06f, noise); }},
    {"skill_ice", -24, [](Noise& noise) {
        Wave w = grains(0.6f, 40, 1500, 4600, 0.12f, noise);
        add(w, 0, rush(0.5f, 3600, 1500, 0.3f, noise, 0.4f), 0.9f);
        return w;
    }},
};
// clang-format on

}  // namespace

std::vector<Job> effects() {
    std::vector<Job> jobs;
    uint32_t seed = 1000;              // goes by the row: one put in between gives other noise to those behind it, which does no harm
    // The seed goes on from table to table: the first row of kInterface gets 1001, and the first
    // of kFight, after 19 rows, gets 1020. The lambda copies row and seed, so a job does not
    // depend on this function's variables.
    const auto addAll = [&](const auto& table) {
        for (const Effect& effect : table)
            jobs.push_back({std::string(effect.name) + ".wav", [effect, own = ++seed](const std::string& path) {
                Noise noise(own);
                Wave wave = effect.make(noise);
                wave = withOvertones(std::move(wave), effect.loops);
                // A fade would leave a hole at the seam of a loop. It comes before the measuring,
                // so that loudness and peak are those of the sound as it is kept.
                if (!effect.loops) fadeOut(wave, 0.01f);
                constexpr float kPeakToBend = 1.1f;  // a blow stays softer than its row says, rather than being bent flat
                // 20 dB are a factor of ten: a wave measured at -27 for a row of -21 is doubled.
                // The second value caps the factor so that the highest peak does not pass 1.1.
                const float scale = std::min(std::pow(10.f, (effect.loudness - loudness(wave, 0.4f)) / 20), kPeakToBend / peak(wave));
                for (float& x : wave) x = bent(x * scale, 0.6f);
                constexpr float kPeakInFile = 0.67f;  // beyond 0.7 the mixer bends, too
                // Measured after the bending, which changes the peaks. It can turn the sound down
                // but not up: a peak of 0.6 stays as it is.
                const float quieter = std::min(1.f, kPeakInFile / peak(wave));
                for (float& x : wave) x *= quieter;
                writeWav(path, wave);
            }});
    };
    addAll(kInterface);
    addAll(kFight);
    addAll(kFishing);
    addAll(kElements);
    return jobs;
}
