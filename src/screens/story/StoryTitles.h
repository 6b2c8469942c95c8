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

// What the stories, their seasons and their episodes are called, and how they look. A story is named by its index, -1
// for the default one.
struct StoryTitles {
    static constexpr const char* KEY_TOUR_TITLE = "k_STORY_SEASON_EX_{0}";
    static constexpr const char* KEY_SEASON_TITLE = "k_STORY_SEASON_EX_SEASON_{0}_{1}";
    static constexpr const char* KEY_EPISODE_TITLE = "k_STORY_SEASON_EX_EPISODE_{0}_{1}_{2}";

    static std::string Story(int story);
    static std::string Season(int story, int season);
    static std::string Episode(int story, int season, int episode);
    static std::string Here();                            // of the map that is played
    static std::string Current();                         // of the episode where the story stands
    static eArenaType Arena(const EpisodeData& episode);  // where it is fought
    // Of that place. A map of an alliance may have one of its own for each difficulty.
    static std::string Picture(const EpisodeData& episode, int difficulty = -1);
    // The picture that stands behind a card where it is so named: one of the game, or from the web; empty: neither.
    static std::string NamedGround(const std::string& name);
    // Behind an event's card: what its plan names, or else the map's place; that also until one from the web is here.
    static void ShowGround(const EventData& event, const EpisodeData* map, engine::UITexture& ground);
    // Who waits at its end, in what he will wear against the team of that mode; NONE: nobody will fight there any more.
    static Ptr<CharacterDetails> BossRobot(const EpisodeDifficulty& map, eGameMode mode,
                                           const EventData* event = nullptr);
    // His portrait, or of who stands so many fights before him; empty: nobody.
    static std::string Boss(const EpisodeDifficulty& map, eGameMode mode, int fromEnd = 0);
};
