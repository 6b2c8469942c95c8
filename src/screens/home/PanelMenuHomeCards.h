#pragma once
#include <string>

#include "core/GachaTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "ui/widgets/NewsBadge.h"

class StoreDataItem;

// The cards of the home screen that lead to other screens.

void LeaveRow(SceneObject& card);  // removes a card that has nothing to show, and closes the gap

// The friends' card. It shows the friend who waits for the player, or how many friends are online. A player without
// friends can find some here, as soon as he has a profile name.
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
    std::string _shown;  // user name of the friend whose robot the card shows
};

// The account that the player has linked to the profile. For a player who is signed in there, two buttons unfold for
// some seconds: to the achievements, and to sign out.
class PanelMenuHomeGameServices : public engine::UIView {
public:
    void ResetServices();  // hides the buttons to the achievements and to sign out
    bool CloseServices();  // hides the two buttons; returns false if they were hidden already
    HANDLER(OnButton_GameServices);
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_LogOut);

private:
    WIDGET(UIWidget, widgetToggle);

    Routine DelayedToggleServices();
};

// The current season: how long it lasts, and how many of its rewards can be claimed.
class PanelMenuHomeObjectives : public engine::UIView {
public:
    void EnableObjectives();
    HANDLER(OnButton_Season);

private:
    WIDGET(UILabel, labelTimer);
    WIDGET(NewsBadge, widgetBadge);

    Routine DelayedUpdateObjectives();
};

// The current quests: how many of them are open, and a dot if some are new.
class PanelMenuHomeQuest : public engine::UIView {
public:
    void EnableQuest();
    HANDLER(OnButton_Quests);

protected:
    WIDGET(UILabel, labelQuests);
    WIDGET(NewsBadge, widgetBadge);
};

// The current offers in turn: the product, its discount and the time left.
class PanelMenuHomeOffer : public engine::UIView {
public:
    void EnableOffers();
    HANDLER(OnButton_Offer);

private:
    static constexpr float TIME_CYCLE = 5;
    WIDGET(UISprite, spriteOffer);
    WIDGET(UISprite, spriteMark);  // the mark on a loot case
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTimer);
    WIDGET(UIGrid, gridMarkers);
    // Dots for the offers; the bright one stands for the offer that is shown now.
    WIDGETS(UISprite, spriteMarkers);

    Routine DelayedCycleOffers();
    void SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers);
    void ShowPicture(const StoreDataItem& offer);
    std::string offerCurrent;
    // Version of the theme when the picture was set. A newer theme may have the offer's own picture.
    int _pictures = 0;
};

// The free loot cases, the hourly and the daily one in turn: each can be opened, or shows how long it takes.
class PanelMenuHomeTimedGacha : public engine::UIView {
public:
    void EnableGacha();
    HANDLER(OnButton_ClaimGacha);

private:
    static constexpr float TIME_CYCLE = 5;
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
