#pragma once
#include "online/frontend/RegexCheck.h"
#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PanelBase.h"

class QV_ChatChannel;

// The alliance's chat. It shows the members' texts and the alliance's news, and has a field to write in.
class PanelMenuAllianceChat : public PanelBase {
public:
    HANDLER(OnButton_Chat);
    HANDLER(OnChatInputChange);
    HANDLER(OnButton_ChatNotify);
    HANDLER(OnButton_Ask);  // asks the members for an item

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
    virtual bool ShowsNews() const { return true; }   // whether the alliance's news appears between the texts
    // Whether this member can read the texts here.
    virtual bool IsReadBy(const std::string& /*userName*/) const { return true; }
    // Whether this player's texts are shown here.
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
