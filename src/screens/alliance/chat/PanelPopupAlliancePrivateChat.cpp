#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Friends.h"
#include "online/service/QV_AsyncChat.h"
#include "screens/alliance/chat/ChatInput.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelPopupAlliancePrivateChat);

static QV_ChatHandler* Chat() { return QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr; }

void PanelPopupAlliancePrivateChat::Open(const std::string& userName, const std::string& displayName) {
    if (!PopupManager::Instance || userName.empty()) return;
    // Closes an older popup with the same conversation. It may still be open behind the other player's profile, from
    // which the player has opened the conversation again.
    for (const Ref<PopUpBase>& open : std::vector(PopupManager::Instance->Queue())) {
        auto* talk = dynamic_cast<PanelPopupAlliancePrivateChat*>(open.Get());
        if (talk && QV_SignedIn::IsMatched(talk->_userName, userName)) PopupManager::Instance->DeactivatePopup(talk);
    }
    auto& popup = PopupManager::Open<PanelPopupAlliancePrivateChat>();
    popup.ShowPopup(userName, displayName.empty() ? userName : displayName);
}

void PanelPopupAlliancePrivateChat::ShowPopup(const std::string& userName, const std::string& displayName) {
    _userName = userName, _displayName = displayName;
    QV_Friends::OnChangedEvent.Add(this, &PanelPopupAlliancePrivateChat::RefreshChat);
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this, [this](Ptr<QV_ChatChannel>) { RefreshChat(); });
    AsyncAlliance::OnAllianceChangedEvent.Add(this, &PanelPopupAlliancePrivateChat::RefreshChat);
    QV_AsyncChat::OnChatMessageSentFailureEvent.Add(this, [this](const std::string& user) {
        if (user != _userName) return;
        RefreshChat();
        PanelNotificationTextEvents::AttemptShowText(
            Localize("k_CHAT_ENOUGH", MachineSign::NameOf(_userName, _displayName)), 3);
    });
    QV_AsyncChat::OnNewNameEvent.Add(this, [this](const std::string& before, const std::string& now) {
        if (!QV_SignedIn::IsMatched(_userName, before)) return;
        _userName = _displayName = now;
        RefreshChat();
    });
    RefreshChat();
    Filled();
}

void PanelPopupAlliancePrivateChat::Appear() {
    RestartRoutine("PollChatStatus", PollChatStatus());
    RestartRoutine("SeeWhetherHere", SeeWhetherHere());
    if (inputChat->Object().IsActive()) inputChat->Select(true);
}

void PanelPopupAlliancePrivateChat::RefreshChat() {
    labelName->SetText(MachineSign::NameOf(_userName, _displayName));
    std::vector<UIChatMessage> lines;
    if (Chat()) {
        auto texts = Chat()->GetChannel(QV_ChatChannel::Private);
        for (auto& message : Chat()->TextsIn(*texts))
            if (QV_SignedIn::IsMatched(message->Partner(), _userName)) lines.push_back(UIChatMessage::Of(*message));
        Chat()->HaveRead(*texts, _userName);
    }
    _lines.Show(lines, *tableChat, *scrollChat);
    objNoChats->SetActive(lines.empty());
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::ALLIANCE);
}

bool PanelPopupAlliancePrivateChat::IsOpenToHim() {
    return QV_AsyncChat::IsConnected() || GameManager::Instance->CanJoinChatServer();
}
// Why no texts can be sent now. Empty while the chat is connected.
static std::string WhyNoChat() {
    if (QV_AsyncChat::IsConnected()) return "";
    if (PanelPopupAlliancePrivateChat::IsOpenToHim()) return Localize("k_CHAT_CONNECTING");
    const GameVariables& rules = GameVariables::Instance();
    return Localize("k_CHAT_LEVEL", std::min(rules.AllianceUnlockLevel, rules.VersusUnlockLevel));
}

Routine PanelPopupAlliancePrivateChat::SeeWhetherHere() {
    for (; !MachineSign::IsOn(_userName); co_await RealSeconds(4))
        QV_AsyncChat::TellOthers([this](auto& chat) {
            chat.AskWhetherHere(_userName, {this, [this] { _isKnown = true; }});
        });
}

std::string PanelPopupAlliancePrivateChat::Presence() const {
    if (!_isKnown) return "";
    if (Chat()->HasEnoughToRead(_userName)) return Localize("k_CHAT_ENOUGH", UILabel::Plain(_displayName));
    return Localize(Chat()->IsUserConnected(_userName) ? "k_FRIENDS_HERE" : "k_CHAT_AWAY");
}

Routine PanelPopupAlliancePrivateChat::PollChatStatus() {
    for (;; co_await RealSeconds(0.25)) {
        QV_AsyncChat::Hurry();
        bool isBanned = Chat() && Chat()->IsBanned(_userName);
        labelBan->SetText(Localize(isBanned ? "k_CHAT_UNBAN" : "k_CHAT_BAN"));
        std::string whyNot = WhyNoChat();
        labelStatus->SetText(isBanned                 ? Localize("k_CHAT_BANNED")
                             : whyNot.empty()         ? Presence()
                             : objNoChats->IsActive() ? ""
                                                      : whyNot);
        objNoChats->Get<UILabel>()->SetText(whyNot.empty() ? Localize("k_CHAT_FIRST") : whyNot);
        const bool mayWrite = IsOpenToHim() && !(Chat() && Chat()->HasEnoughToRead(_userName));
        SetActive(inputChat, mayWrite), SetActive(buttonChat, mayWrite);
        buttonChat->SetAlpha(ChatInput::IsReady(*inputChat) ? 1 : 0.5f);
    }
}

void PanelPopupAlliancePrivateChat::OnChatInputChange() {
    ChatInput::Clean(*inputChat, RegexPatternType::pattern_multi_language_numbers_some_specials_only_for_chat);
}
void PanelPopupAlliancePrivateChat::OnButton_Chat() {
    std::string text = ChatInput::Take(*inputChat);
    if (!text.empty() && QV_AsyncChat::Instance->SendChatMessage(_userName, _displayName, text)) RefreshChat();
}

void PanelPopupAlliancePrivateChat::OnButton_Profile() { PanelMenuSocialEvents::OnProfileWantedEvent(_userName); }
void PanelPopupAlliancePrivateChat::OnButton_Ban() {
    if (!Chat()) return;
    if (!Chat()->UnbanUser(_userName)) Chat()->BanUser(_userName);
}
