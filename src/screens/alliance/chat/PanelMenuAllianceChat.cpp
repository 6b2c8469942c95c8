#include "screens/alliance/chat/PanelMenuAllianceChat.h"

#include <algorithm>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/chat/ChatInput.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/frame/UIManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"

LAYOUT_CLASS(PanelMenuAllianceChat);

Ptr<QV_ChatChannel> PanelMenuAllianceChat::Room() const {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return chat ? chat->GetChannel(QV_ChatChannel::ChannelType::Clan) : nullptr;
}

void PanelMenuAllianceChat::PrepareEnablePanel(bool) {
    objChatNotifyCheck->SetActive(AllianceManager::AllianceChatNotify());
    lines_.ComeBack();
    RefreshChat();
    RestartRoutine("PollChatStatus", PollChatStatus());
}

void PanelMenuAllianceChat::CompleteEnablePanel() {
    RefreshChat();
    if (!PopupManager::Instance->PopupActive()) inputChat->Select(true);
}

void PanelMenuAllianceChat::RegisterListeners() {
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this, [this](Ptr<QV_ChatChannel> channel) {
        if (channel == Room()) RefreshChat();
    });
    AsyncAlliance::OnAllianceChangedEvent.Add(this, &PanelMenuAllianceChat::RefreshChat);
    QV_AsyncChat::OnChatChannelsRefreshedEvent.Add(this, [this](const List<QV_ChatChannel>&) { RefreshOnline(); });
}
void PanelMenuAllianceChat::UnRegisterListeners() {
    QV_AsyncChat::OnChatMessageReceivedEvent.RemoveAll(this);
    AsyncAlliance::OnAllianceChangedEvent.RemoveAll(this);
    QV_AsyncChat::OnChatChannelsRefreshedEvent.RemoveAll(this);
}

// Joins news of the same kind that follow each other, such as fights. If there are more than three, only the last two
// stay, below a line that counts the others.
static void FoldRows(std::vector<UIChatMessage>& lines) {
    constexpr std::ptrdiff_t LinesKept = 2;
    for (auto first = lines.begin(); first != lines.end();) {
        auto isOther = [like = first->more](auto& line) { return like.empty() || line.more != like; };
        auto end = std::find_if(std::next(first), lines.end(), isOther);
        const auto more = end - first - LinesKept;
        if (more > 1) {
            first->message = FormatText(first->more, int(more)), first->color = "dim";
            end = lines.erase(std::next(first), end - LinesKept) + LinesKept;
        }
        first = end;
    }
}

void PanelMenuAllianceChat::RefreshChat() {
    if (!IsShown()) return;
    std::vector<UIChatMessage> lines;
    if (Ptr<QV_Clan> clan = ShowsNews() ? QV_SignedIn::Clan() : nullptr) {
        for (auto& activity : clan->activities->Activities()) activity->isRead = true;
        for (auto& activity : AllianceTexts::News(clan->activities->Activities())) {
            // A request that has ended is an ordinary text, which says who has helped.
            bool isOpen = activity->request && activity->request->IsValid();
            lines.push_back({.type = eChatType::ACTIVITY,
                             .id = activity->id,
                             .message = AllianceTexts::Activity(*activity),
                             .color = AllianceTexts::Color(*activity),
                             .timeStamp = AllianceTexts::When(*activity),
                             .more = AllianceTexts::MoreLikeIt(*activity),
                             .thisRequest = isOpen ? activity->request : nullptr});
        }
    }
    if (auto room = Room()) {
        for (auto& message : QV_AsyncChat::Instance->ChatHandler()->TextsIn(*room))
            if (UIChatMessage line = UIChatMessage::Of(*message); line.timeStamp >= Since() && IsHeard(line.userName))
                lines.push_back(line);
        QV_AsyncChat::Instance->ChatHandler()->HaveRead(*room);
    }
    StableSort(lines, {}, &UIChatMessage::timeStamp);
    FoldRows(lines);
    lines_.Show(lines, *tableChat, *scrollChat);
    AllianceBadges::SeeWishes();
    objNoChats->SetActive(lines.empty());
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::ALLIANCE);
    RefreshOnline();
}

// Shows which writers are online, and how many people of this chat are, including the player. Shows no number if nobody
// else is.
void PanelMenuAllianceChat::RefreshOnline() {
    auto room = Room();
    bool isOnline = room && QV_AsyncChat::IsConnected();
    auto isPerson = [this](const std::string& user) {
        return !MachineSign::IsOn(user) && !QV_SignedIn::Player()->IsMatched(user) && IsReadBy(user);
    };
    auto others = isOnline ? std::ranges::count_if(room->usersOnline, isPerson) : 0;
    labelChatOnline->SetText(others ? Localize("k_CHAT_ONLINE", int(others) + 1) : "");
    for (auto& row : lines_.Rows()) row->ToggleOnline(isOnline && room->HasUser(row->Line().userName));
}

void PanelMenuAllianceChat::ShowChatStatus() {
    QV_AsyncChat::Hurry();
    bool isConnected = QV_AsyncChat::IsConnected();
    bool isWriting = !inputChat->Text().empty();
    objConnecting->SetActive(!isConnected && !isWriting);
    objChatInput->SetActive(isConnected || isWriting);
    buttonChat->SetAlpha(ChatInput::IsReady(*inputChat) ? 1 : 0.5f);
    if (UIManager::StateMenu() == UIManager::MenuState::ALLIANCE)
        PanelMenuSubNavigationEvents::OnShowLowNetworkWarning(!isConnected && IsLate());
}

// Whether the chat has had a few seconds to connect.
bool PanelMenuAllianceChat::IsLate() const { return Time::Unscaled() - openedAt_ > 3; }

Routine PanelMenuAllianceChat::PollChatStatus() {
    openedAt_ = Time::Unscaled();
    for (;; co_await RealSeconds(0.25)) ShowChatStatus();
}

void PanelMenuAllianceChat::PrepareDisablePanel(bool) { PanelMenuSubNavigationEvents::OnShowLowNetworkWarning(false); }

RegexPatternType PanelMenuAllianceChat::Signs() const {
    return RegexPatternType::pattern_alphabet_numbers_some_specials_only_for_chat;
}
void PanelMenuAllianceChat::OnChatInputChange() { ChatInput::Clean(*inputChat, Signs()); }
void PanelMenuAllianceChat::OnButton_Chat() {
    std::string text = RegexCheck::HideBadWords(ChatInput::Take(*inputChat));
    if (!text.empty() && QV_AsyncChat::Instance->SendChatMessage(Room(), text)) RefreshChat();
}
void PanelMenuAllianceChat::OnButton_Ask() { PanelPopupAllianceDonateSelect::Open(nullptr); }
void PanelMenuAllianceChat::OnButton_ChatNotify() {
    AllianceManager::SetAllianceChatNotify(!AllianceManager::AllianceChatNotify());
    objChatNotifyCheck->SetActive(AllianceManager::AllianceChatNotify());
}
