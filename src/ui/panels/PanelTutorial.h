#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelTutorialEvents.h"

// The host's text box over the menu, the hand that points, and the widget that is lifted above the darkness.
class PanelTutorial : public PanelBase, public PanelTutorialEvents {
public:
    static constexpr int CHARS_PER_SECOND = 100;
    static constexpr float DELAY_PERIOD = 0.5f, DELAY_NEWLINE = 0.5f, ALPHA_DARKEN = 0.5f;

protected:
    WIDGET(UISprite, spriteBackground);
    WIDGET(SceneObject, objSkip);  // takes every touch
    WIDGET(UIWidget, objText);
    WIDGET(UILabel, labelTutorial);
    WIDGET(UILabel, labelContinue);
    WIDGET(UISprite, spriteCharacter);
    WIDGET(UIWidget, widgetHighlight);
    WIDGET(UIPanel, objInput);  // above the lifted widget
    WIDGET(UISprite, animInput);
    HANDLER(OnButton_Skip);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;
    void DestroyPanel() override;

private:
    void OnTutorialEnable(bool enable, bool raised, bool instant);
    void OnTutorialHeight(float height);
    void OnTutorialInput(const std::string& anim, glm::vec3 pos, bool local);
    void OnTutorialWidget(SceneObject* obj, bool set, bool highlight);
    void OnTutorialHide(bool hide, bool darken, bool instant);
    void OnTutorialText(const std::vector<std::string>& text, bool block, TutorialTextCallback callback);
    void OnTutorialTextType(eTutorialTextType type);

    void ResetText(const std::string& text);
    void FinishText();
    Routine DelayedUpdateTutorial(std::vector<std::string> text, bool block);
    Routine DelayedUpdateText(std::string key);
    Routine DelayedTextDelay();
    float PauseBehind(std::size_t letter) const;

    TutorialTextCallback _callback;
    std::u32string textFull;
    bool textActive = false, textSkip = false, textContinue = true;
    bool bannerMenu = false;  // made in the menu
    float bannerOffset = 0;
    glm::vec3 posTextOn{0}, posTextOff{0, -2048, 0};
    Ref<SceneObject> widgetParent;  // where the lifted widget belongs
    glm::vec3 widgetPos{0};
};
