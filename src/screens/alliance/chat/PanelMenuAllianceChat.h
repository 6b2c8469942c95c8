#pragma once
#include "online/frontend/RegexCheck.h"
#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PanelBase.h"

class QV_ChatChannel;

// The alliance's chat: what its members write, between what has happened in the alliance, and a line to write in.
class PanelMenuAllianceChat : public PanelBase {
public:
    HANDLER(OnButton_Chat);
    HANDLER(OnChatInputChange);
    HANDLER(OnButton_ChatNotify);
    HANDLER(OnButton_Ask);  // for something that he needs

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
    virtual std::int64_t Since() const { return 0; }  // what was said before is another matter
    virtual bool ShowsNews() const { return true; }   // of the alliance, between the texts
    virtual bool IsReadBy(const std::string& /*userName*/) const { return true; }  // who is in that room
    virtual bool IsHeard(const std::string& /*userName*/) const { return true; }   // whose texts are shown there
    virtual RegexPatternType Signs() const;                                        // that can be written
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
