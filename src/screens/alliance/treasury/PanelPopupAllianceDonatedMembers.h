#pragma once
#include <cstdint>

#include "online/clan/QV_ClanActivityItemRequested.h"
#include "ui/PopUpBase.h"

class PanelPopupAllianceDonatedMembersObject : public engine::UIView {
public:
    void EnableMember(const std::string& name, std::int64_t quantity);

protected:
    WIDGET(UILabel, labelPlayerName);
    WIDGET(UILabel, labelDonatedAmount);
};

// Who has given how much of what a member asked for: the members who gave nothing stand there, too.
class PanelPopupAllianceDonatedMembers : public PopUpBase {
public:
    static void Open(const std::vector<QV_ClanActivityItemRequested::Sender>& itemSenders, const List<QV_User>& users);

protected:
    WIDGET(UIScrollView, scrollDonation);
    WIDGET(UIGrid, gridDonation);
};
