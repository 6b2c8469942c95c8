#include "ui/FreePlace.h"

#include <algorithm>

#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"

// A label's letters stand in its middle or at one of its ends: what lies beside them there is taken for free.
static UIRect Read(const UILabel& label, SceneObject& screen) {
    UIRect box = label.RectIn(screen);
    float wide = std::min(label.PrintedSize().x * label.transform().Scale().x, box.Width()) / 2;
    glm::vec2 middle = box.Center();
    return {middle.x - wide, box.bottom, middle.x + wide, box.top};
}

float HiddenBy(const UIRect& box, const SceneObject& own) {
    SceneObject& screen = engine::UIRoot::Get().Object();
    float hidden = 0;
    auto count = [&](const UIRect& part) {
        UIRect both = part.Cut(box);
        if (!both.IsEmpty()) hidden += both.Width() * both.Height() / (part.Width() * part.Height());
    };
    for (const auto& item : engine::UIRoot::Get().Visible()) {
        if (item.object->IsBelow(&own) || item.alpha < 0.3f || !item.widget) continue;
        auto* label = dynamic_cast<UILabel*>(item.widget);
        auto* touch = item.object->Get<engine::UICollider>();
        if (label && !label->Text().empty()) count(Read(*label, screen));
        else if (touch && item.widget->Height() < engine::UIRoot::Screen().y / 2) count(item.widget->RectIn(screen));
    }
    return hidden;
}
