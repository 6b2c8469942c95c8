#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "fight/match/FightNames.h"
#include "fight/match/MatchKinds.h"
#include "progression/EpisodeNode.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "screens/nodemap/PanelPopUpEnhancementChoices.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuNodeSelectBadgeObject);

namespace {

const Color Yellow = RuleBadge::Bytes(255, 212, 0), Green = RuleBadge::Bytes(40, 201, 44);

// Null for an ability, which has no badge: its name stands above the node.
const RuleBadge* Find(eNodeBadgeType type) {
    using enum eNodeBadgeType;
    static const RuleBadge badges[] = {
        {MATCH_COOP, "MatchCoop", "k_MATCH_COOP", Yellow, Color::White, Color::Black},
        {MATCH_GIANT, "MatchGiant", "k_MATCH_GIANT"},
        {MATCH_GIANT_HEALTH, "BonusHealth", "k_MATCH_GIANT_HEALTH"},
        {MATCH_GIANT_DAMAGE, "BonusDamage", "k_MATCH_GIANT_DAMAGE"},
        {MATCH_HANDICAP_1v2, "MatchHandicap", "k_MATCH_HANDICAP_1V2", Yellow, Color::White, Color::Black},
        {MATCH_HANDICAP_1v3, "MatchHandicap", "k_MATCH_HANDICAP_1V3", Yellow, Color::White, Color::Black},
        {MATCH_HANDICAP_2v3, "MatchHandicap", "k_MATCH_HANDICAP_2V3", Yellow, Color::White, Color::Black},
        {MATCH_TAG, "MatchTag", "k_MATCH_TAG", RuleBadge::Bytes(75, 96, 154)},
        {MATCH_TAG_MIX, "MatchTagMix", "k_MATCH_TAG_MIX", RuleBadge::Bytes(64, 64, 64)},
        {ENHANCE, "MatchEnhance", ""},
        {ENHANCE_PLAYER, "MatchEnhance", ""},
        {ENHANCE_AI, "MatchEnhance", ""},
        {USER_ENHANCEMENT_CHOICES, "MatchEnhance", "k_MATCH_CHOICE", RuleBadge::Bytes(0, 147, 195)}};
    for (const RuleBadge& badge : badges)
        if (badge.type == type) return &badge;
    const MatchKind* kind = MatchKind::Of(type);
    return kind ? &kind->badge : nullptr;
}

bool IsEnhancement(eNodeBadgeType type) {
    return type >= eNodeBadgeType::ENHANCE && type <= eNodeBadgeType::ENHANCE_AI;
}

std::string WordOf(eNodeBadgeType type, int subtype, float value) {
    if (IsEnhancement(type)) return ToUpper(FightNames::GetGameplayEnhancementTitle(eEnhancementType(subtype), value));
    if (const MatchKind* kind = MatchKind::Of(type)) return kind->Title();
    const RuleBadge* badge = Find(type);
    return badge && *badge->key ? Localize(badge->key + std::string("_TITLE")) : "";
}

Color Half(const Color& color) { return {color.r / 2, color.g / 2, color.b / 2, 1}; }

eNodeBadgeType BadgeOf(eFightType type) {
    using enum eNodeBadgeType;
    switch (type) {
        case eFightType::FIGHT_TAG:
        case eFightType::FIGHT_TAG_TITLE:
        case eFightType::FIGHT_3v3_TAG:
        case eFightType::FIGHT_3v3_TAG_TITLE:
            return MATCH_TAG;
        case eFightType::FIGHT_HANDICAP:
            return MATCH_HANDICAP_1v2;
        case eFightType::FIGHT_1v3_HANDICAP:
            return MATCH_HANDICAP_1v3;
        case eFightType::FIGHT_2v3_HANDICAP:
            return MATCH_HANDICAP_2v3;
        case eFightType::FIGHT_2v2_MIX_TAG:
            return MATCH_TAG_MIX;
        default:
            return NONE;
    }
}

}  // namespace

void PanelMenuNodeSelectBadgeObject::EnableBadge(eMatchType matchType, eArenaType arenaType) {
    const MatchKind* kind = MatchKind::Of(matchType, arenaType);
    EnableBadge(kind ? kind->badge.type : eNodeBadgeType::NONE, -1, 1);
}
void PanelMenuNodeSelectBadgeObject::EnableBadge(eFightType fightType) { EnableBadge(BadgeOf(fightType), -1, 1); }

void PanelMenuNodeSelectBadgeObject::EnableBadge(const EnhancementData& data) {
    if (!IsDefined(data.playerType)) return;  // the data doesn't say whose robots the enhancement changes
    eNodeBadgeType type = data.playerType == eEnhancementPlayer::PLAYER ? eNodeBadgeType::ENHANCE_PLAYER
                          : data.playerType == eEnhancementPlayer::AI   ? eNodeBadgeType::ENHANCE_AI
                                                                        : eNodeBadgeType::ENHANCE;
    EnableBadge(type, Number(data.enhancementType), data.value);
}

