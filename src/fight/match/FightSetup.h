#pragma once
#include <optional>

#include "engine/base/Ptr.h"

#include "core/GameTypes.h"
#include "fight/ai/AIDifficulty.h"
#include "fight/ai/Smartness.h"
#include "fight/fighter/EnhancementData.h"

enum class eArenaType : int;
enum class eFightType : int;
enum class eMatchType : int;
enum class eRobotType : int;
enum class eShowType : int;

struct FightSetup {
    eGameMode mode = eGameMode::NONE;
    eFightType fightType{};
    eMatchType matchType{};
    eArenaType arena{};
    eShowType show{-1};       // the show or live event to which the map belongs; -1: none
    bool isArenaNew = false;  // the player's last fight wasn't in this arena, so the camera shows it first

    int seasonIndex = 0;
    // Difficulty of the map, and index of the node on it. The difficulty is -1 for modes without maps.
    int nodeDifficulty = -1, nodeIndex = -1;
    bool isFightNode = true;
    bool isLastNode = false;
    bool isByPoints = false;           // a friends' challenge: the score decides it, not the last robot standing
    bool isDefence = false;            // the player already has the belt, and keeps it even after a defeat
    Ptr<EnhancementData> enhancement;  // of the map node; may be null
    bool Enhances(eRobotType side) const;
    float EnhancementOfHealth(eRobotType side) const;  // a factor; 1 if the health isn't enhanced
    bool IsTitleFight() const;
    bool HasBelt() const;  // whether the winner may celebrate with a belt; see TakesBelt
    bool TakesBelt(eRobotType winner) const;

    int aiDifficulty = 50;  // percent, before `fitted` adapts it
    // Adapts the difficulty to the player's results and robots; empty: no adaptation.
    std::optional<AIDifficulty> fitted;
    bool IsAIvsAIModeEnabled = false;
    int playerAIDifficulty = -1;  // difficulty of the AI that plays the player's robots; -1: the same as the opponent's
    Smartness::Behavior smartness = Smartness::Behavior::NONE;
    unsigned aiSeed = 100;  // for the AI's random decisions
    int playerLevel = 1;

    // In percent. `synergy`: the share by which the player's team lowers the difficulty.
    int ComputeAIDifficulty(float synergy) const { return CalculateAIDifficulty(aiDifficulty, synergy); }
    int CalculateAIDifficulty(int asSet, float synergy) const;
    int ComputeRingDifficulty() const;  // in the story, the robots' ratings may replace `aiDifficulty`
};
