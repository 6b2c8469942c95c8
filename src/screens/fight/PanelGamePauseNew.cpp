#include "screens/fight/PanelGamePauseNew.h"

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIAlone.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/mapfight/FreeRepair.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"
#include "screens/squad/PanelPopUpAbility.h"
#include "screens/squad/PanelPopupMoves.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squad/SquadLook.h"
#include "ui/UISounds.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelGamePauseNew);
LAYOUT_CLASS(PanelGamePauseTeamObject);

Event<bool, int> PanelGamePauseNew::OnTeamInfoEvent;

void PanelGamePauseTeamObject::EnableTeam(bool player, int index, const CharacterDetails& details) {
    _player = player, _index = index;
    Get<UICollider>()->SetEnabled(index >= 0);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(details.m_characterRarity, false));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(details.m_characterRarity, false));
    textureCharacter->SetPicture(SquadLook::Portrait(details.GetCharacterTexture()));
    textureCharacter->SetColor(Color::White);
    SetActive(spriteClass, true);
    spriteClass->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    objOverdrive->SetActive(details.m_OverDriveLevel > 0);
    labelName->SetText(ToUpper(details.GetNameDisplay()));
    Object().SetActive(true);
}

void PanelGamePauseTeamObject::HideFace() {
    textureCharacter->SetColor(Color::Black);
    SetActive(spriteClass, false);
    labelName->SetText("?");
}

void PanelGamePauseTeamObject::OnButton_Select() { PanelGamePauseNew::OnTeamInfoEvent(_player, _index); }

ZELTTagTeam* PanelGamePauseNew::TeamOf(bool player) {
    ZELTTagManager& tags = Fight::Current().teams;
    return player ? tags.PlayerTagTeam() : tags.OpponentTagTeam();
}

void PanelGamePauseNew::InitializePanel() {
    Object().Add<engine::UIAlone>();  // hides the keys and texts of the fight, which would shine through
    InitTeam(true);
    InitTeam(false);
    InitMatchFight();
    InitMatchType();
    InitAbility();
    InitEnhancement();
    bool special = objFight->IsActive() || objMatch->IsActive() || objAbility->IsActive() || objEnhancement->IsActive();
    objInfo->SetActive(special);
    if (!special) objSound->transform.SetLocalPosition({0, objSound->transform.LocalPosition().y, 0});
    tableInfo->Reposition();
    scrollInfo->ResetPosition();
    OnTeamInfoEvent.Add(this, &PanelGamePauseNew::OnTeamInfo);
}

void PanelGamePauseNew::InitTeam(bool player) {
    UIGrid& grid = player ? *gridPlayers : *gridOpponents;
    ZELTTagTeam* team = TeamOf(player);
    for (int i = 0; team && i < team->PlayerCount(); ++i) {
        if (auto details = team->GetPlayerDetails(i))
            Layout::Make<PanelGamePauseTeamObject>(grid).EnableTeam(player, i, *details);
    }
    grid.Reposition();
}

template <class... What>
static void ShowBadge(SceneObject& row, const What&... what) {
    auto& badge = Layout::Make<PanelMenuNodeSelectBadgeObject>(row);
    badge.transform().SetLocalPosition({-395, 0, 0});
    badge.EnableBadge(what...);
}

void PanelGamePauseNew::InitMatchFight() {
    eFightType type = Fight::Current().setup.fightType;
    std::string name = FightNames::GetMatchFightName(type);
    bool special = type != eFightType::FIGHT_1v1 && !name.empty();
    objFight->SetActive(special);
    labelFightTitle->SetText(name);
    labelFightDesc->SetText(FightNames::GetMatchFightInfo(type));
    ShowBadge(*objFight, type);
}