void PanelMenuNodeSelectBadgeObject::EnableBadge(eNodeBadgeType type, int subtype, float value) {
    if (type == eNodeBadgeType::NONE) return Object().SetActive(false);
    _type = type, _subtype = subtype, _value = value;
    spriteBorder->SetSprite(GetBorder(type));
    spriteIcon->SetSprite(GetIcon(type));
    if (labelWord) labelWord->SetText(WordOf(type, subtype, value));
    spriteIcon->transform().SetLocalAngles({0, 0, value >= 1 ? 0.0f : 180.0f});
    SetInactive(false);
    Object().SetActive(true);
    auto* touch = Get<engine::UICollider>();
    if (touch) touch->OnPointed.RemoveAll(this);
    // The badge for a choice of advantages has a popup instead of a tooltip.
    if (touch && type != eNodeBadgeType::USER_ENHANCEMENT_CHOICES)
        touch->OnPointed.Add(this, [this] { OnButton_Select(); });
}

void PanelMenuNodeSelectBadgeObject::EnableChoices(Ptr<EpisodeNode> node) {
    _node = std::move(node);
    EnableBadge(eNodeBadgeType::USER_ENHANCEMENT_CHOICES, -1, 1);
    spriteIcon->transform().SetLocalAngles({0, 0, -90});
    ShowChoice();
    PanelPopUpEnhancementChoices::OnChosen.RemoveAll(this);
    PanelPopUpEnhancementChoices::OnChosen.Add(this, &PanelMenuNodeSelectBadgeObject::ShowChoice);
}

void PanelMenuNodeSelectBadgeObject::ShowChoice() {
    if (_type != eNodeBadgeType::USER_ENHANCEMENT_CHOICES || !labelWord) return;
    const EnhancementData* saved = PanelPopUpEnhancementChoices::SavedChoice(*_node);
    const EnhancementData& taken = saved ? *saved : _node->m_UserChosenEnhancement;
    labelWord->SetText(taken.IsValid() ? WordOf(eNodeBadgeType::ENHANCE, Number(taken.enhancementType), taken.value)
                                       : WordOf(_type, -1, 1));
}

void PanelMenuNodeSelectBadgeObject::SetInactive(bool inactive) {
    spriteBkg->SetColor(GetColorBackground(_type, _value, inactive));
    spriteBorder->SetColor(GetColorBorder(_type, inactive));
    spriteIcon->SetColor(GetColorIcon(_type, inactive));
}

std::string PanelMenuNodeSelectBadgeObject::GetIcon(eNodeBadgeType type) { return Find(type) ? Find(type)->icon : ""; }

std::string PanelMenuNodeSelectBadgeObject::GetBorder(eNodeBadgeType type) {
    return type == eNodeBadgeType::MATCH_TAG_MIX ? "MatchCircleMix" : "MatchCircle";
}

Color PanelMenuNodeSelectBadgeObject::GetColorBackground(eNodeBadgeType type, float value, bool completed) {
    const RuleBadge* look = Find(type);
    Color color = IsEnhancement(type) && value >= 1 ? Green : look ? look->background : Color::White;
    return completed ? Half(color) : color;
}
Color PanelMenuNodeSelectBadgeObject::GetColorBorder(eNodeBadgeType type, bool completed) {
    Color color = Find(type) ? Find(type)->border : Color::White;
    return completed ? Half(color) : color;
}
Color PanelMenuNodeSelectBadgeObject::GetColorIcon(eNodeBadgeType type, bool completed) {
    Color color = Find(type) ? Find(type)->picture : Color::White;
    return completed ? Half(color) : color;
}

void PanelMenuNodeSelectBadgeObject::OnButton_Select() {
    const RuleBadge* look = Find(_type);
    if (!look) return;
    if (_type == eNodeBadgeType::USER_ENHANCEMENT_CHOICES) {
        MapProgress* progress = PlayedMap::Progress();
        const bool isThere = (progress && progress->GetNodePlayable(_node->m_id)) ||
                             // After the fight the player can still read which choice was made.
                             PanelPopUpEnhancementChoices::SavedChoice(*_node);
        return void(PanelPopUpEnhancementChoices::Open(_node, !isThere));
    }
    if (const MatchKind* kind = MatchKind::Of(_type))
        return PanelTooltipEvents::AttemptShowTooltip(&Object(), 2, kind->Info(), 32, 512, 0, 5);
    if (!IsEnhancement(_type))
        return PanelTooltipEvents::AttemptShowTooltip(&Object(), 2, Localize(look->key), 32, 304, 0, 1.5f);
    auto player = eEnhancementPlayer(Number(_type) - Number(eNodeBadgeType::ENHANCE));
    PanelTooltipEvents::AttemptShowTooltip(
        &Object(), 2, FightNames::GetGameplayEnhancementTip(eEnhancementType(_subtype), _value, player), 32, 512,
        _value >= 1 ? 0.33f : 0, 1.5f);
}
