#pragma once
#include "screens/social/FriendCard.h"
#include "ui/PopUpBase.h"

// A poster: two robots face each other, with the points that are there, and once it is decided, who has won.
class PanelPopupChallenge : public PopUpBase {
public:
    static void Open(const FriendCard& card);
    // Without the poster, for who has read already how it stands between the two.
    static void Begin(const FriendCard& card, bool asOwn = false);
    static std::string Refusal(const FriendCard& card);  // why the two can't fight yet; empty: they can
    HANDLER(OnButton_Go);

private:
    WIDGET(UITexture, textureOwn);
    WIDGET(UITexture, textureOther);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelOwnName);
    WIDGET(UILabel, labelOtherName);
    WIDGET(UILabel, labelOwnScore);
    WIDGET(UILabel, labelOtherScore);
    WIDGET(SceneObject, objRatings);  // while the fight is still to come
    WIDGET(UILabel, labelOwnRating);
    WIDGET(UILabel, labelOtherRating);
    WIDGET(UILabel, labelStronger);
    WIDGET(UILabel, labelVersus);
    WIDGET(UILabel, labelInfo);
    WIDGET(UITable, tableAnswers);
    WIDGET(SceneObject, buttonLater);
    WIDGET(UILabel, labelLater);
    WIDGET(SceneObject, buttonFight);
    WIDGET(UILabel, labelFight);

    void Appear() override;
    void ShowPopup();
    void ShowRobots();
    void ShowRatings(const SquadInfo& own);
    void Follow();
    Routine DelayedShowTime();
    void ShowOpen(const QV_Challenge& open);
    void ShowResult(const QV_Challenge& decided);
    void ShowNext();
    void ShowGo();
    FriendCard _card;
};
