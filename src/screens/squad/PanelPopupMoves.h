#pragma once
#include "ui/PopUpBase.h"

class CharacterDetails;
struct ZELTDeckObject;

// One special move: its name, and its damage with this robot. A locked move is dimmed.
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

// Lists a robot's special moves, with the signature move first, and its plain attacks.
class PanelPopupMoves : public PopUpBase {
public:
    void ShowPopup(const CharacterDetails& details, float power);  // `power` is the damage of its attacks

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UITable, tableContent);
    WIDGET(UILabel, labelSignature);
    WIDGET(UIGrid, gridSignature);
    WIDGET(UILabel, labelSpecial);
    WIDGET(UIGrid, gridSpecial);
    WIDGETS(UILabel, labelsBlow);  // light attacks first
    WIDGETS(UILabel, labelsKey);

    void LoadMoves(const CharacterDetails& details, float power);
};
