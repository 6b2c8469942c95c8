#pragma once
#include <memory>

#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class AnimationEvents;
class BattleGaugeSystem;
class CharacterDetails;
class Contender;
class NormalRobotConfig;
class SpecialCamera;
class TagData;
class UserInputController;
class ZELTHealthManager;
class ZELTTagTeam;

class ZELTTagPlayer {
public:
    ZELTTagPlayer();
    ~ZELTTagPlayer();

    void PreInitialiaze(const Ptr<Contender>& contender);  // builds the robot; set m_isPlayer before
    void SetCapsuleSize();
    void LoadUniqueReactions(const ZELTTagTeam& oppTeam);
    void Clear();
    void SetPlayerObjectState(bool a_active);

    const Ptr<CharacterDetails>& GetCharacterDetails() const { return m_charDetail; }
    AnimationController* ControlScript() const { return m_controlScript.Get(); }
    UserInputController* InputContoller() const { return m_inputContoller.Get(); }
    SpecialCamera* SpCamera() const { return m_objPlayerSPCam.Get(); }
    AnimationEvents* GetAnimationEventsScript() const { return m_aniamtinEventScript.Get(); }
    SceneObject* GetGameObject() const { return m_playerObject.Get(); }
    ZELTHealthManager* HealthMgr() const;
    BattleGaugeSystem* BattleGague() const;
    bool IsAlive() const;  // the robot has at least half a point of health

    bool m_isPlayer = false;
    int index = 0;  // the robot's place in its team, from 0
    Ptr<CharacterDetails> m_charDetail;
    Ptr<Contender> m_contender;
    std::unique_ptr<NormalRobotConfig> m_charInfo;
    Ref<SceneObject> m_playerObject;  // the torso; its parent holds the robot and its camera
    Ref<AnimationController> m_controlScript;
    Ref<AnimationEvents> m_aniamtinEventScript;
    Ref<UserInputController> m_inputContoller;  // only for the player's robots
    Ref<SceneObject> m_goPlayerSPCam;
    Ref<SpecialCamera> m_objPlayerSPCam;
    Ptr<TagData> tagData;  // only for robots that the AI plays

private:
    void BuildModel();
    void BuildFighter();
    void BuildSpecialCamera();
    void BindAI();
};
