#pragma once
#include <array>

#include "engine/widgets/Widgets.h"
#include "screens/alliance/events/PanelMenuAllianceRivalObject.h"

class CharacterDetails;
class EventData;

// The card of a live event: who waits there, what is special, what it pays and how long it lasts.
class PanelMenuEventsObject : public engine::UIView {
public:
    void EnableEvent(Ptr<EventData> data);
    void DisableEvent();
    static void ShowPicture(const EventData& event, UITexture& ground, UITexture& robot);  // its place, and who waits
    static bool OnlyLooks(const Ptr<EventData>& event);                                    // he can't fight there now
    static Ptr<CharacterDetails> RobotOf(const EventData& event);                          // none: it isn't known yet

    HANDLER(OnButton_Select);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Requirements);

private:
    WIDGET(UITexture, textureBkg);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);  // of the robots that it is about
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelTimer);
    WIDGET(SceneObject, objReq);
    WIDGET(UIGrid, gridReq);
    WIDGET(UILabel, labelReq);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UILabel, labelUpTo);  // nobody has chosen yet which map is played for them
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
    bool IsSetOpen() const;   // so it is known which maps are played
    bool MayOpenSet() const;  // the player, now
    bool IsTooLate() const;
    bool IsTaken() const;              // by his group: nothing is left to win there
    std::array<int, 6> Stand() const;  // another one makes it another card
    int EntryEnergy() const;
    void ShowEnergy(int amount);
    void LoadProgress(bool shown);
    void LoadRequirements();
    Routine DelayedUpdateEvent();

    Ptr<EventData> _data;
};
