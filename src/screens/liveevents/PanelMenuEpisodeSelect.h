#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/squad/RobotPlate.h"

class EntryEligibilty;
class EpisodeData;
class EventData;
class Reward;
class StoryModeProgressionData;
enum class eGameMode : int;

// One difficulty of a map: how strong its opponents are, what it costs and gives, and why it may be closed.
class PanelMenuDifficultyObject : public engine::UIView {
public:
    void EnableDifficulty(const Ptr<EventData>& event, int difficulty, Callback<int> select);
    void EnableDifficulty(StoryModeProgressionData& story, int difficulty, Callback<int> select);

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    static void ShowRewards(const Ptr<EventData>& event, int difficulty);
    void ShowMain(bool isMain);  // Return presses it
    void Propose(bool isIt) { spriteShine->SetActive(isIt), ShowMain(isIt); }
    bool IsTooHard() const { return _isTooHard; }  // for the team that he would send there

protected:
    WIDGET(SceneObject, spriteShine);
    WIDGET(UITexture, textureEpisode);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelPlaces);  // how many of them he has taken
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelFights);
    WIDGET(UISprite, spriteEnergy);
    WIDGET(UILabel, labelEnergyRequired);
    WIDGET(UILabel, labelEnergyInfo);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, spriteClaimed);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(SceneObject, objCompleted);
    WIDGET(UILabel, labelReplayCount);
    WIDGET(SceneObject, buttonSelect);
    WIDGET(UILabel, labelSelect);
    WIDGET(UISprite, spritePriceIcon);
    WIDGET(UILabel, labelPriceText);
    WIDGET(SceneObject, objEntry);  // what entering costs in energy
    WIDGET(UISprite, spriteEntry);
    WIDGET(UILabel, labelEntry);

    void ShowMap(const EventData& event, int difficulty);  // who waits there, and what it gives
    int _difficulty = 0;
    Callback<int> _callback;

private:
    // Who waits on this way, how strong he is by now, and what its end gives.
    void ShowWay(Ptr<EpisodeData> map, int difficulty, float grown, const Reward& prize, bool isClaimed);
    void ShowRating(const EntryEligibilty* rules);  // of the team that it asks for
    void ShowState(const std::string& whyLocked, bool isDone, bool isInside);
    std::string RuleFor(const EntryEligibilty* rules) const;
    void LoadPrice(const EventData& event);
    void ShowEntry(int energy);
    struct Paid {
        bool end = false, all = false;  // what its end gives, and every place of it
    };
    using Payments = std::vector<Paid>;                                                   // of each difficulty
    static void ShowRewards(Ptr<EpisodeData> map, int difficulty, const Payments& paid);  // with arrows to the others'
    static Payments PaidIn(const EventData& event);
    eGameMode _mode{};  // whose team goes there
    Ptr<EpisodeData> _map;
    float _grown = 1;  // its opponents
    bool _isTooHard = false;
    Payments _paid;
    Ptr<EventData> _event;  // which pays otherwise than for the way's end
};

// The choice of a difficulty, in front of the map of an event or of the story's next episode.
class PanelMenuEpisodeSelect : public engine::UIView {
public:
    void EnableDifficultySelect(Ptr<EventData> event, Callback<int> select);
    // Who comes to an episode for the first time is led to one that his team is strong enough for.
    void EnableDifficultySelect(StoryModeProgressionData& story, bool isFirstTime, Callback<int> select);

    // Why the player can't enter it yet; empty when he can.
    static std::string LockReason(const EventData& event, int difficulty);
    static std::string LockReason(const EpisodeData& episode, int difficulty);  // of the story
    static bool IsOffered(const EventData& event);                              // else he is led to its map at once
    static bool IsPlayedOut(const EventData& event);                            // whatever isn't done there opens later

    void Created() override;

private:
    WIDGET(SceneObject, objDim);  // before an empty hall
    WIDGET(RobotPlate, plate);    // who waits at the end of an event that has one way only
    WIDGET(SceneObject, objPage);
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(UILabel, labelSides);
    WIDGET(UIScrollView, scrollEpisodes);
    WIDGET(UIGrid, gridEpisodes);

    template <class Owner>  // the event or the story
    void LoadCards(Owner& owner, const EpisodeData& map, const Callback<int>& select);
    void ShowBoss(const EventData& event);
    void Place();
    Routine DelayedUpdateEventTimer(Ptr<EventData> event);
    std::vector<Ref<PanelMenuDifficultyObject>> episodeObjects;
};
