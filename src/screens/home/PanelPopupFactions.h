#pragma once
#include <vector>

#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"
#include "ui/PopUpBase.h"

class QV_Activity;
class QV_Faction;

// One part of town, which the player can join or leave.
class PanelPopupFactionObject : public engine::UIView {
public:
    void EnableFaction(const QV_Faction& faction, bool isOwn, Callback<> press);
    HANDLER(OnButton_Join) { _press(); }

private:
    WIDGET(AllianceSign, spriteSign);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelMembers);
    WIDGET(UILabel, labelInfo);
    WIDGET(SceneObject, buttonJoin);
    WIDGET(SceneObject, buttonLeave);

    Callback<> _press;
};

// Shows to which part of town the player belongs, and what has happened there.
class PanelPopupFactions : public PopUpBase {
public:
    static void Open();

private:
    WIDGET(UIGrid, gridFactions);
    WIDGETS(UILabel, labelsDeed);
    WIDGETS(UILabel, labelsDeedTime);

    void Appear() override { RestartRoutine("Follow", Follow()); }
    Routine Follow();
    void Refresh();
    void Show(const List<QV_Faction>& factions);
    void ShowDeeds(const List<QV_Activity>& deeds);
    void Press(const Ptr<QV_Faction>& faction, bool isOwn);
    std::vector<Ref<PanelPopupFactionObject>> _cards;
    bool _isAsked = false;
};
