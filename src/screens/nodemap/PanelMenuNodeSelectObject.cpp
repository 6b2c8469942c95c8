#include "screens/nodemap/PanelMenuNodeSelectObject.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/BeltBonus.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/events/CooperativeTargets.h"
#include "robots/CharacterDetails.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/nodemap/PanelMenuNodeSelectEvents.h"
#include "screens/nodemap/PanelMenuNodeSelectLineObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"

LAYOUT_CLASS(PanelMenuNodeSelectObject);

namespace {

constexpr float TIME_STATUS = 0.25f, CARD_WIDTH = 226, CHOICE_WIDTH = 376, GIANT_WIDTH = 330;
// Factor for cards of single robots on maps with several paths, because these maps are drawn smaller.
constexpr float LARGER = 1.3f;

bool IsDim(eStatus status) { return status == eStatus::COMPLETED || status == eStatus::INVALID; }
bool IsOpen(eStatus status) { return status == eStatus::UNLOCKED || status == eStatus::ACTIVE; }
Color GrayIf(bool dim) { return dim ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White; }

}  // namespace

void PanelMenuNodeSelectObject::OnButton_Select() { PanelMenuNodeSelectEvents::OnSelectNodeEvent(_index); }

void PanelMenuNodeSelectObject::DisableNode() {
    _index = -1;
    _nodeData = nullptr;
    Object().SetActive(false);
}

void PanelMenuNodeSelectObject::EnableNode(int i, glm::vec2 pos, float widthPrev, const Ptr<EpisodeNode>& node,
                                           const EpisodeData& episode, int difficulty) {
    _index = i;
    _nodeData = node;
    _width = WIDTH_DEFAULT;
    _before = 0;
    _completePrevious = false;
    _giant = -1;
    for (auto& line : lineObjects) line->SetLineCompletePrevious(false);
    Object().SetActive(true);
    ShowCost(0);
    ShowMember("", 0);
    SetActive(objLastNodeVfx, episode.GetDifficulty(difficulty).IsLastNode(i, episode.m_IsBranchNode));

    for (auto& content : {widgetItem, widgetFight, widgetChoice, widgetGate}) SetActive(content, false);
    SetActive(Content() ? &Content()->Object() : nullptr, true);
    const auto& fights = node->m_nodeFightList;
    bool isChoice = Content() == widgetChoice.Get();
    const bool isGate = Content() == widgetGate.Get();
    labelGo->SetText(Localize(isChoice           ? "k_UI_CHOOSE"
                              : node->HasFight() ? "k_UI_FIGHT"
                              : isGate           ? "k_LOOT_OPEN"
                                                 : "k_UI_COLLECT"));
    if (Content() == widgetItem.Get()) PanelMenuItemObject::ShowSmallRewards(*gridItem, node->m_nodeReward.m_ItemList);
    if (Content() == widgetFight.Get() && !fights.empty()) ShowFight(*fights[0], episode.m_arenaType);

    LoadRequirements();
    FitToMap();

    if (!IsBranch() && i > 0) {
        _before = std::max(_width, widthPrev);
        pos.x += _before;
    }
    _pos = pos;
    transform().SetLocalPosition({_pos, 0});
    float half = CardsWidth() / 2;
    objButton->SetWidth(2 * half);
    const float gap = BadgeGap(), left = -half - gap;
    badgeFight->SetWidthOfWord(2 * gap - 4), badgeMatch->SetWidthOfWord(2 * (IsBranch() ? gap : 62) - 4);
    badgeFight->transform().SetLocalPosition({left, IsBranch() ? 96 : -64, 0});
    // On a map with several paths, the prizes of a fight on the path above may end between the two badges.
    badgeMatch->transform().SetLocalPosition({IsBranch() ? left : half + 62, IsBranch() ? -112 : 56, 0});
    gridRewards->transform().SetLocalScale(glm::vec3(IsBranch() ? 0.92f : 0.84f));
}

// The robots' cards are smaller on maps with several paths. Removes cards that have the wrong size for this map.
void PanelMenuNodeSelectObject::FitToMap() {
    if (_hasSmallCards == IsBranch()) return;
    _hasSmallCards = !_hasSmallCards;
    for (UIGrid* cards : {gridFight.Get(), gridChoice.Get()})
        for (SceneObject* card : cards->Object().Children()) Destroy(card);
}

