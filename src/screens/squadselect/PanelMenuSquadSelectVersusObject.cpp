#include "screens/squadselect/PanelMenuSquadSelectVersusObject.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/Contender.h"
#include "fight/match/FightNames.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/Boosts.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/PanelPopUpAbility.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelectVersusBonusObject);
LAYOUT_CLASS(SelectVersusInfoSingle);
LAYOUT_CLASS(PanelMenuSquadSelectVersusObject);

void PanelMenuSquadSelectVersusBonusObject::EnableBadge(const std::string& icon, const std::string& tip, bool isBonus) {
    _title = tip, _isBonus = isBonus;
    spriteIcon->SetSprite(icon);
    bool isArrow = icon == "MatchEnhance";
    spriteIcon->transform().SetLocalAngles({0, 0, isArrow && !isBonus ? 180.0f : 0.0f});
    spriteBkg->SetColor(isBonus ? Color{0.16f, 0.79f, 0.17f, 1} : Color{0.8f, 0.2f, 0.2f, 1});
    Object().SetActive(true);
}

void PanelMenuSquadSelectVersusBonusObject::OnButton_Select() {
    PanelTooltipEvents::AttemptShowTooltip(&Object(), 2, _title, 32, 512, _isBonus ? 0.33f : 0, 1.5f);
}

void SelectVersusInfoSingle::AddBadge(const std::string& icon, const std::string& tip, bool isBonus) {
    if (badges < bonusObjects.size()) bonusObjects[badges++]->EnableBadge(icon, tip, isBonus);
}

static bool IsLent() {
    const NodeFight* fight = PlayedMap::NodesFight();
    return fight && fight->m_fightType == eFightType::FIGHT_SURPRISE;
}

// Boosts of the same kind share an icon, whose tooltip names them all.
void SelectVersusInfoSingle::AddBoosts(const CharacterDetails& details) {
    struct Sign {
        Ptr<BoostBase> boost;
        std::string tip;
    };
    std::vector<Sign> signs;
    auto add = [&](const Ptr<BoostBase>& boost, const char* text) {
        if (!boost) return;
        const std::string tip = Localize(text, Localize(boost->m_Title));
        auto alike = std::ranges::find_if(signs, [&](const Sign& sign) {
            return sign.boost->m_eBoostType == boost->m_eBoostType && sign.boost->IsOfClass() == boost->IsOfClass();
        });
        if (alike == signs.end()) signs.push_back({boost, tip});
        else alike->tip += "\n" + tip;
    };
    const PlayerInventory& items = *PlayerData::Instance->m_PlayerInventory;
    for (eBoostType type : EnumValues<eBoostType>())
        if (auto own = items.GetActiveBoostOfType(type); own && type != eBoostType::CASH_MULTIPLIER_BOOST &&
                                                         (type == eBoostType::XP_BOOST || !IsLent()) &&
                                                         own->CheckIfCharMatchesConditions(details))
            add(own, "k_SQUAD_BOOST_ACTIVE");
    for (const auto& shared : AllianceBoostBase::InFights())
        if (!IsLent() && shared->CheckIfCharMatchesConditions(details))
            add(BoostCollection::GetBoostByKey(AllianceBoostCollection::OwnAlike(shared->m_eAllianceBoostID)),
                "k_SQUAD_ALLIANCE_BOOST_ACTIVE");
    for (const auto& [boost, tip] : signs)
        AddBadge(boost->IsOfClass() ? SquadLook::GetTypeSprite(boost->m_eEffectiveCharColor) : boost->m_Icon, tip,
                 true);
}

// The extra ability that this map node gives to its opponents, or null.
static Ptr<AbilityBase> TaughtAbility(const Contender& opponent) {
    const EpisodeNode* node = MapPosition::Current().m_episodeNode;
    auto taught = node ? PlayedMap::GetAbility(*node) : nullptr;
    return taught ? opponent.GetAbilityByKey(taught->m_ability) : nullptr;
}

void SelectVersusInfoSingle::ToggleBadges(const CharacterDetails& details, bool player,
                                          const EnhancementData* enhancement) {
    badges = 0;
    if (player) AddBoosts(details);
    else {
        using Badge = PanelMenuNodeSelectBadgeObject;  // the same icons as on the map
        if (details.HealthOverride())
            AddBadge(Badge::GetIcon(eNodeBadgeType::MATCH_GIANT_HEALTH), Localize("k_MATCH_GIANT_HEALTH"), false);
        if (details.DamageOverride())
            AddBadge(Badge::GetIcon(eNodeBadgeType::MATCH_GIANT_DAMAGE), Localize("k_MATCH_GIANT_DAMAGE"), false);
        const Contender opponent(details.Copy(), stats);
        if (auto taught = TaughtAbility(opponent))
            AddBadge(PanelGamePlayerAbilityObject::GetAbilitySprite(taught->m_eAbilityType),
                     AbilityTexts::GetGameplayAbilityName(taught->m_eAbility) + ": " +
                         AbilityTexts::GetAbilityEffect(false, opponent, *taught, nullptr),
                     false);
    }
    eEnhancementPlayer side = player ? eEnhancementPlayer::PLAYER : eEnhancementPlayer::AI;
    if (enhancement && (enhancement->playerType == eEnhancementPlayer::BOTH || enhancement->playerType == side))
        AddBadge("MatchEnhance",
                 FightNames::GetGameplayEnhancementTip(enhancement->enhancementType, enhancement->value,
                                                       enhancement->playerType),
                 enhancement->value >= 1);
    for (std::size_t i = badges; i < bonusObjects.size(); ++i) bonusObjects[i]->Object().SetActive(false);
    gridBonus->Reposition();
}

