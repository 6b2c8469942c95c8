#pragma once
#include "ui/PopUpBase.h"

class CharacterDetails;
struct ZELTDeckObject;

// One special move: its name and the damage that it does with this robot. A locked one is dim.
class PanelPopupMovesObjectZELT : public engine::UIView {
public:
    void EnableMove(const CharacterDetails& details, float power, const ZELTDeckObject& card, bool bIsUnlock);

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteDamageIcon);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDamage);
    WIDGET(UISprite, spriteBG);
    WIDGET(SceneObject, infoMessage);
};

// What one robot can do: its special moves, the signature move first, and the blows.
class PanelPopupMoves : public PopUpBase {
public:
    void ShowPopup(const CharacterDetails& details, float power);  // of its blows

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UITable, tableContent);
    WIDGET(UILabel, labelSignature);
    WIDGET(UIGrid, gridSignature);
    WIDGET(UILabel, labelSpecial);
    WIDGET(UIGrid, gridSpecial);
    WIDGETS(UILabel, labelsBlow);  // the light ones first
    WIDGETS(UILabel, labelsKey);

    void LoadMoves(const CharacterDetails& details, float power);
};
