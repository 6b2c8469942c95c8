#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "analytics/QVA.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class MapProgress;
class EpisodeNode;
class EventData;
class ItemInfo;
enum class eItemCategory : int;
enum class eVersusMode : int;

// The player's present situation in texts that many reports share.
namespace QVA {

std::string GetXPLevel();
std::string GetXPBalance();
std::string GetXPStatus(int earned = 0);  // "12|250|420": level, experience just earned, experience within the level
std::string GetEnergy();                  // energy and its maximum: "7|10"
std::string GetActiveBoosts();            // "XP_BOOST_1|SUPER_BOOST_COMBAT_1"
int SessionsBefore();
bool IsBeforeFirstFight(MapProgress& progress);

// The functions below return an empty text for a null pointer.
using Robot = const CharacterDetails*;
using Robots = std::vector<Ptr<CharacterDetails>>;
std::string GetCharacterInfo(Robot robot);          // name, rarity, rating, rank, level
std::string GetCharacterInfoForEvent(Robot robot);  // name, rarity, rating, rank, level, gender, class
std::string GetCharacterInfo1(Robot robot);         // name, rarity, rating, rank, level, gender, class, show
std::string GetCharInfoString(Robot robot);         // name, rarity, rating, gender, class, show, overdrive
std::string GetTeamText(const Robots& team);        // name, rarity and health of up to three robots
std::string GetCharactersInfo(const Robots& team);  // name, rating, rank and health of up to three robots
std::string GetCharacterInfo_(const Robots& team);  // name, rarity and rating of up to three robots
bool GetSynergyStatus(const Robots& team);          // one of the first two robots gets a bonus from a team mate
const CharacterDetails* At(const Robots& team, std::size_t i);  // null outside the team
Robots MyTeam();
Robots TheirTeam();

// How to describe where the player is. The short form has underscores in place of most bars, and doesn't describe the
// node.
enum class Form { Long, Short };
struct StoryPlace {
    int season = 0, episode = 0, node = 0, difficulty = 0;
    static StoryPlace Now();
};
std::string GetNodeDetails(const EpisodeNode* node);  // kind of the node, and of its fights: "FIGHT_REWARD|FIGHT_1v1"
// A place in the story, such as "STORY_MODE|SEO1_EP2_NODE3|MEDIUM|FIGHT_REWARD|FIGHT_1v1"; in a tour
// "T0_ACT1_EP2_NODE3|..."
std::string GetStoryModeStatus(std::string_view mode = {}, const StoryPlace& place = StoryPlace::Now(),
                               Form form = Form::Long);
// A place on the event's map, such as "EV1234_Name_NODE5|EASY|..."; empty if the player has chosen no difficulty.
std::string PlaceIn(const EventData& event, int node = -1, int difficulty = -1, Form form = Form::Long);
// Where the player is in the present event: "PVE_EVENT|EV1234_Name_NODE5|EASY|...". Empty without an event.
std::string GetPvEEventModeStatus(std::string_view mode = {}, int node = -1, int difficulty = -1,
                                  Form form = Form::Long);
// Such as "SINGLE|6|2|1V1": the versus mode, the number of earlier sessions, the fights in this session, and "1V1".
std::string GetPVPModeStatus(eVersusMode mode, Form form = Form::Long);
std::string GetModeStatus(Form form = Form::Long);  // where the player is in the present mode, with the mode's name
std::string GetModePlace();                         // like `GetModeStatus`, but on maps without the mode's name

// The live event on whose map the player is; in any other mode, the event of the latest versus fight. So check the mode
// first.
Ptr<EventData> PlayedEvent();
std::string GetShowTypeString();    // the show for which the player fights, in events in which players choose one
std::string GetTeamSelectString();  // the show that the player's team represents, as "Team_Select_Duv"
std::string TeamSelect(const EventData*);

// The number of versus fights in this run of the program.
extern int PvP_Single_FightCount, PvP_Tag_FightCount, PvP_Rival_FightCount;

int GetItemQuantity(const ItemInfo& item);
std::string GetItemNames(eItemCategory category, int subType1, int subType2);

// The screen that the player sees, such as "STORY|SELECT_NODE|SEO1_EP4_NODE2_HARD", "LOOT|GACHA", "FIGHT". With
// `onlyName`, without the place in the story.
std::string GetCurrentScreen(bool onlyName = false);
std::string GetSourceScreen(bool onlyName = false, Form form = Form::Long);  // the screen from which the player came
std::string GetPage(std::string_view screen);                                // the page that this screen has shown last

}  // namespace QVA
