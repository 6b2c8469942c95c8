#include "screens/nodemap/PanelMenuNodeSelectObject.h"

#include <string>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/Contender.h"
#include "player/PlayerData.h"
#include "progression/MatchUp.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGamePlayerObject.h"
#include "screens/nodemap/PanelMenuNodeSelectObjectRequirement.h"
#include "screens/squad/PanelPopUpAbility.h"
#include "screens/squad/SquadLook.h"
#include "ui/PopUpBase.h"

// Explains the ability that the opponents at a node have been given.
class PanelPopupAbilityNode : public PopUpBase {
public:
    static void Open(const Ptr<EpisodeNode>& node);

protected:
    WIDGET(SceneObject, objAbility);
    WIDGET(UILabel, labelInfo);

    void Appear() override { RestartRoutine("Follow", Follow()); }
    Routine Follow();
    Ptr<EpisodeNode> _node;
    Ref<PanelPopupAbilityObject> _row;
};

LAYOUT_CLASS(PanelPopupAbilityNode);

// Finds the ability that the node's opponents show, and the robot that has it.
static Ptr<AbilityBase> FindAbility(const EpisodeNode& node, Ptr<Contender>& robot) {
    auto taught = PlayedMap::GetAbility(node);
    for (const auto& opponent : taught ? node.GetAllOpponentsList() : std::vector<Ptr<OpponentData>>()) {
        if (!opponent->m_characterDetails) continue;
        robot = Make<Contender>(opponent->m_characterDetails);
        if (auto ability = robot->GetAbilityByKey(taught->m_ability)) return ability;
    }
    return {};
}

static std::string NamesAt(const std::vector<const EpisodeNode*>& nodes) {
    std::vector<std::string> names;
    for (const EpisodeNode* node : nodes)
        if (auto robot = node->GetOpponent(0, 0)) names.push_back(robot->m_characterDetails->GetNameDisplay());
    return Join(names, ", ");
}

static std::string WhoLends(const EpisodeNode& node) {
    std::string to = NamesAt(PlayedMap::GetInfluenced(node)), from = NamesAt(PlayedMap::GetInfluencers(node));
    return !to.empty()     ? Localize("k_WAR_LENDS_ABILITY", to)
           : !from.empty() ? Localize("k_WAR_LENT_ABILITY", from)
                           : "";
}

void PanelPopupAbilityNode::Open(const Ptr<EpisodeNode>& node) {
    auto& popup = PopupManager::Open<PanelPopupAbilityNode>();
    popup._node = node;
    popup._row = &Layout::Make<PanelPopupAbilityObject>(*popup.objAbility);
    popup.Filled();
}

Routine PanelPopupAbilityNode::Follow() {
    Ptr<Contender> robot;
    while (auto ability = FindAbility(*_node, robot)) {
        _row->EnableAbility(false, *robot, *ability, nullptr, false);
        labelInfo->SetText(WhoLends(*_node));
        co_await RealSeconds(0.5);
    }
    OnButton_Close();
}

void PanelMenuNodeSelectObject::LoadRequirements() {
    const EntryEligibilty* rules = _nodeData->GetEligibility();
    SetActive(widgetRequirement, rules != nullptr);
    if (!rules) return;
    const auto& fights = _nodeData->m_nodeFightList;
    bool isReady = _nodeData->HasFight() && !fights.empty() && fights[0]->m_fight;
    int count = PanelMenuNodeSelectObjectRequirement::ShowRules(
        *rules, *gridRequirement, isReady ? MatchUp(*_nodeData, 0).Gender() : eFightGender::MIX);
    spriteRequirementMask->SetWidth(float(count) * gridRequirement->cellWidth + 24);
    ShowWhoFits();
}

// Shows the node's rule about robots in gold if the player's robots meet it, and in red otherwise.
void PanelMenuNodeSelectObject::ShowWhoFits() {
    std::string missing;
    bool meets = _nodeData->Admits(PlayerData::Instance->AllCharacters(), missing);
    spriteRequirementMask->SetColor(meets ? Color{253 / 255.0f, 183 / 255.0f, 0, 1} : Color{1, 0, 0, 1});
}

void PanelMenuNodeSelectObject::ShowPlateSigns(bool ability, bool gender) {
    SetActive(spriteAbility, ability);
    SetActive(spriteGender, gender);
    labelAbility->SetWidth(gender ? 136.0f : 176.0f);
    labelAbility->SetPlace({ability && !gender ? 20 : 0, 0});
}

bool PanelMenuNodeSelectObject::HasAbility() const {
    Ptr<Contender> robot;
    return bool(FindAbility(*_nodeData, robot));
}

void PanelMenuNodeSelectObject::LoadAbilities() {
    Ptr<Contender> robot;
    auto ability = _nodeData->GetEligibility() ? Ptr<AbilityBase>() : FindAbility(*_nodeData, robot);
    SetActive(widgetAbility, bool(ability));
    if (!ability) return;
    ShowPlateSigns(true, false);
    // The name is cyan if another node has lent the ability.
    labelAbility->SetColor(_nodeData->GetAbilityValid() ? Color::White : Theme::GetColor("cyan"));
    labelAbility->SetText(ToUpper(AbilityTexts::GetGameplayAbilityName(ability->m_eAbility)));
    spriteAbility->SetSprite(PanelGamePlayerAbilityObject::GetAbilitySprite(ability->m_eAbilityType));
    spriteAbility->SetColor(PanelGamePlayerAbilityObject::GetAbilityFillColor(ability->m_eAbilityType));
}

// If the node offers two fights, the gender is shown only if it is the same for both.
void PanelMenuNodeSelectObject::LoadGender() {
    const auto& fights = _nodeData->m_nodeFightList;
    const bool isChoice = Content() == widgetChoice.Get(), isFight = isChoice || Content() == widgetFight.Get();
    if (_nodeData->GetEligibility() || !isFight || fights.empty() || !fights[0]->m_fight) return;
    const MatchUp first(*_nodeData, 0);
    std::string rule = first.GenderRule();
    if (rule.empty() || (isChoice && MatchUp(*_nodeData, int(fights.size()) - 1).GenderRule() != rule)) return;
    spriteGender->SetSprite(SquadLook::GetGenderSprite(first.Gender()));
    Ptr<Contender> robot;
    if (FindAbility(*_nodeData, robot)) return ShowPlateSigns(true, true);
    SetActive(widgetAbility, true);
    ShowPlateSigns(false, false);
    labelAbility->SetColor(Color::White);
    labelAbility->SetText(ToUpper(rule));
}

void PanelMenuNodeSelectObject::OnButton_AbilityBadge() {
    Ptr<Contender> robot;
    if (FindAbility(*_nodeData, robot)) return PanelPopupAbilityNode::Open(_nodeData);
    PopupManager::Tell(Localize("k_NODE_REQ_TITLE"), MatchUp(*_nodeData, 0).GenderRule());
}
