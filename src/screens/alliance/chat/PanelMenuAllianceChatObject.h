#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/alliance/chat/UIChatMessage.h"

struct ItemRequest;

// A line of a chat: the player's own on the right, the others' on the left, what has happened in the middle.
class PanelMenuAllianceChatObject : public engine::UIView {
public:
    void EnableChat(const UIChatMessage& line);
    void ToggleOnline(bool online);  // a dot beside other people who are here
    const UIChatMessage& Line() const { return _line; }
    HANDLER(OnButton_Donate);
    HANDLER(OnButton_DonateInfo);

private:
    WIDGET(UIWidget, widgetChat);
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objOnline);
    WIDGET(UILabel, labelTimeAgo);
    WIDGET(UILabel, labelChat);
    WIDGET(UILabel, labelActivity);
    WIDGET(UILabel, labelSince);      // of what has happened
    WIDGET(UIWidget, widgetRequest);  // somebody needs something
    WIDGET(UISprite, spriteItem);
    WIDGET(UILabel, labelRequest);
    WIDGET(UILabel, labelReceived);
    WIDGET(UISprite, buttonDonate);
    WIDGET(UILabel, labelOwn);
    WIDGET(UILabel, labelPrice);
    WIDGET(UISprite, spritePrice);
    VALUE(float, margin, 24);

    void ShowMessage();
    void ShowAge();
    void ShowRequest();
    void ShowPrice(const ItemRequest& gift);
    void Enabled() override;
    Routine DelayedChatUpdate();

    UIChatMessage _line;
    bool _isLarger = false;
};

// The lines of one chat in a scroll view, the latest at its foot. It stays where the player has scrolled to until he
// speaks, or comes back.
class ChatLines {
public:
    void ComeBack() { last_.clear(); }  // to the latest line
    void Show(const std::vector<UIChatMessage>& lines, engine::SceneObject& place, engine::UIScrollView& scroll);
    const std::vector<Ref<PanelMenuAllianceChatObject>>& Rows() const { return rows_; }

private:
    std::vector<Ref<PanelMenuAllianceChatObject>> rows_;
    std::string last_, own_;  // the latest line that was shown, and the player's latest
};
