#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelNotificationEvents.h"

class PanelNotification : public PanelBase, public PanelNotificationEvents {
public:
    static constexpr float WIDTH_DEFAULT = 440, HEIGHT_DEFAULT = 80;
    static Ref<PanelNotification> Instance;

    void ShowNotification();
    void CutShort(const std::string& tag);  // hides the message with this tag if it is visible now
    eNotificationType Shown() const { return typeContent; }
    // The visible message, or null.
    const NotificationMessage* Told() const { return activeDisplay ? &_shown : nullptr; }

private:
    WIDGET(UIWidget, widgetContent);
    WIDGET(UICollider, touchBox);
    WIDGET(SceneObject, objDefault);
    WIDGET(UIPanel, panelWindow);
    WIDGET(UILabel, labelMessageDefault);
    WIDGET(SceneObject, objAchievement);
    WIDGET(UILabel, labelTitleAchievement);
    WIDGET(UILabel, labelMessageAchievement);
    WIDGET(SceneObject, objQuest);
    WIDGET(UILabel, labelTitleQuest);
    WIDGET(UILabel, labelProgressQuest);
    WIDGET(SceneObject, objAnnouncement);
    WIDGET(UILabel, labelMessageAnnouncement);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(SceneObject, objHero);

    HANDLER(OnButton_Open);

    void InitializePanel() override;
    void PrepareDisablePanel(bool instant) override;

    Routine DelayedShowNotification();
    // Whether a message that was hidden `left` seconds too early is shown again.
    bool ComesAgain(NotificationMessage& message, float left) const;
    Routine RunPast(float width, float duration);
    glm::vec3 ShapeBox(bool isAboutPlayer);
    float ToBottom() const;
    void SetMessage(const NotificationMessage& message);
    void SetPlain(const std::string& text);
    void SetAnnouncement(const NotificationMessage& message);
    void SetType(eNotificationType type);
    const Ref<SceneObject>& ContentOf(eNotificationType type) const;

    eNotificationType typeContent = eNotificationType::DEFAULT;
    bool activeDisplay = false, _isCutShort = false;
    NotificationMessage _shown;
    glm::vec3 posContentOn{0};
};
