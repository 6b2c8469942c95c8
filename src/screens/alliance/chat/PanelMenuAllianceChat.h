#pragma once
#include <vector>

#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PanelBase.h"

class QV_ChatChannel;

// The alliance's chat: what its members write, between what has happened in the alliance, and a line to write in.
class PanelMenuAllianceChat : public PanelBase {
public:
    // Of the alliance's news; lines of a chat's texts come by themselves. The latest ones may stand anywhere.
    void SetActivities(std::vector<UIChatMessage> activities);

    HANDLER(OnButton_Chat);
    HANDLER(OnChatInputChange);
    HANDLER(OnButton_ChatNotify);

protected:
    WIDGET(UILabel, labelChatOnline);
    WIDGET(SceneObject, objConnecting);
    WIDGET(SceneObject, objChatInput);
    WIDGET(SceneObject, objNoChats);
    WIDGET(UIScrollView, scrollChat);
    WIDGET(UITable, tableChat);
    WIDGET(UIInput, inputChat);
    WIDGET(UIWidget, buttonChat);
    WIDGET(SceneObject, objChatNotifyCheck);

    void PrepareEnablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

private:
    void RefreshChat();
    void RefreshOnline();
    Routine PollChatStatus();

    std::vector<UIChatMessage> activities_;
    ChatLines lines_;
};
