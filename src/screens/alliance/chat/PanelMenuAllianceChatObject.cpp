#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"

#include <algorithm>
#include <cstdint>
#include <tuple>

#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceWallet.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UISteady.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_User.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "screens/items/ItemLook.h"
#include "ui/PopUpBase.h"
#include "ui/TileList.h"

class PanelPopupAllianceDonatedMembersObject : public engine::UIView {
public:
    void EnableMember(const std::string& name, std::int64_t quantity);

protected:
    WIDGET(UILabel, labelPlayerName);
    WIDGET(UILabel, labelDonatedAmount);
};

// Lists how much each other member has given for a member's request, including those who have given nothing.
class PanelPopupAllianceDonatedMembers : public PopUpBase {
public:
    static void Open(const Ptr<QV_ClanActivityItemRequested>& request);

protected:
    WIDGET(UIScrollView, scrollDonation);
    WIDGET(UIGrid, gridDonation);

    void Show();
    Ptr<QV_ClanActivityItemRequested> _request;
    std::vector<Ref<PanelPopupAllianceDonatedMembersObject>> _rows;
};

LAYOUT_CLASS(PanelPopupAllianceDonatedMembersObject);
LAYOUT_CLASS(PanelPopupAllianceDonatedMembers);

void PanelPopupAllianceDonatedMembersObject::EnableMember(const std::string& name, std::int64_t quantity) {
    labelPlayerName->SetText(name);
    labelDonatedAmount->SetNumber(quantity);
}

void PanelPopupAllianceDonatedMembers::Open(const Ptr<QV_ClanActivityItemRequested>& request) {
    auto& popup = PopupManager::Open<PanelPopupAllianceDonatedMembers>();
    popup._request = request;
    AsyncAlliance::OnAllianceChangedEvent.Add(&popup, &PanelPopupAllianceDonatedMembers::Show);
    popup.Show();
    popup.scrollDonation->ResetPosition();
}

void PanelPopupAllianceDonatedMembers::Show() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan) return;
    std::vector<std::pair<std::int64_t, std::string>> givers;  // negative numbers, so that the largest gift comes first
    for (auto& sender : _request->senders) givers.emplace_back(-sender.quantity, MemberName(sender.user->userName));
    for (auto& user : clan->members) {
        auto isHe = [&](auto& other) { return other->IsMatched(user->userName); };
        if (!isHe(_request->user) &&
            std::ranges::none_of(_request->senders, isHe, &QV_ClanActivityItemRequested::Sender::user))
            givers.emplace_back(0, MemberName(user->userName));
    }
    std::ranges::sort(givers, {}, [](auto& giver) { return std::pair(giver.first, ToLower(giver.second)); });
    ShowTiles(_rows, *gridDonation, givers.size(),
              [&](auto& row, std::size_t i) { row.EnableMember(givers[i].second, -givers[i].first); });
}

LAYOUT_CLASS(PanelMenuAllianceChatObject);

void PanelMenuAllianceChatObject::EnableChat(const UIChatMessage& line) {
    // What the line shows. Besides the text, the writer's name or role may have changed.
    auto shown = [](const UIChatMessage& each) {
        return std::tie(each.id, each.type, each.role, each.displayName, each.message);
    };
    bool isSame = Object().IsActive() && shown(_line) == shown(line) && !line.id.empty();
    isSame &= std::exchange(_isLarger, UILabel::IsLarger()) == UILabel::IsLarger();  // larger letters need more space
    _line = line;
    Object().SetActive(true);
    SetActive(widgetRequest, bool(line.thisRequest));
    if (line.thisRequest) return ShowRequest();
    if (isSame) return ShowAge();
    bool isMessage = line.type == eChatType::MESSAGE;
    SetActive(widgetChat, isMessage);
    SetActive(labelActivity, !isMessage);
    SetActive(labelSince, !isMessage);
    if (isMessage) {
        ShowMessage();
    } else {
        labelActivity->SetText(UILabel::Plain(line.message));
        labelActivity->SetColor(Theme::GetColor(line.color));
        ShowAge();
        Get<UIWidget>()->SetHeight(labelActivity->PrintedSize().y + margin);
    }
}

void PanelMenuAllianceChatObject::Enabled() { RestartRoutine("DelayedChatUpdate", DelayedChatUpdate()); }

void PanelMenuAllianceChatObject::ShowRequest() {
    SetActive(widgetChat, false);
    SetActive(labelActivity, false);
    SetActive(labelSince, false);
    const QV_ClanActivityItemRequested& asked = *_line.thisRequest;
    UISteady::Shows(widgetRequest->Object(), asked.id);
    const ItemRequest* offer = AllianceGifts::OfferFor(asked);
    ItemInfo item = offer ? ItemInfo(offer->Item) : ItemInfo();
    spriteItem->SetSprite(ItemLook::GetIcon(item));
    std::string who = asked.IsMine() ? Localize("k_ALLIANCE_AL_CHAT_YOU")
                                     : MachineSign::Name(PlayerNames::GetUserName(*asked.user),
                                                         MachineSign::IsOn(asked.user->userName));
    labelRequest->SetText(Localize("k_GIFT_ASKS", who, ItemLook::GetTitle(item)));
    labelReceived->SetText(FormatText("{0}/{1}", asked.itemsReceived, asked.quantity));
    SetActive(buttonDonate, offer && asked.CanDonate() && AllianceGifts::AreAllowed());
    buttonDonate->SetAlpha(AllianceGifts::LeftToday() != 0 ? 1 : 0.5f);
    if (offer) ShowPrice(*offer);
    Get<UIWidget>()->SetHeight(widgetRequest->Height() + margin / 2);
}