void PanelGamePauseNew::InitMatchType() {
    ZELTTagTeam* opponents = TeamOf(false);
    auto first = opponents ? opponents->GetPlayerDetails(0) : Ptr<CharacterDetails>();
    std::string title, text;
    const EpisodeNode* node = MapPosition::Current().m_episodeNode;
    if (node && node->m_nodeType == eNodeType::ALLIANCE_COOP_NODE) {
        title = Localize("k_MATCH_COOP_TITLE"), text = Localize("k_MATCH_COOP_INFO");
        ShowBadge(*objMatch, eNodeBadgeType::MATCH_COOP, -1, 1.0f);
    } else if (first && first->m_StatOverride != eOpponentOverride::NONE) {
        using enum eNodeBadgeType;
        const std::pair<const char*, eNodeBadgeType> kinds[] = {{"k_MATCH_GIANT_HEALTH_INFO", MATCH_GIANT_HEALTH},
                                                                {"k_MATCH_GIANT_DAMAGE_INFO", MATCH_GIANT_DAMAGE},
                                                                {"k_MATCH_GIANT_INFO", MATCH_GIANT}};
        auto& [info, badge] = kinds[std::clamp(Number(first->m_StatOverride), 1, 3) - 1];
        title = Localize("k_MATCH_GIANT_TITLE"), text = Localize(info);
        ShowBadge(*objMatch, badge, -1, 1.0f);
    } else if (const FightSetup& setup = Fight::Current().setup; setup.matchType > eMatchType::STANDARD) {
        title = FightNames::GetMatchTypeName(setup.matchType);
        text = FightNames::GetMatchTypeInfo(setup.matchType, setup.arena);
        ShowBadge(*objMatch, setup.matchType, setup.arena);
    }
    objMatch->SetActive(!title.empty());
    labelMatchTitle->SetText(title);
    labelMatchDesc->SetText(text);
}

// Shows the ability that the opponent has learnt for this node of the map.
void PanelGamePauseNew::InitAbility() {
    EpisodeNode* node = MapPosition::Current().m_episodeNode;
    auto taught = node ? PlayedMap::GetAbility(*node) : Ptr<DynamicAbilityGroup>();
    ZELTTagTeam* opponents = TeamOf(false);
    auto first = taught && opponents && opponents->PlayerCount() > 0 ? opponents->InFight()[0] : Ptr<Contender>();
    auto ability = first ? first->GetAbilityByKey(taught->m_ability) : Ptr<AbilityBase>();
    objAbility->SetActive(bool(ability));
    if (!ability) return;
    spriteAbility->SetSprite(PanelGamePlayerAbilityObject::GetAbilitySprite(ability->m_eAbilityType));
    spriteAbility->SetColor(PanelGamePlayerAbilityObject::GetAbilityFrameColor(ability->m_eAbilityType));
    std::vector<std::string> names;
    for (auto& robot : opponents->InFight())
        if (robot->GetAbilityByKey(taught->m_ability)) names.push_back(robot->robot->GetNameDisplay());
    labelAbilityTitle->SetText(ToUpper(
        Localize("k_PAUSE_LEARNT", AbilityTexts::GetGameplayAbilityName(ability->m_eAbility), Join(names, ", "))));
    labelAbilityDesc->SetText(AbilityTexts::GetGameplayAbilityTriggerDesc(false, *first, *ability, nullptr) + "\n" +
                              AbilityTexts::GetAbilityEffect(false, *first, *ability, nullptr));
}

void PanelGamePauseNew::InitEnhancement() {
    EpisodeNode* node = MapPosition::Current().m_episodeNode;
    bool isChosen = node && node->GetUserChosenEnhancementValid(),
         valid = isChosen || (node && node->GetEnhancementValid());
    objEnhancement->SetActive(valid);
    if (!valid) return;
    const EnhancementData& data = isChosen ? node->m_UserChosenEnhancement : node->GetEnhancement();
    labelEnhanceTitle->SetText(FightNames::GetGameplayEnhancementTitle(data.enhancementType, data.value));
    ShowBadge(*objEnhancement, data);
    labelEnhanceDec->SetText(FightNames::GetGameplayEnhancementDesc(data.enhancementType, data.value, data.playerType));
}

// Whether this is the player's first fight. It comes before the menu, so the button to leave closes the game.
static bool IsFirstFight() { return TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1; }

static std::string PriceOfClosing() {
    const std::string price = PlayedFight::PriceOfClosing();
    return !price.empty() && FreeRepair::IsDueAfterClosing() ? Localize("k_PAUSE_CLOSED_REPAIRED") : price;
}

void PanelGamePauseNew::PrepareEnablePanel(bool) {
    LoadOptions();
    FightSoundEvents::OnPauseAudio(true);
    // In a fight that is won already, hides the button to leave, because leaving would lose the fight.
    const bool isWon = Fight::Current().IsWonInRing();
    buttonQuit->SetActive(!isWon);
    gridButtons->Reposition();
    labelPrice->SetText(isWon ? "" : PriceOfClosing());
    labelQuit->SetKey(IsFirstFight() ? "k_PAUSE_LEAVE_GAME" : "k_PAUSE_QUIT");
}

void PanelGamePauseNew::PrepareDisablePanel(bool) { FightSoundEvents::OnPauseAudio(false); }

