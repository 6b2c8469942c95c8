#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "screens/alliance/chat/UIChatMessage.h"

struct ItemRequest;

class PanelMenuAllianceChatObject : public engine::UIView {
public:
    void EnableChat(const UIChatMessage& line);
    void ToggleOnline(bool online);  // a dot marks other people who are online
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
    WIDGET(UILabel, labelSince);  // how long ago this piece of news happened
    WIDGET(UIWidget, widgetRequest);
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

// The lines of a chat in a scroll view, the latest at the bottom. While the player reads older lines, new lines by
// other members don't move the view.
class ChatLines {
public:
    void ComeBack() { last_.clear(); }  // the next call of `Show` scrolls to the latest line
    void Show(const std::vector<UIChatMessage>& lines, engine::SceneObject& place, engine::UIScrollView& scroll);
    const std::vector<Ref<PanelMenuAllianceChatObject>>& Rows() const { return rows_; }

private:
    std::vector<Ref<PanelMenuAllianceChatObject>> rows_;
    std::string last_, own_;  // ids of the latest line, and of the player's latest line
};
