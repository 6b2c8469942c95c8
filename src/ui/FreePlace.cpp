#include "ui/FreePlace.h"

#include <algorithm>

#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITexture.h"
#include "engine/widgets/UITouch.h"
#include "ui/PopUpBase.h"

// Where a label's letters stand: what lies beside them is free.
static UIRect Read(const UILabel& label, SceneObject& screen) {
    UIRect box = label.RectIn(screen);
    glm::vec2 printed =
        glm::min(label.PrintedSize() * glm::vec2(label.transform().Scale()), glm::vec2(box.Width(), box.Height()));
    float left = box.left + (box.Width() - printed.x) * float(label.Align() + 1) / 2;
    float bottom = box.Center().y - printed.y / 2;
    return {left, bottom, left + printed.x, bottom + printed.y};
}

float HiddenBy(const UIRect& box, const SceneObject& own) {
    SceneObject& screen = engine::UIRoot::Get().Object();
    PopUpBase* popup = PopupManager::Instance ? PopupManager::Instance->ActivePopup() : nullptr;
    float hidden = 0;
    auto count = [&](const UIRect& part, int lines) {  // of a text; 0: a picture or a button
        UIRect both = part.Cut(box);
        if (both.IsEmpty()) return;
        const float high = both.Height() / part.Height(), wide = both.Width() / part.Width();
        hidden += lines ? std::min(high * float(lines), 1.0f) : high * wide;  // without some words a line can't be read
    };
    for (const auto& item : engine::UIRoot::Get().Visible()) {
        if (item.object->IsBelow(&own) || item.alpha < 0.3f || !item.widget) continue;
        if (popup && !item.object->IsBelow(&popup->Object())) continue;
        auto* label = dynamic_cast<UILabel*>(item.widget);
        auto* touch = item.object->Get<engine::UICollider>();
        if (label && !label->Text().empty()) count(Read(*label, screen), label->LineCount());
        else if ((touch || dynamic_cast<engine::UITexture*>(item.widget)) &&
                 item.widget->Height() < engine::UIRoot::Screen().y / 2)
            count(item.widget->RectIn(screen), 0);
    }
    return hidden;
}
