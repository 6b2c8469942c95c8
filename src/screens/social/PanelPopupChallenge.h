#pragma once
#include "screens/social/FriendCard.h"
#include "ui/PopUpBase.h"

// A poster for a duel between two players.
class PanelPopupChallenge : public PopUpBase {
public:
    static void Open(const FriendCard& card);
    // `asOwn`: begins a new challenge, even if one from the friend waits for an answer.
    static void Begin(const FriendCard& card, bool asOwn = false);
    static std::string Refusal(const FriendCard& card);  // why the two players can't fight now, or empty
    HANDLER(OnButton_Go);

private:
    WIDGET(UITexture, textureOwn);
    WIDGET(UITexture, textureOther);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelOwnName);
    WIDGET(UILabel, labelOtherName);
    WIDGET(UILabel, labelOwnScore);
    WIDGET(UILabel, labelOtherScore);
    WIDGET(SceneObject, objRatings);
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