void PanelMenuNodeSelectObject::Spread(float factor) {
    _pos.x *= factor;
    transform().SetLocalPosition({_pos, 0});
}

float PanelMenuNodeSelectObject::MapScale() const { return IsBranch() && CardsWidth() <= GIANT_WIDTH ? LARGER : 1; }

float PanelMenuNodeSelectObject::CardsWidth() const {
    if (HasGiant()) return GIANT_WIDTH;
    if (Content() == widgetChoice.Get()) return CHOICE_WIDTH;
    const auto& fights = _nodeData->m_nodeFightList;
    const bool isTeam = Content() == widgetFight.Get() && !fights.empty() && fights[0]->m_opponentList.size() > 1;
    return CARD_WIDTH * (isTeam ? float(fights[0]->m_opponentList.size()) : 1);
}

float PanelMenuNodeSelectObject::BadgeGap() const { return CardsWidth() > CARD_WIDTH ? 39 : 54; }

// An open node in a single row is drawn larger, but less so if its cards are wide.
float PanelMenuNodeSelectObject::ScaleOf(eStatus status) const {
    if (IsBranch()) return MapScale();
    if (!IsOpen(status)) return 1;
    if (HasGiant() || CardsWidth() > 2 * CARD_WIDTH) return 1.125f;
    return CardsWidth() > CARD_WIDTH ? 1.25f : 1.4f;
}

UIWidget* PanelMenuNodeSelectObject::Content() const {
    switch (_nodeData ? _nodeData->m_nodeType : eNodeType::EMPTY_NODE) {
        case eNodeType::REWARD_ONLY:
        case eNodeType::REWARD_BOX:
            return widgetItem.Get();
        case eNodeType::CHOICE_NODE:
            return widgetChoice.Get();
        case eNodeType::GATE_NODE:
            return widgetGate.Get();
        case eNodeType::EMPTY_NODE:
        case eNodeType::ONE_AT_A_TIME:
            return nullptr;
        default:
            return widgetFight.Get();
    }
}

void PanelMenuNodeSelectObject::ShowFight(const NodeFight& fight, eArenaType arena) {
    bool isTitle = FightForm::GetFightTitle(fight.m_fightType) && fight.m_matchType != eMatchType::SPECIAL_9;
    auto robots = fight.GetCharacterDetails();
    _width = std::max(WIDTH_DEFAULT, WIDTH_ROBOT * float(robots.size()));
    SetActive(spriteFightTitle, isTitle);
    bool male = robots.empty() || !robots[0] || robots[0]->m_IsMale;
    if (isTitle) spriteFightTitle->SetSprite(BeltBonus::GetBeltSprite(male));
    // Whether many players fight this opponent together.
    const bool isShared = _nodeData->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    auto giant =
        std::ranges::find_if(robots, [&](auto& robot) { return robot && (isShared || robot->StatOverrideValid()); });
    _giant = giant == robots.end() ? -1 : int(giant - robots.begin());
    badgeFight->EnableBadge(fight.m_fightType);
    badgeMatch->EnableBadge(fight.m_matchType, arena);
    bool isBesideRule = badgeMatch->Object().IsActive() && !badgeFight->Object().IsActive() && !HasGiant();
    PanelMenuNodeSelectBadgeObject& badgeBoost = isBesideRule ? *badgeFight : *badgeMatch;
    if (_nodeData->GetEnhancementChoicesValid()) badgeBoost.EnableChoices(_nodeData);
    else if (_nodeData->GetEnhancementValid()) badgeBoost.EnableBadge(_nodeData->GetEnhancement());
    ShowGiant(_giant < 0 ? nullptr : giant->Get());
}

void PanelMenuNodeSelectObject::ShowPrize() {
    if (!_nodeData || Content() != widgetFight.Get() || _nodeData->m_nodeFightList.empty()) return;
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, PlayedMap::PrizeWithBelt(*_nodeData->m_nodeFightList[0]));
}

