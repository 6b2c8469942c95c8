#pragma once
#include "core/CharacterTypes.h"
#include "core/SynergyTypes.h"
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
struct SynergyConfig;
struct SynergyData;
enum class eGameMode : int;

// The portrait of a robot that enables a synergy.
class PanelPopupSynergyCharacterObject : public engine::UIView {
public:
    void EnableCharacter(eCharacterNames id, bool active);
    void DisableCharacter();
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, spriteLocked);

    eCharacterNames _id = eCharacterNames::None;
};

class PanelPopupSynergyObject : public engine::UIView {
public:
    using Team = std::vector<Ptr<CharacterDetails>>;
    void EnableSynergy(const SynergyConfig& synergy, const CharacterDetails& details, const Team* team, eGameMode mode);
    eSynergyID ID() const { return _id; }
    bool Active() const { return _count > 0; }

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelDescription);
    WIDGET(UIGrid, gridCharacters);

    bool LoadCharacters(const std::vector<eCharacterNames>& ids, const Team* team, bool useActualChar);
    static std::string Description(const SynergyData& data, float value);

    int _count = 0;  // how many members of the team enable this synergy now
    eSynergyID _id = eSynergyID::None;
};

class PanelPopupSynergyTeamObject : public engine::UIView {
public:
    void InitSynergy(eSynergyID id) { _id = id; }
    void Add(int count, float value) { _count += count, _value += value; }
    void EnableSynergy();
    eSynergyID ID() const { return _id; }

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelDescription);

    eSynergyID _id = eSynergyID::None;
    int _count = 0;
    float _value = 0;  // effect of the synergy on the robot, in percent
};

// The synergies of a robot: those by which its team strengthens it now, and those that the robot itself has.
class PanelPopupSynergy : public PopUpBase {
public:
    using Team = PanelPopupSynergyObject::Team;
    void ShowPopup(const Ptr<CharacterDetails>& details);
    void ShowPopup(eGameMode mode, const Ptr<CharacterDetails>& details, const Team* team);

private:
    WIDGET(UILabel, labelSynergyTitle);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UITable, tableContent);
    WIDGET(SceneObject, objTeam);
    WIDGET(UILabel, labelTeamRatingBoost);
    WIDGET(UILabel, labelTeamNone);
    WIDGET(UIGrid, gridTeamSynergy);
    WIDGET(UIGrid, gridSynergy);
    WIDGET(UILabel, labelSynergyEmpty);

    void LoadTeamSynergies(eGameMode mode, const CharacterDetails& details, const Team& team);
    PanelPopupSynergyTeamObject* GetTeamObject(eSynergyID id);
    void LoadSynergies(eGameMode mode, const CharacterDetails& details, const Team* team);

    std::vector<Ref<PanelPopupSynergyTeamObject>> teamObjects;
};
