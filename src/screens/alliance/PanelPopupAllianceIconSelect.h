#pragma once
#include <vector>

#include "screens/alliance/AllianceSign.h"
#include "ui/PopUpBase.h"

class PanelPopupAllianceIconSelectObject : public engine::UIView {
public:
    void EnableIcon(int number, bool selected);
    void SelectIcon(bool selected) { objSelected->SetActive(selected); }
    Event<int /*number*/> OnIconSelectEvent;
    HANDLER(OnButton_Select);

private:
    WIDGET(AllianceSign, sign);
    WIDGET(SceneObject, objSelected);

    int _number = 0;
};

// The signs that an alliance can have.
class PanelPopupAllianceIconSelect : public PopUpBase {
public:
    using IconCallback = Callback<int /*number, from 1*/>;
    static void Open(int number, IconCallback callback);
    HANDLER(OnButton_Select);

private:
    WIDGET(UIScrollView, scrollIcons);
    WIDGET(UIGrid, gridIcons);

    void ShowPopup(int number);
    void SetIcon(int number);
    IconCallback _callback;
    int iconIndex = 0;
    std::vector<Ref<PanelPopupAllianceIconSelectObject>> iconObjects;
};
