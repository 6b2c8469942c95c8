#pragma once
#include "Signal.h"

namespace sounds {

struct Vowel {
    double low, middle, high;  // frequencies that the mouth lets through
};
inline constexpr Vowel A{760, 1150, 2500}, O{520, 860, 2400}, E{480, 1900, 2550}, U{330, 780, 2250};

// What a person calls: pitch and volume over time, and the vowels.
struct Call {
    double seconds = 1;
    // A factor for the pitch at each moment. The argument is the elapsed part of the call, from 0 to 1.
    std::function<double(double)> pitch = [](double) { return 1.0; };
    std::function<double(double)> volume = [](double) { return 1.0; };
    Vowel from = A, to = A;
    double breath = 0.25;
};

inline Sound Person(const Call& call, double throat, Dice& dice) {
    double phase = 0, drift = 0, mouth = dice.Between(0.88, 1.14), shake = dice.Between(4, 7);
    Filter low(Filter::Band, call.from.low, 5), middle(Filter::Band, call.from.middle, 7),
        high(Filter::Band, call.from.high, 8), soft(Filter::Low, 2600);
    std::size_t count = 0;
    return Make(call.seconds, [&](double t) {
        double part = t / call.seconds;
        drift += dice.Noise() * 0.0006, drift *= 0.9998;
        if (count++ % 64 == 0) {
            auto between = [&](double a, double b) { return (a + (b - a) * part) * mouth; };
            low.Tune(between(call.from.low, call.to.low), 5);
            middle.Tune(between(call.from.middle, call.to.middle), 7);
            high.Tune(between(call.from.high, call.to.high), 8);
        }
        phase += throat * call.pitch(part) * (1 + drift + 0.02 * std::sin(Turn * shake * t)) / Rate;
        double source = soft(Saw(phase)) * (1 - call.breath) + dice.Noise() * call.breath * 0.8;
        return (low(source) + 0.6 * middle(source) + 0.35 * high(source)) * call.volume(part);
    });
}

inline double Throat(Dice& dice) { return dice.Value() < 0.68 ? dice.Between(95, 165) : dice.Between(180, 270); }

template <class F>
Sound People(double seconds, int people, F callOf, Dice& dice) {
    Sound all(Samples(seconds));
    for (int i = 0; i < people; ++i) {
        Call call = callOf(i);
        double at = dice.Between(0, std::max(0.0, seconds - call.seconds));
        Sound one = Person(call, Throat(dice), dice);
        FadeEnds(one, 0.03, 0.06);
        Add(all, one, at, dice.Between(0.3, 1));
    }
    all.resize(Samples(seconds));
    return all;
}

inline Sound Murmur(double seconds, int people, Dice& dice) {
    const Vowel vowels[] = {A, O, E, U};
    return People(
        seconds, people,
        [&](int) {
            double length = dice.Between(0.7, 2.2), beat = dice.Between(3.2, 5.4), lift = dice.Between(0.05, 0.25);
            Call call;
            call.seconds = length;
            call.pitch = [=](double part) { return 1 + lift * std::sin(part * length * beat * 2) - 0.15 * part; };
            call.volume = [=](double part) {
                double open = std::sin(Turn * beat * part * length);
                return 0.25 + 0.75 * std::max(0.0, open);
            };
            call.from = dice.Pick(vowels), call.to = dice.Pick(vowels);
            return call;
        },
        dice);
}

inline Sound Claps(double seconds, int hands, Dice& dice) {
    Sound all(Samples(seconds));
    Sound clap = Noise(0.03, dice);
    Pass(clap, Filter::Band, 1500, 1.2);
    std::size_t i = 0;
    Change(clap, [&](double s) { return s * Hit(double(i++) / Rate, 0.0005, 0.005); });
    for (int hand = 0; hand < hands; ++hand) {
        double beat = dice.Between(0.17, 0.29), speed = dice.Between(0.75, 1.3), loud = dice.Between(0.2, 1);
        Sound own = Resample(clap, speed);
        for (double at = dice.Between(0, beat); at < seconds - 0.05; at += beat * dice.Between(0.9, 1.1))
            Add(all, own, at, loud);
    }
    all.resize(Samples(seconds));
    return all;
}

inline Sound Whistle(Dice& dice) {
    double top = dice.Between(1900, 2900), length = dice.Between(0.35, 0.7);
    Sound sound = Glide(
        length, [=](double t) { return top * (0.65 + 0.35 * std::sin(std::numbers::pi * std::sqrt(t / length))); },
        Sine);
    FadeEnds(sound, 0.04, 0.1);
    return sound;
}

inline Sound Cheer(double seconds, double joy, Dice& dice) {
    Sound all = People(
        seconds, int(40 + 45 * joy),
        [&](int) {
            double length = dice.Between(0.9, std::min(2.4, seconds)), lift = dice.Between(0.15, 0.5) * joy;
            Call call;
            call.seconds = length;
            call.pitch = [=](double part) { return 1.5 + lift * std::sin(part * 2.6) - 0.2 * part; };
            call.volume = [=](double part) { return std::sin(std::numbers::pi * std::pow(part, 0.55)); };
            call.from = dice.Value() < 0.5 ? E : U, call.to = A;
            call.breath = 0.4;
            return call;
        },
        dice);
    ToPeak(all, 0.8);
    Sound roar = Noise(seconds, dice);
    Pass(roar, Filter::Band, 900, 0.5);
    Add(all, roar, 0, 0.2);
    Add(all, Claps(seconds, int(30 * joy), dice), 0, 0.12);
    for (int i = 0; i < int(4 * joy); ++i)
        Add(all, Whistle(dice), dice.Between(0.2, seconds * 0.7), dice.Between(0.02, 0.05));
    all.resize(Samples(seconds));
    std::size_t i = 0;
    Change(all, [&](double s) {
        double part = double(i++) / double(Samples(seconds));
        return s * std::min(1.0, part / 0.12) * std::pow(std::max(0.0, 1 - part), 0.7);
    });
    return all;
}

inline Sound Ooh(double seconds, double from, double to, double breath, Dice& dice) {
    return People(
        seconds, 60,
        [&](int) {
            Call call;
            call.seconds = seconds * dice.Between(0.7, 0.95);
            call.pitch = [=](double part) { return from + (to - from) * part; };
            call.volume = [](double part) { return std::sin(std::numbers::pi * std::pow(part, 0.45)); };
            call.from = O, call.to = U;
            call.breath = breath;
            return call;
        },
        dice);
}

inline Sound InHall(const Sound& people, double wet = 0.5) {
    Sound sound = Room(people, 1.6, wet, 3200, 1.4);
    Pass(sound, Filter::High, 140), Pass(sound, Filter::Low, 6500);
    return sound;
}

}  // namespace sounds
