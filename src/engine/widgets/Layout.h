#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

class UIView;
struct LayoutFault;

// Creates widgets from layout files. Each line is a node, indentation makes it a child, and later lines are drawn on
// top. docs/layouts.md describes the format. The resource "03_UI_Assets/Prefabs/Popup/PanelPopupOk" is the file
// ui/Popup/PanelPopupOk.ui.
//
// If there is no file, a plain layout is made from the widgets and handlers that the class declares, so that every
// screen can be opened and used. The first errors in a file are logged with their lines, and those parts are left out.
class Layout {
public:
    // Creates the layout below `parent`, or on the screen if that is null. Without a file, makes a plain layout for the
    // class named like the resource, or else for `plainClass`. Returns null if there is no such class.
    static SceneObject* Create(std::string_view resource, SceneObject* parent, std::string_view plainClass = {});
    // Creates the layout and returns its view of type `T`, or null if it has none.
    template <class T>
    static T* Create(std::string_view resource, SceneObject* parent) {
        SceneObject* object = Create(resource, parent, ShortName(typeid(T)));
        T* view = object ? object->Get<T>() : nullptr;
        if (object && !view) Destroy(object);
        return view;
    }

    // Creates a part of a screen, from the layout named like the class `T`. `parent` is an object or a component.
    template <class T, class Parent>
    static T& Make(Parent& parent) {
        SceneObject* holder;
        if constexpr (std::is_same_v<Parent, SceneObject>) holder = &parent;
        else holder = &parent.Object();
        return *Ref<T>(Create<T>(ShortName(typeid(T)), holder));
    }

    // Builds the layout and returns the errors in its file.
    static std::vector<LayoutFault> Check(std::string_view resource);
    // Lists what would trouble a player, such as text that is cut off or too small, and touch areas that are smaller
    // than 64 units, overlap or lie off the screen. With `isGame`, ignores the size of touch areas, and widgets that
    // are out of sight, because they may only wait there. `counts` can restrict the check to some panel depths.
    static std::vector<std::string> Warnings(SceneObject& shown, bool isGame = false,
                                             const std::function<bool(int depth)>& counts = {});
    static std::vector<std::string> All();    // all resources that have a layout file
    static std::vector<std::string> Shown();  // resources of all layouts that are active in the scene

    // Updates the screen when a layout or theme file has been saved. The window calls this now and then.
    static void LookForSaved();

    static void SetPreview(bool preview);  // for tools: shows the sample texts and pictures of the layout files
    static std::string ShortName(const std::type_info& type);  // name of a class
};

}  // namespace engine

using engine::Layout;
