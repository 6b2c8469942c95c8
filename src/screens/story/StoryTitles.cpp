#include "screens/story/StoryTitles.h"

#include "config/Localization.h"
#include "core/Arenas.h"
#include "engine/base/Text.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/RemotePictures.h"
#include "engine/widgets/UITexture.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/SquadLook.h"

std::string StoryTitles::Story(int story) {
    return Localize(story < 0 ? "k_STORY_SEASON_ENDLESS" : fmt::format(KEY_TOUR_TITLE, story));
}

std::string StoryTitles::Season(int story, int season) {
    if (std::string key = fmt::format(KEY_SEASON_TITLE, story, season); story >= 0 && Localization::Has(key))
        return Localize(key);
    auto seasons = StoryModeManager::Instance().GetStory(story);
    std::string name = seasons ? seasons->GetSeasonName(season) : "";
    // A generated season is named after its first episode.
    auto of = seasons ? seasons->GetSeason(season) : Ptr<SeasonData>();
    if (auto first = of && name.empty() ? of->GetEpisode(0) : Ptr<EpisodeData>())
        if (std::string key = "k_STORY_SEASON_" + ToUpper(first->m_episodeName); Localization::Has(key))
            return Localize(key, season + 1);
    if (Localization::Has(name)) return Localize(name);
    return name.empty() ? Localize("k_SEASON_NUM", season + 1) : name;
}

std::string StoryTitles::Episode(int story, int season, int episode) {
    if (std::string key = fmt::format(KEY_EPISODE_TITLE, story, season, episode); story >= 0 && Localization::Has(key))
        return Localize(key);
    auto seasons = StoryModeManager::Instance().GetStory(story);
    auto of = seasons ? seasons->GetSeason(season) : Ptr<SeasonData>();
    auto map = of ? of->GetEpisode(episode) : Ptr<EpisodeData>();
    std::string title = map ? map->GetTitle() : "";
    if (!title.empty()) return title;
    const StoryModeProgressionData* progress = StoryModeProgressionData::Of(story);
    bool isCurrent = progress && season == progress->m_currentSeasonIndex;
    int length = isCurrent ? progress->m_currentSeasonLength : of ? int(of->m_episodeData.size()) : 0;
    return length > 0 ? Localize("k_EPISODE_NUM", episode + 1, length) : Localize("k_EPISODE_INDEX", episode + 1);
}

std::string StoryTitles::Here() {
    const MapProgress* map = PlayedMap::Progress();
    if (!map || map->Mode() != eGameMode::STORY_MODE) return map ? map->Title() : "";
    return Current();
}

std::string StoryTitles::Current() {
    const StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    return Episode(StoryModeManager::Instance().m_storyIndex, story.m_currentSeasonIndex, story.m_currentEpisodeIndex);
}

eArenaType StoryTitles::Arena(const EpisodeData& episode) {
    return episode.m_arenaType > eArenaType::NONE ? episode.m_arenaType : eArenaType::STADIUM;
}

std::string StoryTitles::Picture(const EpisodeData& episode, int difficulty) {
    const bool isKnown = episode.IsDifficultyValid(difficulty);
    const std::string own = isKnown ? episode.GetDifficulty(difficulty).m_DiffBG : "";
    return "03_UI_Assets/TexturesUI/Arenas/" + (own.empty() ? std::string(NameOf(Arena(episode))) : own);
}

std::string StoryTitles::NamedGround(const std::string& name) {
    if (name.empty() || RemotePictures::IsAddress(name)) return name;
    const std::string banner = "03_UI_Assets/TexturesUI/Events/" + name;
    return Resources::Has<engine::Texture>(banner) ? banner : "";
}

void StoryTitles::ShowGround(const EventData& event, const EpisodeData* map, engine::UITexture& ground) {
    const std::string named = event.modeData ? NamedGround(event.modeData->bgName) : "";
    if (named.empty() || RemotePictures::IsAddress(named))
        ground.SetPicture(map ? Picture(*map) : "03_UI_Assets/TexturesUI/Events/PveBannerCommonBg");
    if (!named.empty()) ground.SetPicture(named);
}

static Ptr<CharacterDetails> RobotAt(const EpisodeNode* place, eGameMode mode, const EventData* event) {
    Ptr<OpponentData> opponent = place ? place->GetOpponent(0, 0) : nullptr;
    if (!opponent) return {};
    auto robot = opponent->m_characterDetails ? opponent->m_characterDetails : opponent->MakeDetails();
    PlayedMap::TellApart({robot}, mode, event);
    return robot;
}

Ptr<CharacterDetails> StoryTitles::BossRobot(const EpisodeDifficulty& map, eGameMode mode, const EventData* event) {
    return RobotAt(map.GetLastFight(), mode, event);
}

std::string StoryTitles::Boss(const EpisodeDifficulty& map, eGameMode mode, int fromEnd) {
    const EpisodeNode* place = map.GetLastFight();
    for (auto node = map.Nodes.rbegin(); fromEnd > 0 && node != map.Nodes.rend(); ++node)
        if (node->Get() != map.GetLastFight() && (*node)->GetOpponent(0, 0)) place = node->Get(), --fromEnd;
    auto robot = RobotAt(place, mode, nullptr);
    return robot ? SquadLook::Portrait(robot->GetCharacterTexture()) : "";
}
