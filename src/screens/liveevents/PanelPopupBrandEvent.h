#pragma once
#include "ui/PopUpBase.h"

enum class eShowType : int;

// One of the shows that the player can fight for, with the player's best robot of that show and the number of robots
// owned.
class PanelPopupBrandEventObject : public engine::UIView {
public:
    void LoadHeadliners(eShowType show, Callback<> select);
    HANDLER(OnButton_Select) { _select(); }

private:
    WIDGET(UISprite, spriteShow);
    WIDGET(UILabel, labelShow);
    WIDGET(SceneObject, objCharacters);
    WIDGET(UILabel, labelHeadliners);

    Callback<> _select;
};

// Asks the player which show to fight for.
class PanelPopupBrandEvent : public PopUpBase {
public:
    MEMBER_ENUM(eBrandState, INFO, SELECT)
    HANDLER(OnButton_Prev) { ChangeInfo(infoIndex - 1); }
    HANDLER(OnButton_Next) { ChangeInfo(infoIndex + 1); }

private:
    WIDGET(SceneObject, objInfo);
    WIDGET(UISprite, spriteEvent);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelPage);
    WIDGET(SceneObject, objSelect);
    WIDGET(UIGrid, gridShows);
    WIDGET(SceneObject, buttonPrev);
    WIDGET(SceneObject, buttonNext);
    void InitializePanel() override;

    void ChangeInfo(int newIndex);  // turns to a page: first come the texts, and then the choice of a show
    void Choose(eShowType show);
    int infoIndex = 0;
};
