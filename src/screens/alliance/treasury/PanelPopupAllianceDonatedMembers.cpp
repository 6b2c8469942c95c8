#include "screens/alliance/treasury/PanelPopupAllianceDonatedMembers.h"

#include <algorithm>

#include "engine/widgets/Layout.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"

LAYOUT_CLASS(PanelPopupAllianceDonatedMembersObject);
LAYOUT_CLASS(PanelPopupAllianceDonatedMembers);

void PanelPopupAllianceDonatedMembersObject::EnableMember(const std::string& name, std::int64_t quantity) {
    labelPlayerName->SetText(UILabel::Plain(name));
    labelDonatedAmount->SetNumber(quantity);
}

void PanelPopupAllianceDonatedMembers::Open(const std::vector<QV_ClanActivityItemRequested::Sender>& itemSenders,
                                            const List<QV_User>& users) {
    auto& popup = PopupManager::Open<PanelPopupAllianceDonatedMembers>();
    std::vector<std::pair<std::int64_t, std::string>> rows;  // below zero, so that who gave most comes first
    for (auto& sender : itemSenders) rows.emplace_back(-sender.quantity, AsyncGameManager::GetUserName(*sender.user));
    for (auto& user : users)
        if (std::ranges::none_of(itemSenders, [&](auto& sender) { return sender.user->IsMatched(user->userName); }))
            rows.emplace_back(0, AsyncGameManager::GetUserName(*user));
    std::ranges::sort(rows);
    for (auto& [quantity, name] : rows)
        Layout::Make<PanelPopupAllianceDonatedMembersObject>(*popup.gridDonation).EnableMember(name, -quantity);
    popup.gridDonation->Reposition();
    popup.scrollDonation->ResetPosition();
}
