#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class Contender;
struct FightRounds;
class FightRules;
struct FightTables;
class ZELTTagManager;
struct CommentaryMemory;
struct FightSetup;
enum class eRobotType : int;

// One fight: its setup, its teams and its progress. A screen prepares it, the fight's scene plays it, and all other
// code asks here about it. It knows no screens, no scenes and nothing about the player's account. Code that uses
// `rounds`, `teams` and so on includes their headers itself.
class Fight {
    struct Parts;
    std::unique_ptr<Parts> parts_;

public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    using Contenders = std::vector<Ptr<Contender>>;

    static Fight& Current();  // the fight that was prepared last; an empty one at first
    static void Prepare(const FightSetup& setup, const Contenders& player, const Contenders& opponent);
    static void Prepare(const FightSetup& setup, const Robots& player, const Robots& opponent);  // without team bonuses

    explicit Fight(const FightSetup& setup);
    ~Fight();

    // Whether the fight is over once this side wins the current round. False only in a best-of-N match that needs more
    // wins.
    bool IsDecidedBy(eRobotType winner) const;

    // Ends the fight and raises OnEnded. Only the first call counts.
    void End(bool won);
    static inline Event<Fight&> OnEnded;

    const FightSetup& setup;  // a copy, so that nothing that the player does during the fight changes it
    FightRounds& rounds;      // the rules for rounds, and the current score
    ZELTTagManager& teams;    // the robots of both sides
    FightRules& rules;        // the special rules of its kind of match
    FightTables& tables;      // the content that the fight reads
    CommentaryMemory& commentary;

    // Opening: the intros and the first count-down. On: the robots fight. Left: the player has quit.
    enum class Stage { Prepared, Opening, On, Decided, Left };
    Stage stage = Stage::Prepared;
    bool IsInRing() const { return stage != Stage::Prepared; }  // false: the fighters don't do anything yet
    bool IsGoingOn() const { return stage == Stage::Opening || stage == Stage::On; }
    // The last opponent is beaten, but the end hasn't been shown yet. A player who quits now has still won.
    bool IsWonInRing() const;
    bool hasPlayerWon = false;  // set when the fight is decided

    float m_fightTime = 0;  // when the fight began; after its end, its length in seconds without pauses
    bool m_playerGod = false, m_opponentGod = false;  // the side's robots can't lose, for tutorials
    bool bIsTimerOverDuringSpecial = false;           // the time of the round has run out during a special move
    // A boost and a repair that the player bought between two rounds.
    bool IsRoundBasedBoostEquipped = false, isHealEquipped = false;
    bool isHealVOPlayed = false;  // since this fight, the player has heard the voice that comments on repairs
    bool isSettled = false;       // the fight's results are in the player's save
    // The result doesn't count, because the player's save was replaced by one at another place of the map.
    bool isForgotten = false;
    bool isByItself = false;  // calculated by `AutoFight`, without the player and without a scene
    int damageTaken = 0;      // health that the winning team has lost, if isByItself

private:
    bool hasEnded_ = false;
};
