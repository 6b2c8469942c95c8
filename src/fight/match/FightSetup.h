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

// What a fight is about, as the one who prepares it says.
struct FightSetup {
    eGameMode mode = eGameMode::NONE;
    eFightType fightType{};
    eMatchType matchType{};
    eArenaType arena{};
    eShowType show{-1};       // the evening that it belongs to, if it has a name
    bool isArenaNew = false;  // the player comes from another one: he is shown round

    int seasonIndex = 0;  // where the player stands in the story
    // -1 for a mode without nodes. Rivals' lines and wars have some, too: powers that follow the place on the map count
    // there as well.
    int nodeDifficulty = -1, nodeIndex = -1;
    bool isFightNode = true;           // only there is the robots' health kept
    bool isLastNode = false;           // of its map
    bool isByPoints = false;           // a challenge between friends, whoever stands at its end
    bool isDefence = false;            // the belt is the player's, and stays so even if he loses
    Ptr<EnhancementData> enhancement;  // of the node
    bool Enhances(eRobotType side) const;
    float EnhancementOfHealth(eRobotType side) const;  // a factor; the others are the robots' own
    bool IsTitleFight() const;
    bool HasBelt() const;  // which the winner holds up
    bool TakesBelt(eRobotType winner) const;

    int aiDifficulty = 50;               // percent, as set for the first opponent
    std::optional<AIDifficulty> fitted;  // to how the player has fared; none: what was set counts as it is
    bool IsAIvsAIModeEnabled = false;    // the AI plays the player's robots too,
    int playerAIDifficulty = -1;         // with this difficulty; -1: the same
    Smartness::Behavior smartness = Smartness::Behavior::NONE;
    unsigned aiSeed = 100;  // the AI replays the same draws in every fight
    int playerLevel = 1;    // of the account

    // What the AI fights with, in percent. `synergy`: the share that the player's team takes off.
    int ComputeAIDifficulty(float synergy) const { return CalculateAIDifficulty(aiDifficulty, synergy); }
    int CalculateAIDifficulty(int asSet, float synergy) const;
    int ComputeRingDifficulty() const;  // there the new rating of a story's fight ignores what was set
};
