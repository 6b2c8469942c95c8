#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "engine/widgets/UIView.h"

namespace engine {

class UICollider;

// What layouts do with the values of a view, without its code: widgets that show and change one (keeps=), nodes that
// are there while it has a certain text (shows=), and keys that press a button (key=).
class ViewWires : public Component {
public:
    static ViewWires& Of(UIView& view) { return *view.Object().GetOrAdd<ViewWires>(); }
    // False when the node has nothing that could show a value.
    bool Keep(UIView& view, const std::string& value, SceneObject& node);
    void Show(UIView& view, const std::string& value, const std::string& texts, SceneObject& node);  // "A|B": either
    void Press(Key key, UICollider& button) { keys_.push_back({key, &button}); }

    void LateUpdate() override;

private:
    struct Wire {
        UIView& view;  // on the same object
        std::string value;
        Ref<SceneObject> node;
        std::function<void(const std::string& text)> show;
        std::optional<std::string> shown;
    };
    struct Shortcut {
        Key key;
        Ref<UICollider> button;
    };
    std::vector<Wire> wires_;
    std::vector<Shortcut> keys_;
};

}  // namespace engine
