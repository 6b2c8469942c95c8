#pragma once
#include <functional>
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
enum class eDifficulty : int;
enum class eItemCategory : int;
enum class eVersusMode : int;

// Where the player is and what he has, in the words that many events share. Each reads the state of the moment.
namespace QVA {

std::string GetXPLevel();
std::string GetXPBalance();
std::string GetXPStatus(int earned = 0);  // "12|250|40120": his level, what he has just earned, what he has now
std::string GetEnergy();                  // "7|10"
std::string GetActiveBoosts();            // "XP_BOOST_1|SUPER_BOOST"
int SessionsBefore();
bool IsBeforeFirstFight(MapProgress& progress);  // at the beginning of its map

// --- robots. None gives an empty text.
using Robot = const CharacterDetails*;
using Robots = std::vector<Ptr<CharacterDetails>>;
std::string GetCharacterInfo(Robot robot);                      // name, rarity, rating, rank, level
std::string GetCharacterInfoForEvent(Robot robot);              // and gender, class
std::string GetCharacterInfo1(Robot robot);                     // and show
std::string GetCharInfoString(Robot robot);                     // name, rarity, rating, gender, class, show, overdrive
std::string GetTeamText(const Robots& team);                    // name, rarity and health of up to three
std::string GetCharactersInfo(const Robots& team);              // name, rating, rank and health of up to three
std::string GetCharacterInfo_(const Robots& team);              // name, rarity, rating of up to three
bool GetSynergyStatus(const Robots& team);                      // one of the first two has a team mate who helps it
const CharacterDetails* At(const Robots& team, std::size_t i);  // null outside the team
Robots MyTeam();                                                // of the fight
Robots TheirTeam();

// --- places on maps. The short form has underscores where the long one has bars, and says nothing of the node.
enum class Form { Long, Short };
struct StoryPlace {
    int season = 0, episode = 0, node = 0, difficulty = 0;
    static StoryPlace Now();
};
std::string GetNodeDetails(const EpisodeNode* node);  // "FIGHT_REWARD|FIGHT_1v1"
// "STORY_MODE|SEO1_EP2_NODE3|MEDIUM|FIGHT_REWARD|FIGHT_1v1"; of a tour "T0_ACT1_EP2_NODE3|..."
std::string GetStoryModeStatus(std::string_view mode = {}, const StoryPlace& place = StoryPlace::Now(),
                               Form form = Form::Long);
// "EV1234_Name_NODE5|EASY|..."; empty without a way on its map
std::string PlaceIn(const EventData& event, int node = -1, int difficulty = -1, Form form = Form::Long);
// The same of the event that is played, "PVE_EVENT|EV1234_Name_NODE5|EASY|..."; empty without an event that is played
std::string GetPvEEventModeStatus(std::string_view mode = {}, int node = -1, int difficulty = -1,
                                  Form form = Form::Long);
std::string GetPVPModeStatus(eVersusMode mode, Form form = Form::Long);  // "SINGLE|6|2|1V1"
// A tour's place is told as such in every event, or what is bought there would count for the first story.
std::string GetModeStatus(Form form = Form::Long);  // of the mode that is played, with its name
std::string GetModePlace();                         // likewise, without it

Ptr<EventData> PlayedEvent();              // on a map, or in versus; none outside
std::string GetShowTypeString();           // the show that the player has chosen
std::string GetTeamSelectString();         // the show that the player's team stands for
std::string TeamSelect(const EventData*);  // the same where the event asks for one, else empty

// The versus fights of this run.
extern int PvP_Single_FightCount, PvP_Tag_FightCount, PvP_Rival_FightCount;

// --- things: how many the player has, those in the stash too; and what exactly it is, as "TIER_2|COMBAT"
int GetItemQuantity(const ItemInfo& item);
std::string GetItemNames(eItemCategory category, int subType1, int subType2);

// --- screens: "STORY|SELECT_NODE|SEO1_EP4_NODE2_HARD", "LOOT|GACHA", "FIGHT". With `onlyName` no place in the story.
std::string GetCurrentScreen(bool onlyName = false);
std::string GetSourceScreen(bool onlyName = false, Form form = Form::Long);  // from which the player came
std::string GetPage(std::string_view screen);                                // that it has shown last

}  // namespace QVA
