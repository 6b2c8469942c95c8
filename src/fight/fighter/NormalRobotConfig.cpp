#include "fight/fighter/NormalRobotConfig.h"

#include <array>

#include "core/CharacterTypes.h"
#include "engine/resources/Resources.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

namespace {
const std::string commonDecks = "07_ZELTCardCollection/CharacterConfigs/CommonMoveDecks/";
}

NormalRobotConfig::BodyBuilder NormalRobotConfig::buildBody = nullptr;

NormalRobotConfig::NormalRobotConfig(const Ptr<CharacterDetails>& RobInfo, eRobotType type) : RobotConfig(RobInfo) {
    MergeDeck(ZELTDeck::RobotsFolder, RobInfo->m_currentDeckKey);
    MergeDeck(commonDecks, RobInfo->m_commonDeckKey);
    if (auto common = Resources::Load<ZELTDeck>(commonDecks + RobInfo->m_commonDeckKey)) m_feel = common->m_feel;
    m_ePlayerType = type;
    Torso = SceneObject::New(Robot_Name);
    if (buildBody) buildBody(*this);
    IdentifyRobotPartsTransforms();
    GetWeaponPointes();
    HideAllWeapons();
    ShowHideMoveSpecificWeaponForRobot(RobInfo->m_eNames, eZELTMoveType::Action);
    LoadAnimations();
}

// Adds those moves of a deck that the robot doesn't have yet, because the moves that it has come from a more specific
// deck.
void NormalRobotConfig::MergeDeck(const std::string& folder, const std::string& name) {
    auto deck = Resources::Load<ZELTDeck>(folder + name);
    if (!deck) return;
    if (!deck->m_characterDeckCollection.empty())
        for (const ZELTDeckObject& move : deck->m_characterDeckCollection[0].m_playerDeckList)
            if (!m_CurrentDeck.Find(move.m_StateInfo.m_State)) m_CurrentDeck.m_playerDeckList.push_back(move);
    if (!deck->m_like.empty()) MergeDeck(folder, deck->m_like);
}

static Ref<SceneObject> Find(const Ref<SceneObject>& below, std::string_view name) {
    return below ? Ref<SceneObject>(below->FindChild(name)) : nullptr;
}

void NormalRobotConfig::IdentifyRobotPartsTransforms() {
    if (Torso->ChildCount() > 0) Pelvis = Torso->Child(0);
    auto* fighter = Torso->Add<AnimationController>();
    fighter->playerNum = m_ePlayerType == eRobotType::USER_ROBOT ? 1 : 2;
    fighter->m_mirror = fighter->playerNum == 1 ? -1 : 1;
    fighter->myMoveSet = Torso->GetOrAdd<MoveSetScriptZELT>();
    fighter->myMoveSet->isMirrored = fighter->m_mirror > 0;

    Neck = Find(Torso, "Robot Neck"), Head = Find(Neck, "Robot Head");
    L_Arm = Find(Torso, "Robot L Clavicle"), R_Arm = Find(Torso, "Robot R Clavicle");
    L_Leg = Find(Torso, "Robot L Thigh"), R_Leg = Find(Torso, "Robot R Thigh");
    Chest = Find(Torso, "Robot Spine2");
    L_UpperArm = Find(Torso, "Robot L UpperArm"), R_UpperArm = Find(Torso, "Robot R UpperArm");
    L_Forearm = Find(L_UpperArm, "Robot L Forearm"), R_Forearm = Find(R_UpperArm, "Robot R Forearm");
    RO_Neck = Find(Torso, "Robot L Ro Neck"), RO_UpperArm = Find(Torso, "Robot R Ro Clavicle");
    for (auto& spare : {RO_Neck, RO_UpperArm})
        if (spare) spare->SetActive(false);
}

void NormalRobotConfig::GetWeaponPointes() {
    L_Clavicle_Weapon = Find(L_Arm, "Robot L Clavicle Weapon Dummy");
    R_Clavicle_Weapon = Find(R_Arm, "Robot R Clavicle Weapon Dummy");
    L_Hand_Weapon = Find(Torso, "Robot L Hand Weapon Dummy"), R_Hand_Weapon = Find(Torso, "Robot R Hand Weapon Dummy");
    UpperSpine_Weapon = Find(Torso, "UpperSpine Weapon Dummy");
    L_Forearm_Weapon = Find(Torso, "Robot L Forearm Weapon Dummy");
    Spine2_Weapon = Find(Torso, "Robot Spine2 Weapon Dummy");
    Weapon1 = Find(Torso, "Weapon1"), Weapon2 = Find(Torso, "Weapon2");
}

void NormalRobotConfig::EnableAllRipOffBodyPart() {
    for (auto& part : {Neck, L_Arm, R_Arm, L_Leg, R_Leg})
        if (part) part->SetActive(true);
}