void SelectVersusInfoSingle::SetInfo(const CharacterDetails& details, const RobotStats& inTeam, const RobotStats& now) {
    stats = now;
    byTeam = std::max(SquadLook::GetRating(inTeam.rating) - SquadLook::GetRating(details.m_CharRating), 0);
    labelName->SetText(ToUpper(details.GetNameDisplay()));
    labelRating->SetNumber(SquadLook::GetRating(details, now.rating));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    spriteAdvantageUp->SetEnabled(now.classBonus > 0);
    spriteAdvantageDown->SetEnabled(now.classBonus < 0);
    RobotHead::ShowStars(details, *gridStars, spriteStars, *spriteHero);
    barHealth->SetValue(details.HealthFactor());
    labelHealth->SetText(RobotHead::Health(details, now));
    labelPower->SetText(RobotHead::Power(inTeam, now));
}

void SelectVersusInfoSingle::ToggleStat(const CharacterDetails& details, bool next, bool hasSynergy) {
    if (next) statState = eStatState((Number(statState) + 1) % Number(eStatState::COUNT));
    if (statState == eStatState::SYNERGY && !hasSynergy) statState = eStatState::LEVEL;
    const CharacterRank* rank = details.CurrentRank();
    auto show = [this](const char* title, const std::string& value) {
        labelStat->SetText(Localize(title));
        labelStatValue->SetText(value);
    };
    switch (statState) {
        case eStatState::SYNERGY:
            return show("k_UI_SYNERGY", fmt::format("[00FF00]+{}", ByTeam()));
        case eStatState::RANK:
            return show("k_SQUAD_STAT_RANK",
                        fmt::format("{}/{}", details.m_currentRank + 1, details.m_characterRankList.size()));
        case eStatState::CRIT_CHANCE:
            return show("k_SQUAD_STAT_CRIT_CHANCE", FormatText("{0:0.##}%", stats.critPercent * 100));
        // Critical damage is shown as a factor of normal damage.
        case eStatState::CRIT_DAMAGE: {
            float more = GameVariables::Instance().CardDamageVariables.DAMAGE_CRITICAL_HIT;
            return show("k_SQUAD_STAT_CRIT_DAMAGE", FormatText("x{0:0.##}", 1 + more * stats.critDamage));
        }
        case eStatState::SPECIAL:
            return show("k_SQUAD_STAT_SPECIAL", FormatText("x{0:0.##}", stats.energyGain + 1));
        default:
            return show("k_SQUAD_STAT_LEVEL",
                        fmt::format("{}/{}", details.m_currentLevel + 1, rank ? rank->m_characterLeveList.size() : 0));
    }
}

void SelectVersusInfoSingle::BeginStats() {
    statState = eStatState::SYNERGY;
    FadeStat(1, 0);
}

void SelectVersusInfoSingle::FadeStat(float alpha, float seconds) {
    TweenAlpha::Begin(&widgetStat->Object(), seconds, alpha);
}

// The enhancement that the player has chosen for this map node, or else the node's own.
const EnhancementData* PanelMenuSquadSelectVersusObject::Enhancement() {
    const EpisodeNode* node = MapPosition::Current().m_episodeNode;
    if (!node) return nullptr;
    if (node->GetUserChosenEnhancementValid()) return &node->m_UserChosenEnhancement;
    return node->GetEnhancementValid() ? &node->GetEnhancement() : nullptr;
}

void PanelMenuSquadSelectVersusObject::Enabled() {
    if (!playerDetails) return;
    statTimer = TIME_STAT;
    for (auto& info : {infoPlayer, infoOpponent}) info->BeginStats();
    ToggleStats(false);
}

void PanelMenuSquadSelectVersusObject::EnableVersus(const Ptr<CharacterDetails>& player,
                                                    const Ptr<CharacterDetails>& opponent) {
    playerDetails = player, oppDetails = opponent;
    infoPlayer->SetInfo(*player, PlayedMap::StatsOfOwn(*player), PlayedMap::StatsOfOwn(*player, opponent.Get()));
    infoOpponent->SetInfo(*opponent, PlayedMap::StatsOfOther(*opponent),
                          PlayedMap::StatsOfOther(*opponent, player.Get()));
    ToggleStats(false);
    const EnhancementData* enhancement = Enhancement();
    infoPlayer->ToggleBadges(*player, true, enhancement);
    infoOpponent->ToggleBadges(*opponent, false, enhancement);
    for (auto& button : {buttonAbilityPlayer, buttonAbilityOpponent}) button->SetActive(enhancement);
}

