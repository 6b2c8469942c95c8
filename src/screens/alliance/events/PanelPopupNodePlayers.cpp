#include "screens/alliance/events/PanelPopupNodePlayers.h"

#include <algorithm>
#include <cmath>

#include "alliance/events/EventSetData.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "screens/alliance/MemberName.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupNodePlayerObject);
LAYOUT_CLASS(PanelPopupNodePlayers);

void PanelPopupNodePlayerObject::EnablePlayer(const std::string& userName, double damage, bool hasDefeated) {
    labelName->SetText(MemberName(userName));
    labelDamage->SetText(FormatText("{0:n0}", std::floor(damage)));
    objDefeated->SetActive(hasDefeated);
}

void PanelPopupNodePlayers::Open(const BattleGroupNodeData& place) {
    if (place.userContribution.empty()) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupNodePlayers>("PanelPopupNodePlayers", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    std::vector<std::pair<std::string, double>> players(place.userContribution.begin(), place.userContribution.end());
    std::ranges::stable_sort(players, std::greater(), &std::pair<std::string, double>::second);
    for (auto& [name, damage] : players)
        if (auto* row = Layout::Create<PanelPopupNodePlayerObject>(
                "03_UI_Assets/Prefabs/Popup/PanelPopupNodePlayerObject", &popup->gridPlayers->Object()))
            row->EnablePlayer(name, damage, name == place.capturedBy);
    popup->gridPlayers->Reposition();
    popup->scrollPlayers->ResetPosition();
}
