/*
 * Lets a layout find classes, members, handlers and values by name. The macros in a view's class
 * body fill fields_, handlers_ and values_ while the object is constructed, and names are then
 * looked up in them. Text for a value goes through SetValue to the Read for the member's type, and
 * ValueText turns the value back into text. The names are kept as string_views, so the characters
 * behind them must outlive the view.
 */
#include "engine/widgets/UIView.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/widgets/LineText.h"

namespace engine {
namespace {

std::map<std::string_view, UIView::Maker>& Classes() {
    // Created on first use, because LAYOUT_CLASS registers classes during static initialization,
    // whose order between source files isn't fixed.
    static auto* classes = new std::map<std::string_view, UIView::Maker>;
    return *classes;
}

template <int N>
bool ReadInto(float* numbers, std::string_view text) {
    int read = 0;
    return ReadNumbers(text, numbers, N, &read) && read >= N - (N == 3);  // the z coordinate may be missing
}

}  // namespace

void UIView::Register(std::string_view name, Maker maker) { Classes()[name] = maker; }

UIView::Maker UIView::FindClass(std::string_view name) {
    auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : found->second;
}

std::vector<std::string_view> UIView::ClassNames() {
    std::vector<std::string_view> names;
    for (auto& [name, maker] : Classes()) names.push_back(name);
    return names;
}

void UIView::Enter(Field field) {
    // Base members are constructed first, so a derived member of the same name arrives later and
    // takes the place of the base's entry.
    std::erase_if(fields_, [&](const Field& old) { return old.name == field.name; });
    fields_.push_back(field);
}

bool UIView::Handle(std::string_view name, std::function<void()> call) {
    std::erase_if(handlers_, [&](auto& old) { return old.first == name; });
    handlers_.emplace_back(name, std::move(call));
    // The result only serves to initialize the member that HANDLER declares.
    return true;
}

bool UIView::CanHear(const SceneObject& node) {
    // One view that refuses, on the node or above it, is enough to block the press.
    for (const SceneObject* at = &node; at; at = at->Parent())
        if (!std::ranges::all_of(at->GetAll<UIView>(), &UIView::HearsPresses)) return false;
    return true;
}

const std::function<void()>* UIView::FindHandler(std::string_view name) const {
    for (auto& [known, call] : handlers_)
        if (known == name) return &call;
    return nullptr;
}

std::vector<std::string_view> UIView::HandlerNames() const {
    std::vector<std::string_view> names;
    for (auto& handler : handlers_) names.push_back(handler.first);
    return names;
}

bool UIView::SetValue(std::string_view name, std::string_view text) {
    auto found = values_.find(name);
    // An unknown name gives false, just like text that can't be read.
    return found != values_.end() && found->second.set(found->second.at, text, *this);
}

std::string UIView::ValueText(std::string_view name) const {
    // Throws std::out_of_range for an unknown name, so ask HasValue first.
    const Value& value = values_.at(name);
    return value.text(value.at);
}
const std::vector<std::string>& UIView::ValueNames(std::string_view name) const { return values_.at(name).names(); }
std::string UIView::ValueAsText(float value) { return NumberText(value); }

bool UIView::Read(bool& to, std::string_view text, UIView&) {
    // Other text leaves the member unchanged.
    if (text != "true" && text != "false") return false;
    to = text == "true";
    return true;
}
bool UIView::Read(int& to, std::string_view text, UIView&) {
    auto value = ReadLong(text);
    if (value) to = int(*value);
    return bool(value);
}
bool UIView::Read(float& to, std::string_view text, UIView&) { return ReadNumbers(text, &to, 1); }
bool UIView::Read(std::string& to, std::string_view text, UIView&) {
    to = text;
    return true;
}
bool UIView::Read(Color& to, std::string_view text, UIView&) { return Color::Parse(text, to); }
bool UIView::Read(glm::vec2& to, std::string_view text, UIView&) { return ReadInto<2>(&to.x, text); }
bool UIView::Read(glm::vec3& to, std::string_view text, UIView&) { return ReadInto<3>(&to.x, text); }

}  // namespace engine
