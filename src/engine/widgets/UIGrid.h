#pragma once
#include <functional>

#include "engine/widgets/UIWidget.h"

namespace engine {

ENUM(Arrangement, Horizontal, Vertical, CellSnap)

// Lays its children out in cells, in their order.
class UIGrid : public Component {
public:
    Arrangement arrangement = Arrangement::Horizontal;  // rows of maxPerLine, or columns of as many
    int maxPerLine = 0;                                 // 0: one line
    float cellWidth = 100, cellHeight = 100;
    Pivot pivot = Pivot::TopLeft;  // which point of the whole lies at the grid's place
    bool hideInactive = false;     // inactive children take no cell
    bool sortByName = false;
    std::function<bool(SceneObject*, SceneObject*)> before;  // an order of its own; equal ones keep theirs

    std::vector<SceneObject*> Items() const;  // the children that take part, in order
    void Reposition();                        // now
    void RepositionLater() { due_ = true; }   // at this frame's end

    // For whatever lays children out: those that take part, and one's place.
    static std::vector<SceneObject*> Taking(const SceneObject& object, bool hideInactive, bool sortByName);
    static void PlaceAt(SceneObject& item, glm::vec2 place);

    void Start() override { Reposition(); }
    void LateUpdate() override;

private:
    bool due_ = false;
};

}  // namespace engine

using engine::Arrangement;
using engine::UIGrid;
