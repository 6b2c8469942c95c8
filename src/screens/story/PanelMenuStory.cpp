#include "screens/story/PanelMenuStory.h"

#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "platform/util/QVImageUtil.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/TutorialProgressionData.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelMenuEpisodeSelectObject.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "screens/story/PanelPopupSeasonRewards.h"
#include "screens/story/PanelPopupTitleShot.h"
#include "screens/story/StoryTitles.h"
#include "ui/Gains.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuStoryEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenBackEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuStory);

// Where the player was before looking at another episode.
struct BeforeLook {
    int played;                         // the story that the player was in
    PanelMenuNodeSelect::Place listed;  // the player's position in the story whose episode is shown now
};
static std::optional<BeforeLook> look;
[[maybe_unused]] static const bool forgetsLook =
    (PlayerSaveData::OnAdoptedEvent.Add([] { look.reset(); }), engine::OnReset([] { look.reset(); }), true);

StoryModeProgressionData& PanelMenuStory::Story() { return *StoryModeProgressionData::Current(); }

StoryModeProgressionData& PanelMenuStory::Listed() const { return *StoryModeProgressionData::Of(storyIndex); }

PanelMenuNodeSelect::Place PanelMenuStory::PlaceIn(const StoryModeProgressionData& story) {
    return {story.m_currentSeasonIndex, story.m_currentEpisodeIndex, story.m_currentDifficultyIndex,
            story.m_currentNodeIndex};
}

std::optional<PanelMenuStory::Fight>& PanelMenuStory::Fought() {
    static std::optional<Fight> fought;
    [[maybe_unused]] static const bool once =
        (engine::OnReset([] { fought.reset(); }), MapEvents::OnFightForgotten.Add([] { fought.reset(); }), true);
    return fought;
}

void PanelMenuStory::InitializePanel() {
    panelNodes->Initialize(true);
    objEpisodes->SetActive(false);
    objNodeButtons->SetActive(false);
    ScreenBackEvents::OnStoryBackEvent.Add(this, &PanelMenuStory::OnStoryBack);
    ScreenBackEvents::OnStoryProgressEvent.Add(this, &PanelMenuStory::OnStoryProgress);
    // When the player has reset the episode, shows its map from the beginning.
    PanelMenuNodeSelect::OnProgressResetEvent.Add(this, [this] {
        if (IsShown() && _state == eStoryState::SELECT_NODE) ShowNodes();
    });
    MapEvents::OnFightForgotten.Add(this, [this] { news.reset(); });
    UIRoot::OnResize.Add(this, [this] {
        if (objEpisodes->IsActiveInScene()) LoadSeason();
    });
    // The home screen forgets the last fight, because the next one may begin there instead of on the map.
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, [] {
        if (UIManager::StateMenu() == UIManager::MenuState::HOME) Fought().reset();
    });
}

bool PanelMenuStory::HasWon() {
    const auto& fought = Fought();
    return fought && fought->story == StoryModeManager::Instance().m_storyIndex && fought->place != PlaceIn(Story());
}

void PanelMenuStory::PrepareEnablePanel(bool) {
    auto& fought = Fought();
    if (HasWon()) {
        stateProgress = true;
        _state = eStoryState::SELECT_NODE;
        shown = fought->place;
        panelNodes->EnableNodeSelect(eGameMode::STORY_MODE, fought->episode, shown, true, {});
        return;
    }
    fought.reset();
    StoryModeManager::Instance().LeaveFinishedTour();
    stateProgress = false;  // there is no victory to show
    if (_state == eStoryState::SELECT_DIFFICULTY && !NextStoryFight().CanChangeDifficulty())
        _state = eStoryState::SELECT_NODE;
    ChangeState(_state == eStoryState::NONE ? eStoryState::SELECT_NODE : _state);
    if (news) RestartRoutine("DelayedTellNews", DelayedTellNews());
}

void PanelMenuStory::PrepareDisablePanel(bool instant) {
    panelNodes->Disable(instant);
    PanelMenuSubNavigationEvents::HideTabs();
    if (look) _state = eStoryState::SELECT_EPISODE;
    ForgetLook();
    if (!stateProgress || !HasWon()) return;
    Fought().reset();  // the player has left before the map had shown the result
    UIManager::Instance->ToggleNavigation(true, false);
    ShowGains();
}

