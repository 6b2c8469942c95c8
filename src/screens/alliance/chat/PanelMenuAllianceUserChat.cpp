#include "screens/alliance/chat/PanelMenuAllianceUserChat.h"

#include <set>

#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/QV_Friends.h"
#include "online/service/QV_AsyncChat.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuAllianceUserChatObject);
LAYOUT_CLASS(PanelMenuAllianceUserChat);

void PanelMenuAllianceUserChatObject::EnableUser(const std::string& userName, const std::string& displayName,
                                                 const QV_ChatMessage& last, int unread) {
    _userName = userName, _displayName = displayName;
    Object().SetActive(true);
    bool isMachine = MachineSign::IsOn(userName);
    labelName->SetText(MachineSign::Name(displayName, isMachine));
    std::string text = UILabel::Plain(last.message);
    labelLast->SetText(last.IsMine() ? FormatText("{0}: {1}", Localize("k_ALLIANCE_AL_CHAT_YOU"), text) : text);
    UIChatMessage::ShowAgo(*labelTimeAgo, last.timeStampSec);
    objOnline->SetActive(!isMachine && QV_AsyncChat::Instance->ChatHandler()->IsUserConnected(userName));
    objUnread->SetActive(unread > 0);
}
void PanelMenuAllianceUserChatObject::OnButton_Select() {
    PanelPopupAlliancePrivateChat::Open(_userName, _displayName);
}

void PanelMenuAllianceUserChat::RegisterListeners() {
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this, [this](Ptr<QV_ChatChannel>) { RefreshUserChats(); });
    QV_AsyncChat::OnJoinChatServerSuccessEvent.Add(this, [this](auto&&) { RefreshUserChats(); });
    PopupManager::OnPopupCloseEvent.Add(this, &PanelMenuAllianceUserChat::RefreshUserChats);
    QV_Friends::OnChangedEvent.Add(this, &PanelMenuAllianceUserChat::RefreshUserChats);
    RestartRoutine("DelayedSeeWhoIsHere", DelayedSeeWhoIsHere());
}
void PanelMenuAllianceUserChat::UnRegisterListeners() {
    QV_AsyncChat::OnChatMessageReceivedEvent.RemoveAll(this);
    QV_AsyncChat::OnJoinChatServerSuccessEvent.RemoveAll(this);
    PopupManager::OnPopupCloseEvent.RemoveAll(this);
    QV_Friends::OnChangedEvent.RemoveAll(this);
    StopRoutine("DelayedSeeWhoIsHere");
}

Routine PanelMenuAllianceUserChat::DelayedSeeWhoIsHere() {
    for (;; co_await RealSeconds(4))
        QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) {
            std::set<std::string> partners;
            for (auto& text : chat.GetChannel(QV_ChatChannel::Private)->messages) partners.insert(text->Partner());
            for (const std::string& one : partners)
                if (!MachineSign::IsOn(one)) chat.AskWhetherHere(one);
        });
}

void PanelMenuAllianceUserChat::RefreshUserChats() {
    struct Talk {
        std::string userName, displayName;
        Ptr<QV_ChatMessage> last;
        int unread = 0;
    };
    std::vector<Talk> talks;
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    const bool hasRows = std::ranges::any_of(privateChatObjects, [](auto& row) { return row->Object().IsActive(); });
    objNoChats->Get<UILabel>()->SetKey(chat ? "k_CHAT_NO_PRIVATE" : "k_CHAT_CONNECTING");
    if (!chat) return objNoChats->SetActive(!hasRows);
    const auto& messages = chat->GetChannel(QV_ChatChannel::Private)->messages;
    for (auto message = messages.rbegin(); message != messages.rend(); ++message) {
        const QV_ChatMessage& text = **message;
        auto known = std::ranges::find(talks, text.Partner(), &Talk::userName);
        if (known == talks.end())
            known = talks.insert(
                talks.end(),
                {text.Partner(), PlayerNames::Of(text.Partner(), text.IsMine() ? text.toDisplayName : text.displayName),
                 *message});
        known->unread += text.bIsNew;
    }
    ShowTiles(privateChatObjects, *gridUserChats, talks.size(), [&](auto& row, std::size_t i) {
        row.EnableUser(talks[i].userName, talks[i].displayName, *talks[i].last, talks[i].unread);
    });
    objNoChats->SetActive(talks.empty());
    scrollUserChats->UpdatePosition();
}

void PanelMenuAllianceUserChat::OnButton_SearchUsers() { PanelPopupAllianceUserSearch::Open(); }