void NormalRobotConfig::HideAllWeapons() {
    for (auto& point : {L_Clavicle_Weapon, R_Clavicle_Weapon, L_Hand_Weapon, R_Hand_Weapon, UpperSpine_Weapon,
                        L_Forearm_Weapon, Spine2_Weapon, Weapon1, Weapon2})
        if (point) point->SetActive(false);
}
void NormalRobotConfig::ShowHideWeapons(eWeaponBodyPart part, bool show) {
    const std::array<Ref<SceneObject>*, 8> points{nullptr,           &L_Clavicle_Weapon, &R_Clavicle_Weapon,
                                                  &L_Hand_Weapon,    &R_Hand_Weapon,     &UpperSpine_Weapon,
                                                  &L_Forearm_Weapon, &Spine2_Weapon};
    auto index = std::size_t(part);
    if (index > 0 && index < points.size() && *points[index]) (*points[index])->SetActive(show);
}
void NormalRobotConfig::ShowHideMoveSpecificWeaponForRobot(eCharacterNames robot, eZELTMoveType type) {
    bool carriesItOnBack = robot == eCharacterNames::Synthar_VV;
    if (!carriesItOnBack || (type != eZELTMoveType::Special && type != eZELTMoveType::Action)) return;
    ShowHideWeapons(eWeaponBodyPart::L_Hand, false);
    ShowHideWeapons(eWeaponBodyPart::R_Hand, false);
    ShowHideWeapons(eWeaponBodyPart::Spine2, true);
}

// Clips have names such as "Basic/Common_Stance" and "Special/Combat_SpecialMove_1/Combat_SpecialMove_1_action".

namespace {

const std::string clipFolder = "06_RobotAssets/Animations/";

std::string_view WithoutLastPart(std::string_view name) {
    std::size_t end = name.rfind('_');
    return name.substr(0, end == name.npos ? 0 : end);
}

bool IsLooped(CharacterState s) {
    return States::IsBlock(s) ||
           States::IsOneOf(s, CharacterState::Stance, CharacterState::Forward, CharacterState::Stun,
                           CharacterState::MenuStanceLong, CharacterState::Backward, CharacterState::WeakStance);
}

void LoadSounds(std::string_view name) {
    FightSoundEvents::OnLoadAudioGroups(fmt::format("Characters/Move Specific/{}", name));
}

}  // namespace

void NormalRobotConfig::LoadMove(const StateInfo& info) {
    LoadAnimationClip(info.m_State,
                      fmt::format("{}{}/{}", clipFolder, NameOf(info.m_StateType), NameOf(info.m_MoveName)));
}

void NormalRobotConfig::LoadAnimations() {
    auto forEach = [this](CharacterState first, CharacterState last, auto load) {
        for (int s = int(first); s <= int(last); ++s)
            if (auto* move = m_CurrentDeck.Find(CharacterState(s))) load(*move);
    };
    forEach(CharacterState::Stance, CharacterState::InfightTaunt, [this](const ZELTDeckObject& move) {
        LoadMove(move.m_StateInfo);
        if (move.m_StateInfo.m_StateType != eZELTMoveType::Action) return;
        if (move.m_ReactionStateInfo) LoadMove(*move.m_ReactionStateInfo);
        if (move.m_BlockReactionStateInfo) LoadMove(*move.m_BlockReactionStateInfo);
    });
    auto loadFrom = [this](const StateInfo& info, std::string_view folder) {
        LoadAnimationClip(info.m_State, fmt::format("{}{}/{}/{}", clipFolder, NameOf(info.m_StateType), folder,
                                                    NameOf(info.m_MoveName)));
    };
    auto loadOwn = [&](const ZELTDeckObject& move) {
        LoadSounds(NameOf(move.m_StateInfo.m_MoveName));
        loadFrom(move.m_StateInfo, NameOf(move.m_StateInfo.m_MoveName));
    };
    forEach(CharacterState::Intro, CharacterState::Win, loadOwn);
    forEach(CharacterState::SpecialMove1, CharacterState::RipOff,
            [this](const ZELTDeckObject& move) { LoadSpecial(move.m_StateInfo); });
    if (Fight::Current().setup.HasBelt()) forEach(CharacterState::TitleVictory, CharacterState::TitleVictory, loadOwn);
}

void NormalRobotConfig::LoadSpecial(const StateInfo& info) {
    std::string_view folder = WithoutLastPart(NameOf(info.m_MoveName));
    LoadSounds(folder);
    LoadAnimationClip(info.m_State,
                      fmt::format("{}{}/{}/{}", clipFolder, NameOf(info.m_StateType), folder, NameOf(info.m_MoveName)));
}

bool NormalRobotConfig::LoadAnimationClip(CharacterState state, const std::string& path) {
    auto clip = Resources::Load<AnimationClip>(path);
    if (!clip) return false;
    WrapMode wrap = IsLooped(state) || clip->Loop ? WrapMode::Loop : WrapMode::Once;
    Torso->Get<MoveSetScriptZELT>()->attachAnimation(clip, path.substr(path.rfind('/') + 1), 1, wrap, true);
    return true;
}

void NormalRobotConfig::LoadUniqueReactions(const RobotConfig& OppRobotConfig) {
    for (int s = int(CharacterState::SpecialMove1); s <= int(CharacterState::RipOff); ++s)
        if (const ZELTDeckObject* move = OppRobotConfig.m_CurrentDeck.Find(CharacterState(s))) LoadReaction(*move);
}
void NormalRobotConfig::LoadReaction(const ZELTDeckObject& special) {
    if (!special.m_ReactionStateInfo) return;
    const StateInfo& reaction = *special.m_ReactionStateInfo;
    LoadAnimationClip(reaction.m_State,
                      fmt::format("{0}{1}/{2}/{2}_reaction", clipFolder, NameOf(special.m_StateInfo.m_StateType),
                                  WithoutLastPart(NameOf(reaction.m_MoveName))));
}
