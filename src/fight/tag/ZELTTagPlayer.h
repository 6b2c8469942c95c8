#pragma once
#include <memory>

#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class AnimationEvents;
class BattleGaugeSystem;
class CharacterDetails;
class CollisionController;
class Contender;
class NormalRobotConfig;
class SpecialCamera;
class TagData;
class UserInputController;
class ZELTHealthManager;
class ZELTTagTeam;

// One robot of a team in the fight: its definition, its built model, and the parts on its torso object that fight. The
// fight scene owns the objects; this owns the configuration and the AI's tagging record.
class ZELTTagPlayer {
public:
    ZELTTagPlayer();
    ~ZELTTagPlayer();

    void PreInitialiaze(const Ptr<Contender>& contender);  // builds the robot; m_isPlayer is set before
    void SetCapsuleSize();
    void LoadUniqueReactions(const ZELTTagTeam& oppTeam);
    void Clear();
    void SetPlayerObjectState(bool a_active);  // shows or hides the robot with its camera rig

    const Ptr<CharacterDetails>& GetCharacterDetails() const { return m_charDetail; }
    AnimationController* ControlScript() const { return m_controlScript.Get(); }
    UserInputController* InputContoller() const { return m_inputContoller.Get(); }
    CollisionController* collisionController() const { return m_collisionController.Get(); }
    SpecialCamera* SpCamera() const { return m_objPlayerSPCam.Get(); }
    AnimationEvents* GetAnimationEventsScript() const { return m_aniamtinEventScript.Get(); }
    SceneObject* GetGameObject() const { return m_playerObject.Get(); }
    ZELTHealthManager* HealthMgr() const;
    BattleGaugeSystem* BattleGague() const;
    bool IsAlive() const;  // it has health and is not about to die

    bool m_isPlayer = false;
    int index = 0;  // in its team
    Ptr<CharacterDetails> m_charDetail;
    Ptr<Contender> m_contender;                     // the same robot in this fight
    std::unique_ptr<NormalRobotConfig> m_charInfo;  // the built model
    Ref<SceneObject> m_playerObject;                // the torso, whose parent is the holder
    Ref<AnimationController> m_controlScript;
    Ref<AnimationEvents> m_aniamtinEventScript;
    Ref<CollisionController> m_collisionController;
    Ref<UserInputController> m_inputContoller;  // the player's robots only
    Ref<SceneObject> m_goPlayerSPCam;
    Ref<SpecialCamera> m_objPlayerSPCam;
    Ptr<TagData> tagData;  // of robots that the AI plays

private:
    void BuildModel();
    void BuildFighter();
    void BuildSpecialCamera();
    void BindAI();
};
