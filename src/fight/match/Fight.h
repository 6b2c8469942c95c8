#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class Contender;
struct FightRounds;
class FightRules;
class ZELTTagManager;
struct CommentaryMemory;
struct FightSetup;
enum class eRobotType : int;

// One fight: its setup, its teams and its progress. Include the headers of `rounds`, `teams` and so on yourself.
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

    // Whether the fight is over once this side wins the current round. A best-of-N match may need more wins.
    bool IsDecidedBy(eRobotType winner) const;

    // Ends the fight and raises OnEnded. Only the first call counts.
    void End(bool won);
    static inline Event<Fight&> OnEnded;

    const FightSetup& setup;  // a copy, so that nothing that the player does during the fight changes it
    FightRounds& rounds;
    ZELTTagManager& teams;
    FightRules& rules;
    CommentaryMemory& commentary;

    // Opening: the intros and the first count-down. On: the robots fight. Left: the player has quit.
    enum class Stage { Prepared, Opening, On, Decided, Left };
    Stage stage = Stage::Prepared;
    bool IsInRing() const { return stage != Stage::Prepared; }  // robots only act while this is true
    bool IsGoingOn() const { return stage == Stage::Opening || stage == Stage::On; }
    // The player has won, but the end hasn't been shown yet. Even a player who quits now has won.
    bool IsWonInRing() const;
    bool isTearing = false;  // the player is tearing a part off the beaten robot, and must react in time
    bool IsPausable() const { return IsGoingOn() && (isTearing || !IsWonInRing()); }
    bool hasPlayerWon = false;
    int specialsDone = 0;  // special moves that the player's robots have performed

    float m_fightTime = 0;  // when the fight began; after its end, its length in seconds of game time
    bool m_playerGod = false, m_opponentGod = false;  // the robots of that side can't lose
    // The round's time ran out during a special move, or while one robot tore a part off the other.
    bool bIsTimerOverDuringSpecial = false;
    // Whether the player has bought a boost, or a repair, for the current round.
    bool IsRoundBasedBoostEquipped = false, isHealEquipped = false;
    bool isHealVOPlayed = false;  // a voice has commented on a repair, and won't again until the next fight is prepared
    bool isSettled = false;       // the fight's results are in the player's save
    // The result doesn't count, because the player's save was replaced by one that is at another node of the map.
    bool isForgotten = false;
    bool isByItself = false;  // calculated by `AutoFight`, without the player and without a scene
    int damageTaken = 0;      // health that the winning team has lost, if isByItself

private:
    bool hasEnded_ = false;
};
