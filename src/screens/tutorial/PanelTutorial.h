#pragma once
#include "screens/frame/TypingPanel.h"
#include "ui/events/PanelTutorialEvents.h"

// The host's text box over the menu, the hand that points, and the widget that is lifted above the darkness.
class PanelTutorial : public TypingPanel, public PanelTutorialEvents {
public:
    static constexpr float ALPHA_DARKEN = 0.1f;  // what he speaks of stays well to be seen

private:
    WIDGET(UISprite, spriteBackground);
    WIDGET(SceneObject, objSkip);   // takes every touch
    WIDGET(SceneObject, objCover);  // while the page may be touched: what lies under the box may not
    WIDGET(UIWidget, objText);
    WIDGET(UISprite, spriteBanner);
    WIDGET(UILabel, labelTutorial);
    WIDGET(UISprite, spriteCharacter);
    WIDGET(UIWidget, widgetHighlight);
    WIDGET(UIPanel, objInput);  // above the lifted widget
    WIDGET(UISprite, animInput);

    HANDLER(OnButton_Later);
    UILabel& Spoken() override { return *labelTutorial; }
    void AnswerTouch() override;
    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void OnTutorialEnable(bool enable, bool raised, bool instant);
    void OnTutorialHeight(float place, float height);
    void SetBlocks(bool blocks);
    void SetBoxHeight(float height);
    void OnTutorialInput(const std::string& anim, glm::vec3 pos, bool local);
    void OnTutorialWidget(SceneObject* obj, bool set, bool highlight);
    void OnTutorialHide(bool hide, bool darken, bool instant);
    void OnTutorialText(const std::vector<std::string>& text, bool block, TutorialTextCallback callback);
    void OnTutorialTextType(eTutorialTextType type);

    Routine DelayedUpdateTutorial(std::vector<std::string> text, bool block);

    TutorialTextCallback _callback;
    bool bannerMenu = false;                // made in the menu
    bool isHidden_ = false;                 // the box, not the hand
    float bannerOffset = 0, boxHeight = 0;  // as drawn
    glm::vec3 posTextOn{0}, posTextOff{0, -2048, 0};
    // There may be several, as a case and its button: each finds back to its own place.
    struct Lifted {
        Ref<SceneObject> widget, parent;  // where it belongs
        glm::vec3 place;
    };
    void PutBack(const Lifted& lifted);
    std::vector<Lifted> lifted_;
};
