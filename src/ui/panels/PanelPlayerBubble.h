#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

class PanelPlayerBubbleObject : public engine::UIView {
public:
    void SetupButton(const std::string& name, Callback<> callback);  // without one it keeps the last

protected:
    WIDGET(UILabel, labelButton);
    HANDLER(OnButtonPressed);

private:
    Callback<> callbackButton;
};

// What can be done with a player, beside his entry in a list. It goes when the entry moves or a popup opens.
class PanelPlayerBubble : public PanelBase {
public:
    static constexpr int NUM_BUTTONS = 10, BUTTON_HEIGHT = 65, GRID_PADDING = 10;
    struct PlayerBubbleButtons {
        std::string buttonName;  // as it is shown
        Callback<> onButtonPressed;
    };

    void ShowPlayerBubble(SceneObject* attachTransform, const std::vector<PlayerBubbleButtons>& buttons);
    HANDLER(OnButton_Close);

protected:
    WIDGET(UIGrid, gridButtons);
    WIDGET(UIWidget, widgetBubble);
    WIDGET(UIWidget, widgetButtons);
    WIDGET(SceneObject, objArrow);
    WIDGET(SceneObject, objButtonPool);

    void InitializePanel() override;
    void DestroyPanel() override;
    void PrepareDisablePanel(bool instant) override;

private:
    void DisableButtons();
    void ResizeButtonGrid();
    Routine DelayedFollow();

    std::vector<Ref<PanelPlayerBubbleObject>> _buttons;
    int activeLength = 0;
    Ref<SceneObject> parentTransform;
};
