#pragma once
#include "screens/frame/TypingPanel.h"
#include "ui/events/PanelTutorialEvents.h"

// The tutorial's layer over the screen: a dark shade, the host's text box, a hand that points, and widgets in front of
// the shade.
class PanelTutorial : public TypingPanel, public PanelTutorialEvents {
public:
    static constexpr float ALPHA_DARKEN = 0.1f;  // only slightly dark, so that the explained things stay visible

private:
    WIDGET(UISprite, spriteBackground);
    WIDGET(SceneObject, objSkip);   // catches every touch
    WIDGET(SceneObject, objCover);  // catches touches on the text box while the page below can be used
    WIDGET(UIWidget, objText);
    WIDGET(UISprite, spriteBanner);
    WIDGET(UILabel, labelTutorial);
    WIDGET(UISprite, spriteCharacter);
    WIDGET(UIWidget, widgetHighlight);
    WIDGET(UIPanel, objInput);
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
    bool bannerMenu = false;  // whether the tutorial runs in the menu, not in a fight
    bool isHidden_ = false;
    float bannerOffset = 0, boxHeight = 0;  // boxHeight: height of the text box in the layout
    glm::vec3 posTextOn{0}, posTextOff{0, -2048, 0};
    // A widget that the tutorial draws in front of its dark shade. Afterwards it returns to its old parent and
    // position.
    struct Lifted {
        Ref<SceneObject> widget, parent;
        glm::vec3 place;
    };
    void PutBack(const Lifted& lifted);
    std::vector<Lifted> lifted_;
};
