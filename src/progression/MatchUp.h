#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class EntryEligibilty;
class EpisodeData;
class EpisodeDifficulty;
class EpisodeNode;
class NodeFight;
enum class eFightGender : int;
enum class eGameMode : int;

// The fights that a node offers seen from the player's side: who of his robots may take one, and how well they match
// those who wait there.
class MatchUp {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    MatchUp(const EpisodeNode& node, int fightIndex);

    eFightGender Gender() const { return gender_; }
    std::string GenderRule() const;  // who may fight, for the player; empty: all
    // The same for all fights of a map that isn't entered yet, whose opponents will have grown so much.
    static std::string GenderRuleOf(const EpisodeDifficulty& map, const EntryEligibilty* rules, eGameMode mode,
                                    float grown);
    // Those of them who may take any of its fights.
    static Robots WhoMayFight(Robots robots, const EpisodeDifficulty& map, const EntryEligibilty* rules, eGameMode mode,
                              float grown);
    // Whoever has no robot of that gender with him can't win the played map, as far as it is still ahead.
    static bool NeedsGender(const EpisodeData& map, int difficulty, bool male);
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;
    std::string WhyNot(const Ptr<CharacterDetails>& robot) const;  // of one that isn't eligible, for the player
    bool CanFight(const Ptr<CharacterDetails>& robot) const;       // it may, and it stands
    int PlayerCount() const;                                       // places on the player's side
    static Robots WhoMayEnterNext();  // of the player's, the strongest first: the next fight of the played map
    static Ptr<CharacterDetails> WhoDoesBestNext();  // of them; null when none of them is fit

    // 0: an even fight; above it the player's side is stronger.
    float GetMeterValue_1v1(const Ptr<CharacterDetails>& player, const Ptr<CharacterDetails>& opponent) const;
    static float GetMeterValue_Tag(const Robots& players, const Robots& opponents);

    int DefaultSelection_1v1(const Robots& team) const;           // the place of the best one; -1 when nobody may
    std::vector<int> DefaultSelection(const Robots& team) const;  // for each place the robot's in the team; -1: free

private:
    static std::optional<MatchUp> Next();  // of the played map; nothing where nobody waits
    bool AllowsGender(const CharacterDetails& robot) const;
    bool HasEnoughOfGender() const;
    bool AllowsBothGenders() const;

    const EpisodeNode& node_;
    const NodeFight& fight_;
    Ptr<const EntryEligibilty> rules_;  // as the event had them, which may end meanwhile; null without any
    Robots opponents_;
    eFightGender gender_;
};
