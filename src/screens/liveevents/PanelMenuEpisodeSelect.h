#pragma once
#include "engine/widgets/Widgets.h"

class EventData;

// One difficulty of a map: how strong its opponents are, what it costs and gives, and why it may be closed.
class PanelMenuDifficultyObject : public engine::UIView {
public:
    void EnableDifficulty(const EventData& event, int difficulty, Callback<int> select);
    void DisableDifficulty() { Object().SetActive(false); }

    HANDLER(OnButton_Select);

protected:
    WIDGET(SceneObject, spriteShine);
    WIDGET(UITexture, textureEpisode);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelFights);
    WIDGET(UISprite, spriteEnergy);
    WIDGET(UILabel, labelEnergyRequired);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, spriteClaimed);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objCompleted);
    WIDGET(UILabel, labelReplayCount);
    WIDGET(SceneObject, buttonSelect);
    WIDGET(UILabel, labelSelect);
    WIDGET(UISprite, spritePriceIcon);

    void ShowMap(const EventData& event, int difficulty);  // who waits there, and what it gives
    int _difficulty = 0;
    Callback<int> _callback;

private:
    void LoadPrice(const EventData& event);
};

// The choice of a difficulty, in front of an event's map.
class PanelMenuEpisodeSelect : public engine::UIView {
public:
    void EnableDifficultySelect(Ptr<EventData> event, Callback<int> select);

    // Why the player can't enter it yet; empty when he can.
    static std::string LockReason(const EventData& event, int difficulty);
    static std::string GetTimeLeft(const EventData& event);  // empty for one without an end

protected:
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(UIScrollView, scrollEpisodes);
    WIDGET(UIGrid, gridEpisodes);

private:
    Routine DelayedUpdateEventTimer(Ptr<EventData> event);
    std::vector<Ref<PanelMenuDifficultyObject>> episodeObjects;
};
