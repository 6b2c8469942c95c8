#pragma once
#include <string>

#include "Effects.h"
#include "Signal.h"

namespace sounds {

struct Stereo {
    Sound left, right;
    std::size_t Size() const { return left.size(); }
};
inline void AddTo(Stereo& mix, const Sound& sound, double at, double volume, double pan = 0) {
    Add(mix.left, sound, at, volume * std::min(1.0, 1 - pan));
    Add(mix.right, sound, at, volume * std::min(1.0, 1 + pan));
}

struct Style {
    std::string name;  // also the seed for the random parts of the music
    double beats = 126;
    int key = -19;  // semitones from A4 to the key note
    std::vector<int> scale{0, 2, 3, 5, 7, 8, 10};
    std::vector<int> chords{0, 0, 5, 6};  // steps of the scale; each lasts two bars
    double dirt = 1;                      // distortion of bass and guitars
    double air = 0.3;                     // strength of the reverb
};

// The volume of each instrument in a section of the piece.
struct Section {
    double kick = 0, snare = 0, hats = 0, machine = 0, bass = 0, guitar = 0, arp = 0, pad = 0, lead = 0;
    bool halfTime = false, fill = false, riser = false, otherTune = false;
    int bars = 8;
};

class Band {
public:
    explicit Band(const Style& style) : style_(style), dice_(style.name) {
        kick_ = Drum(0.36, 44, 150, 0.1, 0.03);
        Drive(kick_, 2.4), ToPeak(kick_, 0.9);
        snare_ = SnareDrum();
        for (int i = 0; i < 3; ++i) hats_.push_back(Hat(i == 2 ? 0.16 : 0.035));
        for (int i = 0; i < 4; ++i) {
            machines_.push_back(Metal(0.4, dice_.Between(160, 520), 10, 0.07, dice_));
            ToPeak(machines_.back(), 0.5);
        }
        for (int i = 0; i < 3; ++i) {
            toms_.push_back(Drum(0.4, 70 + 26 * i, 60, 0.12, 0.05));
            ToPeak(toms_.back(), 0.7);
        }
        WriteMelody();
    }

    // Plays all sections in turn. With `loop`, the last echoes continue in the first bar.
    Stereo Play(const std::vector<Section>& sections, bool loop, double tail = 2.2) {
        int bars = 0;
        for (const Section& section : sections) bars += section.bars;
        double length = bars * Bar();
        drums_ = dry_ = wet_ = Empty(length + tail);
        duck_.clear();
        int first = 0;
        for (const Section& section : sections) {
            for (int bar = 0; bar < section.bars; ++bar) PlayBar(section, first + bar, bar);
            if (section.riser) Riser((first + section.bars) * Bar());
            first += section.bars;
        }
        for (Stereo* part : {&drums_, &dry_, &wet_})
            for (Sound* channel : {&part->left, &part->right}) channel->resize(Samples(length + tail));
        return Master(length, loop);
    }

    double Bar() const { return 240 / style_.beats; }
    double Step() const { return Bar() / 16; }

    void Kick(double at, double volume) {
        AddTo(drums_, kick_, at, volume);
        duck_.push_back(at);
    }
    void Snare(double at, double volume) { AddTo(drums_, snare_, at, volume), AddTo(wet_, snare_, at, volume * 0.35); }
    void Tom(int which, double at, double volume) {
        AddTo(drums_, toms_[std::size_t(which)], at, volume, (which - 1) * 0.4);
        AddTo(wet_, toms_[std::size_t(which)], at, volume * 0.4);
    }

private:
    static Stereo Empty(double seconds) { return {Sound(Samples(seconds)), Sound(Samples(seconds))}; }

