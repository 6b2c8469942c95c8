#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// A switch: a click turns it, its mark shows while it is on. Of several with one group at most one is on.
class UIToggle : public Component {
public:
    Event<bool> OnChange;

    int group = 0;  // 0: stands alone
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
