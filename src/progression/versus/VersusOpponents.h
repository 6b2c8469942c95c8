#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Random.h"
#include "robots/SquadInfo.h"

class CharacterDataSummary;
class CharacterDetails;
class EntryEligibilty;
class OpponentData;
enum class eAiBalanceInfo : int;

// How strong the other team may be, measured on the player's own.
struct OpponentRules {
    float least = -0.1f, most = 0.1f;  // more or less than his rating
    bool rarityByRating = false;       // else his robots' rarities
    bool sparesClass = false;          // none whose class beats his
    eRarity rarity{-1};                // all of this one; -1: no
    eAiBalanceInfo behaviour{0};       // NONE: each as the robot's own nature is
    int difficulty = 50;               // of the AI, 1 to 99
    Ptr<EntryEligibilty> entry;        // who may come; none: all
    eCharacterNames leader{-1};        // the player has seen him: he comes; None: nobody
    // On the opponent's page. Who is as strong as asked for comes as he stands there, before others who can be. They
    // may have grown since; nobody comes weaker than he is known.
    std::vector<Ptr<CharacterDetails>> shown;
    // Who has beaten the player comes as he was, if somebody of the player's is about as strong; else nobody of his
    // name.
    std::vector<Ptr<CharacterDetails>> winners;
};

// Finds teams for versus fights: among the robots of another player, or made up for one who has none that fit. It draws
// from its own chance, so that a search changes nothing else in the game.
class VersusOpponents {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    using Team = std::vector<Ptr<OpponentData>>;
    explicit VersusOpponents(unsigned seed) : chance_(seed) {}

    // One for each of the player's, never two of a name, the strongest first.
    Team Make(const Robots& own, const OpponentRules& rules);
    // All of them who may come, in their order.
    static Team Known(const std::vector<CharacterDataSummary>& roster, const OpponentRules& rules);
    // As many as the player has whose strength fits his together, with a little more room where that is needed; empty
    // when there are none.
    Team Choose(const std::vector<CharacterDataSummary>& roster, const Robots& own, const OpponentRules& rules);
    // Those whose strength comes nearest to the player's, however far it is; empty when there are too few.
    static Team Nearest(const std::vector<CharacterDataSummary>& roster, const Robots& own, const OpponentRules& rules);
    // Others of the same rarity, sex, rank and level as the player's, each as much stronger as the rules allow,
    // and as hard to fight as others of the event.
    Team Mirror(const Robots& own, const OpponentRules& rules);

private:
    static Team OfTheirGender(const std::vector<CharacterDataSummary>& roster, const Robots& own,
                              const OpponentRules& rules);
    static Team Winners(Robots& own, const OpponentRules& rules);  // takes those whom they meet out of the player's
    Ptr<OpponentData> MakeOne(const CharacterDetails& own, const OpponentRules& rules, const Team& taken);
    eRarity RarityFor(const CharacterDetails& own, const OpponentRules& rules);
    eCharOutFitIDs Dress(const CharacterDetails& robot, const Robots& shown);

    Random chance_;
};
