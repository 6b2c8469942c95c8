#pragma once
#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"
#include "ui/PopUpBase.h"

class PanelPopupAlliancePrivateChat : public PopUpBase {
public:
    static void Open(const std::string& userName, const std::string& displayName);
    // Whether the player may write private texts.
    static bool IsOpenToHim();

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

    std::string _userName, _displayName;  // user name and shown name of the other player
    bool _isKnown = false;                // the chat has answered whether the other player is online
    ChatLines _lines;
};
