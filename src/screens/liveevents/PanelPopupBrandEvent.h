#pragma once
#include "ui/PopUpBase.h"

enum class eShowType : int;

// One of the shows that a player may stand for: his best robot of it, and how many he has. Who has none sees in grey
// whom he could get.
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

// For which show does the player fight? First what that means, a page at a time, then the choice. His robots stand on
// that page, above the buttons: nobody has to remember them from the page before.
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

    void ChangeInfo(int newIndex);  // behind the last page stands the choice
    void Choose(eShowType show);
    int infoIndex = 0;
};