void PanelMenuSquadSelectVersusObject::ToggleStats(bool next) {
    bool hasSynergy = infoPlayer->ByTeam() + infoOpponent->ByTeam() > 0;
    infoPlayer->ToggleStat(*playerDetails, next, hasSynergy);
    infoOpponent->ToggleStat(*oppDetails, next, hasSynergy);
}

void PanelMenuSquadSelectVersusObject::LateUpdate() {
    if (!playerDetails || (statTimer -= Time::Delta()) > 0) return;
    statTimer = TIME_STAT;
    RestartRoutine("DelayedToggleStat", DelayedToggleStat());
}

Routine PanelMenuSquadSelectVersusObject::DelayedToggleStat() {
    for (auto& info : {infoPlayer, infoOpponent}) info->FadeStat(0, TIME_FADE);
    co_await Seconds(TIME_FADE);
    ToggleStats(true);
    for (auto& info : {infoPlayer, infoOpponent}) info->FadeStat(1, TIME_FADE);
}

void PanelMenuSquadSelectVersusObject::ShowAbilities(const Ptr<CharacterDetails>& robot, const RobotStats& stats,
                                                     eEnhancementPlayer side) {
    const EnhancementData* enhancement = Enhancement();
    if (!enhancement || !robot) return;
    bool changed = enhancement->playerType == eEnhancementPlayer::BOTH || enhancement->playerType == side;
    if (auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopUpAbility>("PanelPopupAbility", "", {}))
        popup->ShowPopup(robot, stats, changed);
}

void PanelMenuSquadSelectVersusObject::OnButton_AbilityPlayer() {
    ShowAbilities(playerDetails, infoPlayer->Stats(), eEnhancementPlayer::PLAYER);
}
void PanelMenuSquadSelectVersusObject::OnButton_AbilityOpponent() {
    ShowAbilities(oppDetails, infoOpponent->Stats(), eEnhancementPlayer::AI);
}

void PanelMenuSquadSelectVersusObject::ShowSynergies(const Ptr<CharacterDetails>& robot, const Robots& team) {
    eGameMode mode = MapPosition::Mode();
    if (!robot) return;
    PopupManager::Open<PanelPopupSynergy>().ShowPopup(mode, robot, &team);
}

void PanelMenuSquadSelectVersusObject::OnButton_SynergyPlayer() {
    if (playerDetails && IsLent()) PopupManager::Open<PanelPopupSynergy>().ShowPopup(playerDetails);
    else ShowSynergies(playerDetails, PlayerData::Instance->CurrentTeam()->GetCharacterListForTeam());
}

LAYOUT_CLASS(PanelMenuSquadSelectVersusTagObject);

void PanelMenuSquadSelectVersusTagObject::InitTag(int index) {
    _index = index;
    const char* card = "03_UI_Assets/Prefabs/Menu/PanelMenuSquadTagObject";
    squadPlayer = Layout::Create<PanelMenuSquadCardObject>(card, objSquad.Get());
    squadOpponent = Layout::Create<PanelMenuSquadCardObject>(card, objOpponent.Get());
}

void PanelMenuSquadSelectVersusTagObject::EnableTag(const Ptr<CharacterDetails>& opponent) {
    Object().SetActive(true);
    squadOpponent->EnableSquadInfoTag(opponent, PlayedMap::StatsOfOther(*opponent));
    EnablePlayer(nullptr);
    indexTeam = -1;
}

void PanelMenuSquadSelectVersusTagObject::EnablePlayer(const Ptr<CharacterDetails>& details) {
    objPlayer->SetActive(true);
    objAdd->SetActive(!details);
    if (details) {
        squadPlayer->InitSquad(details, true);
        squadPlayer->EnableSquadInfoTag(details, PlayedMap::StatsOfOwn(*details));
    } else squadPlayer->DisableSquad();
    spriteHighlight->SetSprite(
        SquadLook::GetSelectFrame(details ? details->m_characterRarity : eRarity::STAR_1, false));
    HighlightPlayer(false);
}

void PanelMenuSquadSelectVersusTagObject::LowerPlayer(float height) {
    objPlayer->transform.SetLocalPosition({objPlayer->transform.LocalPosition().x, -height, 0});
}

void PanelMenuSquadSelectVersusTagObject::HighlightPlayer(bool highlight) {
    TweenAlpha::Begin(&spriteHighlight->Object(), 0.25f, highlight ? 1 : 0);
}

void PanelMenuSquadSelectVersusTagObject::OnButton_Select() {
    PanelMenuSquadSelectEvents::OnSquadSelectTagEvent(_index);
}
