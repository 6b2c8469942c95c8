#pragma once
#include <optional>

#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"

class PanelMenuEpisodeSelectObject;
class StoryModeProgressionData;

// The story's screen, with the map of the current episode, and the episodes of the season with their difficulties.
// Beside the main story there are tours, which are additional stories with their own seasons.
class PanelMenuStory : public PanelBase {
public:
    MEMBER_ENUM(eStoryState, NONE, SELECT_EPISODE, SELECT_DIFFICULTY, SELECT_NODE)
    eStoryState State() const { return _state; }
    static void OpenMap();  // opens the screen with the map
    // What the player presses next on the way to a fight, or null.
    const SceneObject* NextStep() const;

    HANDLER(OnButton_Episodes);
    HANDLER(OnButton_Difficulty);
    HANDLER(OnButton_SeasonPrev);
    HANDLER(OnButton_SeasonNext);
    HANDLER(OnButton_Rewards);

private:
    WIDGET(PanelMenuNodeSelect, panelNodes);
    WIDGET(SceneObject, objNodeButtons);
    WIDGET(SceneObject, objDifficulty);
    WIDGET(SceneObject, buttonDifficulty);
    WIDGET(UILabel, labelDifficulty);
    WIDGET(PanelMenuEpisodeSelect, panelDifficulties);
    WIDGET(SceneObject, objEpisodes);
    WIDGET(UITexture, textureTour);  // a background for the cards, if the service has sent one
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelProgress);
    WIDGET(SceneObject, buttonRewards);
    WIDGET(SceneObject, buttonPrev);
    WIDGET(SceneObject, buttonNext);
    WIDGET(UIScrollView, scrollEpisodes);
    WIDGET(UIGrid, gridEpisodes);
    WIDGET(ParticleSpawnner, vfxEpisode);
    WIDGET(ParticleSpawnner, vfxSeason);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;
    void Quitting() override;

    struct Fight {  // a fight that began on the map
        int story;
        Ptr<EpisodeData> episode;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();
    static StoryModeProgressionData& Story();
    StoryModeProgressionData& Listed() const;  // the story whose episodes are listed
    static PanelMenuNodeSelect::Place PlaceIn(const StoryModeProgressionData& story);

    static bool HasWon();  // the player has won the fight that began on the map

    void ChangeState(eStoryState newState);
    void ShowEpisodes();
    void ShowDifficulties();
    void ShowNodes();
    void LoadSeason();
    bool SelectStory(int story);  // false if the story is locked, or its episodes are listed already
    void PlayListed();
    static bool IsTourLocked(int story);
    static void SayWhatIsFirst(const std::string& before, int story, int season);
    int SeasonBeside(int step) const;
    void TellWhatHasOpened(int story, const PanelMenuNodeSelect::Place& before);
    void SelectEpisode(int index);
    static bool OnlyLooks();  // the player looks at a completed episode, and hasn't started it again
    void ForgetLook();
    void OnNodeSelect(int node, int fight);
    void OnStoryBack();
    void OnStoryProgress() { RestartRoutine("DelayedStoryProgress", DelayedStoryProgress()); }
    Routine DelayedStoryProgress();
    Routine DelayedTellNews();
    Routine CelebrateEnd();  // celebrates the end of the episode that the map shows
    Routine EnterFight();

    // `before`: the page to which the back button leads from the choice of a difficulty.
    eStoryState _state = eStoryState::NONE, before = _state;
    int storyIndex = -1, seasonIndex = 0;  // the story and season whose episodes are listed
    PanelMenuNodeSelect::Place shown;
    struct News {
        int story;
        PanelMenuNodeSelect::Place before;
        bool isElsewhere, hasWon;  // isElsewhere: the next fight is in another episode
        bool isSeason;
    };
    bool HasEndedSeason() const;
    // What the latest fight has changed in the story. Empty once the player has been told.
    std::optional<News> news;
    bool stateProgress = false;  // the map is showing the result of a fight, or the player is on the way to one
    std::vector<Ref<PanelMenuEpisodeSelectObject>> episodeObjects;
};
