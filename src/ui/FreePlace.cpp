#include "ui/FreePlace.h"

#include <algorithm>

#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITexture.h"
#include "engine/widgets/UITouch.h"
#include "ui/PopUpBase.h"

// The rectangle of a label's letters. The space beside them is free.
static UIRect Read(const UILabel& label, SceneObject& screen) {
    UIRect box = label.RectIn(screen);
    glm::vec2 printed =
        glm::min(label.PrintedSize() * glm::vec2(label.transform().Scale()), glm::vec2(box.Width(), box.Height()));
    float left = box.left + (box.Width() - printed.x) * float(label.Align() + 1) / 2;
    float bottom = box.Center().y - printed.y / 2;
    return {left, bottom, left + printed.x, bottom + printed.y};
}

float HiddenBy(const UIRect& own, const SceneObject& owner) {
    // Space to leave around texts; and the least share that counts as hidden when a button is partly covered, because a
    // covered edge looks broken.
    constexpr float Air = 6, Touched = 0.2f;
    const UIRect withAir{own.left - Air, own.bottom - Air, own.right + Air, own.top + Air};
    SceneObject& screen = engine::UIRoot::Get().Object();
    PopUpBase* popup = PopupManager::Instance ? PopupManager::Instance->ActivePopup() : nullptr;
    auto share = [&](const UIRect& part, int lines) {
        const UIRect both = part.Cut(lines ? withAir : own);
        if (both.IsEmpty()) return 0.0f;
        const float high = both.Height() / part.Height(), wide = both.Width() / part.Width();
        // If only some words of a line are hidden, the whole line counts, because it can't be read.
        return lines ? std::min(high * float(lines), 1.0f) : high * wide;
    };
    float hidden = 0;
    for (const auto& item : engine::UIRoot::Get().Visible()) {
        if (item.object->IsBelow(&owner) || item.alpha < 0.3f || !item.widget) continue;
        if (popup && !item.object->IsBelow(&popup->Object())) continue;
        auto* label = dynamic_cast<UILabel*>(item.widget);
        auto* touch = item.object->Get<engine::UICollider>();
        const bool isText = label && !label->Text().empty();
        const bool isSmall = item.widget->Height() < engine::UIRoot::Screen().y / 2;
        if (isText) hidden += share(Read(*label, screen), label->LineCount());
        else if (isSmall && (touch || dynamic_cast<engine::UITexture*>(item.widget))) {
            const float covered = share(item.widget->RectIn(screen), 0);
            hidden += touch && covered > 0 ? std::max(covered, Touched) : covered;
        }
    }
    return hidden;
}
