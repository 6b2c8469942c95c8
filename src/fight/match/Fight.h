#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class Contender;
class FightInfo;
class FightRules;
struct FightTables;
class ZELTTagManager;
struct CommentaryMemory;
struct FightSetup;
enum class eRobotType : int;

// One fight: what it is about, who fights, and how far it has come. A screen prepares it, the fight's scene plays it,
// and whoever wants to know something about it asks here. It knows no screen, no scene and nothing of the player's
// account. Its parts have headers of their own: include those that you ask.
class Fight {
    struct Parts;
    std::unique_ptr<Parts> parts_;

public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    using Contenders = std::vector<Ptr<Contender>>;

    static Fight& Current();  // the last that was prepared; before the first one an empty one
    static void Prepare(const FightSetup& setup, const Contenders& player, const Contenders& opponent);
    static void Prepare(const FightSetup& setup, const Robots& player, const Robots& opponent);  // each by itself

    explicit Fight(const FightSetup& setup);
    ~Fight();

    bool IsDecidedBy(eRobotType winner) const;  // once this side wins the round; always where there are no rounds

    // The fight is over: what follows from it for the player hears so here. Only the first end counts, for one that the
    // player has given up goes on until the menu is there.
    void End(bool won);
    static inline Event<Fight&> OnEnded;

    const FightSetup& setup;  // as it was prepared: what the player does meanwhile changes nothing
    FightInfo& rounds;        // their rules, and how they stand
    ZELTTagManager& teams;    // the robots of both sides
    FightRules& rules;        // of its kind of match
    FightTables& tables;      // the content that it reads
    CommentaryMemory& commentary;

    // Opening: the robots are introduced. Left: the player has given it up.
    enum class Stage { Prepared, Opening, On, Decided, Left };
    Stage stage = Stage::Prepared;
    bool IsInRing() const { return stage != Stage::Prepared; }  // before that no fighter does anything
    bool IsGoingOn() const { return stage == Stage::Opening || stage == Stage::On; }
    bool IsWonInRing() const;   // nobody is left to beat, but that is still to be seen: leaving now would lose it
    bool hasPlayerWon = false;  // once it is decided

    float m_fightTime = 0;                            // when it began; since its end how long it was, without pauses
    bool m_playerGod = false, m_opponentGod = false;  // the side's robots take no damage: in guided fights
    bool bIsTimerOverDuringSpecial = false;           // the bell waits for the end of a special move
    bool IsRoundBasedBoostEquipped = false, isHealEquipped = false;  // bought between two rounds
    bool isHealVOPlayed = false;  // since this fight the player has heard how to repair
    bool isSettled = false;       // what it brings is the player's
    bool isForgotten = false;     // nothing follows from it: the map on which it was is another one now
    bool isByItself = false;      // the robots fight without the player, and without a scene
    int damageTaken = 0;          // there, by the winners

private:
    bool hasEnded_ = false;
};
