#include "engine/widgets/Layout.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {
namespace {

constexpr float SmallestLetters = 18, SmallestTouch = 64;

struct Area {
    std::string name;
    UIRect box;
};

float Size(const UIRect& rect) { return rect.IsEmpty() ? 0 : rect.Width() * rect.Height(); }

// The part of a label that its letters cover on whichever side they begin.
UIRect Printed(const UILabel& label, const SceneObject& object) {
    glm::vec2 size = label.PrintedSize();
    UIRect box = label.LocalRect();
    float middle = box.Center().y, half = std::min(size.y, box.Height()) * 0.35f;  // letters, without their leading
    UIRect letters{std::max(box.left, box.right - size.x), middle - half, std::min(box.right, box.left + size.x),
                   middle + half};
    return letters.IsEmpty() ? letters : BoxIn(letters, object.transform.World());
}

}  // namespace

std::vector<std::string> Layout::Warnings(SceneObject& shown) {
    std::vector<std::string> warnings;
    std::vector<Area> areas, texts;
    glm::vec2 half = UIRoot::Screen() / 2.0f;
    UIRect screen{-half.x, -half.y, half.x, half.y};
    for (const UIRoot::Item& item : UIRoot::Get().Visible(true)) {
        if (!item.object->IsBelow(&shown)) continue;
        const std::string& name = item.object->name;
        auto* label = dynamic_cast<UILabel*>(item.widget);
        if (label && label->Overflows()) warnings.push_back(name + " cuts its text: " + label->Text());
        else if (label && !label->Text().empty() &&
                 label->FittedLetterSize() * item.object->transform.Scale().y < SmallestLetters)
            warnings.push_back(name + " is too small to read: " + label->Text());
        if (label && !label->Text().empty() && item.alpha > 0.3f) {
            UIRect box = Printed(*label, *item.object);
            for (const Area& other : texts)
                if (Size(box.Cut(other.box)) > 0.1f * std::min(Size(box), Size(other.box)))
                    warnings.push_back(name + " is written over " + other.name);
            if (!box.IsEmpty()) texts.push_back({name, box});
            bool scrolls = item.object->GetInParents<UIScrollView>();
            if (!box.IsEmpty() && !scrolls && (box.left < screen.left - 1 || box.right > screen.right + 1))
                warnings.push_back(name + " leaves the screen: " + label->Text());
        }
        auto* touch = item.object->Get<UICollider>();
        if (!touch || touch->handler.empty()) continue;
        UIRect box = BoxIn(touch->Area(), item.object->transform.World());
        if (box.Width() < SmallestTouch || box.Height() < SmallestTouch)
            warnings.push_back(name + " is too small to touch");
        if (!screen.Contains(box.Center())) warnings.push_back(name + " lies off the screen");
        // What covers most of the screen is there to close something by a touch beside it.
        if (Size(box) > Size(screen) / 2) continue;
        for (const Area& other : areas)
            if (Size(box.Cut(other.box)) > 0.2f * std::min(Size(box), Size(other.box)))
                warnings.push_back(name + " and " + other.name + " lie over one another");
        areas.push_back({name, box});
    }
    return warnings;
}

}  // namespace engine
