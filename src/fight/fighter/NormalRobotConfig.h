#pragma once
#include "fight/fighter/RobotConfig.h"

enum class eCharacterNames : int;

class NormalRobotConfig : public RobotConfig {
public:
    NormalRobotConfig(const Ptr<CharacterDetails>& RobInfo, eRobotType type);

    // Builds what is drawn of a robot. Null if nothing is drawn; the robot then fights without a body.
    using BodyBuilder = void (*)(RobotConfig& robot);
    static BodyBuilder buildBody;

    void LoadAnimations();
    bool LoadAnimationClip(CharacterState state, const std::string& path);
    void LoadSpecial(const StateInfo& info);  // also for another robot's special move
    void LoadUniqueReactions(const RobotConfig& OppRobotConfig);
    void LoadReaction(const ZELTDeckObject& special);

    void EnableAllRipOffBodyPart();
    void HideAllWeapons();
    void ShowHideWeapons(eWeaponBodyPart part, bool show);
    void ShowHideMoveSpecificWeaponForRobot(eCharacterNames robot, eZELTMoveType type);

private:
    void MergeDeck(const std::string& folder, const std::string& name);
    void IdentifyRobotPartsTransforms();
    void GetWeaponPointes();
    void LoadMove(const StateInfo& info);
};