void PanelMenuNodeSelectObject::ShowGiant(const CharacterDetails* giant) {
    SetActive(objGiant, HasGiant());
    objGiant->transform.SetLocalPosition({0, IsBranch() ? 131 : -3, 0});
    float size = HasGiant() ? 0.95f : 0.8f;
    gridFight->transform().SetLocalScale({size, size, 1});
    gridFight->transform().SetLocalPosition({0, HasGiant() ? 22.0f : 0.0f, 0});
    bool hasBelt = spriteFightTitle->Object().IsActive();
    widgetAbility->SetPlace({0, HasGiant() ? 338.0f : hasBelt ? 315.0f : 298.0f});
    if (!giant) return;
    _width = WIDTH_GIANT;
    bool isShared = _nodeData->m_nodeType == eNodeType::ALLIANCE_COOP_NODE;
    bool both = giant->m_StatOverride == eOpponentOverride::HEALTH_DAMAGE,
         health = giant->m_StatOverride == eOpponentOverride::HEALTH;
    badgeFight->EnableBadge(isShared ? eNodeBadgeType::MATCH_COOP
                            : both   ? eNodeBadgeType::MATCH_GIANT
                            : health ? eNodeBadgeType::MATCH_GIANT_HEALTH
                                     : eNodeBadgeType::MATCH_GIANT_DAMAGE,
                            -1, 1);
}

// If players fight an opponent together, its strength differs between them, so a percentage is shown.
void PanelMenuNodeSelectObject::ShowHealth(float health, float full) {
    labelHealth->SetText(health <= 0 ? "0"
                         : CooperativeTargets::Played(_index)
                             ? FormatText("{0}%", CooperativeTarget::Percent(health / full))
                             : FormatText("{0:n0} / {1:n0}", std::ceil(health), std::ceil(full)));
    barHealth->SetValue(full > 0 ? health / full : 0);
}

void PanelMenuNodeSelectObject::ShowRobots(UIGrid& grid, const EpisodeNode::Robots& robots, eStatus status,
                                           bool hidden) {
    std::size_t shown = 0;
    PlayedMap::TellApart(robots, MapPosition::Mode());
    for (const auto& robot : robots) {
        if (shown == grid.Object().ChildCount())
            Layout::Create<PanelMenuSquadListObject>(
                _hasSmallCards ? "PanelMenuNodeSelectRobotObject" : "PanelMenuSquadListObject", &grid.Object());
        auto* card = grid.Object().Child(shown++)->Get<PanelMenuSquadObject>();
        card->InitSquad(robot, false);
        if (IsDim(status)) card->EnableSquadDefeated(robot);
        else if (hidden) card->EnableSquadHidden(robot);
        else card->EnableSquadInfo(robot, PlayedMap::StatsOfOther(*robot));
    }
    for (; shown < grid.Object().ChildCount(); ++shown)
        grid.Object().Child(shown)->Get<PanelMenuSquadObject>()->DisableSquad();
    grid.Reposition();
}

void PanelMenuNodeSelectObject::HideNodeFightInfo() {
    SetActive(objMarker, false);
    gridRewards->Object().SetActive(false);
}

void PanelMenuNodeSelectObject::Mark(bool picked) {
    TweenScale::Begin(objScale.Get(), 0.1f, ScaleOf(_status) * (picked ? 1.05f : 1));
    HighlightNode(_status);
    if (!picked) return;
    spriteNode->SetSprite("NodeActive");
    spriteNode->SetColor(Theme::GetColor("gold").WithAlpha(spriteNode->Alpha()));
    SetActive(spriteNodeGlow, true);
}

void PanelMenuNodeSelectObject::FadeBesideRival(float end) {
    constexpr float Soft = 30;
    float half = widgetPrizes->Size().x / 2 * ScaleOf(_status);
    widgetPrizes->SetAlpha(std::clamp(1 - (end + half - _pos.x) / Soft, 0.0f, 1.0f));
}

