#pragma once
#include "engine/widgets/Widgets.h"

class DifficultyProgressionData;
class EpisodeData;

class PanelMenuEpisodeSelectObject : public engine::UIView {
public:
    void EnableEpisode(int story, int season, int episode, Callback<int> select);
    void DisableEpisode() { Object().SetActive(false); }
    void ShowWide(bool isWide);  // for an episode that has the page for itself
    static void ShowRewards(int story, int season, int episode, int difficulty);

    HANDLER(OnButton_Select) { _callback(_index); }
    HANDLER(OnButton_Rewards) { ShowRewards(_story, _season, _index, _difficulty); }

private:
    WIDGET(SceneObject, spriteShine);
    WIDGET(UITexture, textureEpisode);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelNumber);
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objNeeds);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelFights);
    WIDGET(UILabel, labelEnergyRequired);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UILabel, labelProgress);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objCompleted);
    WIDGET(UISprite, buttonSelect);
    WIDGET(UILabel, labelSelect);

    void ShowPictures(const EpisodeData& episode, bool isLocked, bool isPast);
    void ShowMap(const EpisodeData& episode, float grown);  // grown: factor by which the opponents have become stronger
    // Returns true if the player has begun the episode.
    bool ShowWay(const EpisodeData& episode, const DifficultyProgressionData* record, bool isDone);
    void ShowSeen(float share);
    void ShowState(bool isLocked, bool isDone, bool isCurrent);

    int _story = 0, _season = 0, _index = 0, _difficulty = 0;
    Callback<int> _callback;
};