// Shows how many of the requested items the player owns or, without any, the price.
void PanelMenuAllianceChatObject::ShowPrice(const ItemRequest& gift) {
    int owned = AllianceGifts::Owned(gift);
    buttonDonate->SetSprite(owned > 0 ? "ButtonGreen" : "ButtonBlue");
    SetActive(labelOwn, owned > 0);
    SetActive(labelPrice, owned < 1);
    SetActive(spritePrice, owned < 1);
    labelOwn->SetText(Localize("k_GIFT_OWN", owned));
    labelPrice->SetNumber(int(gift.Price.Amount));
    spritePrice->SetSprite(ItemLook::GetCurrencyIcon(gift.Price.Type, true));
}

static void TellOfAnswer(AllianceParcels::Outcome outcome) {
    const std::string& why = AllianceWallet::Instance->parcels.Refusal().err_str;
    const bool isAnswered = why == "E_GIFT_REQUEST_ANSWERED";
    if (outcome != AllianceParcels::Refused || (!isAnswered && why != "E_GIFT_REQUEST_EXPIRED"))
        return TellOfGift(outcome);
    PopupManager::TellNow(
        Localize("k_ALLIANCE_GIFT_SENT_FAILURE_TITLE"),
        Localize(isAnswered ? "k_POP_ALLIANCE_AL_ERROR_REQUEST_ANSWERED" : "k_POP_ALLIANCE_AL_ERROR_REQUEST_EXPIRED"));
}

static const bool hearsOfGifts = (AllianceParcels::OnLateEnd.Add([](const AllianceParcel& parcel, auto outcome) {
    if (outcome == AllianceParcels::Refused && !parcel.userName.empty()) TellOfAnswer(outcome);
}),
                                  true);

void PanelMenuAllianceChatObject::OnButton_Donate() {
    if (_line.thisRequest && !_line.thisRequest->IsValid())
        return void(PopupManager::TellNow(Localize("k_POP_ALLIANCE_AL_DONATE_F_TITLE"),
                                          Localize("k_POP_ALLIANCE_AL_DONATE_F2")));
    if (_line.thisRequest && MayGive()) AllianceGifts::Answer(*_line.thisRequest, &TellOfAnswer);
}
void PanelMenuAllianceChatObject::OnButton_DonateInfo() {
    if (_line.thisRequest) PanelPopupAllianceDonatedMembers::Open(_line.thisRequest);
}

void PanelMenuAllianceChatObject::ToggleOnline(bool online) {
    SetActive(objOnline, online && !_line.IsMyMessage && !MachineSign::IsOn(_line.userName));
}

void PanelMenuAllianceChatObject::ShowMessage() {
    labelName->SetText(MachineSign::Name(_line.displayName, MachineSign::IsOn(_line.userName)) +
                       (_line.role.empty() ? "" : "  " + _line.role));
    labelName->SetColor(Theme::GetColor(_line.IsMyMessage ? "gold" : "cyan"));
    labelChat->SetText(UILabel::Plain(_line.message));
    ToggleOnline(false);
    float height = labelChat->PrintedSize().y - labelChat->Place().y + margin;
    spriteBkg->SetSprite(_line.IsMyMessage ? "ChatOwn" : "ChatOther");
    spriteBkg->SetHeight(height);
    Get<UIWidget>()->SetHeight(height + margin / 2);
    ShowAge();
}

// Shows how long ago the text was written. Also fits the width of its bubble, since "20m ago" is wider than "now".
void PanelMenuAllianceChatObject::ShowAge() {
    if (_line.type != eChatType::MESSAGE) return labelSince->SetText(_line.TimeAgoTxt());
    labelTimeAgo->SetText(_line.TimeAgoTxt());
    float head = labelName->PrintedSize().x + labelTimeAgo->PrintedSize().x + 3 * margin;
    float width = std::max(head, labelChat->PrintedSize().x) + 2 * margin;
    spriteBkg->SetWidth(width);
    labelTimeAgo->SetPlace({width - margin, labelTimeAgo->Place().y});
    float free = Get<UIWidget>()->Width() - width;
    widgetChat->SetPlace({_line.IsMyMessage ? free : 0, 0});
}

Routine PanelMenuAllianceChatObject::DelayedChatUpdate() {
    for (;; co_await RealSeconds(1)) {
        if (_line.thisRequest) ShowRequest();
        else if (_line.type != eChatType::NONE) ShowAge();
    }
}

// Moves the view to the latest line if the chat has just opened, if the player has just written something, or if the
// view was at the end already.
void ChatLines::Show(const std::vector<UIChatMessage>& lines, SceneObject& place, UIScrollView& scroll) {
    bool isAtEnd = scroll.Bounds().bottom > scroll.Panel().ClipRect().bottom - 1;
    while (rows_.size() < lines.size()) {
        auto& row = Layout::Make<PanelMenuAllianceChatObject>(place);
        rows_.push_back(&row);
    }
    float top = 0;
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        if (i >= lines.size()) {
            rows_[i]->Object().SetActive(false);
            continue;
        }
        rows_[i]->EnableChat(lines[i]);
        auto& row = *rows_[i]->Get<UIWidget>();
        row.SetPlace({-row.Width() / 2, top});
        top -= row.Height();
    }
    scroll.InvalidateBounds();
    auto spoken = std::find_if(lines.rbegin(), lines.rend(), [](auto& line) { return line.IsMyMessage; });
    std::string last = lines.empty() ? "" : lines.back().id, own = spoken == lines.rend() ? "" : spoken->id;
    bool isOpened = std::exchange(last_, last).empty(), hasSpoken = std::exchange(own_, own) != own;
    if (!isOpened && !hasSpoken && !isAtEnd) return void(scroll.RestrictWithinBounds(true));
    scroll.ResetPosition();
    scroll.SetDragAmount(0, 1);
}
