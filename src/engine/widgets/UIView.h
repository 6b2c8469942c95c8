#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

// Base of classes whose members are filled by a layout. Each of these lines declares a member and registers it. The
// layout's nodes are connected to the members by name.
//   WIDGET(UILabel, labelTitle);                 a widget, another view, or SceneObject for a plain node
//   WIDGET(UISprite, spriteHero, OwnHolder);     the code moves or hides its parent, which must hold nothing else
//   WIDGET(UIProgressBar, barHealth, Optional);  may be missing in a layout
//   WIDGETS(UISprite, spriteStars);              a list: all nodes of this name, in order
//   HANDLER(OnButton_Details);                   for press=, change=, submit=, swipe=; UITouch::Sender() is the node
//   VALUE(float, alphaOn, 1);                    can be set in the layout: "set alphaOn=..."
// This also works with base classes. A member of the same name in a derived class replaces that of the base.
#define WIDGET(Type, name, ...) ::Ref<Type> name = this->Bind(name, #name __VA_OPT__(, Need::__VA_ARGS__))
#define WIDGETS(Type, name, ...) \
    std::vector<::Ref<Type>> name = this->BindAll(name, #name __VA_OPT__(, Need::__VA_ARGS__))
#define HANDLER(name)                                          \
    bool has_##name = this->Handle(#name, [this] { name(); }); \
    virtual void name()
#define VALUE(Type, name, ...) Type name = this->Keep(name, #name, Type{__VA_ARGS__})

// Registers the class under its name, so that layouts can use it. Write this in the class's source file.
#define LAYOUT_CLASS(Type)                                                                                        \
    [[maybe_unused]] static const bool known##Type =                                                              \
        (::engine::UIView::Register(#Type,                                                                        \
                                    [](::engine::SceneObject& o) -> ::engine::UIView* { return o.Add<Type>(); }), \
         true)

namespace engine {

class UIView : public Component {
public:
    enum class Need { Always, Optional, OwnHolder };
    struct Field {
        std::string_view name;
        void* at;
        Need need;
        bool list;
        const std::type_info* type;
        bool (*set)(void* at, SceneObject& node);  // false if the node lacks the component that the member needs
        void (*clear)(void* at);
    };
    struct Value {
        void* at;
        bool (*set)(void* at, std::string_view text, UIView& view);
        std::string (*text)(const void* at);
        const std::vector<std::string>& (*names)();
    };
    using Maker = UIView* (*)(SceneObject&);

    UIView() = default;
    UIView(const UIView&) = delete;  // a copy would have a list of members that points into this object

    virtual void Bound() {}  // called when the layout has filled the members, before the object is shown
    // False if this view and everything in it ignores presses at the moment.
    virtual bool HearsPresses() const { return true; }
    static bool CanHear(const SceneObject& node);

    const std::vector<Field>& Fields() const { return fields_; }
    const std::function<void()>* FindHandler(std::string_view name) const;
    std::vector<std::string_view> HandlerNames() const;  // in order of declaration
    bool SetValue(std::string_view name, std::string_view text);
    bool HasValue(std::string_view name) const { return values_.contains(name); }
    std::string ValueText(std::string_view name) const;  // in the form that `SetValue` reads
    // The names of an enumeration's members, if the value is one of them. Empty for other types.
    const std::vector<std::string>& ValueNames(std::string_view name) const;

    static void Register(std::string_view name, Maker maker);
    static Maker FindClass(std::string_view name);
    static std::vector<std::string_view> ClassNames();

protected:
    template <class T>
    Ref<T> Bind(Ref<T>& at, std::string_view name, Need need = Need::Always) {
        Enter({name, &at, need, false, &typeid(T),
               [](void* to, SceneObject& node) {
                   T* found = Part<T>(node);
                   if (found) *static_cast<Ref<T>*>(to) = found;
                   return found != nullptr;
               },
               [](void* to) { *static_cast<Ref<T>*>(to) = nullptr; }});
        return {};
    }
    template <class T>
    std::vector<Ref<T>> BindAll(std::vector<Ref<T>>& at, std::string_view name, Need need = Need::Always) {
        Enter({name, &at, need, true, &typeid(T),
               [](void* to, SceneObject& node) {
                   T* found = Part<T>(node);
                   if (found) static_cast<std::vector<Ref<T>>*>(to)->push_back(found);
                   return found != nullptr;
               },
               [](void* to) { static_cast<std::vector<Ref<T>>*>(to)->clear(); }});
        return {};
    }
    bool Handle(std::string_view name, std::function<void()> call);
    template <class T>
    T Keep(T& at, std::string_view name, T initial) {
        Value value{
            &at, [](void* to, std::string_view text, UIView& view) { return Read(*static_cast<T*>(to), text, view); },
            [](const void* from) { return ValueAsText(*static_cast<const T*>(from)); }, &NamesOfValue<T>};
        values_.insert_or_assign(name, value);
        return initial;
    }

private:
    template <class T>
    static T* Part(SceneObject& node) {
        if constexpr (std::is_same_v<T, SceneObject>) return &node;
        else return node.Get<T>();
    }
    void Enter(Field field);

    static bool Read(bool& to, std::string_view text, UIView&);
    static bool Read(int& to, std::string_view text, UIView&);
    static bool Read(float& to, std::string_view text, UIView&);
    static bool Read(std::string& to, std::string_view text, UIView&);
    static bool Read(Color& to, std::string_view text, UIView&);
    static bool Read(glm::vec2& to, std::string_view text, UIView&);
    static bool Read(glm::vec3& to, std::string_view text, UIView&);
    template <NamedEnum E>
    static bool Read(E& to, std::string_view text, UIView&) {
        auto* member = EnumTableOf(E{}).Find(text);
        if (member) to = E(member->value);
        return member;
    }
    // Reads "^", which means the nearest component of this type on an object around `view`.
    template <class T>
    static bool Read(Ref<T>& to, std::string_view text, UIView& view) {
        if (text != "^") return false;
        SceneObject* parent = view.Object().Parent();
        to = parent ? parent->GetInParents<T>() : nullptr;
        return bool(to);
    }
    template <class T>
    static bool Read(std::vector<T>& to, std::string_view text, UIView& view) {  // elements are separated by semicolons
        to.clear();
        while (!text.empty()) {
            std::size_t end = std::min(text.find(';'), text.size());
            T item{};
            if (!Read(item, text.substr(0, end), view)) return false;
            to.push_back(std::move(item));
            text.remove_prefix(std::min(end + 1, text.size()));
        }
        return true;
    }

    template <class T>
    static const std::vector<std::string>& NamesOfValue() {
        static const std::vector<std::string> names = [] {
            std::vector<std::string> list;
            if constexpr (NamedEnum<T>)
                for (T member : EnumValues<T>()) list.emplace_back(NameOf(member));
            return list;
        }();
        return names;
    }
    static std::string ValueAsText(bool value) { return value ? "true" : "false"; }
    static std::string ValueAsText(int value) { return std::to_string(value); }
    static std::string ValueAsText(float value);
    static std::string ValueAsText(const std::string& value) { return value; }
    template <NamedEnum E>
    static std::string ValueAsText(const E& value) {
        return std::string(NameOf(value));
    }
    template <class T>
    static std::string ValueAsText(const T&) {  // other types can't be shown by a layout
        return "";
    }

    std::vector<Field> fields_;
    std::vector<std::pair<std::string_view, std::function<void()>>> handlers_;
    std::map<std::string_view, Value> values_;
};

}  // namespace engine

using engine::UIView;
