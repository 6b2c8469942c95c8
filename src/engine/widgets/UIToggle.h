#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// In a group, at most one toggle is on.
class UIToggle : public Component {
public:
    Event<bool> OnChange;

    int group = 0;  // 0 means no group
    bool IsOn() const { return on_; }
    void SetOn(bool on, bool notify = true);
    void SetMark(Ref<UIWidget> mark);

    void Created() override;

private:
    bool on_ = false;
    Ref<UIWidget> mark_;
};

}  // namespace engine

using engine::UIToggle;