    Sound Drum(double length, double low, double drop, double hold, double click) {
        Sound sound = Glide(
            length, [=](double t) { return low + drop * std::exp(-t / 0.022); }, Sine);
        std::size_t i = 0;
        Change(sound, [&](double s) { return s * Hit(double(i++) / Rate, 0.0008, hold); });
        Sound stick = Noise(0.012, dice_);
        Pass(stick, Filter::Low, 4200);
        FadeEnds(stick, 0, 0.01);
        Add(sound, stick, 0, click * 8);
        FadeEnds(sound, 0, 0.05);
        return sound;
    }
    Sound SnareDrum() {
        Sound sound = Drum(0.3, 175, 90, 0.05, 0.02);
        Sound wires = Noise(0.3, dice_);
        Pass(wires, Filter::High, 1300), Pass(wires, Filter::Low, 8000);
        std::size_t i = 0;
        Change(wires, [&](double s) { return s * Hit(double(i++) / Rate, 0.001, 0.07); });
        Add(sound, wires, 0, 0.7);
        Drive(sound, 1.8);
        ToPeak(sound, 0.75);
        return sound;
    }
    Sound Hat(double ring) {
        Sound sound = Noise(ring * 4, dice_);
        Pass(sound, Filter::High, 7200), Pass(sound, Filter::High, 5000);
        std::size_t i = 0;
        Change(sound, [&](double s) { return s * Hit(double(i++) / Rate, 0.0006, ring); });
        ToPeak(sound, 0.3);
        return sound;
    }

    double Tone(int step, int octave = 0) const {
        int count = int(style_.scale.size()), fold = step >= 0 ? step / count : (step - count + 1) / count;
        return Pitch(style_.key + style_.scale[std::size_t(step - fold * count)] + 12 * (fold + octave));
    }

    // Several sawtooth waves with slightly different pitch, through a filter that closes.
    Sound Synth(double frequency, double length, double open, double close, double fall, int voices, double spread,
                double attack = 0.004) {
        Sound sound(Samples(length));
        for (int voice = 0; voice < voices; ++voice) {
            double detune = voices < 2 ? 1 : 1 + spread * (2.0 * voice / (voices - 1) - 1), phase = dice_.Value();
            for (float& sample : sound) {
                phase += frequency * detune / Rate;
                sample += float(Soft(phase, frequency * detune / Rate));
            }
        }
        Filter low(Filter::Low, open, 1.1);
        std::size_t i = 0;
        Change(sound, [&](double s) {
            double t = double(i++) / Rate;
            if (i % 32 == 1) low.Tune(close + (open - close) * std::exp(-t / fall), 1.1);
            return low(s) * std::min(1.0, t / attack) / voices;
        });
        FadeEnds(sound, 0, std::min(0.03, length / 3));
        return sound;
    }
    // A sawtooth wave without the high frequencies that would cause aliasing.
    static double Soft(double phase, double step) {
        double at = phase - std::floor(phase), value = 2 * at - 1;
        if (at < step) at /= step, value -= at + at - at * at - 1;
        else if (at > 1 - step) at = (at - 1) / step, value -= at * at + at + at + 1;
        return value;
    }

    int Chord(int bar) const { return style_.chords[std::size_t(bar / 2) % style_.chords.size()]; }

    void PlayBar(const Section& section, int bar, int barInSection) {
        double at = bar * Bar();
        bool lastBar = barInSection + 1 == section.bars;
        PlayDrums(section, at, barInSection, section.fill && lastBar);
        if (section.bass > 0) PlayBass(at, Chord(bar), section.bass, section.halfTime);
        if (section.guitar > 0) PlayGuitar(at, Chord(bar), section.guitar, barInSection);
        if (section.arp > 0) PlayArp(at, Chord(bar), section.arp, barInSection);
        if (section.pad > 0 && bar % 2 == 0) PlayPad(at, Chord(bar), section.pad);
        if (section.lead > 0) PlayLead(at, Chord(bar), section.lead, barInSection + (section.otherTune ? 8 : 0));
    }

    void PlayDrums(const Section& section, double at, int bar, bool fill) {
        static const char* kicks[] = {"x...x...x...x...", "x...x...x...x.x.", "x..x..x.x...x...", "x.....x...x....."};
        const char* kick = kicks[section.halfTime ? 3 : bar % 4 == 3 ? 1 : 0];
        for (int step = 0; step < 16; ++step) {
            double now = at + step * Step();
            if (fill && step >= 8) {
                if (step % 2 == 0 || step > 12) Tom((step / 2) % 3, now, section.kick * 0.7);
                continue;
            }
            if (section.kick > 0 && kick[step] == 'x') Kick(now, section.kick);
            if (section.snare > 0 && (section.halfTime ? step == 8 : step % 8 == 4)) Snare(now, section.snare);
            if (section.hats > 0) {
                bool open = step % 4 == 2;
                double accent = open ? 1 : step % 2 ? 0.35 : 0.6;
                AddTo(drums_, hats_[open && bar % 2 ? 2 : std::size_t(step % 2)], now + (step % 2) * Step() * 0.08,
                      section.hats * accent * dice_.Between(0.8, 1), 0.25);
            }
            if (section.machine > 0 && machine_[std::size_t(bar % 2 * 16 + step)] >= 0) {
                const Sound& hit = machines_[std::size_t(machine_[std::size_t(bar % 2 * 16 + step)])];
                AddTo(drums_, hit, now, section.machine * 0.5, dice_.Between(-0.7, 0.7));
                AddTo(wet_, hit, now, section.machine * 0.3);
            }
        }
    }

