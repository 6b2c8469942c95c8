#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PopUpBase.h"

// What the player and one other have written to each other.
class PanelPopupAlliancePrivateChat : public PopUpBase {
public:
    // After the popup that is shown. Of each talk there is one.
    static void Open(const std::string& userName, const std::string& displayName);
    static bool IsOpenToHim();  // else the popup says when he may write

    HANDLER(OnButton_Chat);
    HANDLER(OnChatInputChange);
    HANDLER(OnButton_Profile);
    HANDLER(OnButton_Ban);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelStatus);
    WIDGET(UIScrollView, scrollChat);
    WIDGET(SceneObject, tableChat);
    WIDGET(UIInput, inputChat);
    WIDGET(UIWidget, buttonChat);
    WIDGET(UILabel, labelBan);
    WIDGET(SceneObject, objNoChats);

    void ShowPopup(const std::string& userName, const std::string& displayName);
    void Appear() override;
    void RefreshChat();
    Routine PollChatStatus();
    Routine SeeWhetherHere();
    std::string Presence() const;

    std::string _userName, _displayName;  // of the partner
    bool _isKnown = false;                // the chat has said whether he is here
    ChatLines lines_;
};
