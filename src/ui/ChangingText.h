#pragma once
#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class UILabel;
}

// Keeps a label's text up to date while it is visible, for texts such as "5m ago".
class ChangingText : public Component {
public:
    static void Show(engine::UILabel& label, std::function<std::string()> text);

private:
    void Enabled() override;
    Routine KeepUp();

    std::function<std::string()> _text;
};