    void PlayBass(double at, int chord, double volume, bool slow) {
        for (int step = 0; step < 16; step += slow ? 4 : 1) {
            if (!slow && step % 4 == 0) continue;
            int octave = !slow && (step == 7 || step == 14) ? 1 : 0;
            Sound note =
                Synth(Tone(chord, octave - 1), Step() * (slow ? 3.6 : 0.92), 1100 * style_.dirt, 170, 0.05, 2, 0.004);
            Sound sub = Note(Tone(chord, octave - 1), Step() * (slow ? 3.6 : 0.92), 0);
            Add(note, sub, 0, 0.7);
            Drive(note, 1.5 * style_.dirt);
            AddTo(dry_, note, at + step * Step(), volume * (step % 2 ? 0.85 : 1) * 0.55);
        }
    }

    // Plays a rhythm of fifths on distorted guitars, mostly muted with the hand.
    void PlayGuitar(double at, int chord, double volume, int bar) {
        static const char* patterns[] = {"x.xx.xx.x.xx.xx.", "X.......x.x.X..."};
        const char* pattern = patterns[bar % 4 == 3];
        for (int step = 0; step < 16; ++step) {
            if (pattern[step] == '.') continue;
            bool rings = pattern[step] == 'X';
            double length = Step() * (rings ? 5.5 : 1.1);
            for (double side : {-0.75, 0.75}) {
                Sound note = Synth(Tone(chord) * (1 + side * 0.0015), length, 5000, rings ? 2600 : 500,
                                   rings ? 0.4 : 0.05, 1, 0);
                Add(note, Synth(Tone(chord + 4) * (1 - side * 0.002), length, 5000, rings ? 2600 : 500, 0.1, 1, 0));
                Drive(note, 5 * style_.dirt);
                Pass(note, Filter::Low, 3600), Pass(note, Filter::High, 110);
                AddTo(dry_, note, at + step * Step() + (side > 0 ? 0.008 : 0), volume * 0.22, side);
            }
        }
    }

    void PlayArp(double at, int chord, double volume, int bar) {
        static const int figures[2][8] = {{0, 2, 4, 7, 4, 2, 4, 2}, {0, 4, 2, 4, 7, 4, 9, 7}};
        for (int step = 0; step < 16; step += 2) {
            int tone = chord + figures[bar / 2 % 2][step / 2];
            Sound note = Synth(Tone(tone, 1), Step() * 1.9, 3200, 350, 0.07, 2, 0.003);
            AddTo(dry_, note, at + step * Step(), volume * 0.16, step % 4 ? 0.45 : -0.45);
            AddTo(wet_, note, at + step * Step() + Step() * 3, volume * 0.12, step % 4 ? -0.6 : 0.6);
        }
    }

    void PlayPad(double at, int chord, double volume) {
        for (int tone : {0, 2, 4, 6}) {
            Sound note = Synth(Tone(chord + tone, tone == 6 ? 0 : 1), Bar() * 2, 700, 1300, 3, 5, 0.006, 0.5);
            FadeEnds(note, 0, 0.6);
            AddTo(dry_, note, at, volume * 0.09, (tone - 3) * 0.2);
            AddTo(wet_, note, at, volume * 0.12, (3 - tone) * 0.25);
        }
    }

    void PlayLead(double at, int chord, double volume, int bar) {
        for (const Tune& tune : melody_[std::size_t(bar % 16)]) {
            Sound note = Synth(Tone(chord + tune.tone, 1), Step() * tune.steps * 0.95, 2600, 1100, 0.2, 3, 0.005, 0.01);
            std::size_t i = 0;
            Change(note, [&](double s) { return s * Hit(double(i++) / Rate, 0.01, 0.5); });
            AddTo(dry_, note, at + tune.at * Step(), volume * 0.24, 0.1);
            AddTo(wet_, note, at + tune.at * Step(), volume * 0.14, -0.3);
            AddTo(wet_, note, at + (tune.at + 6) * Step(), volume * 0.1, 0.5);
        }
    }