// If the player is only looking at another episode, the save has that one as the current episode. So the save is
// written again with the right one.
void PanelMenuStory::Quitting() {
    if (!look) return;
    ForgetLook();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
}

void PanelMenuStory::ChangeState(eStoryState newState) {
    bool showsNodes = newState == eStoryState::SELECT_NODE;
    if (_state != newState) {
        before = std::exchange(_state, newState);
        if (newState == eStoryState::SELECT_EPISODE && before != eStoryState::NONE) UISounds::Play("Levels");
    }
    if (newState == eStoryState::SELECT_EPISODE) ForgetLook();
    if (showsNodes && !OnlyLooks()) look.reset();
    MenuEvents::OnPageShown("STORY", NameOf(newState));
    objEpisodes->SetActive(newState == eStoryState::SELECT_EPISODE);
    if (newState != eStoryState::SELECT_DIFFICULTY) panelDifficulties->Object().SetActive(false);
    objNodeButtons->SetActive(showsNodes);
    UIManager::OnMenuSubstateChangeEvent(newState == eStoryState::SELECT_EPISODE ? 0 : 1);
    if (!showsNodes && panelNodes->Object().IsActive()) panelNodes->Disable(false);
    if (!showsNodes) {
        MenuManagerEvents::OnStageBackgroundEvent(eGameMode::QUEST);
        MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    }
    if (showsNodes) ShowNodes();
    else if (newState == eStoryState::SELECT_DIFFICULTY) ShowDifficulties();
    else ShowEpisodes();
}

void PanelMenuStory::OpenMap() {
    auto& panel = UIManager::Instance->_pnlMenuStory;
    if (auto* story = panel ? panel->Get<PanelMenuStory>() : nullptr) story->_state = eStoryState::SELECT_NODE;
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
}

void PanelMenuStory::OnStoryBack() {
    if (InTransition()) return;
    if (stateProgress) UIManager::OnMenuShowToastEvent();
    else if (_state == eStoryState::SELECT_DIFFICULTY) ChangeState(before);
    else if (_state == eStoryState::SELECT_NODE) ChangeState(eStoryState::SELECT_EPISODE);
    else UIManager::OnMenuQuitPopupEvent();
}

void PanelMenuStory::OnButton_Episodes() {
    if (stateProgress) return;
    PanelTooltipEvents::Leave();
    ChangeState(eStoryState::SELECT_EPISODE);
}

const SceneObject* PanelMenuStory::NextStep() const {
    const SceneObject* step = nullptr;
    if (_state == eStoryState::SELECT_NODE) {
        auto* node = panelNodes->GetNodeObject(Story().m_currentNodeIndex);
        step = node ? node->Object().FindChild("labelGo") : nullptr;
    } else if (_state == eStoryState::SELECT_EPISODE) {
        const PanelMenuNodeSelect::Place next = PlaceIn(Listed());
        if (seasonIndex != next.season) step = (seasonIndex < next.season ? buttonNext : buttonPrev).Get();
        else if (next.episode < std::ssize(episodeObjects))
            step = episodeObjects[std::size_t(next.episode)]->Object().FindChild("buttonSelect");
    }
    return step && step->IsActiveInScene() ? step : nullptr;
}

void PanelMenuStory::ShowNodes() {
    PanelMenuSubNavigationEvents::HideTabs();
    shown = PlaceIn(Story());
    panelNodes->EnableNodeSelect(eGameMode::STORY_MODE, Story().GetCurrentEpisode(), shown, false,
                                 {this, &PanelMenuStory::OnNodeSelect});
    NextStoryFight next;
    buttonDifficulty->SetActive(next.CanChangeDifficulty());
    bool isWide = Story().GetCurrentEpisode()->m_IsBranchNode;
    objDifficulty->transform.SetLocalPosition(isWide ? glm::vec3(-282, 98, 0) : glm::vec3(0));
    labelDifficulty->SetText(next.Difficulty());
}

void PanelMenuStory::OnButton_Difficulty() {
    if (!stateProgress) ChangeState(eStoryState::SELECT_DIFFICULTY);
}

void PanelMenuStory::ShowDifficulties() {
    PanelMenuSubNavigationEvents::HideTabs();
    const bool isFirstTime = before == eStoryState::SELECT_EPISODE;
    panelDifficulties->EnableDifficultySelect(Story(), isFirstTime, {this, [this](int difficulty) {
                                                                         if (InTransition()) return;
                                                                         NextStoryFight().SetDifficulty(difficulty);
                                                                         ChangeState(eStoryState::SELECT_NODE);
                                                                     }});
}

