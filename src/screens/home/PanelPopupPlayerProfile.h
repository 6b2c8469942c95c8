#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class CharacterDetails;

// One of the best robots: its card, its rank and its level.
class PanelPopupPlayerProfileCharacterObject : public engine::UIView {
public:
    void EnableObject(const Ptr<CharacterDetails>& robot);

protected:
    WIDGET(SceneObject, objCard);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);
};

// Who the player is: name, level, the best robots and what they have won.
class PanelPopupPlayerProfile : public PopUpBase {
public:
    static void Open();

protected:
    WIDGET(UILabel, labelPlayerNameAndAllianceTag);
    WIDGET(UILabel, labelPlayerLevel);
    WIDGET(SceneObject, bestCharacter);
    WIDGET(UIGrid, gridTopCharacters);
    WIDGET(UILabel, labelTotalHeadlinerBaseRating);
    WIDGET(UILabel, labelTotalHeadliners);
    WIDGET(UILabel, labelHighestWinStreak);

private:
    void ShowPopup();
};