    void Riser(double end) {
        double length = Bar() * 2;
        Sound sound = Swoosh(length, 400, 6000, 0.99, dice_);
        AddTo(wet_, sound, end - length, 0.35), AddTo(dry_, sound, end - length, 0.2);
    }

    struct Tune {
        int at, steps, tone;
    };
    void WriteMelody() {
        static const char* rhythms[] = {"x..x..x.....x...", "x.....x.x.......", "x...x.x...x.....", "x..x..x..x..x..."};
        auto phrase = [&](int rhythm) {
            std::vector<Tune> tunes;
            int tone = dice_.Pick(std::vector<int>{2, 4, 7});
            for (int step = 0; step < 16; ++step) {
                if (rhythms[rhythm][step] != 'x') continue;
                int next = step + 1;
                while (next < 16 && rhythms[rhythm][next] != 'x') ++next;
                if (step % 8 == 0) tone = dice_.Pick(std::vector<int>{0, 2, 4, 7});
                else tone += dice_.Pick(std::vector<int>{-2, -1, -1, 1, 1, 2});
                tone = std::clamp(tone, -1, 9);
                tunes.push_back({step, std::min(next - step, 6), tone});
            }
            return tunes;
        };
        for (int tune = 0; tune < 2; ++tune) {
            auto a = phrase(dice_.Whole(4)), b = phrase(1), c = phrase(dice_.Whole(4));
            for (auto& bar : {a, b, a, c, a, b, c, std::vector<Tune>{{0, 12, tune ? 7 : 4}}}) melody_.push_back(bar);
        }
        for (int& hit : machine_) hit = dice_.Value() < 0.2 ? dice_.Whole(4) : -1;
    }

    Stereo Master(double length, bool loop) {
        Duck(dry_);
        Stereo mix = drums_;
        for (auto [channel, dry, wet, size] : {std::tuple{&mix.left, &dry_.left, &wet_.left, 1.0},
                                               std::tuple{&mix.right, &dry_.right, &wet_.right, 1.07}}) {
            Sound room = Room(*wet, 1.8, 1, 4200, size);
            Pass(room, Filter::High, 220);
            for (std::size_t i = 0; i < channel->size(); ++i) (*channel)[i] += (*dry)[i] + room[i] * float(style_.air);
            if (loop) {
                std::size_t end = Samples(length);
                for (std::size_t i = end; i < channel->size(); ++i) (*channel)[i - end] += (*channel)[i];
                channel->resize(end);
            }
        }
        return mix;
    }
    // Lowers the instruments other than drums for a moment at each kick drum.
    void Duck(Stereo& mix) {
        std::vector<float> gain(mix.Size(), 1);
        for (double at : duck_)
            for (std::size_t i = 0; i < Samples(0.22); ++i)
                if (std::size_t place = Samples(at) + i; place < gain.size())
                    gain[place] = std::min(gain[place], float(0.35 + 0.65 * double(i) / double(Samples(0.22))));
        for (std::size_t i = 0; i < gain.size(); ++i) mix.left[i] *= gain[i], mix.right[i] *= gain[i];
    }

    Style style_;
    Dice dice_;
    Sound kick_, snare_;
    std::vector<Sound> hats_, machines_, toms_;
    std::vector<std::vector<Tune>> melody_;
    int machine_[32];
    Stereo drums_, dry_, wet_;
    std::vector<double> duck_;
};

// Gives a piece the loudness `power`, and limits its peaks.
inline void Finish(Stereo& mix, double power) {
    for (Sound* channel : {&mix.left, &mix.right}) {
        Pass(*channel, Filter::High, 32);
        Sound bright = *channel;  // high tones, which stay clear under the noise of a crowd
        Pass(bright, Filter::High, 1700);
        Add(*channel, bright, 0, 0.5);
    }
    double now = (Power(mix.left) + Power(mix.right)) / 2;
    for (Sound* channel : {&mix.left, &mix.right}) {
        Scale(*channel, power / std::max(now, 1e-6));
        Change(*channel, [](double s) {
            return std::abs(s) < 0.6 ? s : std::copysign(0.6 + 0.35 * std::tanh((std::abs(s) - 0.6) / 0.35), s);
        });
    }
}

}  // namespace sounds
