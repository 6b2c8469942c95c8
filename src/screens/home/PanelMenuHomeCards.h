#pragma once
#include <string>

#include "core/GachaTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "ui/widgets/NewsBadge.h"

class StoreDataItem;

// The cards of the home screen that tell what waits elsewhere. None asks for a model to be scanned: that takes a phone.

void LeaveRow(SceneObject& card);  // it has nothing to show any more: the others move together

// The friends, on the home screen: the robot of who waits for the player, else how many are here. Whoever has none yet,
// but a name by which others know him, finds some there.
class PanelMenuHomeFriends : public engine::UIView {
public:
    void EnableFriends();
    HANDLER(OnButton_Friends);

protected:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureRobot);
    WIDGET(SceneObject, spriteNobody);
    WIDGET(UILabel, labelFriends);
    WIDGET(NewsBadge, widgetBadge);

private:
    std::string _shown;  // whose robot it is
};

// The account that the player has beside his profile. Whoever is signed in there finds his achievements, and the way
// out, on two buttons that fold away by themselves.
class PanelMenuHomeGameServices : public engine::UIView {
public:
    void ResetServices();  // folded away
    bool CloseServices();  // false when they were
    HANDLER(OnButton_GameServices);
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_LogOut);

private:
    WIDGET(UIWidget, widgetToggle);

    Routine DelayedToggleServices();
};

// The season that runs, on the home screen: until when, and how many of its rewards wait.
class PanelMenuHomeObjectives : public engine::UIView {
public:
    void EnableObjectives();
    HANDLER(OnButton_Season);

private:
    WIDGET(UILabel, labelTimer);
    WIDGET(NewsBadge, widgetBadge);

    Routine DelayedUpdateObjectives();
};

// The quests that run, and how many of them are new.
class PanelMenuHomeQuest : public engine::UIView {
public:
    void EnableQuest();
    HANDLER(OnButton_Quests);

protected:
    WIDGET(UILabel, labelQuests);
    WIDGET(NewsBadge, widgetBadge);
};

// What is on offer, on the home screen, one after the other: what it is, how much less it costs and until when.
class PanelMenuHomeOffer : public engine::UIView {
public:
    void EnableOffers();
    HANDLER(OnButton_Offer);

private:
    static constexpr float TIME_CYCLE = 5, TIME_FADE = 0.03f;  // at once: no card is seen half
    WIDGET(UIWidget, widgetOffer);
    WIDGET(UISprite, spriteOffer);
    WIDGET(UISprite, spriteMark);  // of a case
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTimer);
    WIDGET(UIGrid, gridMarkers);
    WIDGETS(UISprite, spriteMarkers);  // one an offer, the shown one bright: the line is for what it is

    Routine DelayedCycleOffers();
    void SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers);
    void ShowPicture(const StoreDataItem& offer);
    std::string offerCurrent;
    int _pictures = 0;  // the theme's version when its picture was shown: its own may have come since
};

// The free loot cases of the home screen, the hourly and the daily one in turn: ready to be opened, or how long it
// takes until there is one.
class PanelMenuHomeTimedGacha : public engine::UIView {
public:
    void EnableGacha();
    HANDLER(OnButton_ClaimGacha);

private:
    static constexpr float TIME_CYCLE = 5, TIME_FADE = 0.03f;  // at once: no card is seen half
    WIDGET(UIWidget, widgetGacha);
    WIDGET(UISprite, spriteGacha);
    WIDGET(UISprite, spriteMark);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objCollect);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelTimer);

    GachaType Shown() const { return stateDaily ? GachaType::DAILY : GachaType::HOURLY; }
    void UpdateGachaObjects();
    Routine DelayedUpdateBothGacha();
    bool stateDaily = true;
};
