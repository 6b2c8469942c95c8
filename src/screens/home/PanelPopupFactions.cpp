#include "screens/home/PanelPopupFactions.h"

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/FactionCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/social/Deeds.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupFactionObject);
LAYOUT_CLASS(PanelPopupFactions);

void PanelPopupFactionObject::EnableFaction(const QV_Faction& faction, bool isOwn, Callback<> press) {
    _press = std::move(press);
    spriteSign->Show(faction.emblem, faction.color);
    labelName->SetText(UILabel::Plain(faction.name));
    labelMembers->SetText(Localize("k_FACTION_MEMBERS", faction.member_count));
    labelInfo->SetText(UILabel::Plain(faction.description));
    buttonJoin->SetActive(!isOwn), buttonLeave->SetActive(isOwn);
}

void PanelPopupFactions::Open() {
    if (!PopupManager::Instance || !QV_SignedIn::IsInitialized()) return;
    auto& popup = PopupManager::Open<PanelPopupFactions>();
    popup.ShowDeeds({}), popup.Filled();
}

Routine PanelPopupFactions::Follow() {
    for (;; co_await RealSeconds(4))
        if (!_isAsked) Refresh();
}

void PanelPopupFactions::Refresh() {
    AskService(GetFactions{}, {this, [this](auto& all) {
                                   if (all) Show(*all);
                               }});
}

void PanelPopupFactions::Show(const List<QV_Faction>& factions) {
    const std::string own = profile::Text(QV_SignedIn::Player()->attributes, "faction");
    ShowTiles(_cards, *gridFactions, factions.size(), [&](auto& card, std::size_t i) {
        auto& faction = factions[i];
        bool isOwn = faction->name == own;
        card.EnableFaction(*faction, isOwn, {this, [=, this] { Press(faction, isOwn); }});
        if (isOwn)
            AskService(GetFactionActivities{faction->id, 0, int(labelsDeed.size())},
                       {this, [this](auto& deeds) {
                            if (deeds) ShowDeeds(deeds->activities);
                        }});
    });
}

void PanelPopupFactions::ShowDeeds(const List<QV_Activity>& deeds) {
    for (std::size_t i = 0; i < labelsDeed.size(); ++i) {
        const QV_Activity* deed = i < deeds.size() ? deeds[i].Get() : nullptr;
        labelsDeed[i]->SetText(deed ? MachineSign::Name(*deed->creator) + ": " + DeedLines::Text(*deed) : "");
        UIChatMessage::ShowAgo(*labelsDeedTime[i], deed ? deed->creationTimeStamp : 0);
    }
    if (deeds.empty()) labelsDeed[0]->SetKey("k_FACTION_QUIET");
}

void PanelPopupFactions::Press(const Ptr<QV_Faction>& faction, bool isOwn) {
    if (std::exchange(_isAsked, true)) return;
    auto answered = [this, isOwn](auto& done) {
        _isAsked = false;
        if (done.IsLost()) return;  // goes on after a refusal: the player has already joined or left on another machine
        if (isOwn) ShowDeeds({});
        AskService(GetProfile::Own(), {this, [this](auto&) { Refresh(); }});
    };
    if (isOwn) AskService(LeaveFaction{faction->id, QV_SignedIn::Me()}, {this, answered});
    else AskService(JoinFaction{faction->id, QV_SignedIn::Me()}, {this, answered});
}