void PanelMenuStory::OnNodeSelect(int, int fight) {
    if (stateProgress) return;
    auto looked = std::exchange(look, {});
    stateProgress =
        NextStoryFight().Begin(fight, Callback<>(this, [this] { StartRoutine("EnterFight", EnterFight()); }));
    if (stateProgress)
        Fought() = {StoryModeManager::Instance().m_storyIndex, Story().GetCurrentEpisode(), PlaceIn(Story())};
    else look = looked;
}

Routine PanelMenuStory::EnterFight() {
    panelNodes->Disable(false);
    objNodeButtons->SetActive(false);
    co_await Seconds(0.3f);
    GameManager::Instance->AttemptChangeState(eGameState::GAME);
}

// Whether the latest victory has ended a season. Then the episodes start at 0 again, even if the next season is locked
// or missing.
bool PanelMenuStory::HasEndedSeason() const {
    return shown.season != Story().m_currentSeasonIndex || Story().m_currentEpisodeIndex < shown.episode;
}

Routine PanelMenuStory::CelebrateEnd() {
    (HasEndedSeason() ? vfxSeason : vfxEpisode)->PlayParticle();
    UISounds::Play("Fireworks");
    co_await RealSeconds(1);
}

Routine PanelMenuStory::DelayedStoryProgress() {
    if (stateProgress) co_await panelNodes->ShowProgress();
    const PanelMenuNodeSelect::Place before = shown;
    const bool hasWon = stateProgress;
    bool isNew = shown.season != Story().m_currentSeasonIndex || shown.episode != Story().m_currentEpisodeIndex;
    if (isNew) co_await CelebrateEnd();
    stateProgress = false;
    Fought().reset();
    news = {StoryModeManager::Instance().m_storyIndex, before, isNew, hasWon, HasEndedSeason()};
    StoryModeManager::Instance().LeaveFinishedTour();
    ChangeState(isNew ? eStoryState::SELECT_EPISODE : _state);
    UIManager::Instance->ToggleNavigation(true, false);
    UIManager::Instance->GetMenuTutorialActive();
    co_await DelayedTellNews();
}

Routine PanelMenuStory::DelayedTellNews() {
    while (!MayShow(eLayer::OFFER)) co_await NextFrame();
    const auto told = std::exchange(news, {});
    if (!told) co_return;
    if (told->isElsewhere) TellWhatHasOpened(told->story, told->before);
    if (told->isSeason) MapEvents::OnSeasonTold();
    if (told->hasWon && TutorialProgressionData::HasLearnt(eTutorial::STORY_3))
        PanelPopupTitleShot::Open(NextStoryFight());
}

// Tells about the next tour, season or episode that has opened. In the main story, game variables can prevent this.
void PanelMenuStory::TellWhatHasOpened(int story, const PanelMenuNodeSelect::Place& before) {
    if (int next = story + 1; story >= 0 && PanelPopupEpisodeUnlocked::IsNews(StoryModeProgressionData::Of(next)))
        return PanelPopupEpisodeUnlocked::ShowStory(next);
    StoryModeProgressionData& at = *StoryModeProgressionData::Of(story);
    const auto* episode = at.GetEpisodeData(at.m_currentSeasonIndex, at.m_currentEpisodeIndex);
    const bool isNextSeason = before.season != at.m_currentSeasonIndex;
    const bool hasOpened = isNextSeason ? PanelPopupEpisodeUnlocked::IsNews(at.GetSeasonData(-1))
                                        : PanelPopupEpisodeUnlocked::IsNews(episode);
    const bool isFirstTime = hasOpened && episode && episode->GetProgressTotal() == 0;
    if (story < 0 ? GameVariables::Instance().StoryModeConfig.EndlessSeasonEnabled : isFirstTime)
        PanelPopupEpisodeUnlocked::ShowEpisode(story, at.m_currentSeasonIndex, at.m_currentEpisodeIndex, isNextSeason);
}

