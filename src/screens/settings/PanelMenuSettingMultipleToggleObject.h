#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/Widgets.h"

// A row of options of which one holds. A press only tells; whoever listens selects it when it holds.
class PanelMenuSettingMultipleToggleObject : public engine::UIView {
public:
    Event<int /*index*/> OnSelect;
    void SetActiveIndex(int index);  // one outside the row marks none
    void ShowOption(std::size_t index, bool isThere) { objOptions[index]->SetActive(isThere); }

    HANDLER(OnButtonSelect);
    void Bound() override { SetActiveIndex(defaultIDX); }

protected:
    WIDGETS(SceneObject, objOptions);
    WIDGETS(SceneObject, objMarks);
    VALUE(int, defaultIDX, 0);

private:
    int activeIdx = -1;
};
