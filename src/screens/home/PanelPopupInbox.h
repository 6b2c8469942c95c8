#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "economy/RewardItem.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;
namespace InboxSystem {
class Reward;
}

// One message of the inbox: what it says, what it gives, and until when.
class PanelMenuSocialInboxObject : public engine::UIView {
public:
    void EnableMessage(const Ptr<InboxSystem::Reward>& message, std::function<void()> onDone);
    HANDLER(OnButton_Collect);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelDescription);
    WIDGET(UILabel, labelTimer);
    WIDGET(UIGrid, gridItems);
    WIDGET(UILabel, labelCollect);

private:
    static bool Take(std::int64_t id);
    Ptr<InboxSystem::Reward> _message;
    std::vector<RewardItem> rewards;
    std::function<void()> done;
};

// The player's messages. What they give is collected here; a message without a gift goes when it was read.
class PanelPopupInbox : public PopUpBase {
public:
    static void Open();
    static bool HasRewards();  // that can be collected

protected:
    WIDGET(UIScrollView, scrollInbox);
    WIDGET(UIGrid, gridInbox);
    WIDGET(SceneObject, objEmpty);
    void DestroyPanel() override;

private:
    void ShowMessages();
    std::vector<Ref<PanelMenuSocialInboxObject>> messageObjects;
};
