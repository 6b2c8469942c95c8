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

namespace localservice {

// Fields: name, rarity, rating (0 if rank and level determine it), rank and level (both from 0), outfit, overdrive.
struct ShownRobot {
    explicit ShownRobot(const std::string& text);
    std::string Text() const;
    const std::string& Kind() const { return fields[0]; }
    SquadInfo Info() const;               // a star count that doesn't exist is replaced by the lowest one
    Ptr<CharacterDetails> Known() const;  // null if the robot doesn't exist with this star count
    int Rank() const;
    int Level() const;
    float PlainRating() const;  // calculated from rank and level only
    float Rating() const;
    // A robot with three stars or more can rise by a rank and then still suits a player of this level.
    bool CanRise(int playersLevel) const;
    ShownRobot Risen() const;                  // one rank higher, at level 1
    ShownRobot GrownTo(float rating) const;    // improved to this rating, or as near to it as possible
    ShownRobot LimitedTo(float rating) const;  // this robot, or a weaker one of the same kind if it is too strong
    std::vector<std::string> fields;
};

// The fields of a player's profile page are separated by backquotes.
struct ShownProfile {
    explicit ShownProfile(const PlayerRecord& account) : ShownProfile(account.attribs["extras"].Text()) {}
    explicit ShownProfile(const std::string& page);
    bool IsWhole() const { return fields.size() > RobotsField; }
    std::int64_t VersusWins() const { return IsWhole() ? engine::ParseLong(fields[4]) : 0; }
    ShownProfile& WithVersusWins(std::int64_t all);
    ShownProfile& WithTourPlaces(int all) { return fields[7] = std::to_string(all), *this; }
    std::string Text();
    int Strength(std::size_t best) const;  // total strength of the `best` strongest robots
    // Adds a robot to the profile page. Returns false if the robot doesn't exist, or if the page has it already, as
    // good or better.
    bool Show(const ShownRobot& sent);
    static constexpr std::size_t RobotsField = 8;
    std::vector<std::string> fields, robots;
};

// A player's best robots, as the player's game describes them, but no stronger than robots can be.
struct BestRobots {
    BestRobots() = default;
    explicit BestRobots(const PlayerRecord& account);
    double Average() const { return count > 0 ? strength / count : 0; }
    double strength = 0;  // total strength of the `count` best robots
    int count = 0;
};

std::vector<SquadInfo> RobotsOf(const PlayerRecord& account);  // the robots on the profile page, the strongest first
// From 1, as players count it; 0 if the player doesn't have the robot.
int RankOf(const PlayerRecord& account, const SquadInfo& robot);
// Picks a robot of about this rating for a fight. If the bot's profile page doesn't have it yet, call Reveal.
ShownRobot RobotFor(const PlayerRecord& account, float rating, Random chance);
// Gives the bot's profile page robots that suit its level.
std::string Equipped(const std::string& page, int level);
constexpr int HighestLevel = 80;  // highest level that bots can reach
float MostAt(int level);          // highest rating that a robot of a player at that level can have
int LevelWith(float best);        // lowest level at which players have such a strong robot
int LevelOfBest(float best);      // level at which the best robot of most players has about this strength
// How many kinds of robots a bot of that level has at least.
constexpr std::size_t KindsAt(int level) { return std::size_t(3 + level / 3); }
// How many places of the tours a bot has conquered at that level.
int TourPlaces(const std::string& userName, int level);
void Describe(PlayerRecord& account);  // fills in the texts that a player's own game would write
// The catalogue of all robots. It is a copy for the service's threads, because the game may load its own catalogue
// again.
const CharMasterCollection& KnownRobots();

}  // namespace localservice
