/*
 * Collects the widgets below the root object into a list and draws them in that order, so that
 * later ones cover earlier ones. A recursive walk hands alpha, depth and clip rectangle down from
 * parent to child, and a stable sort then orders the items by depth. The conversions between units
 * and pixels share one stored screen size. When it changes, the root is resized before `OnResize`
 * is raised, so handlers already find the new size.
 */
#include "engine/widgets/UIRoot.h"

#include "engine/render/Canvas.h"
#include "engine/render/Window.h"
#include "engine/widgets/UIAlone.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {

namespace {

Ref<UIRoot> root;
int pixelWidth = 1920, pixelHeight = 1080;

struct Walk {
    std::vector<UIRoot::Item>* items;
    bool withTransparent;

    void Visit(SceneObject& object, UIRoot::Item above) {
        if (!object.IsActive()) return;
        // Each object works on its own copy, so what a panel changes reaches its children but not
        // its siblings.
        UIRoot::Item item = above;
        item.object = &object;
        item.widget = WidgetOn(object);
        auto* panel = item.widget && item.widget->IsPanel() ? static_cast<UIPanel*>(item.widget) : nullptr;
        if (item.widget) item.alpha *= item.widget->Alpha();
        // Leaves out the children too, because they would inherit this alpha.
        if (item.alpha <= 0.002f && !withTransparent) return;
        if (panel && panel->Depth()) item.depth = *panel->Depth();
        if (panel && panel->IsClipping()) item.clip = item.clip.Cut(BoxIn(panel->ClipRect(), object.transform.World()));
        if (panel && item.clip.IsEmpty()) return;
        // Items without a widget are listed only on request, so `DrawAll` can use the widget
        // without a check.
        if (item.widget || withTransparent) items->push_back(item);
        for (std::size_t i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), item);
    }
};

}  // namespace

UIRoot& UIRoot::Get() {
    if (!root) {
        SceneObject* object = SceneObject::New("UI");
        root = object->Add<UIRoot>();
        object->KeepAcrossScenes();
    }
    return *root;
}

void UIRoot::Created() {
    if (Window::IsOpen()) pixelWidth = Window::Pixels().x, pixelHeight = Window::Pixels().y;
    SetSize(Screen());
    Window::OnResize.Add(this, [](int width, int height) { SetScreen(width, height); });
    Window::OnDraw.Add(this, &UIRoot::DrawAll);
    OnCreated(*this);
}

// A window of 1280 by 720 pixels is 1080 * 1280 / 720 = 1920 units wide.
glm::vec2 UIRoot::Screen() { return {std::round(1080.0f * float(pixelWidth) / float(pixelHeight)), 1080}; }
float UIRoot::PixelsPerUnit() { return float(pixelHeight) / 1080; }

void UIRoot::SetScreen(int width, int height) {
    // A height of 0 would make `Screen` divide by zero.
    if (width <= 0 || height <= 0 || (width == pixelWidth && height == pixelHeight)) return;
    pixelWidth = width, pixelHeight = height;
    Get().SetSize(Screen());
    OnResize();
}

glm::vec2 UIRoot::ToPixels(glm::vec2 point) {
    // Units start at the centre with y upwards, pixels at the top left with y downwards. At 1280
    // by 720, the point (0, 540) becomes (640, 0).
    return {point.x * PixelsPerUnit() + float(pixelWidth) / 2, float(pixelHeight) / 2 - point.y * PixelsPerUnit()};
}

std::vector<UIRoot::Item> UIRoot::Visible(bool withTransparent) const {
    std::vector<Item> items;
    items.reserve(lastCount_ + 64);
    glm::vec2 half = Screen() / 2.0f;
    Walk{&items, withTransparent}.Visit(Object(), {0, nullptr, nullptr, 1, {-half.x, -half.y, half.x, half.y}});
    lastCount_ = items.size();
    // The sort must be stable, because items of equal depth have to stay in the order of the
    // objects.
    if (!std::is_sorted(items.begin(), items.end(), [](auto& a, auto& b) { return a.depth < b.depth; }))
        std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a.depth < b.depth; });
    if (const SceneObject* panel = UIAlone::Panel()) {
        auto alone = std::find_if(items.begin(), items.end(), [=](auto& item) { return item.object == panel; });
        // Drops what would be drawn before the panel that is shown alone, but only once that is
        // almost opaque. Until then, the things behind it still show through.
        if (alone != items.end() && alone->alpha > 0.99f) items.erase(items.begin(), alone);
    }
    return items;
}

// Returns how visible a widget is at the edge of a list. One of little height, such as a text, fades while the edge
// cuts it off.
static float FadeAtEdge(const UIRect& box, const UIRect& window) {
    constexpr float Line = 100;  // taller widgets don't fade
    if (box.Height() <= 0 || box.Height() > Line) return 1;
    const float seen = std::min(box.top, window.top) - std::max(box.bottom, window.bottom);
    const float share = std::clamp(seen / box.Height(), 0.0f, 1.0f);
    // Squaring makes the fade quicker: a text that is half cut off keeps a quarter of its alpha.
    return share * share;
}

void UIRoot::DrawAll(Canvas& canvas) {
    glm::vec2 half = Screen() / 2.0f;
    UIRect screen{-half.x, -half.y, half.x, half.y}, clip = screen;
    // Keeps at most one clip on the canvas. The whole screen stands for none, so going from one
    // panel's clip to another pops the first and pushes the second.
    auto changeClip = [&](const UIRect& next) {
        auto same = [](const UIRect& a, const UIRect& b) {
            return a.left == b.left && a.right == b.right && a.bottom == b.bottom && a.top == b.top;
        };
        if (same(clip, next)) return;
        if (!same(clip, screen)) canvas.PopClip();
        clip = next;
        if (!same(clip, screen)) canvas.PushClip(clip);
    };
    for (const Item& item : Visible()) {
        if (!item.widget->IsRunning()) continue;
        const glm::mat4& world = item.object->transform.World();
        UIRect box = BoxIn(item.widget->LocalRect(), world);
        if (box.Cut(item.clip).IsEmpty()) continue;
        changeClip(item.clip);
        // Keeps the x axis, the y axis and the translation of the matrix, and drops z.
        canvas.SetTransform(glm::mat3x2(glm::vec2(world[0]), glm::vec2(world[1]), glm::vec2(world[3])));
        canvas.SetAlpha(item.alpha * FadeAtEdge(box, item.clip));
        item.widget->Draw(canvas);
    }
    // Pops the last clip if one is still pushed.
    changeClip(screen);
    canvas.ResetTransform();
    canvas.SetAlpha(1);
}

}  // namespace engine
