/*
 * Checks the widgets below a shown object for texts that are cut, tiny, covered or crowded, and
 * for touch areas that are too small, off the screen or overlapping. Warnings goes through the
 * items in the order that Visible gives and compares each with lists of the texts, frames and
 * touch areas met so far, treating a later item as lying on top. Solid items take the texts they
 * hide off the list, and a very large touch area empties the lists. Some checks run only for the
 * running game, others only outside it.
 */
#include "engine/render/Atlas.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UITexture.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/UIView.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {
namespace {

constexpr float SmallestLetters = 18, SmallestTouch = 64, Border = 8;

struct Area {
    const SceneObject* object;
    UIRect box;
};
using Areas = std::vector<Area>;

// Without the check, a negative width times a negative height would give a positive area.
float Size(const UIRect& rect) { return rect.IsEmpty() ? 0 : rect.Width() * rect.Height(); }
// The overlap as a part of the smaller area, so a small box wholly inside a large one gives 1. The
// lower limit of 1 keeps an empty box from causing a division by zero.
float Shared(const UIRect& a, const UIRect& b) { return Size(a.Cut(b)) / std::max(std::min(Size(a), Size(b)), 1.0f); }

UIRect Printed(const UILabel& label, const SceneObject& object) {
    glm::vec2 size = label.PrintedSize();
    UIRect box = label.LocalRect();
    // Height of the letters without the space between lines.
    float middle = box.Center().y, half = std::min(size.y, box.Height()) * 0.35f;
    // Takes the part that a line of this width covers at either alignment: in a box from 0 to 100,
    // a text 60 wide gives 40 to 60. A text narrower than half the box leaves nothing, because
    // left and right then change places.
    UIRect letters{std::max(box.left, box.right - size.x), middle - half, std::min(box.right, box.left + size.x),
                   middle + half};
    return letters.IsEmpty() ? letters : BoxIn(letters, object.transform.World());
}

UIRect Line(const UILabel& label, const SceneObject& object) {
    UIRect box = label.LocalRect();
    float width = std::min(label.PrintedSize().x, box.Width());
    // Moves the line by its share of the spare width. With a box 100 wide and a text 60 wide, an
    // Align of -1 moves it by 0, 0 by 20 and 1 by 40.
    box.left += (box.Width() - width) * float(label.Align() + 1) / 2, box.right = box.left + width;
    return BoxIn(box, object.transform.World());
}

// True if two texts stand on one line without a space between them.
bool RunTogether(const SceneObject& a, const SceneObject& b) {
    if (a.GetInParents<UIView>() != b.GetInParents<UIView>()) return false;
    UIRect one = Line(*a.Get<UILabel>(), a), other = Line(*b.Get<UILabel>(), b);
    // Negative if the texts overlap. A line that ends at 100 and one that begins at 104 have a gap
    // of 4, which is reported. An overlap of 8 or more is not reported here.
    float gap = std::max(one.left, other.left) - std::min(one.right, other.right);
    float both = std::min(one.top, other.top) - std::max(one.bottom, other.bottom);
    return std::abs(gap) < Border && both > 0.5f * std::min(one.Height(), other.Height());
}

bool IsPicture(const UIRoot::Item& item) { return dynamic_cast<UITexture*>(item.widget) && item.alpha > 0.7f; }

// False for other widgets and for sprites that the theme doesn't know. The two factors multiply:
// an opacity of 0.8 at an alpha of 0.8 gives 0.64, which is not solid.
bool IsSolid(const UIRoot::Item& item) {
    auto* sprite = dynamic_cast<UISprite*>(item.widget);
    const Sprite* look = sprite ? Theme::FindSprite(sprite->SpriteName()) : nullptr;
    return look && look->opacity * item.alpha > 0.7f;
}

// True if the player can scroll the covered object out from under the cover.
bool CanGetOut(const SceneObject& covered, const Area& cover) {
    auto* scroll = covered.GetInParents<UIScrollView>();
    // Within the same scroll view, cover and covered object move together, so scrolling can't part
    // them.
    if (!scroll || scroll == cover.object->GetInParents<UIScrollView>()) return false;
    UIRect content = scroll->Bounds(), window = scroll->Panel().ClipRect();
    glm::vec2 at = glm::vec2(scroll->transform().ToLocal({cover.box.Center(), 0})) - window.Center();
    // A cover left of the window's center is escaped by moving the content to the right, which
    // needs content hidden beyond the left edge of the window. The other sides work alike, and any
    // movement but Horizontal is judged as vertical.
    if (scroll->movement == ScrollMovement::Horizontal)
        return at.x < 0 ? content.left < window.left - Border : content.right > window.right + Border;
    return at.y < 0 ? content.bottom < window.bottom - Border : content.top > window.top + Border;
}

// A rotated line covers little of its bounding box, so it is ignored.
bool IsLeaning(const SceneObject& line) { return std::abs(line.transform.Angles().z) > 1; }

void Hide(Areas& texts, const UIRoot::Item& item, const UIRect& box, std::vector<std::string>& warnings) {
    if (IsLeaning(*item.object)) return;
    // A text hidden by up to a fifth stays in the list. Above that it is removed, so later items
    // aren't compared with it, but only a text hidden by less than nine tenths gives a warning:
    // one that is covered almost wholly counts as replaced, not as damaged. The list holds only
    // texts with a visible box, so the division has a divisor above zero.
    std::erase_if(texts, [&](const Area& text) {
        if (box.Height() < text.box.Height()) return false;  // a thin line may strike a text out
        float hidden = Size(text.box.Cut(box)) / Size(text.box);
        if (hidden > 0.2f && hidden < 0.9f && !CanGetOut(*text.object, {item.object, box}))
            warnings.push_back(item.object->name + " covers a part of " + text.object->name);
        return hidden > 0.2f;
    });
}

// Picks the smallest frame of the same view that is taller than the text and contains its center,
// so a button wins over the panel behind it. Returns null if there is none. The pointer leads into
// `frames` and is lost when that list grows or is cleared.
const Area* FrameOf(const Area& text, const Areas& frames) {
    const Area* frame = nullptr;
    for (const Area& each : frames)
        if (each.box.Contains(text.box.Center()) && each.box.Height() > text.box.Height() &&
            each.object->GetInParents<UIView>() == text.object->GetInParents<UIView>() &&
            (!frame || Size(each.box) < Size(frame->box)))
            frame = &each;
    return frame;
}

// Finds a frame beside the text that the text runs into. Ignores decoration, whose names begin with "_".
const Area* RunsInto(const Area& text, const Areas& frames) {
    for (const Area& each : frames) {
        if (each.object->name.starts_with('_') || IsLeaning(*each.object)) continue;
        UIRect both = text.box.Cut(each.box);
        // With its center outside the frame, the text comes in from the left or right instead of
        // standing on the frame.
        bool isBeside = text.box.Center().x < each.box.left || text.box.Center().x > each.box.right;
        if (isBeside && !both.IsEmpty() && both.Width() > Border && both.Height() > 0.5f * text.box.Height())
            return &each;
    }
    return nullptr;
}

// An object without a touch area gives an empty box, whose size counts as 0.
UIRect TouchBox(const SceneObject& object) {
    auto* touch = object.Get<UICollider>();
    return touch ? BoxIn(touch->Area(), object.transform.World()) : UIRect();
}

// Two overlapping touch areas are intended if both do the same, or a small button stands on a large row. Compares the
// whole areas, because a list may cut off a part of the row.
bool IsMeant(const SceneObject& sign, const SceneObject& row) {
    // Both objects need a UICollider, which is read unchecked; Warnings calls this only for
    // objects that have one. As an example for the sizes, a button of 64x64 has 4096, less than an
    // eighth of a row of 600x100, which is 7500.
    return sign.GetInParents<UIView>() == row.GetInParents<UIView>() &&
           (sign.Get<UICollider>()->handler == row.Get<UICollider>()->handler ||
            Size(TouchBox(sign)) < Size(TouchBox(row)) / 8);
}

}  // namespace

