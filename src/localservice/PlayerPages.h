#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "localservice/PlayerRecord.h"
#include "robots/SquadInfo.h"

class CharacterDetails;
class CharMasterCollection;

// What the pages of the service's own players say of their robots.
namespace localservice {

// A robot in what a player's page shows: "Zada|STAR_2|0|1|7|0|0", with its rating, unless rank and level tell it, with
// these, both from 0, its outfit and its overdrive.
struct ShownRobot {
    explicit ShownRobot(const std::string& text);
    std::string Text() const;
    const std::string& Kind() const { return fields[0]; }
    SquadInfo Info() const;               // one that doesn't exist with these stars has its fewest, as others see it
    Ptr<CharacterDetails> Known() const;  // with the very stars that were told
    int Rank() const;
    int Level() const;
    float PlainRating() const;  // by rank and level alone
    float Rating() const;
    bool CanRise(int playersLevel) const;    // by a rank, and still fits him
    ShownRobot Risen() const;                // a new rank begins with its first level
    ShownRobot GrownTo(float rating) const;  // or as near to it as it can come
    std::vector<std::string> fields;
};

// What a player's page says of him: fields between backquotes.
struct ShownProfile {
    explicit ShownProfile(const PlayerRecord& account) : ShownProfile(account.attribs["extras"].Text()) {}
    explicit ShownProfile(const std::string& page);
    bool IsWhole() const { return fields.size() > RobotsField; }
    std::int64_t VersusWins() const { return IsWhole() ? engine::ParseLong(fields[4]) : 0; }
    ShownProfile& WithVersusWins(std::int64_t all);
    ShownProfile& WithTourPlaces(int all) { return fields[7] = std::to_string(all), *this; }
    std::string Text();
    int Strength(std::size_t best) const;  // of so many of his robots together
    // Among those that he has shown, unless he has told of it as a better one. False when nothing is new.
    bool Show(const ShownRobot& sent);
    static constexpr std::size_t RobotsField = 8;
    std::vector<std::string> fields, robots;
};

std::vector<SquadInfo> RobotsOf(const PlayerRecord& account);  // that the player's profile shows, the strongest first
int RankOf(const PlayerRecord& account, const SquadInfo& robot);  // as players count it, from 1; 0: he has none
// Whom he sends where a robot is to be about so strong. He has no stronger one of its kind, so that nobody reads two
// strengths of one robot; what his page doesn't show yet it has to show from then on.
ShownRobot RobotFor(const PlayerRecord& account, float rating, Random chance);
// A player's page, on which the best robots are such as others of his level have, and each stands once.
std::string Equipped(const std::string& page, int level);
constexpr int HighestLevel = 80;  // that they reach
int LevelWith(float best);        // from which on players have a robot so strong
int LevelOfBest(float best);      // at which most players' best robot is about so strong
// How many kinds of robots a player of that level has at least.
constexpr std::size_t KindsAt(int level) { return std::size_t(3 + level / 3); }
// How many places of the tours a player of that name has taken at that level.
int TourPlaces(const std::string& userName, int level);
void Describe(PlayerRecord& account);  // what a player's own game would have told of him
// As the service found them when it started: the game's own catalogue is made anew while the service's threads read.
const CharMasterCollection& KnownRobots();

}  // namespace localservice
