#pragma once
#include <cstdint>

#include "core/ProgressionTypes.h"
#include "engine/widgets/Widgets.h"
#include "progression/EpisodeNode.h"
#include "screens/nodemap/PanelMenuNodeSelectBadgeObject.h"
#include "screens/nodemap/PanelMenuNodeSelectEvents.h"
#include "ui/ParticleSpawnner.h"

class CharacterDetails;
class EpisodeData;
class PanelMenuNodeSelectLineObject;

// One node of a map: what waits there, what it gives, how far the player is with it, and the ways that lead to it. The
// map keeps these and shows one node after another on each.
class PanelMenuNodeSelectObject : public engine::UIView {
public:
    // Of a node at least; of each opponent, with room for the badges, which stand beside the cards; of a giant.
    static constexpr float WIDTH_DEFAULT = 512, WIDTH_ROBOT = 316, WIDTH_GIANT = 576;
    static constexpr float BESIDE_TITLE = 215;  // so far left of it the map's title may end: its ability begins there

    // On a map that is one row the node moves itself behind the one before, which ends `widthPrev` wide at `pos`.
    void EnableNode(int i, glm::vec2 pos, float widthPrev, const Ptr<EpisodeNode>& node, const EpisodeData& episode,
                    int difficulty);
    void DisableNode();
    void ChangeStatus(eStatus newStatus, bool progress);  // at once, or animated
    void ShowCost(int energy, bool isPaid = false);       // of going there; 0 hides it
    void ShowPaid();
    void HideNodeFightInfo();                      // it has just been fought
    void Mark(bool picked);                        // its robot will be moved
    void FadeOutside(float left, float right);     // what stands there, where it isn't seen whole
    void FadeBesideRival(float end);               // the prizes below it: his name stands there
    void FadeOutsideTop(float left, float right);  // the words above it: a title and buttons stand there, too
    // Whose robot stands there, or who fights there for so many seconds more; empty hides it.
    void ShowMember(const std::string& name, std::int64_t seconds, bool isList = false);  // a press lists them
    void ShowBeaten();

    int Index() const { return _index; }  // -1 while it shows none
    const Ptr<EpisodeNode>& Data() const { return _nodeData; }
    float Width() const { return _width; }
    glm::vec2 Pos() const { return _pos; }
    float CardsWidth() const;
    float MapScale() const;  // of all that stands there
    float Room() const { return CardsWidth() * MapScale(); }
    void Spread(float factor);  // further from the first place
    eStatus Status() const { return _status; }

    // --- the ways from the nodes before
    void TransitionNode(float time, int line);  // the player comes along
    void UpdateLine(int index, eStatus newStatus);
    void SetLinesCompletePrevious(const std::vector<int>& completed);  // nodes of earlier visits

    HANDLER(OnButton_Select);
    HANDLER(OnButton_AbilityBadge);
    HANDLER(OnButton_Members) { PanelMenuNodeSelectEvents::OnWhoIsHereEvent(_index); }
    bool HasAbility() const;  // somebody there has one that the place gives
    void ShowPrize();         // of a fight; it changes when a boost or a belt ends
    void ShowWhoFits();       // by the colour of its rule: whether the player has somebody for it

private:
    WIDGET(SceneObject, objLine);
    WIDGET(UIWidget, objButton);
    WIDGET(SceneObject, objScale);
    WIDGET(UIWidget, objMarker);
    WIDGET(ParticleSpawnner, vfxComplete);
    WIDGET(UIWidget, widgetStands);  // all that stands at the node
    WIDGET(UISprite, objLastNodeVfx);
    WIDGET(UISprite, spriteNode);
    WIDGET(UISprite, spriteNodeGlow);
    WIDGET(SceneObject, objCheck);
    WIDGET(SceneObject, objCost);
    WIDGET(ParticleSpawnner, vfxCost);
    WIDGET(UILabel, labelNode);
    WIDGET(SceneObject, spritePaid);  // in place of that number
    WIDGET(UILabel, labelGo);
    WIDGET(UIWidget, widgetItem);
    WIDGET(UIGrid, gridItem);
    WIDGET(UIWidget, widgetFight);
    WIDGET(UIGrid, gridFight);
    WIDGET(UIWidget, widgetPrizes);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UISprite, spriteFightTitle);
    WIDGET(SceneObject, objGiant);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UILabel, labelHealth);
    WIDGET(PanelMenuNodeSelectBadgeObject, badgeMatch);
    WIDGET(PanelMenuNodeSelectBadgeObject, badgeFight);
    WIDGET(UIWidget, widgetChoice);
    WIDGET(UIGrid, gridChoice);
    WIDGET(SceneObject, objOr);
    WIDGET(UIWidget, widgetGate);
    WIDGET(UISprite, spriteGate);

    WIDGET(UIWidget, objMember);
    WIDGET(UILabel, labelUserName);
    WIDGET(SceneObject, objTime);
    WIDGET(UILabel, labelTimeRemaining);

    WIDGET(SceneObject, widgetRequirement);
    WIDGET(UISprite, spriteRequirementMask);
    WIDGET(UIGrid, gridRequirement);
    WIDGET(UIWidget, widgetAbility);
    WIDGET(UILabel, labelAbility);
    WIDGET(UISprite, spriteAbility);
    WIDGET(UISprite, spriteGender);

    void LoadRequirements();
    void ShowPlateSigns(bool ability, bool gender);
    void LoadAbilities();
    void LoadGender();
    UIWidget* Content() const;  // null for a node that shows nothing
    void FitToMap();
    void ShowRobots(UIGrid& grid, const EpisodeNode::Robots& robots, eStatus status, bool hidden);
    void ShowFight(const NodeFight& fight, eArenaType arena);
    void ShowGiant(const CharacterDetails* giant);  // null: none is here
    void ShowHealth(float health, float full);      // of the giant
    bool HasGiant() const { return _giant >= 0; }
    float ScaleOf(eStatus status) const;
    void UpdateNodeType(eStatus status);  // tints what stands there
    bool TellsPrize(eStatus status) const;
    void HighlightNode(eStatus status);
    Routine DelayedChangeStatus(eStatus newStatus);
    Routine DelayedTransitionNode(float time, int line);
    PanelMenuNodeSelectLineObject* GetLineObject(std::size_t index);
    void LayLines(eStatus status);
    bool IsBranch() const { return _nodeData && _nodeData->BranchValid(); }

    Ptr<EpisodeNode> _nodeData;
    std::vector<Ref<PanelMenuNodeSelectLineObject>> lineObjects;
    int _index = -1;
    float _width = WIDTH_DEFAULT, _before = 0;  // _before: to the node before, on a map that is one row
    glm::vec2 _pos{0, 0};
    eStatus _status = eStatus::LOCKED;
    bool _isBusy = false;  // another player fights there
    bool _completePrevious = false;
    int _giant = -1;  // which of the opponents is one
    bool _hasSmallCards = false;
};
