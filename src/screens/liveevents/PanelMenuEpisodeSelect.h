#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/squad/RobotPlate.h"

class EntryEligibilty;
class EpisodeData;
class EventData;
class Reward;
class StoryModeProgressionData;
enum class eGameMode : int;

// The card of one difficulty of a map: how strong the opponents are, what the map costs and brings, and why it may be
// locked.
class PanelMenuDifficultyObject : public engine::UIView {
public:
    void EnableDifficulty(const Ptr<EventData>& event, int difficulty, Callback<int> select);
    void EnableDifficulty(StoryModeProgressionData& story, int difficulty, Callback<int> select);

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    static void ShowRewards(const Ptr<EventData>& event, int difficulty);
    void ShowMain(bool isMain);  // makes the button golden, or else blue
    void Propose(bool isIt) { spriteShine->SetActive(isIt), ShowMain(isIt); }
    bool IsOpen() const { return buttonSelect->IsActive(); }
    // Whether the opponents of this difficulty are too strong for the player's team.
    bool IsTooHard() const { return _isTooHard; }

protected:
    WIDGET(SceneObject, spriteShine);
    WIDGET(UITexture, textureEpisode);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelPlaces);  // how many of the map's nodes the player has taken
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
    WIDGET(SceneObject, objEntry);  // the energy that entering costs
    WIDGET(UISprite, spriteEntry);
    WIDGET(UILabel, labelEntry);

    void ShowMap(const EventData& event, int difficulty);
    int _difficulty = 0;
    Callback<int> _callback;

private:
    // `grown`: the factor by which the opponents are stronger than in the map's data.
    void ShowWay(Ptr<EpisodeData> map, int difficulty, float grown, const Reward& prize, bool isClaimed);
    void ShowRating(const EntryEligibilty* rules);  // the recommended team rating
    void ShowState(const std::string& whyLocked, bool isDone, bool isInside);
    std::string RuleFor(const EntryEligibilty* rules) const;
    void LoadPrice(const EventData& event);
    void ShowEntry(int energy);
    struct Paid {
        bool end = false, all = false;  // whether the prizes for the map's end and for all of its nodes were given
    };
    using Payments = std::vector<Paid>;  // the prizes that were given already, for each difficulty
    static void ShowRewards(Ptr<EpisodeData> map, int difficulty, const Payments& paid);
    static Payments PaidIn(const EventData& event);
    eGameMode _mode{};  // the mode whose team fights on the map
    Ptr<EpisodeData> _map;
    float _grown = 1;  // factor by which the opponents are stronger than in the map's data
    bool _isTooHard = false;
    Payments _paid;
    Ptr<EventData> _event;  // set if the event gives prizes for other things than the end of its map
};

// Here the player chooses the difficulty of an event's map, or of an episode of the story.
class PanelMenuEpisodeSelect : public engine::UIView {
public:
    void EnableDifficultySelect(Ptr<EventData> event, Callback<int> select);
    // At the first visit, the page proposes an easier difficulty if the player's team is too weak.
    void EnableDifficultySelect(StoryModeProgressionData& story, bool isFirstTime, Callback<int> select);

    // Why the player can't enter this difficulty yet, or an empty text.
    static std::string LockReason(const EventData& event, int difficulty);
    static std::string LockReason(const EpisodeData& episode, int difficulty);
    // Whether the player can choose between difficulties of the event's map.
    static bool IsOffered(const EventData& event);
    static bool IsPlayedOut(const EventData& event);  // all difficulties that are open now have been completed

    void Created() override;

private:
    WIDGET(SceneObject, objDim);  // darkens the background
    WIDGET(RobotPlate, plate);    // names the map's last opponent
    WIDGET(SceneObject, objPage);
    WIDGET(UILabel, labelEvent);
    WIDGET(UILabel, labelEventTimer);
    WIDGET(UILabel, labelSides);
    WIDGET(UIScrollView, scrollEpisodes);
    WIDGET(UIGrid, gridEpisodes);

    template <class Owner>  // `Owner` is the event or the story
    void LoadCards(Owner& owner, const EpisodeData& map, const Callback<int>& select);
    void ShowBoss(const EventData& event);
    void Place();
    Routine DelayedUpdateEventTimer(Ptr<EventData> event);
    std::vector<Ref<PanelMenuDifficultyObject>> episodeObjects;
};
