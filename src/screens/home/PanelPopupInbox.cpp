#include "screens/home/PanelPopupInbox.h"

#include <algorithm>

#include "app/GameManager.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "economy/InboxMessage.h"
#include "economy/ItemInfo.h"
#include "economy/RewardAnalyser.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelMenuSocialInboxObject);
LAYOUT_CLASS(PanelPopupInbox);

// ---- a message ----

void PanelMenuSocialInboxObject::EnableMessage(const Ptr<InboxSystem::Reward>& message, std::function<void()> onDone) {
    _message = message;
    done = std::move(onDone);
    rewards = InboxMessage::ReadRewards(message->rewardData);
    labelName->SetText(UILabel::Plain(message->RewardName()));
    labelDescription->SetText(UILabel::Plain(message->Description()));
    bool ends = message->expiredTimeStamp > 0;
    labelTimer->SetText(
        ends ? Localize("k_INBOX_MSG_EXPIRES_IN", QVAsyncTimer::FormattedTime(message->RemainingTime() / 1000)) : "");
    labelCollect->SetText(Localize(rewards.empty() ? "k_BUTTON_OK" : "k_BUTTON_COLLECT"));
    for (const RewardItem& reward : rewards) {
        auto* tile =
            Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemObject", &gridItems->Object());
        if (!tile) return;
        tile->InitItem(false);
        tile->EnableItem(ItemInfo(reward));
    }
    gridItems->Reposition();
}

void PanelMenuSocialInboxObject::OnButton_Collect() {
    if (!_message || !_message->IsActive()) return done();
    if (!rewards.empty()) {
        if (Take(_message->rewardId)) RewardAnalyser::ProcessRewardList(rewards, 1, "REWARD_INBOX");
        GameManager::Instance->MySaveData().Save(true, false, false);
        engine::FileWriter::Flush();  // a message goes only when what it gave is safe
        PanelNotificationTextEvents::AttemptShowText(Localize("k_BUTTON_COLLECTED"), 2);
    }
    _message->SetIsRewardCollected(true);
    done();
}

// False when the save holds its gift already: the game was closed before the message had gone.
bool PanelMenuSocialInboxObject::Take(std::int64_t id) {
    constexpr std::size_t Remembered = 10;
    std::string& known = GameManager::Instance->MyPlayerData().m_takenMessages;
    std::vector<std::string> ids = Split(known, ',');
    if (std::ranges::count(ids, std::to_string(id))) return false;
    ids.push_back(std::to_string(id));
    if (ids.size() > Remembered) ids.erase(ids.begin());
    known = engine::Join(ids, ",");
    return true;
}

// ---- all of them ----

void PanelPopupInbox::Open() {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupInbox>("PanelPopupInbox", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    popup->ShowMessages();
}

bool PanelPopupInbox::HasRewards() {
    return std::ranges::any_of(Inbox::RefreshLocalInboxData(GameManager::TimeInMilliSeconds()),
                               [](auto& message) { return !InboxMessage::ReadRewards(message->rewardData).empty(); });
}

void PanelPopupInbox::ShowMessages() {
    for (auto& row : messageObjects)
        if (row) Destroy(&row->Object());
    messageObjects.clear();
    for (const auto& message : Inbox::GetAllRewardList()) {
        auto* row = Layout::Create<PanelMenuSocialInboxObject>("03_UI_Assets/Prefabs/Menu/PanelMenuSocialInboxObject",
                                                               &gridInbox->Object());
        if (!row) return;
        row->EnableMessage(message, [this] {
            CallLater("ShowMessages", 0, [this] {
                ShowMessages();
                if (messageObjects.empty()) PopupManager::Instance->DeactivatePopup(this);
            });
        });
        messageObjects.push_back(row);
    }
    objEmpty->SetActive(messageObjects.empty());
    gridInbox->Reposition();
    scrollInbox->ResetPosition();
    PanelMenuPlayerEvents::OnInboxRefreshEvent(int(messageObjects.size()), 0);
}

void PanelPopupInbox::DestroyPanel() {
    messageObjects.clear();
    PopUpBase::DestroyPanel();
}
