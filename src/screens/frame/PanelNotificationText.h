#pragma once
#include <functional>
#include <string>
#include <vector>

#include "ui/PanelBase.h"
#include "ui/events/PanelNotificationEvents.h"

struct NotificationText {
    std::string Text;
    ::Color Color;
    float Duration = 0;
    double since = 0;  // when the line was requested, in seconds of unscaled time
    std::function<bool()> isTrue;

    bool IsTrue() const { return !isTrue || isTrue(); }
};

// A short line of text that rises and fades.
class PanelNotificationTextObject : public engine::UIView {
public:
    void EnableText(const std::string& text, const Color& color, float duration);
    void DisableText();
    void Fold(bool isFolded);  // true folds the text into two lines of similar length, false undoes that
    bool Active() const { return _active; }
    bool Says(const std::string& text) const { return _active && labelText->Text() == text; }
    glm::vec2 BoxSize() const { return spriteBox->Size(); }

private:
    WIDGET(UILabel, labelText);
    WIDGET(UISprite, spriteBox);

    Routine DelayedEnableText(float duration);
    void ResetToBeginning();
    bool _active = false;
    float _widest = 0;
};

// Shows short lines of text, such as the reason why a button does nothing.
class PanelNotificationText : public PanelBase, public PanelNotificationTextEvents {
public:
    static Ref<PanelNotificationText> Instance;
    static void AttemptHideText();

private:
    WIDGET(SceneObject, objText);
    void InitializePanel() override;

    friend struct PanelNotificationTextEvents;
    void ShowText(NotificationText text);
    Routine ShowOnceStill(NotificationText text);
    void HideText();
    void ForgetSaid(double secondsAgo);
    struct Room {
        glm::vec2 at;
        float hidden;
    };
    Room FindRoom() const;
    void Place();

    Ref<PanelNotificationTextObject> textObject;
    int textActiveCount = 0;
    double textTime = -1, saidAt = 0;
    std::string coming;
    std::vector<NotificationText> pendingNotifications;
};
