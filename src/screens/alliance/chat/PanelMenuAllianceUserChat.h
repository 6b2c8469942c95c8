#pragma once
#include <vector>

#include "ui/PanelBase.h"

struct QV_ChatMessage;

class PanelMenuAllianceUserChatObject : public engine::UIView {
public:
    void EnableUser(const std::string& userName, const std::string& displayName, const QV_ChatMessage& last,
                    int unread);
    HANDLER(OnButton_Select);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLast);
    WIDGET(UILabel, labelTimeAgo);
    WIDGET(SceneObject, objOnline);
    WIDGET(SceneObject, objUnread);

    std::string _userName, _displayName;
};

// Lists the player's private conversations, the latest first.
class PanelMenuAllianceUserChat : public PanelBase {
public:
    HANDLER(OnButton_SearchUsers);

private:
    WIDGET(SceneObject, objNoChats);
    WIDGET(UIScrollView, scrollUserChats);
    WIDGET(UIGrid, gridUserChats);

    void PrepareEnablePanel(bool) override { RefreshUserChats(), scrollUserChats->ResetPosition(); }
    void RegisterListeners() override;
    void UnRegisterListeners() override;

    void RefreshUserChats();
    Routine DelayedSeeWhoIsHere();
    std::vector<Ref<PanelMenuAllianceUserChatObject>> privateChatObjects;
};
