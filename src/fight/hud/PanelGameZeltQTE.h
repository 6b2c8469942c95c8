#pragma once
#include "engine/widgets/Widgets.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"

class AnimationController;

// What the player must do in a quick-time event: tap or swipe during a special move, and at the end of a fight tap four
// bubbles on the beaten robot's body, each in its time. One missed still wins, without the rip-off.
class PanelGameZeltQTE : public PanelBase, public PanelGameZeltQTEEvents {
public:
    static constexpr int Bubbles = 4;

    void Update() override;

protected:
    WIDGET(SceneObject, QTESpecialTap);
    WIDGET(SceneObject, QTESpecialRight);
    WIDGET(SceneObject, QTESpecialUp);
    WIDGET(SceneObject, QTESpecialTapDefanece);
    WIDGET(SceneObject, QTESpecialRightDefanece);
    WIDGET(SceneObject, QTESpecialUpDefanece);
    WIDGET(SceneObject, QTERipOff);
    WIDGET(UISprite, m_objRipOffButton);         // the bubble
    WIDGET(UISprite, m_transRipOffScaleBubble);  // the ring that grows as its time runs out
    WIDGET(ParticleSpawnner, m_transBubblePopVFX);
    WIDGETS(SceneObject, objKey, Optional);  // the keys, shown on a desktop
    VALUE(float, m_fRipOffGlowQTEAzimuthAngle, 180);
    VALUE(float, m_fRipOffGlowQTEInclinationAngle, 0);
    VALUE(float, m_fGameCamSpecificRadius, 5);
    VALUE(float, m_fRipOffGlowQTELookAtHeight, 1.4f);
    VALUE(float, m_fGameCamTargetFoV, 20);
    VALUE(float, m_fRipOffBubblePopQTEInfoDuration, 0.6f);
    VALUE(float, bubbleDisplayDurationBase, 2);
    VALUE(float, m_fInterBubbleWaitTime, 0.35f);
    HANDLER(BubbleTapAction);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

private:
    enum class Phase { Idle, Reading, Bubble, Pause, Ending };
    void ShowQTE(const std::string& key, eQTEType type, eGestureEventTypes direction);
    void HidePrompts();
    void HideQTE(const std::string& key);
    void OnKey(int key);
    void OnStartRipOffQte();
    void StartRipOffBubblePopQTEvents();
    void TurnCamera(AnimationController& robot);
    void Zoom(float share);
    void ShowNextBubbleAtRandomPosition();
    void ChangeRipoffBubbleColor(const Color& color);
    void Fail();
    void GoBackToGameMode();
    void HandleBubblePopRipOffQTEFail();
    void EndRipOff();
    bool IsGuided() const;

    Phase phase = Phase::Idle;
    float clock = 0;  // real seconds of this phase, without pauses
    float bubbleSeconds = 2, m_fGameCamOrigFoV = 45, m_fGameCamOrigSpeed = 4.5f;
    int m_iCurrentBubbleCounter = 0;
    eQTEType m_qteType{};
    Ref<AnimationController> m_objPlayerAnimController;
    std::vector<Ref<SceneObject>> m_lstBodyPartsTransforms;
    int m_iBodyPart = 0;  // of them, where the bubble is
};
