#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

class UIView;
struct LayoutFault;

// Makes widgets from layout files: one line a node, indentation nests, later lines draw on top. docs/layouts.md has the
// whole format. The resource "03_UI_Assets/Prefabs/Popup/PanelPopupOk" is the file ui/Popup/PanelPopupOk.ui.
//
// Where no file exists, a plain layout is built from the lists of the class, so that every screen opens and can be
// pressed. Where a file has faults, each is logged with its line and left out.
class Layout {
public:
    // The new object, filled and bound, below the parent (none: the screen). Without a file, `plainClass` or the class
    // named like the resource gives the plain layout; null when there is none either.
    static SceneObject* Create(std::string_view resource, SceneObject* parent, std::string_view plainClass = {});
    // The same, for the view of that type on the object; null when it has none.
    template <class T>
    static T* Create(std::string_view resource, SceneObject* parent) {
        SceneObject* object = Create(resource, parent, ShortName(typeid(T)));
        T* view = object ? object->Get<T>() : nullptr;
        if (object && !view) Destroy(object);
        return view;
    }

    // A part of a screen, from the layout of its class's name, below the parent: an object or a component's.
    template <class T, class Parent>
    static T& Make(Parent& parent) {
        SceneObject* holder;
        if constexpr (std::is_same_v<Parent, SceneObject>) holder = &parent;
        else holder = &parent.Object();
        return *Ref<T>(Create<T>(ShortName(typeid(T)), holder));
    }

    static std::vector<LayoutFault> Check(std::string_view resource);  // builds it, and tells what is wrong
    // What a player would stumble over: text that is cut or too small, touch areas under 64 units, over one another or
    // off the screen. In the running game what is out of sight only waits there, and what comes and goes in front of
    // the others can be looked at by itself.
    static std::vector<std::string> Warnings(SceneObject& shown, bool isGame = false,
                                             const std::function<bool(int depth)>& counts = {});
    static std::vector<std::string> All();    // the resources that have a file
    static std::vector<std::string> Shown();  // those made of which something is active in the scene

    // Layouts and themes whose files were saved since show their new form. For the window, now and then.
    static void LookForSaved();

    // Gives the text of a key, empty when there is none.
    static void SetTranslator(std::function<std::string(std::string_view key)> translate);
    // Gives the depth that a panel names ("depth=POPUP").
    static void SetDepths(std::function<std::optional<int>(std::string_view name)> depthOf);
    static std::optional<int> DepthOf(std::string_view name);
    // Shows the popup that a button names in place of a handler ("press=PanelPopupCredits").
    static void SetOpener(std::function<void(const std::string& popup)> open);
    static void Open(const std::string& popup);
    static std::string Translate(std::string_view key);  // the key itself where there is no text
    static bool HasText(std::string_view key);
    static void SetPreview(bool preview);                      // shows the samples that stand in the files
    static std::string ShortName(const std::type_info& type);  // of a class
};

}  // namespace engine

using engine::Layout;
