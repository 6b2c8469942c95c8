#pragma once
#include "engine/widgets/UIGrid.h"

namespace engine {

// Arranges its children in rows and columns. A column is as wide as its widest child, and a row as high as its highest.
class UITable : public Component {
public:
    int columns = 1;  // 0 puts everything in one row
    glm::vec2 padding{0, 0};
    Pivot pivot = Pivot::TopLeft;
    bool hideInactive = true;
    bool sortByName = false;

    std::vector<SceneObject*> Items() const;
    void Reposition();
    void RepositionLater() { due_ = true; }
    glm::vec2 Size() const { return size_; }

    void Start() override { Reposition(); }
    void LateUpdate() override;

private:
    glm::vec2 size_{0, 0};
    bool due_ = false;
};

}  // namespace engine

using engine::UITable;
