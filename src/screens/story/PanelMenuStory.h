#pragma once
#include <optional>

#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"

class PanelMenuEpisodeSelectObject;
class StoryModeProgressionData;

// The story's screen: the map of the episode that is played, and one step back the episodes of its season. Between them
// the player says how strong the next one's opponents shall be. Who went into a fight from here comes back to the map,
// and sees there what he has won.
//
// It opens on the map, where most go on. The stories are tabs above the episodes, their seasons a press on an arrow
// away: a page with a card for each story would stand between the player and his next fight. No page asks for a team
// before the map, and nothing is paid for all of it: who fights is chosen at the door of each fight, and each place
// costs its own energy (`MapFight`). So the way back leads to the episodes also from a map that he has begun.
class PanelMenuStory : public PanelBase {
public:
    MEMBER_ENUM(eStoryState, NONE, SELECT_EPISODE, SELECT_DIFFICULTY, SELECT_NODE)
    eStoryState State() const { return _state; }
    static void OpenMap();  // the screen, and there the map, whichever page was left
    // What the player presses next on his way into the ring: the season's arrow, the episode's button, or the node's.
    // Null while there is none.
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
    WIDGET(UITexture, textureTour);  // behind the cards, when the service has sent one
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelProgress);      // of a tour
    WIDGET(SceneObject, buttonRewards);  // of a tour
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

    struct Fight {  // that was entered from the map
        int story;
        Ptr<EpisodeData> episode;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();
    static StoryModeProgressionData& Story();  // that is played
    StoryModeProgressionData& Listed() const;  // whose episodes are shown
    static PanelMenuNodeSelect::Place PlaceIn(const StoryModeProgressionData& story);

    static bool HasWon();  // the fight that was entered from here

    void ChangeState(eStoryState newState);
    void ShowEpisodes();
    void ShowDifficulties();
    void ShowNodes();
    void LoadSeason();
    bool SelectStory(int story);  // false: it is locked
    void PlayListed();
    static bool IsTourLocked(int story);
    static void SayWhatIsFirst(const std::string& before, int story, int season);
    int SeasonBeside(int step) const;
    void TellWhatHasOpened(int story, const PanelMenuNodeSelect::Place& before);
    void SelectEpisode(int index);
    static bool OnlyLooks();  // at a finished episode; who begins it once more does so with a fight
    void ForgetLook();        // whoever has only looked at an episode goes on where he was
    void OnNodeSelect(int node, int fight);
    void OnStoryBack();
    void OnStoryProgress() { RestartRoutine("DelayedStoryProgress", DelayedStoryProgress()); }
    Routine DelayedStoryProgress();
    Routine DelayedTellNews();
    Routine CelebrateEnd();  // of the episode that was shown
    Routine EnterFight();

    eStoryState _state = eStoryState::NONE, before = _state;  // where the way back from the difficulties leads
    int storyIndex = -1, seasonIndex = 0;                     // whose episodes are shown
    PanelMenuNodeSelect::Place shown;                         // on the map
    struct News {                                             // of the last fight
        int story;
        PanelMenuNodeSelect::Place before;
        bool isElsewhere, hasWon;  // the next fight is in another episode
        bool isSeason;             // it has ended one
    };
    bool HasEndedSeason() const;
    std::optional<News> news;    // until he has read it: a lesson may lead him elsewhere first
    bool stateProgress = false;  // the map tells what a fight has changed, or he is on his way into one
    std::vector<Ref<PanelMenuEpisodeSelectObject>> episodeObjects;
};
