#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

struct LayoutFault;

// Creates widgets from layout files, which docs/layouts.md describes. The resource
// "03_UI_Assets/Prefabs/Popup/PanelPopupOk" is the file ui/Popup/PanelPopupOk.ui.
class Layout {
public:
    // Without a file, makes a plain layout from the members of the class named like the resource, or else of
    // `plainClass`. Returns null if there is no such class. A null `parent` puts the layout on the screen.
    static SceneObject* Create(std::string_view resource, SceneObject* parent, std::string_view plainClass = {});
    // Returns the layout's view of type `T`, or null if it has none.
    template <class T>
    static T* Create(std::string_view resource, SceneObject* parent) {
        SceneObject* object = Create(resource, parent, ShortName(typeid(T)));
        T* view = object ? object->Get<T>() : nullptr;
        if (object && !view) Destroy(object);
        return view;
    }

    template <class T, class Parent>
    static T& Make(Parent& parent) {
        SceneObject* holder;
        if constexpr (std::is_same_v<Parent, SceneObject>) holder = &parent;
        else holder = &parent.Object();
        return *Ref<T>(Create<T>(ShortName(typeid(T)), holder));
    }

    // Builds the layout and returns the errors in its file.
    static std::vector<LayoutFault> Check(std::string_view resource);
    // Lists what would trouble a player, such as text that is cut off. `isGame` ignores the size of touch areas and
    // what is out of sight. `counts` can restrict the check to some panel depths.
    static std::vector<std::string> Warnings(SceneObject& shown, bool isGame = false,
                                             const std::function<bool(int depth)>& counts = {});
    static std::vector<std::string> All();
    static std::vector<std::string> Shown();  // resources of all layouts that are active in the scene

    static void LookForSaved();

    static void SetPreview(bool preview);  // shows the sample texts and pictures of the layout files
    static std::string ShortName(const std::type_info& type);
};

}  // namespace engine

using engine::Layout;
