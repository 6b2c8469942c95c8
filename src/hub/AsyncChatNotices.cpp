#include "hub/AsyncChatNotices.h"

#include "alliance/AllianceManager.h"
#include "hub/GameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/service/QV_AsyncChat.h"
#include "ui/UISounds.h"
#include "ui/events/PanelNotificationEvents.h"

AsyncChatNotices::AsyncChatNotices() {
    QV_AsyncChat::OnChatMessageReceivedEvent.Add(this, [this](Ptr<QV_ChatChannel> channel) {
        if (channel->messages.empty()) return;
        auto& last = channel->messages.back();
        if (last->bIsNew && !std::exchange(last->bIsTold, true)) untold_.push_back(last);
    });
}

void AsyncChatNotices::Update() {
    bool isAny = false;
    for (auto& message : std::exchange(untold_, {})) {
        if (!message->bIsNew || message->bHistory) continue;
        isAny = true;
        using enum QV_ChatChannel::ChannelType;
        if (message->msgType == UserToUser)
            PanelNotificationEvents::AddPrivateChat(message->fromName, message->displayName, message->message);
        // A bot's message in the alliance's room only makes a sound.
        if (message->msgType == Clan && !MachineSign::IsOn(message->fromName))
            PanelNotificationEvents::AddAllianceChat(message->fromName, message->displayName, message->message);
        if (message->msgType == Group)
            PanelNotificationEvents::AddEventChat(message->fromName, message->displayName, message->message);
    }
    if (isAny && AllianceManager::AllianceChatNotify() && GameManager::State() == eGameState::MENU)
        UISounds::Play("Chat_Notify");
}
