#pragma once
#include <array>

#include "engine/widgets/Widgets.h"
#include "screens/alliance/events/PanelMenuAllianceRivalObject.h"

class CharacterDetails;
class EventData;

// The card of a live event: its last opponent, its rules, its prizes, and how long it lasts.
class PanelMenuEventsObject : public engine::UIView {
public:
    void EnableEvent(Ptr<EventData> data);
    void DisableEvent();
    static void ShowPicture(const EventData& event, UITexture& ground, UITexture& robot);
    // True if the player can look at the event, but not fight in it now.
    static bool OnlyLooks(const Ptr<EventData>& event);
    static Ptr<CharacterDetails> RobotOf(const EventData& event);  // null: the opponent isn't known yet

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Requirements);

private:
    WIDGET(UITexture, textureBkg);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);  // the rarity of the robots that the event is about
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objReq);
    WIDGET(UIGrid, gridReq);
    WIDGET(UILabel, labelReq);
    WIDGET(UIGrid, gridRewards);
    // Says "up to" beside the prizes, as long as the alliance hasn't chosen which map it plays.
    WIDGET(UILabel, labelUpTo);
    WIDGET(UIProgressBar, barProgress);
    WIDGET(UILabel, labelProgress);
    WIDGET(SceneObject, objCompleted);
    WIDGET(SceneObject, objLocked);
    WIDGET(UILabel, labelLocked);
    WIDGET(UISprite, buttonEnter);
    WIDGET(UILabel, labelButtonEnter);
    WIDGET(SceneObject, objEnergy);
    WIDGET(UISprite, spriteEnergy);
    WIDGET(UILabel, labelEnergy);
    WIDGET(UILabel, labelCost);
    WIDGET(UISprite, spriteCost);
    WIDGET(SceneObject, buttonRewards);
    WIDGET(PanelMenuAllianceRivalObject, objDuel);

    void LoadInfo();
    void ShowStars();
    void LoadStatus();
    bool IsInside() const;
    bool IsSetOpen() const;  // the alliance has begun a set and chosen its maps
    bool MayOpenSet() const;
    bool IsTooLate() const;
    bool IsTaken() const;                  // the player's battle group has captured its whole map
    std::array<int, 6> CardState() const;  // when this changes, the list of events is shown anew
    int EntryEnergy() const;
    void ShowEnergy(int amount);
    void LoadProgress(bool shown);
    void LoadRequirements();
    Routine DelayedUpdateEvent();

    Ptr<EventData> _data;
};
