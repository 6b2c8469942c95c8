#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "engine/widgets/UIView.h"

namespace engine {

class UICollider;

// Connects the values of a view with its widgets, as the layout says. `keeps=`: the widget shows the value and can
// change it. `shows=`: the node is only visible while the value has a certain text. `key=`: a key presses the button.
class ViewWires : public Component {
public:
    static ViewWires& Of(UIView& view) { return *view.Object().GetOrAdd<ViewWires>(); }
    // Returns false if the node can't show a value.
    bool Keep(UIView& view, const std::string& value, SceneObject& node);
    // Shows the node only while the value has one of these `texts`, such as "A|B".
    void Show(UIView& view, const std::string& value, const std::string& texts, SceneObject& node);
    void Press(Key key, UICollider& button) { keys_.push_back({key, &button}); }

    void LateUpdate() override;

private:
    struct Wire {
        UIView& view;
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
