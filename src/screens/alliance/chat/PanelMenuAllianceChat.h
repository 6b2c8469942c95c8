#pragma once
#include "online/frontend/RegexCheck.h"
#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PanelBase.h"

class QV_ChatChannel;

class PanelMenuAllianceChat : public PanelBase {
public:
    HANDLER(OnButton_Chat);
    HANDLER(OnChatInputChange);
    HANDLER(OnButton_ChatNotify);
    HANDLER(OnButton_Ask);

protected:
    WIDGET(UILabel, labelChatOnline);
    WIDGET(SceneObject, objConnecting);
    WIDGET(SceneObject, objChatInput);
    WIDGET(SceneObject, objNoChats);
    WIDGET(UIScrollView, scrollChat);
    WIDGET(SceneObject, tableChat);
    WIDGET(UIInput, inputChat);
    WIDGET(UIWidget, buttonChat);
    WIDGET(SceneObject, objChatNotifyCheck);

    virtual Ptr<QV_ChatChannel> Room() const;
    virtual std::int64_t Since() const { return 0; }  // time from which on texts are shown
    virtual bool ShowsNews() const { return true; }
    // Whether this user can read the texts of this chat.
    virtual bool IsReadBy(const std::string& /*userName*/) const { return true; }
    virtual bool IsHeard(const std::string& /*userName*/) const { return true; }
    virtual RegexPatternType Signs() const;  // characters that may be written
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool instant) override;
    void RegisterListeners() override;
    void UnRegisterListeners() override;

private:
    void RefreshChat();
    void RefreshOnline();
    void ShowChatStatus();
    Routine PollChatStatus();
    bool IsLate() const;
    double openedAt_ = 0;

    ChatLines lines_;
};
