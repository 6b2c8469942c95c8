// Creates all sounds of the game, and the files with their keys:
//   makesounds [effects] [crowd] [music] [voices]      all of them if none is named
// Needs `espeak-ng` for the voices and `sox` for packing the files. The results are always the same. They are kept in
// content/14_AudioAssets, so players don't need this tool.
#include <algorithm>
#include <cstdio>
#include <map>
#include <set>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "fight/arena/ArenaFile.h"
#include "fight/audio/AudioGroup.h"
#include "fight/match/ArenaScenes.h"
#include "sounds/Crowd.h"
#include "sounds/Library.h"
#include "sounds/Music.h"
#include "sounds/Speech.h"
#include "ui/events/FightSoundEvents.h"

using namespace sounds;
using engine::Replace;

namespace {

struct BlowKind {
    const char* key;
    double weight;
};
constexpr BlowKind blows[] = {{"Tiny_Attack", 0.05},    {"Small_Attack", 0.18},       {"Small_Attack_1", 0.22},
                              {"Medium_Attack", 0.38},  {"Medium_Attack_1", 0.42},    {"Heavy_Attack", 0.62},
                              {"Heavy_Attack_1", 0.68}, {"Super_Heavy_Attack", 0.84}, {"Super_Heavy_Attack_1", 0.88},
                              {"Extreme_Attack", 1.0}};

void MakeBlows() {
    struct Size {
        const char* name;
        Role role;
        double size;
    };
    for (Size s : {Size{"Female", Role::FEMALE, 0.84}, Size{"Light", Role::LIGHT_WEIGHT, 0.92},
                   Size{"Middle", Role::MIDDLE_WEIGHT, 1.0}, Size{"Heavy", Role::HEAVY_WEIGHT, 1.2}}) {
        std::string asset = std::string("Hit_SFX/") + s.name, files = "Sounds/" + std::string(s.name) + "/";
        auto add = [&](const char* key, int takes, float volume, auto make) {
            Group(asset, {s.role}, key, Takes(files + key, takes, make), volume, 0.05f);
        };
        for (BlowKind blow : blows) add(blow.key, 2, 1, [&](Dice& dice) { return Blow(blow.weight, s.size, dice); });
        add("Block_Light", 2, 0.9f, [&](Dice& dice) { return Block(0.1, s.size, dice); });
        add("Block_Heavy", 2, 1, [&](Dice& dice) { return Block(0.9, s.size, dice); });
        add("Fall_Impact_Metal", 2, 1, [&](Dice& dice) { return Fall(s.size, true, dice); });
        add("Fall_Impact_Dirt_Surface", 1, 1, [&](Dice& dice) { return Fall(s.size, false, dice); });
        add("Left_Hand_Movement", 2, 1, [&](Dice& dice) { return Servo(0.2, 170, 420, s.size, dice); });
        add("Right_Hand_Movement", 2, 1, [&](Dice& dice) { return Servo(0.24, 150, 380, s.size, dice); });
        add("Walk_left_foot", 2, 1, [&](Dice& dice) { return Step(s.size, dice); });
        add("Walk_right_foot", 2, 1, [&](Dice& dice) { return Step(s.size, dice); });
        add("Dash", 2, 1, [&](Dice& dice) { return sounds::Dash(s.size, dice); });
        add("Get_Up", 1, 1, [&](Dice& dice) { return Servo(0.8, 70, 190, s.size, dice); });
        add("Powerful_Hook_Windup", 1, 1, [&](Dice& dice) { return WindUp(0.26, s.size, dice); });
        add("Double_Uppercut_Init", 1, 1, [&](Dice& dice) { return WindUp(0.28, s.size, dice); });
        add("Powerful_RightHook_Init", 1, 1, [&](Dice& dice) { return WindUp(0.3, s.size, dice); });
        add("Aggressive_right_punch_activate", 1, 1, [&](Dice& dice) { return WindUp(0.34, s.size, dice); });
    }
}

void MakeFightSounds() {
    const std::string asset = "ZELT_Ingame", files = "Sounds/Fight/";
    auto add = [&](const Roles& roles, const char* key, int takes, auto make, float volume = 1) {
        Group(asset, roles, key, Takes(files + Replace(key, " ", "_"), takes, make), volume, takes > 1 ? 0.04f : 0);
    };
    for (int level = 1; level <= 3; ++level)
        add({Role::PLAYER}, ("SP" + std::to_string(level) + "_Move_Activate").c_str(), 1,
            [&](Dice& dice) { return PowerUp(level, dice); });
    add({Role::PLAYER}, "SP_Move_Missed", 1, [](Dice& dice) { return PowerDown(dice); });
    add({Role::PLAYER, Role::ENVIRONMENT}, "Round_End_Bell", 1, [](Dice& dice) { return Bell(3, dice); });
    add({Role::ENVIRONMENT}, "Bell", 1, [](Dice& dice) { return Bell(1, dice); });
    add({Role::PLAYER}, "RipOff_Short_Circuit", 3, [](Dice& dice) { return ShortCircuit(0.9, dice); });
    add({Role::PLAYER}, "RipOff_Tear", 2, [](Dice& dice) { return Tear(0.7, dice); });
    add({Role::PLAYER}, "Heavy_Attack", 2, [](Dice& dice) { return Blow(0.66, 1, dice); });
    add({Role::PLAYER}, "Farting_Sfx", 1, [](Dice& dice) {
        Sound steam = Swoosh(0.8, 500, 3200, 0.2, dice);
        Add(steam, Servo(0.6, 90, 60, 1.2, dice), 0, 1.4);
        return steam;
    });
    add({Role::PLAYER}, "Color_Blast_Sfx", 1, [](Dice& dice) {
        Sound blast = Blow(0.4, 0.8, dice);
        Add(blast, Notes({-9, -5, -2, 3, 7}, 0.05, 0.5), 0.03, 0.12);
        return blast;
    });
    add({Role::PLAYER}, "Flame_Loop", 1, [](Dice& dice) {
        Sound fire = Noise(1.2, dice), roar = Noise(1.2, dice);
        Pass(fire, Filter::High, 900), Pass(fire, Filter::Low, 5200), Pass(roar, Filter::Low, 260);
        Add(fire, roar, 0, 2.6);
        ToPeak(fire, 0.4);
        FadeEnds(fire, 0.03, 0.03);
        return fire;
    });
    add({Role::ENVIRONMENT}, "CountDown", 1, [](Dice& dice) {
        Sound beeps;
        for (int i = 0; i < 3; ++i) Add(beeps, Note(Pitch(-12), 0.2, 0.5), i * 0.9, 0.3);
        Add(beeps, Note(Pitch(0), 0.6, 0.5), 2.7, 0.35);
        Add(beeps, Bell(1, dice), 2.7, 0.7);
        return beeps;
    });
    for (int count = 1; count <= 3; ++count)
        add({Role::ENVIRONMENT}, ("Pin_" + std::to_string(count)).c_str(), 1,
            [&](Dice& dice) { return Block(0.5, 1.4 - 0.15 * count, dice); });
}

struct MoveSound {
    double seconds, size, from, to;
};
Sound MoveBed(const std::string& move, Dice& dice) {
    static const std::map<std::string, MoveSound> classes = {
        {"Zaduzod", {1.5, 1.0, 130, 460}}, {"Scrapyard", {1.7, 1.3, 60, 210}}, {"Precision", {1.3, 0.85, 210, 720}},
        {"Combat", {1.5, 1.1, 95, 320}},   {"Hitech", {1.4, 0.8, 260, 980}},   {"Underground", {1.6, 1.2, 80, 260}}};
    auto known = classes.find(move.substr(0, move.find('_')));
    MoveSound base = known == classes.end() ? MoveSound{1.6, 1, 110, 400} : known->second;
    Sound sound = Servo(base.seconds * dice.Between(0.55, 0.8), base.from, base.to, base.size, dice);
    Scale(sound, 1.5);
    for (int swing = 0; swing < 2 + dice.Whole(2); ++swing)
        Add(sound, Swoosh(0.42, 240, 2300 / base.size, 0.6, dice), dice.Between(0.1, base.seconds - 0.4), 0.7);
    Sound charge = Glide(
        base.seconds, [&, b = base](double t) { return b.from * std::pow(b.to / b.from, t / b.seconds); },
        [](double phase) { return Saw(phase) + Saw(phase * 1.503) + 0.6 * Saw(phase * 2.01); });
    Filter low(Filter::Low, 300, 2);
    std::size_t i = 0;
    Change(charge, [&](double s) {
        double part = double(i++) / Rate / base.seconds;
        if (i % 32 == 1) low.Tune(300 + 2600 * part, 2);
        return low(s) * part * (1 - part);
    });
    Add(sound, charge, 0, 0.16);
    if (move.find("RipOff") != move.npos) Add(sound, Tear(0.9, dice), 0.5, 0.7);
    sound = Room(sound, 0.8, 0.25, 4500);
    ToPeak(sound, 0.42);
    FadeEnds(sound, 0.01, 0.2);
    return sound;
}

Sound Fanfare(const std::string& move, bool isWin, Dice& dice) {
    Sound sound = MoveBed(move, dice);
    Add(sound, Blow(0.5, 1, dice), 0.9, 0.6), Add(sound, Blow(0.6, 1, dice), 1.25, 0.7);
    static const double figures[][3] = {{0, 3, 7}, {0, 5, 7}, {0, 7, 10}, {0, 2, 7}, {0, 7, 12}};
    auto& figure = dice.Pick(figures);
    for (int note = 0; note < 3; ++note)
        for (double octave : {0.0, 12.0}) {
            Sound horn = Glide(
                isWin && note == 2 ? 0.9 : 0.3, [&](double) { return Pitch(figure[note] - 21 + octave); },
                [](double phase) { return Saw(phase) + Saw(phase * 1.006); });
            Pass(horn, Filter::Low, 1500);
            FadeEnds(horn, 0.02, 0.15);
            Add(sound, horn, 1.3 + note * 0.2, 0.07);
        }
    sound = Room(sound, 1, 0.2, 4000);
    ToPeak(sound, 0.5);
    FadeEnds(sound, 0, 0.3);
    return sound;
}

void MakeMoves() {
    std::set<std::string> moves;
    for (const char* kind : {"Special", "Intro", "Win", "TitleVictory"})
        for (const std::string& file : Files::List(Files::ContentFolder() + "/06_RobotAssets/Animations/" + kind, true))
            moves.insert(file.substr(0, file.find('/')));
    for (const std::string& move : moves) {
        std::string asset = "Characters/Move Specific/" + move;
        bool isIntro = move.find("_Intro_") != move.npos,
             isWin = move.find("_Win_") != move.npos || move.starts_with("TitleVictory");
        if (!isIntro && !isWin) {
            Group(asset, {Role::PLAYER}, move,
                  Takes("Sounds/Moves/" + move, 1, [&](Dice& dice) { return MoveBed(move, dice); }));
            continue;
        }
        std::string moment = isIntro ? "Intro" : "Win";
        Names clip = Takes(moment + "/" + move, 1, [&](Dice& dice) { return Fanfare(move, isWin, dice); });
        Group(asset, {Role::ENEMY}, move + "_Player_" + moment, clip, 0.8f);
        Group(asset, {Role::ENEMY_STATE}, move + "_Opponent_" + moment, clip, 0.8f);
    }
}

// The voice of a robot: a few chirps that are different for each robot.
void MakeRobots() {
    for (const std::string& file : Files::List(Files::ContentFolder() + "/08_CharacterDataAssets/Characters")) {
        std::string robot = file.substr(0, file.rfind('.'));
        Names clip = Takes(
            "Sounds/Robots/" + robot, 1,
            [](Dice& dice) {
                Sound talk;
                double base = dice.Between(-24, -2), at = 0;
                for (int i = 0; i < 3 + dice.Whole(3); ++i, at += dice.Between(0.07, 0.13)) {
                    double from = Pitch(base + dice.Whole(12)), to = Pitch(base + dice.Whole(12));
                    Sound chirp = Glide(
                        0.1, [&](double t) { return from + (to - from) * t * 10; },
                        [](double phase) { return Saw(phase) > 0 ? 0.6 : -0.6; });
                    Pass(chirp, Filter::Band, 1100, 0.8);
                    FadeEnds(chirp, 0.008, 0.03);
                    Add(talk, chirp, at);
                }
                ToPeak(talk, 0.3);
                return talk;
            },
            22050);
        Group("Characters/" + robot, {Role::PLAYER_STATE}, "Taunt_" + robot, clip);
    }
}

// Which audio source plays the sound of a screen. There are two, because a source plays one clip at a time.
Role SourceOf(std::string_view key) {
    constexpr std::string_view pressed[] = {
        "Button",       "Button_QTE",           "Button_Special", "Toggle",    "Chat_Notify", "ChatNotify",
        "Badge_Unlock", "Upgrade_Level",        "Gold",           "Purchased", "Vault_Stop",  "Vault_Release",
        "Vault_Loop",   "Transition_Characters"};
    return std::ranges::find(pressed, key) == std::end(pressed) ? Role::UI_STATE : Role::UI;
}

template <class F>
void Screen(const char* key, F make, float volume = 1) {
    Group("Audio_UI", {SourceOf(key)}, key, Takes(std::string("Sounds/UI/") + key, 1, make), volume);
}

void MakeButtons() {
    Screen("Button", [](Dice& dice) { return Click(1, dice); });
    Screen(
        "Button_QTE", [](Dice& dice) { return Click(1.6, dice); }, 1.2f);
    Screen(
        "Button_Special", [](Dice& dice) { return Block(0.2, 0.9, dice); }, 0.7f);
    Screen("Toggle", [](Dice& dice) {
        Sound sound = Click(0.8, dice);
        Add(sound, Click(1.25, dice), 0.06, 0.8);
        return sound;
    });
}

void MakeSignals() {
    struct Signal {
        const char* key;
        std::initializer_list<double> pitches;
        double apart, seconds;
        float volume;
    };
    for (const Signal& s : {Signal{"Popup", {-5, 2}, 0.06, 0.25, 0.8f},
                            {"Chat_Notify", {7, 12}, 0.09, 0.3, 0.7f},
                            {"ChatNotify", {7, 12}, 0.09, 0.3, 0.7f},
                            {"Badge_Unlock", {-5, 0, 4, 7, 12}, 0.08, 0.7, 0.9f},
                            {"Levels", {-5, 2, 7}, 0.07, 0.5, 0.8f},
                            {"Upgrade_Level", {-12, -5, 0, 2, 7, 12}, 0.07, 0.8, 0.9f},
                            {"Healing", {0, 4, 7, 11, 14}, 0.11, 0.9, 0.6f},
                            {"Vault_Reward", {-12, -5, 0, 4, 7, 12, 16}, 0.06, 1.2, 1}})
        Screen(
            s.key,
            [&](Dice& dice) {
                Sound sound = Notes(s.pitches, s.apart, s.seconds);
                ToPeak(sound, 0.4);
                Add(sound, Click(1.1, dice), 0, 0.5);
                return Room(sound, 0.5, 0.15, 6000);
            },
            s.volume);
}

Sound Coins(int count, Dice& dice) {
    Sound sound;
    for (int i = 0; i < count; ++i) {
        Sound coin = Metal(0.3, dice.Between(2300, 3100), 4, 0.07, dice);
        ToPeak(coin, 0.3);
        Add(sound, coin, i * 0.055 + dice.Between(0, 0.03), dice.Between(0.5, 1));
    }
    return sound;
}
Sound Ticking(int count, double apart, double pitch, double volume, Dice& dice) {
    Sound sound(Samples(count * apart));
    for (int i = 0; i < count; ++i) Add(sound, Click(pitch + i % 2 * 0.15, dice), i * apart, volume);
    sound.resize(Samples(count * apart));
    return sound;
}
void MakeCounting() {
    Screen("Gold", [](Dice& dice) { return Coins(5, dice); });
    Screen("Purchased", [](Dice& dice) {
        Sound sound = Coins(8, dice);
        Add(sound, Block(0.6, 1, dice), 0.45, 0.5), Add(sound, Notes({0, 7, 12}, 0.06, 0.5), 0.5, 0.12);
        return sound;
    });
    for (const char* key : {"Numbers", "Tally"})
        Screen(key, [](Dice& dice) { return Ticking(8, 0.06, 1.7, 0.5, dice); });
}

void MakeTransitions() {
    struct Transition {
        const char* key;
        double seconds, low, high, weight;
    };
    for (Transition t : {Transition{"Transition", 0.45, 200, 2200, 0},
                         {"Transition_Items", 0.35, 300, 3000, 0},
                         {"Panel_Open", 0.3, 250, 1800, 0.15},
                         {"Transition_vexa", 0.7, 150, 2600, 0.6},
                         {"Transition_Characters", 0.4, 200, 2000, 0.3},
                         {"Transition_Characters_Entry", 0.5, 160, 2400, 0.5},
                         {"Fight_Start", 0.6, 130, 2400, 0.75},
                         {"Vault_Transition", 0.6, 140, 1800, 0.3}})
        Screen(
            t.key,
            [&](Dice& dice) {
                Sound sound = Swoosh(t.seconds, t.low, t.high, 0.55, dice);
                if (t.weight > 0) Add(sound, Blow(t.weight, 1, dice), t.seconds * 0.55, 0.5);
                return sound;
            },
            0.7f);
}

void MakeVault() {
    struct Motion {
        const char* key;
        double seconds, from, to, slam;
    };
    for (Motion m : {Motion{"Vault_Opens", 1.1, 60, 170, 0.4},
                     {"Vault_Closed", 0.5, 170, 70, 0.7},
                     {"Vault_Closed_Slow", 1.3, 150, 60, 0.6},
                     {"Vault_Closed_Slow_Descend", 1.0, 130, 50, 0.3},
                     {"Vault_Stop", 0.3, 200, 60, 0.5},
                     {"Vault_Release", 0.4, 90, 240, 0.5}})
        Screen(m.key, [&](Dice& dice) {
            Sound sound = Servo(m.seconds, m.from, m.to, 1.3, dice);
            Scale(sound, 1.6);
            Add(sound, Blow(m.slam, 1.3, dice), m.seconds * 0.9, 0.8);
            return sound;
        });
    Screen("Vault_Loop", [](Dice& dice) { return Ticking(10, 0.08, 0.7, 0.7, dice); });
    Screen("Vault_Tick", [](Dice& dice) { return Ticking(1, 0.1, 0.8, 0.9, dice); });
}

void MakeCelebrations() {
    Screen("Fireworks", [](Dice& dice) {
        Sound sound = Swoosh(0.7, 500, 2600, 0.9, dice);
        Add(sound, Blow(0.55, 1.4, dice), 0.68, 0.8);
        for (int i = 0; i < 30; ++i)
            Add(sound, Click(dice.Between(1.5, 3), dice), 0.8 + dice.Between(0, 0.9), dice.Between(0.05, 0.25));
        return Room(sound, 1.2, 0.4, 3500);
    });
    auto upgrade = [](Dice& dice) {
        Sound sound = PowerUp(1, dice);
        Add(sound, Notes({-12, -5, 0, 7}, 0.09, 0.9), 0.5, 0.14);
        return sound;
    };
    const char* unlock = "Combat_Unlock_Upgrade";
    Group("Audio_UI", {Role::PLAYER}, unlock, Takes(std::string("Sounds/UI/") + unlock, 1, upgrade));
    for (const char* name : {"Zaduzod", "Scrapyard", "Precision", "Combat", "Hitech", "Underground"}) {
        std::string key = std::string(name) + "_UnlockUpgarade_1";
        Names clip = Takes("Upgrade/" + key, 1, [&](Dice& dice) { return Fanfare(name, true, dice); });
        Group("Audio_UI", {Role::PLAYER}, key, clip);
    }
}

void MakeScreens() { MakeButtons(), MakeSignals(), MakeCounting(), MakeTransitions(), MakeVault(), MakeCelebrations(); }

Stereo Hall(const std::string& name, double seconds, double overlap, int people) {
    Stereo mix;
    for (auto [channel, side] : {std::pair{&mix.left, "_left"}, std::pair{&mix.right, "_right"}}) {
        Dice dice(name + side);
        Sound sound = Murmur(seconds + overlap, people, dice);
        ToPeak(sound, 0.7);
        Add(sound, Claps(seconds + overlap, 5, dice), 0, 0.05);
        for (int i = 0; i < 3; ++i) Add(sound, Cheer(2.2, 0.3, dice), dice.Between(0, seconds - 2), 0.05);
        sound.resize(Samples(seconds + overlap));
        Sound hall = InHall(sound);
        hall.resize(sound.size());
        *channel = Loop(hall, overlap);
        Scale(*channel, 0.1 / Power(*channel));
    }
    return mix;
}
template <class F>
Stereo Shout(const std::string& name, double peak, F make) {
    Stereo mix;
    for (auto [channel, side] : {std::pair{&mix.left, "_left"}, std::pair{&mix.right, "_right"}}) {
        Dice dice(name + side);
        *channel = InHall(make(dice));
        ToPeak(*channel, peak);
        FadeEnds(*channel, 0.01, 0.3);
    }
    std::size_t size = std::max(mix.left.size(), mix.right.size());
    mix.left.resize(size), mix.right.resize(size);
    return mix;
}

void MakeCrowd() {
    const std::string files = "Sounds/Crowd/", asset = "ZELT_Ingame";
    std::string talk = Save(files + "talk", Hall("talk", 12, 2, 260)),
                far = Save(files + "far", Hall("far", 9, 2, 120));
    std::string win = Save(files + "win", Shout("win", 0.55, [](Dice& dice) { return Cheer(5.5, 1, dice); }));
    std::string intro = Save(files + "intro", Shout("intro", 0.45, [](Dice& dice) { return Cheer(4, 0.8, dice); }));
    std::string lose =
        Save(files + "lose", Shout("lose", 0.4, [](Dice& dice) { return Ooh(2.4, 1.45, 0.95, 0.3, dice); }));
    std::string gasp =
        Save(files + "gasp", Shout("gasp", 0.4, [](Dice& dice) { return Ooh(1.3, 1.5, 1.9, 0.6, dice); }));
    std::string wild = Save(files + "wild", Shout("wild", 0.5, [](Dice& dice) {
                                Sound sound = Ooh(1.2, 1.5, 2.0, 0.4, dice);
                                Add(sound, Cheer(3.4, 1, dice), 0.8);
                                return sound;
                            }));
    for (const char* key : {"Arena_Crowd", "crowd_loop"}) Group(asset, {Role::CROWD}, key, {talk}, 0.45f);
    Group(asset, {Role::CROWD}, "crowd_intro", {intro}, 0.55f);
    Group(asset, {Role::CROWD}, "crowd_win", {win}, 0.7f);
    Group(asset, {Role::CROWD}, "crowd_lose", {lose}, 0.7f);
    Group(asset, {Role::CROWD}, "crowd_ripoff", {wild}, 0.6f);
    Group(asset, {Role::ENVIRONMENT}, "Crowd Gasp", {gasp}, 0.7f);
    Group(asset, {Role::AMBIENT}, "Arena_Ambient", {far}, 0.25f);
    Group("Audio_Startup", {Role::AMBIENT}, "Arena_Crowd", {intro}, 0.6f);
}

// How a piece of music ends: it repeats, the next one follows at once, or it fades out.
enum class Ending { Loops, LeadsOn, RingsOut };
std::string Piece(const std::string& name, Band& band, const std::vector<Section>& sections, Ending ending,
                  double power = 0.13) {
    Stereo mix = band.Play(sections, ending == Ending::Loops, ending == Ending::LeadsOn ? 0 : 2.2);
    Finish(mix, power);
    if (ending != Ending::Loops)
        for (Sound* channel : {&mix.left, &mix.right}) FadeEnds(*channel, 0, ending == Ending::LeadsOn ? 0.01 : 1.2);
    return Save("Music/" + name, mix, 0.3);
}

// Intro, build-up and loop begin on a beat, so that they can follow each other without a break.
void MakeArenaMusic() {
    const Style styles[] = {{"arena_1", 126, -19, {0, 2, 3, 5, 7, 8, 10}, {0, 0, 5, 6}, 1.1, 0.3},
                            {"arena_2", 132, -17, {0, 2, 3, 5, 7, 8, 10}, {0, 5, 2, 6}, 1.0, 0.35},
                            {"arena_3", 118, -21, {0, 1, 3, 5, 7, 8, 10}, {0, 0, 1, 0}, 1.35, 0.3}};
    // `ground` always plays. The game adds the other layers as the robots lose health. Those have a silent kick drum,
    // so that they become quieter at the same moments as `ground`.
    const Section ground{.kick = 0.9, .snare = 0.55, .hats = 0.35, .bass = 1, .pad = 0.5};
    const Section guitars{.kick = 0.001, .machine = 0.45, .guitar = 1};
    const Section runs{.kick = 0.001, .hats = 0.3, .arp = 1};
    const Section tune{.kick = 0.001, .lead = 1};
    Section groundEnd = ground, otherTune = tune;
    groundEnd.fill = true, otherTune.otherTune = true;
    std::vector<std::array<std::string, 9>> sets;
    for (const Style& style : styles) {
        Band band(style);
        Section entrance{.kick = 0.6, .hats = 0.3, .machine = 0.6, .bass = 0.6, .pad = 1, .halfTime = true, .bars = 4};
        Section rise{.kick = 0.8,
                     .snare = 0.4,
                     .hats = 0.5,
                     .machine = 0.5,
                     .bass = 0.8,
                     .arp = 0.7,
                     .fill = true,
                     .riser = true,
                     .bars = 4};
        Section last{.kick = 0.9, .snare = 0.6, .bass = 0.9, .guitar = 0.9, .pad = 0.6, .fill = true, .bars = 2};
        Section glory{.kick = 0.7, .snare = 0.5, .hats = 0.4, .bass = 0.8, .arp = 0.8, .pad = 1, .lead = 0.9};
        Section sorrow{.kick = 0.35, .bass = 0.5, .pad = 1, .lead = 0.5, .halfTime = true};
        Style bright = style, dark = style;
        bright.name += "_win", bright.scale = {0, 2, 4, 5, 7, 9, 11}, bright.chords = {0, 4, 5, 3}, bright.beats = 112,
                               bright.dirt = 0.8;
        dark.name += "_lose", dark.beats = 84, dark.chords = {0, 5, 3, 4}, dark.air = 0.6;
        Band winners(bright), losers(dark);
        sets.push_back({Piece(style.name + "_intro", band, {entrance, rise}, Ending::LeadsOn),
                        Piece(style.name + "_buildup", band, {rise}, Ending::LeadsOn),
                        Piece(style.name + "_loop", band, {ground, groundEnd, ground, groundEnd}, Ending::Loops, 0.11),
                        Piece(style.name + "_transition", band, {last}, Ending::RingsOut),
                        Piece(bright.name, winners, {glory, glory}, Ending::Loops, 0.11),
                        Piece(dark.name, losers, {sorrow}, Ending::Loops, 0.09),
                        Piece(style.name + "_layer2", band, {guitars, guitars}, Ending::Loops, 0.07),
                        Piece(style.name + "_layer3", band, {runs, runs}, Ending::Loops, 0.055),
                        Piece(style.name + "_layer4", band, {tune, tune, otherTune, otherTune}, Ending::Loops, 0.06)});
    }
    constexpr const char* keys[] = {"Arena_Music_Intro",
                                    "Arena_Music_BuildUp",
                                    "Arena_Music_Loop",
                                    "Arena_Music_Transition",
                                    "Music_Win",
                                    "Music_Lose",
                                    "Layer2",
                                    "Layer3",
                                    "Layer4"};
    for (const std::string& arena : ArenaScenes::Names()) {
        const auto& set = sets.at(std::size_t(ArenaSound::Of(arena).music) - 1);
        for (std::size_t i = 0; i < std::size(keys); ++i)
            Group("Arena/" + arena, {Role::MUSIC}, keys[i], {set[i]}, 0.5f);
    }
}

void MakeMenuSet(const std::string& asset, const Style& style, const std::vector<Section>& loop) {
    Band band(style);
    Section start{.machine = 0.4, .arp = 0.5, .pad = 1, .riser = true, .bars = 2};
    Section end{.kick = 0.7, .snare = 0.5, .bass = 0.8, .guitar = 0.5, .pad = 0.8, .fill = true, .bars = 2};
    Group(asset, {Role::MUSIC}, "Menu_Music_Intro", {Piece(style.name + "_intro", band, {start}, Ending::LeadsOn, 0.1)},
          0.45f);
    Group(asset, {Role::MUSIC}, "Menu_Music_Loop", {Piece(style.name + "_loop", band, loop, Ending::Loops, 0.12)},
          0.45f);
    Group(asset, {Role::MUSIC}, "Menu_Music_Transition",
          {Piece(style.name + "_transition", band, {end}, Ending::RingsOut, 0.13)}, 0.5f);
}

void MakeMenuMusic() {
    const Style styles[] = {{"menu_1", 98, -19, {0, 2, 3, 5, 7, 8, 10}, {0, 5, 2, 6}, 0.8, 0.5},
                            {"menu_2", 104, -16, {0, 2, 3, 5, 7, 9, 10}, {0, 3, 0, 6}, 0.7, 0.5},
                            {"menu_3", 92, -21, {0, 2, 3, 5, 7, 8, 10}, {0, 6, 5, 6}, 0.8, 0.55}};
    const Section quiet{.kick = 0.55, .hats = 0.3, .machine = 0.35, .bass = 0.6, .pad = 1, .halfTime = true};
    Section pulse = quiet, tune, open{.hats = 0.2, .machine = 0.3, .arp = 0.8, .pad = 1.1, .riser = true};
    pulse.halfTime = false, pulse.snare = 0.35, pulse.arp = 0.8;
    tune = pulse, tune.lead = 0.8, tune.fill = true;
    for (int set = 1; set <= 3; ++set)
        MakeMenuSet("Audio_Menu_" + std::to_string(set), styles[set - 1], {quiet, pulse, tune, open});
}

void MakeEventMusic() {
    const Section march{
        .kick = 0.75, .snare = 0.45, .hats = 0.35, .machine = 0.5, .bass = 0.8, .pad = 0.6, .fill = true};
    Section horns = march, steps{.kick = 0.9, .machine = 0.7, .bass = 1, .pad = 1.1, .halfTime = true, .fill = true};
    Section threat = steps,
            feast{.kick = 0.7, .snare = 0.5, .hats = 0.5, .bass = 0.7, .arp = 1, .pad = 0.7, .fill = true};
    horns.guitar = 0.35, horns.lead = 0.7;
    threat.guitar = 0.5, threat.lead = 0.4;
    Section song = feast;
    song.lead = 0.9, song.otherTune = true;
    MakeMenuSet("Audio_Event_Class", {"event_class", 108, -18, {0, 1, 3, 5, 7, 8, 10}, {0, 1, 0, 6}, 0.9, 0.4},
                {march, horns});
    MakeMenuSet("Audio_Event_Giant", {"event_giant", 76, -24, {0, 1, 3, 5, 7, 8, 11}, {0, 0, 1, 0}, 1.1, 0.7},
                {steps, threat});
    MakeMenuSet("Audio_Event_Show", {"event_show", 116, -16, {0, 2, 4, 5, 7, 9, 10}, {0, 3, 6, 3}, 0.7, 0.45},
                {feast, song});
}

struct Line {
    std::string key;
    float overrides = 0;
    Names ways;
};
struct Script {
    std::string asset, role;
    std::vector<Line> lines;
};

std::vector<Script> ReadScripts(const std::string& text) {
    std::vector<Script> scripts;
    for (const std::string& raw : Split(text, '\n')) {
        std::string line(Trim(raw));
        if (line.empty() || line[0] == '#') continue;
        if (line[0] == '[') {
            std::size_t end = line.find(']');
            scripts.push_back({line.substr(1, end - 1), std::string(Trim(line.substr(end + 1))), {}});
        } else if (line[0] == '+') {
            for (const Script& other : scripts)
                if (other.asset == line.substr(1)) scripts.back().lines = other.lines;
        } else {
            std::size_t colon = line.find(": ");
            Names head = Split(line.substr(0, colon), " ");
            scripts.back().lines.push_back(
                {head[0], head.size() > 1 ? ParseFloat(head[1]) : 0, Split(line.substr(colon + 2), " / ")});
        }
    }
    return scripts;
}

// The same text with the same voice is stored only once.
std::string Speech(const std::string& key, int take, const std::string& text, const Speaker& speaker,
                   const std::string& folder) {
    static std::map<std::string, std::string> spoken;
    static std::set<std::string> taken;
    std::string& file = spoken[speaker.voice + text];
    if (!file.empty()) return file;
    std::string name = "VO/" + folder + "/" + key + "_" + std::to_string(take);
    while (!taken.insert(name).second) name += "b";
    file = Save(name, Announce(text, speaker, Scratch()), 22050);
    return file;
}

void AddLines(const std::string& asset, const Script& script, const Line& line, const std::string& key,
              const Names& texts, const std::string& folder) {
    bool isPartner = script.role == "VOICE_COMM2";
    Names clips;
    for (const std::string& text : texts)
        clips.push_back(Speech(key, int(clips.size()) + 1, text, isPartner ? Partner : Announcer, folder));
    Group(asset, {ParseEnum(script.role, Role::VOICE_COMM1)}, key, clips, isPartner ? 0.8f : 0.95f, 0.015f, true,
          line.overrides);
}

// Each robot gets at most two of the variants of each line.
void AddRobotLines(const Script& script) {
    for (eCharacterNames robot : engine::EnumValues<eCharacterNames>()) {
        if (robot == eCharacterNames::None || robot == eCharacterNames::MAX) continue;
        std::string id(NameOf(robot)), upper = ToUpper(id);
        std::string name = Localize("k_NAME_" + upper), nick = Localize("k_NICK_" + upper);
        for (const Line& line : script.lines) {
            if (line.key == "^" && upper == id) continue;
            Dice dice(id + line.key);
            std::size_t first = std::size_t(dice.Whole(int(line.ways.size())));
            Names texts;
            for (std::size_t i = 0; i < std::min<std::size_t>(2, line.ways.size()); ++i)
                texts.push_back(
                    Replace(Replace(line.ways[(first + i) % line.ways.size()], "{name}", name), "{nick}", nick));
            std::string key = line.key == "^" ? upper : Replace(line.key, "*", id);
            AddLines(Replace(script.asset, "*", id), script, line, key, texts, "Robots");
        }
    }
}

void MakeVoices(const std::string& file) {
    for (const Script& script : ReadScripts(Files::Read(file).Or("")))
        if (script.asset.find('*') != script.asset.npos) AddRobotLines(script);
        else
            for (const Line& line : script.lines)
                AddLines(script.asset, script, line, line.key, line.ways,
                         script.role == "VOICE_COMM2" ? "Partner" : "Announcer");
}

}  // namespace

int main(int count, char** arguments) {
    std::set<std::string> asked(arguments + 1, arguments + count);
    auto wants = [&](const char* kind) { return asked.empty() || asked.contains(kind); };
    // Effects and crowd are always made together, because both are in the asset ZELT_Ingame.
    if (wants("effects") || wants("crowd"))
        MakeBlows(), MakeFightSounds(), MakeMoves(), MakeRobots(), MakeScreens(), MakeCrowd();
    if (wants("music")) MakeArenaMusic(), MakeMenuMusic(), MakeEventMusic();
    if (wants("voices")) MakeVoices(Files::ContentFolder() + "/../tools/sounds/lines.txt");
    WriteGroups();
    for (const char* ending : {".wav", ".txt", ".ogg"}) Files::Remove(Scratch() + ending);
}
