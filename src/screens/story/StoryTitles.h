#pragma once
#include <string>

#include "engine/base/Ptr.h"

namespace engine {
class UITexture;
}
enum class eArenaType : int;
enum class eGameMode : int;
class EventData;
class CharacterDetails;
class EpisodeData;
class EpisodeDifficulty;

// Titles and pictures of the stories, their seasons and episodes. Story -1 is the main story.
struct StoryTitles {
    static constexpr const char* KEY_TOUR_TITLE = "k_STORY_SEASON_EX_{0}";
    static constexpr const char* KEY_SEASON_TITLE = "k_STORY_SEASON_EX_SEASON_{0}_{1}";
    static constexpr const char* KEY_EPISODE_TITLE = "k_STORY_SEASON_EX_EPISODE_{0}_{1}_{2}";

    static std::string Story(int story);
    static std::string Season(int story, int season);
    static std::string Episode(int story, int season, int episode);
    static std::string Here();
    static std::string Current();  // title of the episode that the story has reached
    static eArenaType Arena(const EpisodeData& episode);
    // The picture of this difficulty, or else that of the episode's arena.
    static std::string Picture(const EpisodeData& episode, int difficulty = -1);
    // Where to find the background with this name: a picture of the game, or a web address. Empty if there is no such
    // picture.
    static std::string NamedGround(const std::string& name);
    // The background of an event's card: the one that the event's plan names, or else the map's arena or a common
    // picture.
    static void ShowGround(const EventData& event, const EpisodeData* map, engine::UITexture& ground);
    // The last opponent of a map, in the outfit that it will wear against the player's team in `mode`. NONE stands for
    // a map on which the player won't fight any more.
    static Ptr<CharacterDetails> BossRobot(const EpisodeDifficulty& map, eGameMode mode,
                                           const EventData* event = nullptr);
    // The portrait of the last opponent, or of the one `fromEnd` fights earlier. If there aren't so many fights, the
    // first one counts.
    static std::string Boss(const EpisodeDifficulty& map, eGameMode mode, int fromEnd = 0);
};