std::vector<std::string> Layout::Warnings(SceneObject& shown, bool isGame,
                                          const std::function<bool(int depth)>& counts) {
    std::vector<std::string> warnings;
    Areas areas, texts, frames;
    std::vector<const SceneObject*> labels;
    // The origin is the center of the screen, so its edges lie half a screen away on each side.
    glm::vec2 half = UIRoot::Screen() / 2.0f;
    UIRect screen{-half.x, -half.y, half.x, half.y};
    for (const UIRoot::Item& item : UIRoot::Get().Visible(true)) {
        if (!item.object->IsBelow(&shown) || (counts && !counts(item.depth))) continue;
        // Outside the game nothing is clipped, so content that a list would hide is checked too.
        UIRect sight = isGame ? item.clip : UIRect{-1e9f, -1e9f, 1e9f, 1e9f};
        UIRect whole = item.widget ? BoxIn(item.widget->LocalRect(), item.object->transform.World()) : UIRect();
        // Items without a widget go on, because they may still have a touch area.
        if (isGame && item.widget && (item.alpha < 0.1f || whole.Cut(sight).IsEmpty())) continue;
        const std::string& name = item.object->name;
        bool scrolls = item.object->GetInParents<UIScrollView>();
        auto* label = dynamic_cast<UILabel*>(item.widget);
        bool isCutOnPurpose = isGame && label && label->GetFit() == Fit::Clip;
        if (label && label->Overflows() && !isCutOnPurpose)
            warnings.push_back(name + " cuts its text: " + label->Text());
        else if (label && !label->Text().empty() &&
                 label->FittedLetterSize() * item.object->transform.Scale().y < SmallestLetters)
            warnings.push_back(name + " is too small to read: " + label->Text());
        if (label && !label->Text().empty() && item.alpha > 0.3f) {
            // `box` is where the letters stand, `seen` the part of it that clipping leaves
            // visible.
            UIRect box = Printed(*label, *item.object), seen = box.Cut(sight);
            // Labels with equal texts may lie over one another without a warning.
            for (const Area& other : texts)
                if (Shared(seen, other.box) > 0.1f && other.object->Get<UILabel>()->Text() != label->Text())
                    warnings.push_back(name + " is written over " + other.object->name);
            // This list also holds labels that are clipped away, and it is not emptied with the
            // others. RunTogether compares only labels of the same view. The new label is added
            // after the loop, so it doesn't meet itself.
            for (const SceneObject* other : labels)
                if (RunTogether(*item.object, *other))
                    warnings.push_back(name + " runs together with " + other->name + ": " + label->Text());
            labels.push_back(item.object);
            if (!seen.IsEmpty()) texts.push_back({item.object, seen});
            bool isPlaced = isGame && !isCutOnPurpose && !seen.IsEmpty() && item.alpha > 0.7f;
            const Area* frame = isPlaced ? FrameOf({item.object, seen}, frames) : nullptr;
            // Neighbours are searched only if the text has no frame of its own.
            const Area* beside = isPlaced && !frame ? RunsInto({item.object, seen}, frames) : nullptr;
            if (frame && (seen.left < frame->box.left - Border || seen.right > frame->box.right + Border))
                warnings.push_back(name + " leaves its frame " + frame->object->name + ": " + label->Text());
            if (beside) warnings.push_back(name + " runs into " + beside->object->name + ": " + label->Text());
            if (!seen.IsEmpty() && !scrolls && (seen.left < screen.left - 1 || seen.right > screen.right + 1))
                warnings.push_back(name + " leaves the screen: " + label->Text());
        }
        auto* touch = item.object->Get<UICollider>();
        UIRect box = TouchBox(*item.object);
        // Must come before this item's own touch area is added, or the background would be removed
        // along with what lies below it.
        if (isGame && Size(box.Cut(screen)) > Size(screen) / 2)
            areas.clear(), texts.clear(), frames.clear();  // the background of a popup hides everything below
        else if (isGame && (IsSolid(item) || IsPicture(item))) {
            // Pictures hide texts as solid sprites do, but they don't become frames, so a text may
            // cross their edges.
            Hide(texts, item, whole.Cut(sight), warnings);
            if (!IsPicture(item)) frames.push_back({item.object, whole.Cut(sight)});
        }
        // What follows concerns only areas that do something. In a scroll view, areas whose center
        // is clipped away are left out as well.
        if (!touch || touch->handler.empty() || (scrolls && !sight.Contains(box.Center()))) continue;
        if (!isGame && (box.Width() < SmallestTouch || box.Height() < SmallestTouch))
            warnings.push_back(name + " is too small to touch");
        if (!screen.Contains(box.Center())) warnings.push_back(name + " lies off the screen");
        // An area that covers most of the screen may have buttons on top, so no overlap with it is reported.
        if (Size(box) > Size(screen) / 2) continue;
        // In the game an overlap is accepted if the item is a descendant of the other object, if
        // IsMeant allows it, or if the other can be scrolled free. Outside the game each overlap
        // above a fifth of the smaller area is reported.
        for (const Area& other : areas)
            if (Shared(box.Cut(sight), other.box) > 0.2f &&
                !(isGame && (item.object->IsBelow(other.object) || IsMeant(*item.object, *other.object) ||
                             CanGetOut(*other.object, {item.object, box}))))
                warnings.push_back(name + " and " + other.object->name + " lie over one another");
        areas.push_back({item.object, box.Cut(sight)});
    }
    return warnings;
}

}  // namespace engine
