#pragma once
#include <deque>
#include <string>
#include <vector>

#include "engine/widgets/LayoutFile.h"
#include "engine/widgets/UIView.h"

namespace engine {

// Makes the objects of a layout and binds its views. For the sources of this folder.
class LayoutBuilder {
public:
    LayoutBuilder(std::vector<LayoutFault>& faults, bool preview) : faults_(faults), preview_(preview) {}

    // Inactive, so that nothing runs before all is bound.
    SceneObject* Build(const LayoutNode& node, SceneObject* parent);
    // Gives the values of a file that was saved again to what stands already.
    void Refresh(const LayoutNode& node, SceneObject& object);

private:
    std::string PreviewText(const std::string& samples, int index) const;  // "a|b|c": one for each of a list
    struct Scope {                                                         // the nodes that a view's fields may take
        UIView* view = nullptr;
        Scope* outer = nullptr;
        std::vector<std::pair<const LayoutNode*, SceneObject*>> nodes;
    };

    SceneObject* Make(const LayoutNode& node, SceneObject* parent, Scope& scope, int index);
    void AddWidget(const LayoutNode& node, SceneObject& object);
    void AddViews(const LayoutNode& node, SceneObject& object, Scope& own);
    void Apply(const LayoutNode& node, SceneObject& object, int index);
    void ApplyPlace(const LayoutNode& node, SceneObject& object);
    void ApplyWidget(const LayoutNode& node, SceneObject& object);
    void ApplyLabel(const LayoutNode& node, SceneObject& object, int index);
    void ApplyPicture(const LayoutNode& node, SceneObject& object, int index);
    void ApplyGroup(const LayoutNode& node, SceneObject& object);
    void ApplyBar(const LayoutNode& node, SceneObject& object);
    std::vector<LayoutNode> PartsOf(const LayoutNode& node);
    void JoinParts(const LayoutNode& node, SceneObject& object);
    void RefreshChildren(const std::vector<LayoutNode>& nodes, SceneObject& object);
    void Connect(const LayoutNode& node, SceneObject& object, Scope& scope);
    void Wire(const LayoutNode& node, SceneObject& object, Scope& scope);
    void AddTween(const LayoutNode& node, SceneObject& object);
    void BindFields(const LayoutNode& node, Scope& scope);
    void AddChildren(const LayoutNode& node, SceneObject& object, Scope& scope);

    float Number(const LayoutNode& node, std::string_view key, float fallback);
    int Depth(const LayoutNode& node);
    glm::vec2 Pair(const LayoutNode& node, std::string_view key, glm::vec2 fallback);
    template <class E>
    E Name(const LayoutNode& node, std::string_view key, E fallback);
    template <class E>
    E Way(const LayoutNode& node, E fallback);
    Color ColorOf(const LayoutNode& node, std::string_view key, const Color& fallback);
    void Fault(const LayoutNode& node, std::string text);

    std::deque<std::vector<LayoutNode>> parts_;
    std::vector<LayoutFault>& faults_;
    bool preview_;
    int fillIndex_ = 0;  // which of the nodes that only the preview shows
};

// The lines of a plain layout, from the lists of a class.
void AddPlainContent(const UIView& view, std::string_view resource, LayoutNode& root);

}  // namespace engine
