#include "tester/PaleTexts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/WidgetTable.h"
#include "engine/widgets/Widgets.h"
#include "tester/SeenPage.h"

namespace {

float Brightness(const Picture& picture, int x, int y) {
    auto light = [](std::uint8_t part) { return std::pow(float(part) / 255, 2.2f); };
    const std::uint8_t* at = picture.At(x, y);
    return 0.2126f * light(at[0]) + 0.7152f * light(at[1]) + 0.0722f * light(at[2]);
}

// The contrast between text and background, where the letters are strongest: how many times as bright the brighter one
// is.
float Contrast(const Picture& with, const Picture& without, const engine::UIRect& box) {
    glm::ivec2 from = glm::max(glm::ivec2(UIRoot::ToPixels({box.left, box.top})), glm::ivec2(0));
    glm::ivec2 to = glm::min(glm::ivec2(UIRoot::ToPixels({box.right, box.bottom})), {with.Width(), with.Height()});
    std::vector<float> changed;
    for (int y = from.y; y < to.y; ++y)
        for (int x = from.x; x < to.x; ++x) {
            float a = Brightness(with, x, y) + 0.05f, b = Brightness(without, x, y) + 0.05f;
            if (float ratio = std::max(a, b) / std::min(a, b); ratio > 1.05f) changed.push_back(ratio);
        }
    if (changed.empty()) return 1;
    auto strong = changed.begin() + std::ptrdiff_t(changed.size() * 9 / 10);
    std::ranges::nth_element(changed, strong);
    return *strong;
}

// Whether something is a touch area larger than half of the screen. Such areas cover everything behind them, or close a
// popup when they are touched.
bool IsCover(const UIRoot::Item& item) {
    auto* touch = item.object->Get<UICollider>();
    if (!touch) return false;
    engine::UIRect box = engine::BoxIn(touch->Area(), item.object->transform.World());
    glm::vec2 screen = UIRoot::Screen();
    return box.Width() * box.Height() > screen.x * screen.y / 2;
}

// The texts in front that can be read completely now, without those at places in `seen`. Adds their places to `seen`.
std::vector<UIRoot::Item> NewTexts(std::set<std::string>& seen) {
    std::vector<UIRoot::Item> texts;
    for (const UIRoot::Item& item : UIRoot::Get().Visible(true)) {
        // Passing news may cover some texts, so none are checked now.
        if (item.widget && item.alpha > 0.1f && SeenPage::IsPassing(item.depth)) return {};
        if (IsCover(item)) texts.clear();
        auto* label = dynamic_cast<UILabel*>(item.widget);
        if (!label || label->Text().empty() || item.alpha < 0.9f) continue;
        engine::UIRect box = label->RectIn(UIRoot::Get().Object()), shown = box.Cut(item.clip);
        bool isWhole = shown.Width() > 0.9f * box.Width() && shown.Height() > 0.9f * box.Height();
        auto* button = item.object->GetInParents<UIButton>();
        if (isWhole && (!button || button->IsEnabled())) texts.push_back(item);
    }
    std::erase_if(texts, [&](auto& text) {
        // All rows of a list count as one place, so the path loses its digits.
        std::string place = text.object->Path();
        std::erase_if(place, [](char letter) { return letter >= '0' && letter <= '9'; });
        return !seen.insert(place).second;
    });
    return texts;
}

Picture Draw() {
    engine::Window::DrawFrame();
    return engine::Window::Capture();
}

}  // namespace

std::vector<std::string> FindPaleTexts(std::set<std::string>& seen) {
    // `Least`: contrast that a text needs. `Sharp`: pixels per unit; in a smaller window all letters are pale.
    constexpr float Least = 2, Sharp = 0.5f;
    if (!engine::Window::IsOpen() || UIRoot::PixelsPerUnit() < Sharp) return {};
    std::vector<UIRoot::Item> items = NewTexts(seen);
    if (items.empty()) return {};
    const Picture with = Draw();
    std::vector<float> alphas;
    for (const UIRoot::Item& item : items) alphas.push_back(item.widget->Alpha()), item.widget->SetAlpha(0);
    const Picture without = Draw();
    std::vector<std::string> pale;
    for (std::size_t i = 0; i < items.size(); ++i) {
        auto& label = dynamic_cast<UILabel&>(*items[i].widget);
        label.SetAlpha(alphas[i]);
        if (Contrast(with, without, label.RectIn(UIRoot::Get().Object())) < Least)
            pale.push_back(fmt::format("{} is hard to read: {}", items[i].object->name, label.Text()));
    }
    return pale;
}