void PanelMenuNodeSelectObject::FadeOutside(float left, float right) {
    constexpr float Soft = 80;
    auto shown = [&](float width) {
        float hidden = std::max(left - (_pos.x - width / 2), _pos.x + width / 2 - right);
        return std::clamp(1 - hidden / Soft, 0.0f, 1.0f);
    };
    widgetStands->SetAlpha(shown(CardsWidth() * ScaleOf(_status)));
    objMarker->SetAlpha(shown(objMarker->Size().x));
    auto wholeOrNone = [&](float width) {
        return _pos.x - width / 2 < left || _pos.x + width / 2 > right ? 0.0f : 1.0f;
    };
    constexpr float Circle = 120;
    spriteNode->SetAlpha(wholeOrNone(Circle));
    objMember->SetAlpha(wholeOrNone(objMember->Size().x));
}

void PanelMenuNodeSelectObject::FadeOutsideTop(float left, float right) {
    constexpr float Soft = 30;
    float outside = std::max(left - _pos.x, _pos.x - right) + BESIDE_TITLE;
    widgetAbility->SetAlpha(std::clamp(1 - outside / Soft, 0.0f, 1.0f));
}

// Shows the opponents as beaten. Other players may have beaten them before this player got there.
void PanelMenuNodeSelectObject::ShowBeaten() {
    if (IsDim(_status) || Content() != widgetFight.Get() || _nodeData->m_nodeFightList.empty()) return;
    ShowRobots(*gridFight, _nodeData->m_nodeFightList[0]->GetCharacterDetails(), eStatus::COMPLETED, false);
    ShowHealth(0, 1);
}

void PanelMenuNodeSelectObject::ShowMember(const std::string& name, std::int64_t seconds, bool isList) {
    SetActive(objMember, !name.empty());
    objMember->Get<UICollider>()->SetEnabled(isList);
    // Even a node that was taken long ago can be pressed, because the player may want to know who is there.
    if (!name.empty()) objButton->Object().SetActive(true);
    labelUserName->SetText(name);
    objTime->SetActive(seconds > 0);
    labelTimeRemaining->SetText(QVAsyncTimer::FormattedTime(seconds));
    // While another player fights here, the time that is left takes the place of the button.
    bool isBusy = seconds > 0, wasBusy = std::exchange(_isBusy, isBusy);
    if (isBusy || wasBusy) SetActive(objMarker, !isBusy && IsOpen(_status));
}

void PanelMenuNodeSelectObject::ShowCost(int energy, bool isPaid) {
    const bool isShown = energy > 0 || isPaid;
    objCost->SetActive(isShown);
    labelGo->SetWidth(isShown ? 130.0f : 190.0f);
    labelGo->SetPlace({isShown ? -34.0f : 0.0f, labelGo->Place().y});
    labelNode->SetText(energy > 0 ? std::to_string(energy) : "");
    spritePaid->SetActive(isPaid);
}

void PanelMenuNodeSelectObject::ShowPaid() {
    if (labelNode->Text().empty()) return;
    vfxCost->PlayParticle();
    ShowCost(0);
}

void PanelMenuNodeSelectObject::ChangeStatus(eStatus newStatus, bool progress) {
    if (progress) return void(StartRoutine("DelayedChangeStatus", DelayedChangeStatus(newStatus)));
    StopAllRoutines();
    UpdateNodeType(newStatus);
    LoadAbilities();  // another node may have lent its ability to this one
    HighlightNode(newStatus);
    TweenScale::Begin(objScale.Get(), 0, ScaleOf(newStatus));
    if (UIWidget* content = Content())
        TweenAlpha::Begin(&content->Object(), 0, newStatus == eStatus::INACTIVE ? 0.0f : 1.0f);
    LayLines(newStatus);
    objButton->Object().SetActive(newStatus != eStatus::INACTIVE && newStatus != eStatus::INVALID);
    // The node's button reaches up to the ability's name, which is a button of its own.
    const float top = widgetAbility->Place().y - widgetAbility->Height() / 2;
    // Lower edge of the touch area. Below it, an open node has a button. At other nodes the area includes the circle.
    const float bottom = IsOpen(newStatus) ? 51 : -53;
    objButton->SetHeight(top - bottom), objButton->SetPlace({0, (top + bottom) / 2});
    _status = newStatus;
}

