#pragma once
#include <optional>
#include <string>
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

class MatchUp {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    MatchUp(const EpisodeNode& node, int fightIndex);

    eFightGender Gender() const { return gender_; }
    std::string GenderRule() const;  // text about male or female robots; empty if both may fight
    // Text about male or female robots for the fights of a map that the player hasn't entered yet; empty if there is no
    // such rule. `grown` is the factor on the strength of the map's opponents.
    static std::string GenderRuleOf(const EpisodeDifficulty& map, const EntryEligibilty* rules, eGameMode mode,
                                    float grown);
    static Robots WhoMayFight(Robots robots, const EpisodeDifficulty& map, const EntryEligibilty* rules, eGameMode mode,
                              float grown);
    static bool NeedsGender(const EpisodeData& map, int difficulty, bool male);
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;
    std::string WhyNot(const Ptr<CharacterDetails>& robot) const;
    // The robot meets the fight's rules, and isn't knocked out.
    bool CanFight(const Ptr<CharacterDetails>& robot) const;
    int PlayerCount() const;  // number of robots that fight for the player
    static Robots WhoMayEnterNext();
    // The player's best robot for the next fight; null if no allowed robot is healthy enough.
    static Ptr<CharacterDetails> WhoDoesBestNext();

    // 0: an even fight; above 0: the player's side is stronger; -99 or less: the robot can't fight.
    float GetMeterValue_1v1(const Ptr<CharacterDetails>& player, const Ptr<CharacterDetails>& opponent) const;
    static float GetMeterValue_Tag(const Robots& players, const Robots& opponents);

    int DefaultSelection_1v1(const Robots& team) const;  // index of the best robot; -1 if none is eligible
    // The robots that should fight, as indices in `team`; -1 where no robot fits.
    std::vector<int> DefaultSelection(const Robots& team) const;

private:
    static std::optional<MatchUp> Next();  // the next fight of the played map; none if the next node has no fight
    bool AllowsGender(const CharacterDetails& robot) const;
    bool HasEnoughOfGender() const;
    bool AllowsBothGenders() const;

    const EpisodeNode& node_;
    const NodeFight& fight_;
    Ptr<const EntryEligibilty> rules_;  // null without rules
    Robots opponents_;
    eFightGender gender_;
};
