#pragma once
#include "engine/widgets/Widgets.h"

// Touch areas that call a handler by its name on another object's views. Inside it UITouch::Sender() is the button;
// no such handler is no error. Without a target the button's own object is it.
class PanelInputButton : public engine::UIView {
public:
    Ref<SceneObject> inputTarget;
    VALUE(std::string, inputFunction);
    VALUE(std::string, inputSFX, "Button");

    virtual void OnClick();
    virtual void OnPress(bool) {}
    virtual void OnDrag(glm::vec2) {}
    virtual void Send();

    void Created() override;

protected:
    void Forward(const std::string& function);
};

// Grows while it is pressed.
class PanelInputButtonScale : public PanelInputButton {
public:
    Ref<SceneObject> scaleTarget;
    VALUE(float, scaleTime, 0.1f);
    VALUE(glm::vec3, scale, 1.1f, 1.1f, 1.1f);
    VALUE(bool, dragCancel, false);

    void OnPress(bool press) override;
    void OnDrag(glm::vec2 movement) override;
    void ShowScaleCTA();  // one pulse, to draw the eye

    void Created() override;

private:
    Routine PulseOnce();
    glm::vec3 scaleInit{1, 1, 1};
    bool scaleActive = false, bEnable = true;
};

// Tells a sideways swipe too, once a press.
class PanelInputButtonSwipe : public PanelInputButtonScale {
public:
    VALUE(std::string, swipeFunction);
    VALUE(float, swipeThreshold, 250);

    void OnPress(bool press) override;
    void OnDrag(glm::vec2 movement) override;
    virtual void SendSwipe(int dir);

private:
    bool swipeActive = false;
    float swipeDist = 0;
    int lastSwipe = 0;
};

// One handler when a finger comes down and another when it lifts.
class PanelInputButtonPress : public engine::UIView {
public:
    Ref<SceneObject> inputTarget;
    VALUE(std::string, inputFunction);
    VALUE(std::string, inputFunctionRelease);

    virtual void OnPress(bool press);
    virtual void Send(bool press);

    void Created() override;

protected:
    void Forward(const std::string& function);
};

class PanelInputButtonDrag : public PanelInputButtonPress {
public:
    VALUE(std::string, inputFunctionDrag);

    void Created() override;

private:
    glm::vec2 lastMovement{0, 0};
};

// Over two nested scroll views: the first move decides which of them goes on.
class PanelInputScrollMulti : public engine::UIView {
public:
    Ref<UIScrollView> scrollViewHorizontal, scrollViewVertical;

    void Created() override;
    void Disabled() override;

private:
    void Press(bool down);
    void Drag(glm::vec2 movement);
    Ref<UIScrollView> mScroll;
    bool mPressed = false;
};
