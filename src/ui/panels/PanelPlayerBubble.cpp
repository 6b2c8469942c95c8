#include "ui/panels/PanelPlayerBubble.h"

#include <glm/geometric.hpp>

#include "engine/widgets/Layout.h"
#include "ui/PopupManager.h"

LAYOUT_CLASS(PanelPlayerBubble);
LAYOUT_CLASS(PanelPlayerBubbleObject);

void PanelPlayerBubbleObject::SetupButton(const std::string& name, Callback<> callback) {
    labelButton->SetText(name);
    if (callback) callbackButton = std::move(callback);
}

void PanelPlayerBubbleObject::OnButtonPressed() {
    Ref<PanelPlayerBubble> bubble = Object().GetInParents<PanelPlayerBubble>();
    callbackButton();
    if (bubble) bubble->OnButton_Close();
}

void PanelPlayerBubble::InitializePanel() {
    for (int i = 0; i < NUM_BUTTONS; ++i) {
        auto* button = Layout::Create<PanelPlayerBubbleObject>("03_UI_Assets/Prefabs/PanelPlayerBubbleObject",
                                                               objButtonPool.Get());
        if (!button) break;
        button->Object().SetActive(false);
        _buttons.push_back(button);
    }
    objButtonPool->SetActive(false);
    activeLength = int(_buttons.size());
    ResizeButtonGrid();
    PopupManager::OnPopupEnableEvent.Add(this, &PanelPlayerBubble::OnButton_Close);
}

void PanelPlayerBubble::DestroyPanel() { PopupManager::OnPopupEnableEvent.RemoveAll(this); }

void PanelPlayerBubble::ShowPlayerBubble(SceneObject* attachTransform,
                                         const std::vector<PlayerBubbleButtons>& buttons) {
    DisableButtons();
    StopAllRoutines();
    activeLength = int(std::min(buttons.size(), _buttons.size()));
    for (std::size_t i = 0; i < std::size_t(activeLength); ++i) {
        SceneObject& button = _buttons[i]->Object();
        button.SetParent(&gridButtons->Object(), Keep::Local);
        button.SetActive(true);
        _buttons[i]->SetupButton(buttons[i].buttonName, buttons[i].onButtonPressed);
    }
    widgetBubble->SetPlace(glm::vec2(transform().ToLocal(attachTransform->transform.Position())));
    ResizeButtonGrid();
    Enable(false);
    parentTransform = attachTransform;
    RestartRoutine("DelayedFollow", DelayedFollow());
}

void PanelPlayerBubble::ResizeButtonGrid() {
    float height = float(activeLength * (BUTTON_HEIGHT + GRID_PADDING) - GRID_PADDING);
    widgetButtons->SetHeight(height);
    gridButtons->Reposition();
    glm::vec3 place = gridButtons->transform().LocalPosition();
    gridButtons->transform().SetLocalPosition({place.x, height / 2, place.z});
}

Routine PanelPlayerBubble::DelayedFollow() {
    while (parentTransform) {
        glm::vec3 way = parentTransform->transform.Position() - widgetBubble->transform().Position();
        if (glm::dot(way, way) > 0.0025f) break;
        co_await NextFrame();
    }
    OnButton_Close();
}

void PanelPlayerBubble::OnButton_Close() { Disable(true); }

void PanelPlayerBubble::DisableButtons() {
    for (auto& button : _buttons) {
        button->Object().SetActive(false);
        button->Object().SetParent(objButtonPool.Get(), Keep::Local);
    }
    activeLength = 0;
}

void PanelPlayerBubble::PrepareDisablePanel(bool) {
    DisableButtons();
    StopAllRoutines();
}
