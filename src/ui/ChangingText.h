#pragma once
#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class UILabel;
}

// A label's text that changes by itself, as "5m ago": it goes on while it is shown. From then on the label is only set
// by this.
class ChangingText : public Component {
public:
    static void Show(engine::UILabel& label, std::function<std::string()> text);

private:
    void Enabled() override;
    Routine KeepUp();

    std::function<std::string()> _text;
};