void PanelGamePauseNew::LoadOptions() {
    toggleMusic->SetOn(!AudioSwitches::IsMuted(AudioSwitches::Kind::Music), false);
    toggleCommentary->SetOn(!AudioSwitches::IsMuted(AudioSwitches::Kind::Commentary), false);
    toggleSFX->SetOn(!AudioSwitches::IsMuted(AudioSwitches::Kind::Effects), false);
    scrollInfo->ResetPosition();
}

void PanelGamePauseNew::OnButton_ToggleMusic() {
    AudioSwitches::Mute(AudioSwitches::Kind::Music, !toggleMusic->IsOn());
}
void PanelGamePauseNew::OnButton_ToggleCommentary() {
    AudioSwitches::Mute(AudioSwitches::Kind::Commentary, !toggleCommentary->IsOn());
}
void PanelGamePauseNew::OnButton_ToggleSFX() { AudioSwitches::Mute(AudioSwitches::Kind::Effects, !toggleSFX->IsOn()); }

void PanelGamePauseNew::OnButton_Menu() {
    if (IsFirstFight()) UIManager::OnMenuQuitPopupEvent();
    else UIManager::OnGameQuitPopupEvent();
}

void PanelGamePauseNew::OnButton_Keys() {
    const char* keys = RingMatch::Current() ? "PanelPopupRingKeys" : "PanelPopupFightKeys";
    if (PopupManager::Instance) PopupManager::Instance->ActivatePopUp(keys, "", {});
}

void PanelGamePauseNew::OnButton_Resume() { UIManager::OnGameUITransitionEvent(UIManager::StateGamePrev()); }

void PanelGamePauseNew::OnTeamInfo(bool player, int index) {
    ZELTTagTeam* team = TeamOf(player);
    if (team && index >= 0 && index < team->PlayerCount()) ShowRobot(team->InFight()[std::size_t(index)], player);
}

void PanelGamePauseNew::ShowRobot(const Ptr<Contender>& robot, bool player) {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupTeamInfo>(
        "PanelPopupTeamInfoGame", "",
        {this, [this, robot, player](const std::string&, PopupButtonClick button, PopUpBase* shown) {
             if (button == PopupButtonClick::CloseButtonClick) return;
             PopupManager::Instance->DeactivatePopup(shown);
             TellMore(button, robot, player);
         }});
    const CharacterDetails& details = *robot->robot;
    if (popup)
        popup->ShowPopup(robot->robot, player ? PlayedMap::StatsOfOwn(details) : PlayedMap::StatsOfOther(details),
                         *robot);
}

template <class Popup>
Popup& PanelGamePauseNew::OpenOverCard(const char* layout, const Ptr<Contender>& robot, bool player) {
    auto* popup = PopupManager::Instance->ActivatePopUp<Popup>(
        layout, "", {this, [this, robot, player](auto&&...) { ShowRobot(robot, player); }});
    popup->callbackOnEscape = true;
    return *popup;
}

// The robots that strengthen this one. Members of its team help even if they don't fight.
static PanelPopupSynergy::Team MatesOf(const CharacterDetails& robot, const PanelPopupSynergy::Team& fighters) {
    const Team* team = PlayerData::Instance ? PlayerData::Instance->CurrentTeam() : nullptr;
    if (!team || !team->Holds(robot.Info())) return fighters;
    PanelPopupSynergy::Team all;
    for (const CharacterSlot& slot : team->m_characterSlots)
        if (auto mate = slot.GetCharacter()) all.push_back(mate);
    return all;
}

void PanelGamePauseNew::TellMore(PopupButtonClick button, const Ptr<Contender>& robot, bool player) {
    if (button == PopupButtonClick::RightButtonClick) {
        auto& moves = OpenOverCard<PanelPopupMoves>("PanelPopupMoves", robot, player);
        const RingMatch* match = RingMatch::Current();
        if (!match) return moves.ShowPopup(*robot->robot, robot->damage);
        const ControlsScript& other = player ? match->Opponent() : match->Player();
        return moves.ShowPopupInRing(*robot, *other.Robot().ContenderRef());
    }
    if (button == PopupButtonClick::CenterButtonClick)
        return OpenOverCard<PanelPopUpAbility>("PanelPopupAbility", robot, player).ShowPopup(*robot);
    const auto mates = player ? MatesOf(*robot->robot, TeamOf(true)->PlayerDetails()) : PlayedMap::MatesOfOther();
    OpenOverCard<PanelPopupSynergy>("PanelPopupSynergy", robot, player)
        .ShowPopup(Fight::Current().setup.mode, robot->robot, &mates);
}
