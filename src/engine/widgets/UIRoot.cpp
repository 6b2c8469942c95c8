#include "engine/widgets/UIRoot.h"

#include "engine/input/Input.h"
#include "engine/render/Canvas.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/InputFocus.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIAlone.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIPin.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {

Event<> UIRoot::OnResize;

namespace {

Ref<UIRoot> root;
int pixelWidth = 1920, pixelHeight = 1080;

struct Walk {
    std::vector<UIRoot::Item>* items;
    bool withTransparent;

    void Visit(SceneObject& object, UIRoot::Item above) {
        if (!object.IsActive()) return;
        UIRoot::Item item = above;
        item.object = &object;
        item.widget = WidgetOn(object);
        auto* panel = item.widget && item.widget->IsPanel() ? static_cast<UIPanel*>(item.widget) : nullptr;
        if (item.widget) item.alpha *= item.widget->Alpha();
        if (item.alpha <= 0.002f && !withTransparent) return;
        if (panel && panel->Depth()) item.depth = *panel->Depth();
        if (panel && panel->IsClipping()) item.clip = item.clip.Cut(BoxIn(panel->ClipRect(), object.transform.World()));
        if (panel && item.clip.IsEmpty()) return;
        if (item.widget || withTransparent) items->push_back(item);
        for (std::size_t i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), item);
    }
};

// Cancels touches when the window loses its focus, so that they don't end as clicks.
struct FocusWatch : Component {
    void Focused(bool focused) override {
        if (!focused) UITouch::CancelAll();
    }
};

struct PointWatch : Component {
    void Update() override {
        constexpr double Rest = 0.35;
        if (Input::Pointer() != place) place = Input::Pointer(), since = Time::Unscaled(), told = false;
        if (!Input::Fingers().empty()) told = true;  // a press needs no `OnPointed`
        if (told || since < 0 || Time::Unscaled() < since + Rest) return;
        told = true;
        if (UICollider* under = UITouch::Pointed(place)) under->OnPointed();
    }
    glm::vec2 place{0, 0};
    double since = -1;  // negative until the mouse has moved for the first time
    bool told = false;
};

// Keys that leave a text field. It has a single line, and a gamepad can't type.
bool LeadsOut(Key key) {
    static constexpr Key ways[] = {Key::Up, Key::Down, Key::PadUp, Key::PadDown, Key::PadLeft, Key::PadRight};
    return std::ranges::count(ways, key) > 0;
}

struct LetterWatch : Component {
    void LateUpdate() override { UILabel::GrowAlike(); }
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
    Object().Add<FocusWatch>();
    Object().Add<PointWatch>();
    Object().Add<LetterWatch>();
    Window::OnResize.Add(this, [](int width, int height) { SetScreen(width, height); });
    Window::OnDraw.Add(this, &UIRoot::DrawAll);
    Window::OnDraw.Add(this, [](Canvas&) {  // updates the screen when a layout file is saved
        static double next = 0;
        if (Time::Wall() < next) return;
        next = Time::Wall() + 1;
        Layout::LookForSaved();
    });
    Input::OnFinger.Add(this, [](const Finger& finger) {
        if (finger.phase == FingerPhase::Began) UITouch::Down(finger.id, finger.position);
        else if (finger.phase == FingerPhase::Ended) UITouch::Up(finger.id, finger.position);
        else UITouch::Move(finger.id, finger.position);
    });
    Input::OnWheel.Add(this, [](float notches) {
        UICollider* under = UITouch::Find(Input::Pointer());
        if (auto* view = under ? under->Object().GetInParents<UIScrollView>() : nullptr) view->Scroll(notches);
    });
    Input::OnText.Add(this, [](const std::string& text) {
        if (UIInput* input = UIInput::Selected()) input->Type(text);
    });
    Input::OnKey.Add(this, [](Key key, bool down) {
        if (down && InputFocus::Give(key)) return;
        UIInput* input = down ? UIInput::Selected() : nullptr;
        if (input && key == Key::Backspace) input->Erase();
        if (input && key == Key::Return) input->Submit();
        if (input && (LeadsOut(key) || (key == Key::Tab && !InputFocus::SelectNext(*input)))) InputFocus::Leave(*input);
        if (!input || !Input::IsHeld(Key::Control)) return;
        if (key == Key::V) input->Type(Window::CopiedText());
        if (key == Key::C && !input->password) Window::CopyText(input->Text());
    });
}

glm::vec2 UIRoot::Screen() { return {std::round(1080.0f * float(pixelWidth) / float(pixelHeight)), 1080}; }
float UIRoot::PixelsPerUnit() { return float(pixelHeight) / 1080; }

void UIRoot::SetScreen(int width, int height) {
    if (width <= 0 || height <= 0 || (width == pixelWidth && height == pixelHeight)) return;
    pixelWidth = width, pixelHeight = height;
    Get().SetSize(Screen());
    UIPin::ResolveBelow(Get().Object());
    OnResize();
}

glm::vec2 UIRoot::ToPixels(glm::vec2 point) {
    return {point.x * PixelsPerUnit() + float(pixelWidth) / 2, float(pixelHeight) / 2 - point.y * PixelsPerUnit()};
}

std::vector<UIRoot::Item> UIRoot::Visible(bool withTransparent) const {
    std::vector<Item> items;
    items.reserve(lastCount_ + 64);
    glm::vec2 half = Screen() / 2.0f;
    Walk{&items, withTransparent}.Visit(Object(), {0, nullptr, nullptr, 1, {-half.x, -half.y, half.x, half.y}});
    lastCount_ = items.size();
    if (!std::is_sorted(items.begin(), items.end(), [](auto& a, auto& b) { return a.depth < b.depth; }))
        std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a.depth < b.depth; });
    if (const SceneObject* panel = UIAlone::Panel()) {
        auto alone = std::find_if(items.begin(), items.end(), [=](auto& item) { return item.object == panel; });
        if (alone != items.end() && alone->alpha > 0.99f) items.erase(items.begin(), alone);
    }
    return items;
}

// The opacity of a text at the edge of a list. Texts that would be cut off fade out instead.
static float FadeAtEdge(const UIRect& box, const UIRect& window) {
    constexpr float Line = 100;  // higher widgets are pictures or cards, which don't fade
    if (box.Height() <= 0 || box.Height() > Line) return 1;
    const float seen = std::min(box.top, window.top) - std::max(box.bottom, window.bottom);
    const float share = std::clamp(seen / box.Height(), 0.0f, 1.0f);
    return share * share;
}

void UIRoot::DrawAll(Canvas& canvas) {
    glm::vec2 half = Screen() / 2.0f;
    UIRect screen{-half.x, -half.y, half.x, half.y}, clip = screen;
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
        canvas.SetTransform(glm::mat3x2(glm::vec2(world[0]), glm::vec2(world[1]), glm::vec2(world[3])));
        canvas.SetAlpha(item.alpha * FadeAtEdge(box, item.clip));
        item.widget->Draw(canvas);
    }
    changeClip(screen);
    canvas.ResetTransform();
    canvas.SetAlpha(1);
}

}  // namespace engine
