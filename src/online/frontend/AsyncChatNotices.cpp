#include "online/frontend/AsyncChatNotices.h"

#include "alliance/AllianceManager.h"
#include "app/GameManager.h"
#include "economy/InboxMessage.h"
#include "engine/widgets/UILabel.h"
#include "online/service/QV_AsyncChat.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

AsyncChatNotices::AsyncChatNotices() {
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this, [this](Ptr<QV_ChatChannel> channel) {
        if (!channel->messages.empty() && channel->messages.back()->bIsNew) untold_.push_back(channel->messages.back());
    });
}

int AsyncChatNotices::CountUnread() {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return chat ? chat->GetChannel(QV_ChatChannel::Private)->NewMessagesCount() : 0;
}

void AsyncChatNotices::Update() {
    if (int unread = CountUnread(); std::exchange(unread_, unread) != unread)
        PanelMenuPlayerEvents::OnInboxRefreshEvent(InboxMessage::CountUnread(), 0);
    bool isAny = false;
    for (auto& message : std::exchange(untold_, {})) {
        if (!message->bIsNew) continue;
        isAny = true;
        if (message->msgType == QV_ChatChannel::ChannelType::UserToUser)
            PanelNotificationEvents::AddMessage(
                "UnReadUserChatMsg",
                fmt::format("{}: {}", UILabel::Plain(message->displayName), UILabel::Plain(message->message)), 3, 0);
    }
    if (isAny && AllianceManager::AllianceChatNotify() && GameManager::State() == eGameState::MENU)
        UISounds::Play("Chat_Notify");
}
