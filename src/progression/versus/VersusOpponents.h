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

// How strong the opponent's team may be, compared with the player's.
struct OpponentRules {
    float least = -0.1f, most = 0.1f;  // share by which a rating may differ from the player's
    bool rarityByRating = false;       // false: the rarities are those of the player's robots
    bool sparesClass = false;          // avoids robots whose class beats that of the player's robot
    eRarity rarity{-1};                // the rarity of all robots; -1: not set
    eAiBalanceInfo behaviour{0};       // NONE: each robot has its own
    int difficulty = 50;               // difficulty of the AI, 1 to 99
    Ptr<EntryEligibilty> entry;        // which robots may fight; null: all
    eCharacterNames leader{-1};        // a robot that the player has seen, and that should come; None: no such robot
    // Robots on the opponent's profile.
    std::vector<Ptr<CharacterDetails>> shown;
    // Robots that have beaten the player in the last fight. Each returns unchanged if a robot of the player is strong
    // enough. Otherwise robots of that name are avoided.
    std::vector<Ptr<CharacterDetails>> winners;
};

// Builds teams for versus fights: from another player's robots, or generated if none of them fit.
class VersusOpponents {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    using Team = std::vector<Ptr<OpponentData>>;
    explicit VersusOpponents(unsigned seed) : chance_(seed) {}

    // Generates an opponent for each of the player's robots.
    Team Make(const Robots& own, const OpponentRules& rules);
    // The robots of the list that may fight, in the list's order.
    static Team Known(const std::vector<CharacterDataSummary>& roster, const OpponentRules& rules);
    // As many robots as fight for the player, whose total strength fits theirs. Empty if there is no such team.
    Team Choose(const std::vector<CharacterDataSummary>& roster, const Robots& own, const OpponentRules& rules);
    // The robots whose strength comes nearest to the player's, however large the difference. Empty if there are too
    // few.
    static Team Nearest(const std::vector<CharacterDataSummary>& roster, const Robots& own, const OpponentRules& rules);
    // Other robots with the rarity, gender, rank and level of the player's. They are stronger by as much as the rules
    // allow.
    Team Mirror(const Robots& own, const OpponentRules& rules);

private:
    static Team OfTheirGender(const std::vector<CharacterDataSummary>& roster, const Robots& own,
                              const OpponentRules& rules);
    // The opponents that won the last fight and fight again. Removes from `own` the player's robots that they will
    // meet.
    static Team Winners(Robots& own, const OpponentRules& rules);
    Ptr<OpponentData> MakeOne(const CharacterDetails& own, const OpponentRules& rules, const Team& taken);
    eRarity RarityFor(const CharacterDetails& own, const OpponentRules& rules);
    eCharOutFitIDs Dress(const CharacterDetails& robot, const Robots& shown);

    Random chance_;
};
