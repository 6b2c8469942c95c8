#include "screens/story/PanelPopupModeUnlocked.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"
#include "engine/widgets/Layout.h"
#include "online/frontend/MachineSign.h"
#include "platform/manager/ProjectManager.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "screens/story/StoryTitles.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/UIManagerEvents.h"

LAYOUT_CLASS(PanelPopupEpisodeUnlocked);

void PanelPopupEpisodeUnlocked::ShowStory(int story) {
    StoryModeProgressionData::Of(story)->m_statusPrev = eStatus::UNLOCKED;
    Open("k_STORY_UNLOCKED_STORY_TITLE", Localize("k_STORY_EX_TITLE"), std::to_string(story + 1),
         StoryTitles::Story(story));
}
void PanelPopupEpisodeUnlocked::ShowEpisode(int story, int season, int episode, bool seasonComplete) {
    if (!seasonComplete) {
        Open("k_STORY_UNLOCKED_EPISODE_TITLE",
             fmt::format("{} {}, {}", Localize("k_EPISODE_TITLE"), episode + 1, StoryTitles::Story(story)),
             std::to_string(episode + 1), StoryTitles::Episode(story, season, episode));
        return;
    }
    StoryModeProgressionData::Of(story)->GetSeasonData(season)->m_statusPrev = eStatus::UNLOCKED;
    Open("k_STORY_UNLOCKED_SEASON_TITLE",
         fmt::format("{} {}, {}", Localize("k_SEASON_TITLE"), season + 1, StoryTitles::Story(story)),
         std::to_string(season + 1), StoryTitles::Season(story, season));
}
void PanelPopupEpisodeUnlocked::ShowOpened() {
    for (int tour = 0; auto* story = StoryModeProgressionData::Of(tour); ++tour) {
        const SeasonProgressionData* season = story->GetSeasonData(-1);
        if (tour > 0 && IsNews(story)) ShowStory(tour);  // the first tour isn't announced, because it was never locked
        else if (IsNews(season) && std::ranges::none_of(season->m_episodes, &EpisodeProgressionData::GetProgressTotal))
            ShowEpisode(tour, story->m_currentSeasonIndex, 0, true);
    }
}
void PanelPopupEpisodeUnlocked::ShowAutoFight(PopupCallback read) {
    auto& popup = Open("k_UNLOCKED_AUTOFIGHT_TITLE", Localize("k_UNLOCKED_AUTOFIGHT_DESC"), Localize("k_UI_AUTO"), "",
                       std::move(read));
    popup.comesOnce = false;
    popup.callbackOnEscape = true;
}

PanelPopupEpisodeUnlocked& PanelPopupEpisodeUnlocked::Open(const char* title, const std::string& info,
                                                           const std::string& badge, const std::string& name,
                                                           PopupCallback callback) {
    auto& popup = PopupManager::Open<PanelPopupEpisodeUnlocked>(std::move(callback));
    popup.labelTitle->SetText(Localize(title));
    popup.labelInfo->SetText(info);
    popup.labelName->SetText(name);
    popup.labelIndex->SetText(badge);
    popup.Filled();
    return popup;
}

Routine PanelPopupEpisodeUnlocked::DelayedShowPopup() {
    SetActive(labelIndex, false);
    co_await Seconds(0.35f);
    vfxUnlock->PlayParticle();
    SetActive(labelIndex, true);
    co_await Seconds(0.5f);
    UISounds::Play("Badge_Unlock");
}

LAYOUT_CLASS(PanelPopupModeUnlocked);

static List<EventData> RunningEvents() {
    return EventManager::Instance->GetEvents(eGameMode::PVE_EVENT, QV_LeagueStatus::Started);
}
static bool SuitsPlayer(const Ptr<EventData>& event) {
    return event->LetsIn() && EventManager::Instance->IsInReach(*event);
}

// For live events: false if all running ones need a higher level or a stronger team. Else true.
static bool HasSomethingToPlay(eGameMode mode) {
    if (mode != eGameMode::PVE_EVENT) return true;
    auto running = RunningEvents();
    return running.empty() || std::ranges::any_of(running, SuitsPlayer);
}

static void ProposeEvent() {
    auto running = RunningEvents();
    std::erase_if(running, [](auto& event) { return !SuitsPlayer(event); });
    auto first = std::ranges::max_element(running, {}, [](auto& event) { return event->priority; });
    if (first != running.end()) PanelMenuEventsEvents::eventToShow = (*first)->LeagueID();
}

bool PanelPopupModeUnlocked::ShowModeUnlocked(PopupCallback callback) {
    auto& modes = PlayerData::Instance->m_XpLevels->levelUpModes;
    auto next = std::ranges::find_if(modes, HasSomethingToPlay);
    if (next == modes.end() || !PopupManager::Instance) return false;
    eGameMode mode = *next;
    modes.erase(next);
    SaveChanges::Changed(SaveChanges::XP_LEVEL);
    MenuEvents::OnModeAnnounced(mode);
    if (mode == eGameMode::PVE_EVENT) ProposeEvent();
    PopupManager::Open<PanelPopupModeUnlocked>(std::move(callback), "ModeUnlocked").ShowPopup(mode);
    return true;
}

void PanelPopupModeUnlocked::ShowPopup(eGameMode mode) {
    mode_ = mode;
    bool isEvent = mode == eGameMode::PVE_EVENT, isVersus = mode == eGameMode::PVP_EVENT;
    std::string key = isEvent ? "k_POP_MODE_EV_INFO" : isVersus ? "k_POP_MODE_PVP_INFO" : "k_POP_MODE_ALLIANCE_INFO";
    spriteMode->SetSprite(isEvent ? "NavEvents" : isVersus ? "NavVersus" : "NavAlliance");
    labelInfoTitle->SetText(Localize(key));
    for (std::size_t i = 0; i < labelInfo.size(); ++i)
        labelInfo[i]->SetText(Localize(key + "_" + std::to_string(i + 1)));
    const char* others = ProjectManager::IsServiceShared() ? "k_MACHINE_MEET" : "k_MACHINE_MEET_ONLY";
    labelOthers->SetText(isEvent ? "" : Localize(others, MachineSign::Letter()));
    Filled();
}

void PanelPopupModeUnlocked::OnButton_Go() {
    using enum UIManagerEvents::MenuState;
    const auto page = mode_ == eGameMode::PVE_EVENT ? EVENTS : mode_ == eGameMode::PVP_EVENT ? VERSUS : ALLIANCE;
    ClosePopup(true);
    UIManagerEvents::OnMenuUITransitionEvent(page);
}

Routine PanelPopupModeUnlocked::DelayedUnlock() {
    co_await RealSeconds(0.35f);
    vfxUnlock->PlayParticle();
    co_await RealSeconds(0.5f);
    UISounds::Play("Badge_Unlock");
}
