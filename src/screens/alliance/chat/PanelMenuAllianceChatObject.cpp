#include "screens/alliance/chat/PanelMenuAllianceChatObject.h"

#include <algorithm>

#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"

LAYOUT_CLASS(PanelMenuAllianceChatObject);

void PanelMenuAllianceChatObject::EnableChat(const UIChatMessage& line) {
    bool isSame = Object().IsActive() && _line.id == line.id && _line.type == line.type && !line.id.empty();
    _line = line;
    Object().SetActive(true);
    if (isSame) return labelTimeAgo->SetText(line.TimeAgoTxt());
    bool isMessage = line.type == eChatType::MESSAGE;
    SetActive(widgetChat, isMessage);
    SetActive(labelActivity, !isMessage);
    if (isMessage) {
        ShowMessage();
    } else {
        labelActivity->SetText(UILabel::Plain(line.message));
        Get<UIWidget>()->SetHeight(labelActivity->PrintedSize().y + margin);
    }
    RestartRoutine("DelayedChatUpdate", DelayedChatUpdate());
}

// The bubble is as large as what stands in it.
void PanelMenuAllianceChatObject::ShowMessage() {
    labelName->SetText(UILabel::Plain(_line.displayName) +
                       (_line.role.empty() ? "" : "  [A9B6C9]" + _line.role + "[-]"));
    labelName->SetColor(Theme::GetColor(_line.IsMyMessage ? "gold" : "cyan"));
    labelTimeAgo->SetText(_line.TimeAgoTxt());
    labelChat->SetText(UILabel::Plain(_line.message));
    ToggleOnline(false);
    float head = labelName->PrintedSize().x + labelTimeAgo->PrintedSize().x + 3 * margin;
    float width = std::max(head, labelChat->PrintedSize().x) + 2 * margin;
    float height = labelChat->PrintedSize().y - labelChat->Place().y + margin;
    spriteBkg->SetSprite(_line.IsMyMessage ? "ChatOwn" : "ChatOther");
    spriteBkg->SetSize({width, height});
    labelTimeAgo->SetPlace({width - margin, labelTimeAgo->Place().y});
    float free = Get<UIWidget>()->Width() - width;
    widgetChat->SetPlace({_line.IsMyMessage ? free : 0, 0});
    Get<UIWidget>()->SetHeight(height + margin / 2);
}

Routine PanelMenuAllianceChatObject::DelayedChatUpdate() {
    for (;; co_await RealSeconds(10)) labelTimeAgo->SetText(_line.TimeAgoTxt());
}

// ---- all lines ----

void ChatLines::Show(const std::vector<UIChatMessage>& lines, SceneObject& place, UIScrollView& scroll) {
    while (rows_.size() < lines.size()) {
        auto* row = Layout::Create<PanelMenuAllianceChatObject>("03_UI_Assets/Prefabs/Menu/PanelMenuAllianceChatObject",
                                                                &place);
        if (!row) return;
        rows_.push_back(row);
    }
    float top = 0;
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        if (i >= lines.size()) {
            rows_[i]->Object().SetActive(false);
            continue;
        }
        rows_[i]->EnableChat(lines[i]);
        auto& row = *rows_[i]->Get<UIWidget>();
        row.SetPlace({-row.Width() / 2, top});
        top -= row.Height();
    }
    scroll.InvalidateBounds();
    std::string last = lines.empty() ? "" : lines.back().id;
    if (std::exchange(last_, last) == last) return void(scroll.RestrictWithinBounds(true));
    scroll.ResetPosition();  // somebody has said something
    scroll.SetDragAmount(0, 1);
}
