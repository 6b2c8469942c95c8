#pragma once
#include <functional>
#include <optional>

#include "ui/PopUpBase.h"

class CharacterDetails;
class Contender;
struct ZELTDeckObject;
enum class CharacterState : int;

class PanelPopupMovesObjectZELT : public engine::UIView {
public:
    // `info` is the text key of a line below the name; null: no line.
    void EnableMove(const ZELTDeckObject& card, float damage, bool bIsUnlock, const char* info);

protected:
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteDamageIcon);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDamage);
    WIDGET(UISprite, spriteBG);
    WIDGET(UILabel, infoMessage);
};

// Lists a robot's special moves, with the signature move first, and its plain attacks.
class PanelPopupMoves : public PopUpBase {
public:
    void ShowPopup(const CharacterDetails& details, float power);  // `power` is the damage of the robot's plain attacks
    // In a ring fight, the robot plays these moves as cards, which do other damage and are never locked.
    void ShowPopupInRing(const Contender& robot, const Contender& opponent);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UITable, tableContent);
    WIDGET(UILabel, labelSignature);
    WIDGET(UIGrid, gridSignature);
    WIDGET(UILabel, labelSpecial);
    WIDGET(UIGrid, gridSpecial);
    WIDGET(SceneObject, objBlows);
    WIDGETS(UILabel, labelsBlow);  // light attacks first
    WIDGETS(UILabel, labelsKey);

    struct Row {
        float damage = 0;
        bool isOpen = true;
        const char* info = nullptr;
    };
    // `rowOf` says how to show the special move, or that the robot doesn't have it.
    void LoadMoves(const CharacterDetails& details,
                   const std::function<std::optional<Row>(CharacterState move)>& rowOf);
    void ShowBlows();
};
