// Writes the decision tables of the robots' AI. The game reads each value by its line, so each file has exactly 649
// lines.
//   make_ai_tables            writes the tables into the content folder, and reads them back for a check
//   make_ai_tables --check    only reads the existing tables
#include <fmt/format.h>

#include <array>
#include <cmath>
#include <cstdio>
#include <numeric>
#include <string>

#include "engine/base/Files.h"
#include "fight/ai/NewAISettings.h"

namespace {

using Row = std::array<float, 12>;  // weights by MajorChoice

struct Style {
    const char* file;
    float skill;       // how much the AI's smartness matters
    float aggression;  // factor for its attacks
    float ripOff;      // chance that the AI tears a beaten robot apart, in percent, at the default level
};
constexpr Style styles[] = {{"AINew", 1, 1, 15}, {"AINewPractice", 0.35f, 0.6f, 0}};

enum Situation { LightHits, LightMisses, HeavyHits, HeavyMisses, Blocks, Else };
enum Range { Close, Medium, Far };

std::string Line(const float* weights, std::size_t count) {
    // Whole percentages with a sum of 100.
    float sum = std::accumulate(weights, weights + count, 0.0f);
    std::vector<int> percents(count);
    std::size_t greatest = 0;
    for (std::size_t i = 0; i < count; ++i) {
        percents[i] = int(std::floor(weights[i] / sum * 100));
        if (weights[i] > weights[greatest]) greatest = i;
    }
    percents[greatest] += 100 - std::accumulate(percents.begin(), percents.end(), 0);
    return fmt::format("{}\n", fmt::join(percents, ","));
}
template <std::size_t N>
std::string Line(const std::array<float, N>& weights) {
    return Line(weights.data(), N);
}

struct Weights {
    Row row{};
    float& operator[](MajorChoice choice) { return row[std::size_t(choice)]; }
};

void AddAttacks(Weights& w, Range range, float share) {
    using enum MajorChoice;
    constexpr float light[] = {0.66f, 0.5f, 0.1f}, mid[] = {0.24f, 0.34f, 0.05f}, far[] = {0.1f, 0.16f, 0.85f};
    w[LP] += light[range] * share;
    w[HP_MID] += mid[range] * share;
    w[HP_FAR] += far[range] * share;
}

Weights Threatened(Range range, float s, bool heavy, bool aggressive) {
    using enum MajorChoice;
    Weights w;
    w[BLOCK] = (aggressive ? 14 : 24) + (heavy ? 44 : 34) * s;
    w[SIDE_STEP] = 4 + 10 * s;
    w[COUNTER] = 8 + 14 * s;
    w[DASH_BACKWARD] = 5 + (heavy ? 8 : 2) * s;
    w[MOVE_BACKWARD] = 10 * (1 - s);
    w[IDLE] = 20 * (1 - s);
    AddAttacks(w, range, (aggressive ? 30 : 16) * (1 - 0.5f * s));
    return w;
}

Weights Unthreatened(Situation situation, Range range, float s, bool aggressive) {
    using enum MajorChoice;
    Weights w;
    bool opening = situation == LightMisses || situation == HeavyMisses;
    AddAttacks(w, range, (aggressive ? 48 : 28) + (opening ? 34 : 16) * s);
    w[IDLE] = (aggressive ? 7 : 12) * (1.15f - s);
    w[MOVE_BACKWARD] =
        (aggressive ? 5 : 14) * (range == Close ? 1 : 0.4f) + 30 * (1 - s);  // a less skilled AI steps back more often
    w[DASH_BACKWARD] = (aggressive ? 2 : 5) + 6 * (1 - s);
    w[BLOCK] = (aggressive ? 3 : 12);
    if (range != Close) w[MOVE_FORWARD] = (range == Far ? 34 : 16) * (aggressive ? 1.2f : 0.8f);
    if (range == Far) w[DASH_FORWARD] = aggressive ? 14 : 7;
    if (situation == Blocks) {
        w[SIDE_STEP] = 6 + 6 * s;
        w[IDLE] += 12;
        w[HP_MID] += range == Far ? 0 : 10 * s;
    }
    return w;
}

std::string BehaviourRow(const Style& style, Situation situation, Range range, int level, bool special,
                         bool aggressive) {
    using enum MajorChoice;
    float s = float(level) / 4 * style.skill;
    bool threatened = situation == LightHits || situation == HeavyHits;
    Weights w = threatened ? Threatened(range, s, situation == HeavyHits, aggressive)
                           : Unthreatened(situation, range, s, aggressive);
    for (MajorChoice attack : {LP, HP_MID, HP_FAR}) w[attack] *= style.aggression * (aggressive ? 1.4f : 0.4f);
    w[COUNTER] *= style.aggression * (aggressive ? 0.9f : 1.5f);
    w[BLOCK] *= aggressive ? 0.6f : 1.4f;
    for (MajorChoice retreat : {MOVE_BACKWARD, DASH_BACKWARD}) w[retreat] *= aggressive ? 0.3f : 2.5f;
    if (special) w[SPECIAL] = situation == Blocks ? 2 : (threatened ? 12 : 40) + 20 * s;
    return Line(w.row);
}

// Writes a block of five rows for each situation and distance, with a row for each level of the AI's skill. All blocks
// come twice: without a special move that is ready, and with one. The game relies on this order.
std::string BehaviourTable(const Style& style, bool aggressive) {
    constexpr std::pair<Situation, Range> blocks[] = {
        {LightHits, Close},  {LightHits, Medium}, {LightMisses, Medium}, {LightMisses, Far}, {HeavyHits, Close},
        {HeavyHits, Medium}, {HeavyHits, Far},    {HeavyMisses, Medium}, {HeavyMisses, Far}, {Blocks, Close},
        {Blocks, Medium},    {Blocks, Far},       {Else, Close},         {Else, Medium},     {Else, Far}};
    std::string table;
    for (bool special : {false, true})
        for (auto [situation, range] : blocks)
            for (int level = 0; level < NewAISettings::MAX_SMART_LEVEL; ++level)
                table += BehaviourRow(style, situation, range, level, special, aggressive);
    return table;
}

// Columns: left and right punch, left lowercut, right hook, right lowercut; left uppercut, aggressive right punch,
// powerful right hook, double uppercut, powerful turbo.
using Attacks = std::array<float, NewAISettings::MAX_ATTACT_MOVES>;
// The left arm is quick but short. Of the heavy attacks, the charging punch and the turbo reach far.
constexpr Attacks lightAttacks = {12, 34, 8, 26, 20}, heavyMid = {0, 0, 0, 0, 0, 10, 0, 48, 42},
                  heavyFar = {0, 0, 0, 0, 0, 0, 70, 0, 0, 30};

// After an attack, the same attack is less likely, so that combos vary.
std::string ComboTable(Attacks after) {
    std::string table;
    for (std::size_t previous = 0; previous < after.size(); ++previous) {
        Attacks row = after;
        row[previous] *= 0.25f;
        table += Line(row);
    }
    return table;
}

std::string CounterTable(const Style& style) {
    std::string table;
    for (int move = 0; move < NewAISettings::MAX_COUNTER_MOVES; ++move)
        for (Range range : {Close, Medium, Far})
            for (int level = 0; level < NewAISettings::MAX_SMART_LEVEL; ++level) {
                float s = float(level) / 4 * style.skill;
                bool isQuick = move == 0 || move == 2 || move == 5, isBlock = move == 10;
                std::array<float, NewAISettings::MAX_COUNTER_MOVES> row{};
                float heavy = isQuick ? 10 : 20 + 40 * s, light = 100 - heavy;
                for (std::size_t i = 0; i < 10; ++i)
                    row[i] = lightAttacks[i] * light / 100 * (range == Far ? 0.4f : 1) +
                             (range == Far ? heavyFar[i] : heavyMid[i]) * heavy / 100;
                if (isQuick && range != Far) row[0] *= 5, row[2] *= 5;
                if (move == 9)  // no guard stops the turbo, but a quick attack hits first
                    std::fill(row.begin() + 5, row.begin() + 10, 0.0f);
                row[10] = isBlock || move == 9 ? 0 : 4;
                table += Line(row);
            }
    return table;
}

std::string File(const Style& style) {
    std::string text = BehaviourTable(style, true) + BehaviourTable(style, false) + BehaviourTable(style, true);
    text += "1.5\n2\n2.5\n0.2\n";
    text += "0.02,0.05\n0.6,1\n0.2,1\n0.5,0.7\n300\n";
    text += "3,5,3,5,2,4\n";
    text += Line(lightAttacks) + Line(heavyMid) + Line(heavyFar);
    text += CounterTable(style) + ComboTable(lightAttacks) + ComboTable({0, 0, 0, 0, 0, 34, 28, 16, 14, 8});
    float r = style.ripOff;
    return text + fmt::format("{},{},{},{},{}\n", r / 3, r, r * 2, r * 3, r * 4);
}

std::string Check(const std::string& text) {
    NewAISettings settings;
    settings.aiDataFile = text;
    if (auto read = settings.ReadAIDatafromFile(); !read) return read.Error();
    for (auto* table :
         {&settings.AggressiveDecisions, &settings.DefensiveDecisions, &settings.AttackChoicesCounterMove,
          &settings.AttackChoicesLP_HP_HPFar, &settings.LPComboAttackChoices, &settings.HPComboAttackChoices})
        for (std::size_t row = 0; row < table->size(); ++row) {
            float sum = 0;
            for (const Choice& choice : (*table)[row].ChoicesList()) sum += choice.Probability();
            if (sum != 100) return fmt::format("a row {} sums to {}", row, sum);
        }
    return {};
}

}  // namespace

int main(int argc, char** argv) {
    bool onlyCheck = argc > 1 && std::string(argv[1]) == "--check";
    int faults = 0;
    for (const Style& style : styles) {
        std::string path = Files::ContentFolder() + "/QuorvelGamesData/game_variable_api_files/cdn_files/aiconfig/" +
                           style.file + ".txt";
        if (!onlyCheck)
            if (auto written = Files::WriteWhole(path, File(style)); !written) fmt::print("{}\n", written.Error());
        auto text = Files::Read(path);
        std::string fault = text ? Check(*text) : text.Error();
        fmt::print("{}: {}\n", path, fault.empty() ? "good" : fault);
        faults += !fault.empty();
    }
    return faults;
}