Routine PanelMenuNodeSelectObject::DelayedChangeStatus(eStatus newStatus) {
    bool isPassed = newStatus == eStatus::INACTIVE;
    if (newStatus == eStatus::INVALID)
        for (std::size_t i = 0; i < lineObjects.size(); ++i) UpdateLine(int(i), newStatus);
    if (isPassed || newStatus == eStatus::INVALID) objButton->Object().SetActive(false);
    HighlightNode(newStatus);
    TweenScale::Begin(objScale.Get(), TIME_STATUS, ScaleOf(newStatus));
    if (!isPassed) UpdateNodeType(newStatus);
    else if (UIWidget* content = Content()) TweenAlpha::Begin(&content->Object(), TIME_STATUS, 0);
    if (!isPassed) co_await RealSeconds(TIME_STATUS);
    _status = newStatus;
}

bool PanelMenuNodeSelectObject::TellsPrize(eStatus status) const {
    if (!IsBranch()) return !IsDim(status);
    return IsOpen(status) && MapPosition::Mode() != eGameMode::ALLIANCE_WAR;
}

void PanelMenuNodeSelectObject::UpdateNodeType(eStatus status) {
    bool dim = IsDim(status);
    const auto& fights = _nodeData->m_nodeFightList;
    auto isHidden = [&](const NodeFight& fight) { return fight.m_matchType == eMatchType::MELEE; };
    if (Content() == widgetItem.Get()) PanelMenuItemObject::GrayOut(*gridItem, dim);
    if (Content() == widgetFight.Get() && !fights.empty())
        ShowRobots(*gridFight, fights[0]->GetCharacterDetails(), status, isHidden(*fights[0]));
    if (Content() == widgetChoice.Get()) {
        EpisodeNode::Robots robots;
        for (const auto& fight : fights)
            if (auto all = fight->GetCharacterDetails(); !all.empty()) robots.push_back(all[0]);
        ShowRobots(*gridChoice, robots, status, false);
        objOr->SetActive(!dim);
    }
    if (Content() == widgetGate.Get()) {
        spriteGate->SetSprite(status == eStatus::COMPLETED ? "IconLockOpen" : "IconLock");
        spriteGate->SetColor(GrayIf(dim));
    }
    if (status == eStatus::COMPLETED) ShowHealth(0, 1);
    else if (HasGiant()) {
        MapProgress& map = *PlayedMap::Progress();
        const bool isBeaten = map.IsNodeBeaten(_index);
        ShowHealth(isBeaten ? 0 : float(map.GetOpponentHealth(_index, 0, _giant)),
                   fights[0]->GetCharacterDetails()[std::size_t(_giant)]->m_Health);
    }
    spriteFightTitle->SetColor(GrayIf(dim));
    for (auto& badge : {badgeMatch, badgeFight}) {
        badge->SetInactive(dim);
        badge->ShowWord(!IsBranch() || IsOpen(status));
    }
    gridRewards->Object().SetActive(Content() == widgetFight.Get() && TellsPrize(status));
    if (gridRewards->Object().IsActive()) ShowPrize();
}

void PanelMenuNodeSelectObject::HighlightNode(eStatus status) {
    bool isDone = status == eStatus::COMPLETED || status == eStatus::INACTIVE,
         isReached = isDone || status == eStatus::ACTIVE;
    spriteNode->SetSprite(isReached ? "NodeActive" : "NodeInactive");
    Color taken{5 / 255.0f, 128 / 255.0f, 1 / 255.0f, 1}, closed{128 / 255.0f, 21 / 255.0f, 19 / 255.0f, 1};
    bool showsTaken = _completePrevious && !isReached;
    const Color color = showsTaken ? taken : status == eStatus::INVALID ? closed : Color::White;
    spriteNode->SetColor(color.WithAlpha(spriteNode->Alpha()));
    SetActive(spriteNodeGlow, IsOpen(status));
    SetActive(objCheck, isDone);
    SetActive(objMarker, IsOpen(status));
    SetActive(spriteNode, !IsOpen(status));  // an open node has a button in place of its circle
    if (isDone || status == eStatus::INVALID) {
        widgetRequirement->SetActive(false);
        SetActive(widgetAbility, false);
    }
    if (IsOpen(status)) LoadGender();
}
