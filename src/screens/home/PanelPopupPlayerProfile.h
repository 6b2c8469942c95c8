#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class PlayerProfileData;

// One of the best robots: its card, its rank and its level.
class PanelPopupPlayerProfileCharacterObject : public engine::UIView {
public:
    void EnableObject(const Ptr<CharacterDetails>& robot);

protected:
    WIDGET(SceneObject, objCard);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);
};

// Who a player is: name, level, the best robots and what was won with them. It may stand before another popup.
class PanelPopupPlayerProfile : public PopUpBase {
public:
    static void Open();                             // the player's own
    static void Open(const std::string& userName);  // asks the service about somebody else

    HANDLER(OnButton_Message);

protected:
    WIDGET(UILabel, labelPlayerNameAndAllianceTag);
    WIDGET(SceneObject, buttonMessage);
    WIDGET(UILabel, labelPlayerLevel);
    WIDGET(SceneObject, objSeasonPass);
    WIDGET(SceneObject, objStatSection);
    WIDGET(SceneObject, bestCharacter);
    WIDGET(UIGrid, gridTopCharacters);
    WIDGET(UILabel, labelTotalHeadlinerBaseRating);
    WIDGET(UILabel, labelTotalHeadliners);
    WIDGET(UILabel, labelTotalExtendedStoriesCompleted);
    WIDGET(UILabel, labelStories);
    WIDGET(UILabel, labelPVPFightsWon);
    WIDGET(UILabel, labelPVP1V1FightsWon);
    WIDGET(UILabel, labelHighestPVPWinStreak);

private:
    void Ask(const std::string& userName);
    void ShowPopup(const std::string& name, const PlayerProfileData& profile);
    void ShowOwnStory();
    void Refuse();

    std::string _userName, _name;  // of another player
};
