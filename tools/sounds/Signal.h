#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <numbers>
#include <string_view>
#include <vector>

namespace sounds {

inline constexpr double Rate = 44100;
inline constexpr double Turn = 2 * std::numbers::pi;
using Sound = std::vector<float>;

inline std::size_t Samples(double seconds) { return std::size_t(std::max(seconds, 0.0) * Rate); }
inline double Seconds(const Sound& sound) { return double(sound.size()) / Rate; }

// Random numbers with a name as their seed, so the same name always gives the same sound.
class Dice {
public:
    explicit Dice(std::string_view name) {
        for (char letter : name) state_ = (state_ ^ std::uint8_t(letter)) * 1099511628211u;
        for (int i = 0; i < 4; ++i) Next();
    }
    double Value() { return double(Next() >> 11) / double(1ull << 53); }  // from 0 to 1
    double Between(double low, double high) { return low + (high - low) * Value(); }
    double Noise() { return Value() * 2 - 1; }
    int Whole(int count) { return int(Value() * count); }
    template <class List>
    auto& Pick(const List& list) {
        return list[std::size_t(Whole(int(std::size(list))))];
    }

private:
    std::uint64_t Next() {
        state_ ^= state_ << 13, state_ ^= state_ >> 7, state_ ^= state_ << 17;
        return state_;
    }
    std::uint64_t state_ = 14695981039346656037u;
};

// A second-order filter, whose frequency can change while it runs.
class Filter {
public:
    enum Kind { Low, High, Band };
    Filter(Kind kind, double frequency, double sharpness = 0.707) : kind_(kind) { Tune(frequency, sharpness); }
    void Tune(double frequency, double sharpness = 0.707) {
        double w = Turn * std::clamp(frequency, 10.0, Rate * 0.45) / Rate, alpha = std::sin(w) / (2 * sharpness);
        double c = std::cos(w), a0 = 1 + alpha;
        if (kind_ == Low) b0_ = (1 - c) / 2 / a0, b1_ = (1 - c) / a0, b2_ = b0_;
        if (kind_ == High) b0_ = (1 + c) / 2 / a0, b1_ = -(1 + c) / a0, b2_ = b0_;
        if (kind_ == Band) b0_ = alpha / a0, b1_ = 0, b2_ = -b0_;
        a1_ = -2 * c / a0, a2_ = (1 - alpha) / a0;
    }
    double operator()(double in) {
        double out = b0_ * in + z1_;
        z1_ = b1_ * in - a1_ * out + z2_;
        z2_ = b2_ * in - a2_ * out;
        return out;
    }

private:
    Kind kind_;
    double b0_ = 0, b1_ = 0, b2_ = 0, a1_ = 0, a2_ = 0, z1_ = 0, z2_ = 0;
};

template <class F>
Sound Make(double seconds, F sample) {
    Sound sound(Samples(seconds));
    for (std::size_t i = 0; i < sound.size(); ++i) sound[i] = float(sample(double(i) / Rate));
    return sound;
}

inline void Add(Sound& to, const Sound& what, double at = 0, double volume = 1) {
    std::size_t start = Samples(at);
    if (to.size() < start + what.size()) to.resize(start + what.size());
    for (std::size_t i = 0; i < what.size(); ++i) to[start + i] += what[i] * float(volume);
}
template <class F>
void Change(Sound& sound, F change) {
    for (float& sample : sound) sample = float(change(double(sample)));
}
inline void Pass(Sound& sound, Filter::Kind kind, double frequency, double sharpness = 0.707) {
    Change(sound, Filter(kind, frequency, sharpness));
}
inline void Drive(Sound& sound, double amount) {
    Change(sound, [amount](double s) { return std::tanh(s * amount) / std::tanh(amount); });
}
inline double Peak(const Sound& sound) {
    float peak = 0;
    for (float sample : sound) peak = std::max(peak, std::abs(sample));
    return peak;
}
inline double Power(const Sound& sound) {  // root mean square
    double sum = 0;
    for (float sample : sound) sum += double(sample) * sample;
    return std::sqrt(sum / double(std::max<std::size_t>(sound.size(), 1)));
}
inline void Scale(Sound& sound, double factor) {
    for (float& sample : sound) sample *= float(factor);
}
inline void ToPeak(Sound& sound, double peak) {
    if (double now = Peak(sound); now > 0) Scale(sound, peak / now);
}
inline void FadeEnds(Sound& sound, double in, double out) {
    std::size_t first = std::min(Samples(in), sound.size()), last = std::min(Samples(out), sound.size());
    for (std::size_t i = 0; i < first; ++i) sound[i] *= float(i) / float(first);
    for (std::size_t i = 0; i < last; ++i) sound[sound.size() - 1 - i] *= float(i) / float(last);
}
// A volume that rises in `attack` seconds, then falls to about a third in each `decay` seconds.
inline double Hit(double t, double attack, double decay) {
    return t < attack ? t / attack : std::exp(-(t - attack) / decay);
}
inline Sound Resample(const Sound& sound, double speed) {
    Sound out(std::size_t(double(sound.size()) / speed));
    for (std::size_t i = 0; i < out.size(); ++i) {
        double at = double(i) * speed;
        auto left = std::size_t(at);
        double part = at - double(left);
        out[i] = left + 1 < sound.size() ? float(sound[left] * (1 - part) + sound[left + 1] * part) : 0;
    }
    return out;
}
// Blends the end into the beginning, so that the sound can repeat. This makes it `overlap` seconds shorter.
inline Sound Loop(Sound sound, double overlap) {
    std::size_t count = Samples(overlap), length = sound.size() - count;
    for (std::size_t i = 0; i < count; ++i) {
        double in = std::sqrt(double(i) / double(count)), out = std::sqrt(1 - double(i) / double(count));
        sound[i] = float(sound[i] * in + sound[length + i] * out);
    }
    sound.resize(length);
    return sound;
}

inline double Saw(double phase) { return 2 * (phase - std::floor(phase)) - 1; }

// A tone with changing frequency. `timbre` returns the wave for a phase, which grows by 1 in each cycle.
template <class F, class W>
Sound Glide(double seconds, F frequency, W timbre) {
    double phase = 0;
    return Make(seconds, [&](double t) {
        phase += frequency(t) / Rate;
        return timbre(phase);
    });
}
inline double Sine(double phase) { return std::sin(Turn * phase); }

inline Sound Noise(double seconds, Dice& dice) {
    return Make(seconds, [&](double) { return dice.Noise(); });
}

// Metal that is hit: many tones outside of any scale. The high ones fade first.
inline Sound Metal(double seconds, double lowest, int tones, double ring, Dice& dice) {
    Sound sound(Samples(seconds));
    for (int i = 0; i < tones; ++i) {
        double frequency = lowest * std::pow(i + 1.0, 1.45) * dice.Between(0.92, 1.08);
        if (frequency > 14000) break;
        double decay = ring / (1 + i * 0.45), volume = 1 / std::pow(i + 1.0, 0.6), start = dice.Value();
        for (std::size_t s = 0; s < sound.size(); ++s) {
            double t = double(s) / Rate;
            sound[s] += float(volume * std::exp(-t / decay) * std::sin(Turn * (frequency * t + start)));
        }
    }
    return sound;
}

// Reverb: echoes that become denser and duller.
inline Sound Room(const Sound& dry, double seconds, double wet, double dullness = 4500, double size = 1) {
    constexpr double delays[] = {0.0297, 0.0371, 0.0411, 0.0437, 0.0533, 0.0617};
    Sound out(dry.size() + Samples(seconds));
    Sound echoes(out.size());
    for (double delay : delays) {
        std::size_t length = Samples(delay * size), at = 0;
        double feedback = std::pow(0.001, delay * size / seconds);
        Sound line(length);
        Filter dull(Filter::Low, dullness);
        for (std::size_t i = 0; i < out.size(); ++i) {
            float heard = line[at];
            echoes[i] += heard / float(std::size(delays));
            line[at] = float(dull(heard * feedback) + (i < dry.size() ? dry[i] : 0));
            at = (at + 1) % length;
        }
    }
    for (double delay : {0.0051, 0.0127}) {  // makes the echoes less distinct
        std::size_t length = Samples(delay), at = 0;
        Sound line(length);
        for (float& sample : echoes) {
            float held = line[at], next = sample + held * 0.6f;
            line[at] = next;
            sample = held - next * 0.6f;
            at = (at + 1) % length;
        }
    }
    for (std::size_t i = 0; i < out.size(); ++i) out[i] = (i < dry.size() ? dry[i] : 0) + echoes[i] * float(wet);
    return out;
}

}  // namespace sounds