void PanelMenuStory::ShowEpisodes() {
    StoryModeManager::Instance().UnlockNewStoryCheck();
    storyIndex = StoryModeManager::Instance().m_storyIndex;
    seasonIndex = Listed().m_currentSeasonIndex;
    // The additional stories (tours) aren't offered before the guided fights of the first season are over.
    bool hasLearnt = TutorialProgressionData::HasLearnt(eTutorial::GAMEPLAY_3);
    std::vector<std::string> pages;
    int tours = int(StoryModeManager::Instance().m_extendedStoryList.size());
    for (int i = -1; hasLearnt && i < tours; ++i) {
        pages.push_back(StoryTitles::Story(i));
        if (IsTourLocked(i)) break;
    }
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(hasLearnt ? storyIndex + 1 : -1, pages,
                                                          [this](int page) { return SelectStory(page - 1); });
    if (int last = int(pages.size()) - 1; last > 0 && IsTourLocked(last - 1))
        PanelMenuSubNavigationEvents::OnEnableLockEvent(last, 1);
    LoadSeason();
}

bool PanelMenuStory::IsTourLocked(int story) {
    return story > 0 && StoryModeProgressionData::Of(story)->m_status == eStatus::LOCKED;
}

bool PanelMenuStory::SelectStory(int story) {
    if (story == storyIndex) return false;
    if (IsTourLocked(story)) return SayWhatIsFirst(StoryTitles::Story(story - 1), story, 0), false;
    storyIndex = story;
    seasonIndex = Listed().m_currentSeasonIndex;
    Listed().m_statusPrev = eStatus::UNLOCKED;  // the player sees now that this story is open, so it isn't announced
    PanelMenuStoryEvents::OnStoryShown(story);
    LoadSeason();
    return true;
}

void PanelMenuStory::PlayListed() {
    StoryModeManager& stories = StoryModeManager::Instance();
    if (stories.m_storyIndex == storyIndex) return;
    stories.Play(storyIndex);
    MapEvents::OnStoryChosen(Story());
}

// Tells the player which level to reach, or what to complete, before a locked story or season opens.
void PanelMenuStory::SayWhatIsFirst(const std::string& before, int story, int season) {
    int level = StoryModeManager::Instance().LevelOf(story, season);
    std::string opensAt = Localize("k_EVENT_UNLOCKED_AT") + " " + Localize("k_EVENT_UNLOCKED_LEVEL", level);
    bool isTooEarly = AccountLevel::OfPlayer() < level;
    PanelNotificationTextEvents::AttemptShowText(isTooEarly ? opensAt : Localize("k_STORY_LOCKED_SEASON", before), 3);
}

// The story's background from the service, or null for the usual one.
static Ptr<engine::Texture> SentPicture(int story) {
    const STORY_MODE_CARD_CONFIG& sent = GameVariables::Instance().StoryModeCardConfig;
    std::string url = sent.m_DefaultStoryCardUrl;
    if (story >= 0)
        url = story < std::ssize(sent.m_ExtendedStoryCardUrlList) ? sent.m_ExtendedStoryCardUrlList[std::size_t(story)]
                                                                  : "";
    return sent.IsImageUploadedOnServer(url) ? QVImageUtil::GetImageFromUrl(url) : nullptr;
}

// The share in percent. A player who has begun sees at least 1, and 100 means that everything is done.
static int Percent(float share) {
    constexpr float Noise = 0.001f;  // rounding errors: 3 of 5 are 60, not 61
    return int(share < 0.99f ? std::ceil(share * 100 - Noise) : std::floor(share * 100 + Noise));
}

