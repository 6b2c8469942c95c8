#pragma once
#include <deque>
#include <string>
#include <vector>

#include "engine/widgets/LayoutFile.h"
#include "engine/widgets/UIView.h"

namespace engine {

class LayoutBuilder {
public:
    LayoutBuilder(std::vector<LayoutFault>& faults, bool preview) : faults_(faults), preview_(preview) {}

    // Returns an inactive object, so that nothing runs before everything is connected.
    SceneObject* Build(const LayoutNode& node, SceneObject* parent);
    void Refresh(const LayoutNode& node, SceneObject& object);

private:
    // `samples` looks like "a|b|c"; `index` is the number of the element in its list.
    std::string PreviewText(const std::string& samples, int index) const;
    struct Scope {  // the nodes that can be connected to the members of one view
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
    int fillIndex_ = 0;  // while a preview fills a list with sample items: the number of the current one
};

void AddPlainContent(const UIView& view, std::string_view resource, LayoutNode& root);

}  // namespace engine
