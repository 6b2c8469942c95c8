#pragma once
#include <string>

#include "Signal.h"

namespace sounds {

// The sound of a hit. `weight` is from 0 (a tap) to 1 (the end of a robot), and `size` from 0.8 (small and bright) to
// 1.3 (huge).
inline Sound Blow(double weight, double size, Dice& dice) {
    double length = 0.35 + weight * 0.9;
    double low = 46 / size, drop = (95 + 70 * weight) / size, hold = 0.05 + 0.17 * weight * size;
    Sound sound = Glide(
        length, [=](double t) { return low + drop * std::exp(-t / 0.03); }, Sine);
    std::size_t i = 0;
    Change(sound, [&](double s) { return s * Hit(double(i++) / Rate, 0.001, hold) * (0.55 + 0.75 * weight); });
    Drive(sound, 1.2 + 2 * weight);

    double plate = (330 - 190 * weight) / size * dice.Between(0.9, 1.15);
    Sound ring = Metal(length, plate, 9 + int(9 * weight), 0.05 + 0.22 * weight, dice);
    ToPeak(ring, 0.55 - 0.12 * weight);
    Add(sound, ring);

    Sound crunch = Noise(0.06 + 0.22 * weight, dice);
    Pass(crunch, Filter::Low, 5200 - 2400 * weight), Pass(crunch, Filter::High, 260 - 140 * weight);
    i = 0;
    Change(crunch, [&](double s) { return s * Hit(double(i++) / Rate, 0.0006, 0.013 + 0.05 * weight); });
    Drive(crunch, 2 + 4 * weight);
    Add(sound, crunch, 0, 0.5 + 0.25 * weight);

    int pieces = weight > 0.5 ? int(weight * 9) : 0;
    for (int piece = 0; piece < pieces; ++piece)
        Add(sound, Metal(0.12, dice.Between(900, 2600), 5, 0.025, dice), dice.Between(0.12, length * 0.7),
            dice.Between(0.02, 0.06));
    if (weight > 0.4) sound = Room(sound, 0.3 + weight * 0.5, 0.12 + 0.15 * weight, 3000);
    ToPeak(sound, 0.36 + 0.56 * weight);
    FadeEnds(sound, 0, 0.08);
    return sound;
}

inline Sound Block(double weight, double size, Dice& dice) {
    Sound sound = Metal(0.5 + 0.35 * weight, (620 - 220 * weight) / size, 16, 0.06 + 0.09 * weight, dice);
    ToPeak(sound, 0.7);
    Sound scrape = Noise(0.16, dice);
    Pass(scrape, Filter::Band, 2600, 1.1);
    std::size_t i = 0;
    Change(scrape, [&](double s) { return s * Hit(double(i++) / Rate, 0.002, 0.035); });
    Add(sound, scrape, 0, 1.6);
    Add(sound, Blow(0.12 + 0.25 * weight, size, dice), 0, 0.7);
    ToPeak(sound, 0.42 + 0.22 * weight);
    FadeEnds(sound, 0, 0.05);
    return sound;
}

inline Sound Fall(double size, bool onMetal, Dice& dice) {
    Sound sound = Blow(0.62, size * 1.15, dice);
    Add(sound, Blow(0.34, size, dice), 0.17, 0.7);
    Add(sound, Blow(0.2, size, dice), 0.29, 0.55);
    Sound dust = Noise(0.7, dice);
    Pass(dust, Filter::Low, onMetal ? 1400 : 700);
    std::size_t i = 0;
    Change(dust, [&](double s) { return s * Hit(double(i++) / Rate, 0.03, 0.16); });
    Add(sound, dust, 0.02, onMetal ? 0.2 : 0.6);
    if (onMetal) Add(sound, Metal(1.2, 95 / size, 14, 0.35, dice), 0, 0.05);
    ToPeak(sound, 0.72);
    FadeEnds(sound, 0, 0.1);
    return sound;
}

inline Sound Servo(double seconds, double from, double to, double size, Dice& dice) {
    double wobble = dice.Between(26, 38);
    Sound sound = Glide(
        seconds,
        [=](double t) {
            double part = t / seconds;
            return (from + (to - from) * std::sin(part * std::numbers::pi * 0.62)) / size;
        },
        [](double phase) { return 0.6 * Saw(phase) + 0.4 * Saw(phase * 2.003) + 0.3 * Sine(phase * 7.02); });
    Pass(sound, Filter::Band, (from + to) * 1.7 / size, 0.8), Pass(sound, Filter::Low, 5000);
    Sound air = Noise(seconds, dice);
    Pass(air, Filter::Band, 3400, 0.6);
    Add(sound, air, 0, 0.12);
    std::size_t i = 0;
    Change(sound, [&](double s) {
        double t = double(i++) / Rate, swell = std::sin(std::numbers::pi * std::pow(t / seconds, 0.6));
        return s * swell * (0.8 + 0.2 * std::sin(Turn * wobble * t));
    });
    ToPeak(sound, 0.2);
    return sound;
}

inline Sound Swoosh(double seconds, double low, double high, double peakAt, Dice& dice) {
    Sound sound = Noise(seconds, dice);
    Filter band(Filter::Band, low, 1.2);
    std::size_t i = 0;
    Change(sound, [&](double s) {
        double part = double(i++) / Rate / seconds;
        double near = part < peakAt ? part / peakAt : (1 - part) / (1 - peakAt);
        if (i % 32 == 1) band.Tune(low + (high - low) * near * near, 1.2);
        return band(s) * near * near;
    });
    ToPeak(sound, 0.4);
    return sound;
}

inline Sound WindUp(double seconds, double size, Dice& dice) {
    Sound sound = Servo(seconds, 95, 330, size, dice);
    Scale(sound, 1.5);
    Add(sound, Swoosh(seconds * 0.7, 250, 1500 / size, 0.8, dice), seconds * 0.45, 0.75);
    ToPeak(sound, 0.34);
    return sound;
}

inline Sound Step(double size, Dice& dice) {
    Sound sound = Blow(0.14 * size, size * 1.25, dice);
    Pass(sound, Filter::Low, 1500);
    Sound hiss = Noise(0.16, dice);
    Pass(hiss, Filter::High, 3000);
    std::size_t i = 0;
    Change(hiss, [&](double s) { return s * Hit(double(i++) / Rate, 0.03, 0.03); });
    Add(sound, hiss, 0.05, 0.05);
    ToPeak(sound, 0.13 + 0.07 * size);
    FadeEnds(sound, 0.002, 0.05);
    return sound;
}

inline Sound Dash(double size, Dice& dice) {
    Sound sound = Swoosh(0.42, 220, 1900 / size, 0.3, dice);
    Add(sound, Servo(0.3, 180, 520, size, dice), 0, 0.8);
    ToPeak(sound, 0.28);
    return sound;
}

inline Sound ShortCircuit(double seconds, Dice& dice) {
    Sound sound(Samples(seconds));
    for (double at = 0; at < seconds * 0.85; at += dice.Between(0.03, 0.16)) {
        double length = dice.Between(0.02, 0.09), pitch = dice.Between(80, 130);
        Sound burst = Glide(
            length, [=](double) { return pitch; },
            [&](double phase) { return (Saw(phase) > 0.2 ? 1.0 : -1.0) * (0.5 + 0.5 * dice.Noise()); });
        Pass(burst, Filter::High, 900);
        FadeEnds(burst, 0.001, 0.01);
        Add(sound, burst, at, dice.Between(0.3, 1) * (1 - at / seconds));
    }
    sound.resize(Samples(seconds));
    ToPeak(sound, 0.42);
    FadeEnds(sound, 0, 0.05);
    return sound;
}

inline Sound Tear(double seconds, Dice& dice) {
    double wander = 0;
    Sound sound = Glide(
        seconds,
        [&](double t) {
            wander += dice.Noise() * 0.6, wander *= 0.9995;
            return 260 + 320 * t / seconds + wander * 8;
        },
        [](double phase) { return Saw(phase) * Saw(phase * 1.51); });
    Pass(sound, Filter::Band, 1300, 0.7);
    Drive(sound, 5);
    std::size_t i = 0;
    Change(sound, [&](double s) {
        double part = double(i++) / Rate / seconds;
        return s * part * (0.6 + 0.4 * std::sin(part * 60 + 5 * std::sin(part * 23)));
    });
    ToPeak(sound, 0.4);
    Add(sound, Blow(0.85, 1.1, dice), seconds * 0.97, 0.95);
    Add(sound, ShortCircuit(0.9, dice), seconds + 0.1, 0.8);
    return sound;
}

inline Sound PowerUp(int level, Dice& dice) {
    double charge = 0.3 + 0.22 * level;
    Sound sound(Samples(charge));
    for (int voice = 0; voice < 2 + level * 2; ++voice) {
        double ratio = std::pow(2.0, std::vector<double>{0, 7, 12, 15, 19, 24, 27, 31}[std::size_t(voice)] / 12);
        double detune = dice.Between(0.995, 1.005);
        Add(sound,
            Glide(
                charge,
                [=](double t) { return 73.4 * ratio * detune * std::pow(2.0, t / charge * (0.5 + 0.25 * level)); },
                [](double phase) { return Saw(phase); }));
    }
    Filter open(Filter::Low, 300, 1.6);
    std::size_t i = 0;
    Change(sound, [&](double s) {
        double part = double(i++) / Rate / charge;
        if (i % 32 == 1) open.Tune(250 + 5200 * part * part, 1.6);
        return open(s) * part * (0.75 + 0.25 * std::sin(Turn * (8 + 22 * part) * part * charge));
    });
    ToPeak(sound, 0.42);
    Add(sound, Swoosh(charge, 300, 5200, 0.98, dice), 0, 0.6);
    Add(sound, Blow(0.45 + 0.17 * level, 1.2, dice), charge, 0.85);
    sound = Room(sound, 0.6 + 0.3 * level, 0.3, 5000);
    ToPeak(sound, 0.55 + 0.1 * level);
    FadeEnds(sound, 0.01, 0.2);
    return sound;
}

inline Sound PowerDown(Dice& dice) {
    Sound sound = Glide(
        0.7, [](double t) { return 340 * std::exp(-t * 2.6); },
        [](double phase) { return Saw(phase) + Saw(phase * 1.01); });
    Pass(sound, Filter::Low, 1300, 1.4);
    std::size_t i = 0;
    Change(sound, [&](double s) { return s * Hit(double(i++) / Rate, 0.01, 0.22); });
    ToPeak(sound, 0.35);
    Add(sound, Swoosh(0.5, 300, 2400, 0.15, dice), 0, 0.8);
    return sound;
}

inline Sound Bell(int strokes, Dice& dice) {
    Sound stroke(Samples(1.9));
    constexpr double tones[][3] = {// frequency, volume, seconds of ringing
                                   {524, 0.5, 0.9},  {1046, 1, 0.7},     {1568, 0.5, 0.5},  {2090, 0.7, 0.4},
                                   {2794, 0.4, 0.3}, {4180, 0.35, 0.16}, {5620, 0.25, 0.09}};
    for (auto [frequency, volume, ring] : tones)
        Add(stroke, Make(1.9, [=, f = frequency, v = volume, r = ring](double t) {
                return v * std::exp(-t / r) * std::sin(Turn * f * t) * (1 + 0.12 * std::sin(Turn * 6 * t));
            }));
    Add(stroke, Metal(0.05, 2400, 8, 0.01, dice), 0, 0.3);
    Sound sound;
    for (int i = 0; i < strokes; ++i) Add(sound, stroke, i * 0.24, i + 1 == strokes ? 1 : 0.85);
    sound = Room(sound, 0.9, 0.18, 6000);
    ToPeak(sound, 0.6);
    FadeEnds(sound, 0, 0.4);
    return sound;
}

inline Sound Note(double frequency, double seconds, double brightness = 0.3) {
    std::size_t i = 0;
    Sound sound = Glide(
        seconds, [=](double) { return frequency; },
        [=](double phase) {
            return Sine(phase) + brightness * Sine(phase * 2) + brightness * 0.5 * Sine(phase * 3.01);
        });
    Change(sound, [&](double s) { return s * Hit(double(i++) / Rate, 0.003, seconds * 0.28); });
    FadeEnds(sound, 0, 0.02);
    return sound;
}
inline double Pitch(double semitonesFromA) { return 440 * std::pow(2.0, semitonesFromA / 12); }
inline Sound Notes(std::initializer_list<double> pitches, double apart, double seconds, double brightness = 0.3) {
    Sound sound;
    double at = 0;
    for (double pitch : pitches) Add(sound, Note(Pitch(pitch), seconds, brightness), at), at += apart;
    return sound;
}

inline Sound Click(double pitch, Dice& dice) {
    Sound sound = Metal(0.07, 900 * pitch, 6, 0.011, dice);
    ToPeak(sound, 0.5);
    Sound body = Glide(
        0.07, [=](double t) { return 130 * pitch + 160 * std::exp(-t / 0.008); }, Sine);
    std::size_t i = 0;
    Change(body, [&](double s) { return s * Hit(double(i++) / Rate, 0.001, 0.018); });
    Add(sound, body, 0, 0.6);
    ToPeak(sound, 0.34);
    FadeEnds(sound, 0, 0.01);
    return sound;
}

}  // namespace sounds