void PanelMenuStory::LoadSeason() {
    auto season = StoryModeManager::Instance().GetStory(storyIndex)->GetSeason(seasonIndex);
    int count = season ? int(season->m_episodeData.size()) : 0;
    labelSeason->SetText(StoryTitles::Season(storyIndex, seasonIndex));
    buttonPrev->SetActive(SeasonBeside(-1) >= 0);
    buttonNext->SetActive(SeasonBeside(1) >= 0);
    auto picture = SentPicture(storyIndex);
    SetActive(textureTour, bool(picture));
    textureTour->SetPicture(picture);
    SetActive(buttonRewards, storyIndex >= 0);
    const int difficulty = Listed().m_currentDifficultyIndex;  // the difficulty that the cards show
    if (storyIndex < 0) labelProgress->SetKey("k_STORY_EPISODE_SELECT");
    else
        labelProgress->SetText(
            (difficulty > 0 ? EpisodeDifficulty::GetDifficultyText(eDifficulty(difficulty)) + ". " : "") +
            Localize("k_STORY_TOUR_SEEN", Percent(Listed().Completion())));
    while (int(episodeObjects.size()) < count) {
        auto& card = Layout::Make<PanelMenuEpisodeSelectObject>(*gridEpisodes);
        card.Object().name = fmt::format("{:02}_Episode", episodeObjects.size());
        episodeObjects.push_back(&card);
    }
    for (int i = 0; i < int(episodeObjects.size()); ++i) {
        PanelMenuEpisodeSelectObject& card = *episodeObjects[std::size_t(i)];
        if (i < count) card.EnableEpisode(storyIndex, seasonIndex, i, {this, &PanelMenuStory::SelectEpisode});
        else card.DisableEpisode();
        card.ShowWide(count == 1);
    }
    gridEpisodes->Reposition();
    scrollEpisodes->contentPivot = Pivot::Center;
    scrollEpisodes->ResetPosition();
    scrollEpisodes->SetDragAmount(count > 1 ? float(Listed().m_currentEpisodeIndex) / float(count - 1) : 0, 0);
    scrollEpisodes->RestrictWithinBounds(true);
    const float aside = count == 1 ? 120 : 0;  // makes room for the robot beside a single card
    objEpisodes->transform.SetLocalPosition({aside, 0, 0});
    textureTour->SetPlace({-aside, 0});
    if (count == 1) MenuManagerEvents::ShowBesidePage({PlayerData::Instance->m_bestCharacter});
    else MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
}

void PanelMenuStory::OnButton_Rewards() { PanelPopupSeasonRewards::Open(storyIndex); }

// The nearest season before the shown one (`step` -1) or after it (1), or -1 if there is none. Old seasons of the
// endless main story have no episodes any more and are skipped.
int PanelMenuStory::SeasonBeside(int step) const {
    auto story = StoryModeManager::Instance().GetStory(storyIndex);
    auto isKept = [&](int season) {
        return storyIndex >= 0 || season == Listed().m_currentSeasonIndex ||
               !story->GetSeason(season)->m_episodes.empty();
    };
    int end = storyIndex >= 0 ? story->Count() : Listed().m_currentSeasonIndex + 1;
    for (int season = seasonIndex + step; season >= 0 && season < end; season += step)
        if (auto data = story->GetSeason(season); data && !data->m_episodeData.empty() && isKept(season)) return season;
    return -1;
}

void PanelMenuStory::OnButton_SeasonPrev() {
    seasonIndex = SeasonBeside(-1);
    LoadSeason();
}

void PanelMenuStory::OnButton_SeasonNext() {
    int next = SeasonBeside(1);
    if (storyIndex >= 0 && Listed().GetSeasonStatus(next) == eStatus::LOCKED)
        return SayWhatIsFirst(StoryTitles::Season(storyIndex, seasonIndex), storyIndex, next);
    seasonIndex = next;
    LoadSeason();
}

bool PanelMenuStory::OnlyLooks() {
    const PanelMenuNodeSelect::Place there = PlaceIn(Story());
    const bool isElsewhere = look && (look->played != StoryModeManager::Instance().m_storyIndex ||
                                      look->listed.season != there.season || look->listed.episode != there.episode);
    return isElsewhere && Story().IsFinished(there.season, there.episode);
}

void PanelMenuStory::ForgetLook() {
    if (!look) return;
    const auto [played, place] = *std::exchange(look, {});
    if (const DifficultyProgressionData* map = Story().GetDifficultyData(); map && map->IsBegun()) return;
    StoryModeProgressionData& listed = Listed();
    listed.m_currentSeasonIndex = listed.m_prevSeasonIndex = place.season;
    listed.m_currentEpisodeIndex = listed.m_prevEpisodeIndex = place.episode;
    listed.m_currentDifficultyIndex = place.difficulty, listed.m_currentNodeIndex = place.node;
    StoryModeManager::Instance().Play(played);
}

void PanelMenuStory::SelectEpisode(int index) {
    if (InTransition()) return;
    look = BeforeLook{StoryModeManager::Instance().m_storyIndex, PlaceIn(Listed())};
    PlayListed();
    if (storyIndex >= 0) Story().EnterEpisode(seasonIndex, index);
    ChangeState(NextStoryFight().CanChangeDifficulty() ? eStoryState::SELECT_DIFFICULTY : eStoryState::SELECT_NODE);
}
