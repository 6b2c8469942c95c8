#pragma once
#include <string>

#include "core/GachaTypes.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "ui/widgets/NewsBadge.h"

class StoreDataItem;

void LeaveRow(SceneObject& card);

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
    std::string _shown;
};

// Links an account to the profile. Once that is done, opens the buttons to the achievements and to sign out.
class PanelMenuHomeGameServices : public engine::UIView {
public:
    void ResetServices();  // hides the buttons to the achievements and to sign out
    bool CloseServices();
    HANDLER(OnButton_GameServices);
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_LogOut);

private:
    WIDGET(UIWidget, widgetToggle);

    Routine DelayedToggleServices();
};

class PanelMenuHomeObjectives : public engine::UIView {
public:
    void EnableObjectives();
    HANDLER(OnButton_Season);

private:
    WIDGET(UILabel, labelTimer);
    WIDGET(NewsBadge, widgetBadge);

    Routine DelayedUpdateObjectives();
};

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
    WIDGET(UISprite, spriteMark);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTimer);
    WIDGET(UIGrid, gridMarkers);
    WIDGETS(UISprite, spriteMarkers);

    Routine DelayedCycleOffers();
    void SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers);
    void ShowPicture(const StoreDataItem& offer);
    std::string offerCurrent;
    // Version of the theme when the picture was set. A newer theme may have the offer's own picture.
    int _pictures = 0;
};

// The free loot cases, the hourly and the daily one in turn: each can be opened, or shows the time until then.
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
