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

// One node of a map: its opponents, its prizes, the player's progress, and the paths that lead to it.
class PanelMenuNodeSelectObject : public engine::UIView {
public:
    // Minimum width of a node; width for each opponent, with room for the badges beside the cards; width of a giant.
    static constexpr float WIDTH_DEFAULT = 512, WIDTH_ROBOT = 316, WIDTH_GIANT = 576;
    // Distance from a node to the end of the map's title on its left.
    static constexpr float BESIDE_TITLE = 215;

    // On a map with a single row, the previous node is `widthPrev` wide and stands at `pos`.
    void EnableNode(int i, glm::vec2 pos, float widthPrev, const Ptr<EpisodeNode>& node, const EpisodeData& episode,
                    int difficulty);
    void DisableNode();
    void ChangeStatus(eStatus newStatus, bool progress);  // with an animation if `progress` is true
    void ShowCost(int energy, bool isPaid = false);       // 0 hides it, unless the player has paid already
    void ShowPaid();
    void HideNodeFightInfo();
    void Mark(bool picked);                     // marks the node whose defender will be moved
    void FadeOutside(float left, float right);  // fades parts of the node that aren't between these two edges
    void FadeBesideRival(float end);            // hides the prizes where the rival's name stands
    void FadeOutsideTop(float left,
                        float right);  // hides the text above the node if it would lie under the map's title or buttons
    // Shows a text at the node, such as the name of a player who fights there, and for how many more seconds. An empty
    // text hides it. isList: a press on the text lists all players who are there.
    void ShowMember(const std::string& name, std::int64_t seconds, bool isList = false);
    void ShowBeaten();

    int Index() const { return _index; }  // -1: this object is unused
    const Ptr<EpisodeNode>& Data() const { return _nodeData; }
    float Width() const { return _width; }
    glm::vec2 Pos() const { return _pos; }
    float CardsWidth() const;
    float MapScale() const;
    float Room() const { return CardsWidth() * MapScale(); }
    float BadgeRoom() const { return 2 * BadgeGap() * MapScale(); }  // to the left of the cards
    void Spread(float factor);
    eStatus Status() const { return _status; }

    void TransitionNode(float time, int line);  // shows how the player walks along the path number `line` to this node
    void UpdateLine(int index, eStatus newStatus);
    void SetLinesCompletePrevious(const std::vector<int>& completed);

    HANDLER(OnButton_Select);
    HANDLER(OnButton_AbilityBadge);
    HANDLER(OnButton_Members) { PanelMenuNodeSelectEvents::OnWhoIsHereEvent(_index); }
    bool HasAbility() const;  // an opponent at this node has been given an additional ability
    void ShowPrize();
    void ShowWhoFits();

private:
    float BadgeGap() const;  // distance from the cards to the middle of the badges beside them
    WIDGET(SceneObject, objLine);
    WIDGET(UIWidget, objButton);
    WIDGET(SceneObject, objScale);
    WIDGET(UIWidget, objMarker);
    WIDGET(ParticleSpawnner, vfxComplete);
    WIDGET(UIWidget, widgetStands);
    WIDGET(UISprite, objLastNodeVfx);
    WIDGET(UISprite, spriteNode);
    WIDGET(UISprite, spriteNodeGlow);
    WIDGET(SceneObject, objCheck);
    WIDGET(SceneObject, objCost);
    WIDGET(ParticleSpawnner, vfxCost);
    WIDGET(UILabel, labelNode);
    WIDGET(SceneObject, spritePaid);  // a sign in place of the energy, if the player has paid it already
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
    UIWidget* Content() const;
    void FitToMap();
    void ShowRobots(UIGrid& grid, const EpisodeNode::Robots& robots, eStatus status, bool hidden);
    void ShowFight(const NodeFight& fight, eArenaType arena);
    void ShowGiant(const CharacterDetails* giant);  // null: there is no giant
    void ShowHealth(float health, float full);      // shows the giant's health
    bool HasGiant() const { return _giant >= 0; }
    float ScaleOf(eStatus status) const;
    void UpdateNodeType(eStatus status);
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
    float _width = WIDTH_DEFAULT, _before = 0;  // _before: distance to the previous node, on a map with a single row
    glm::vec2 _pos{0, 0};
    eStatus _status = eStatus::LOCKED;
    bool _isBusy = false;  // another player is fighting at this node
    bool _completePrevious = false;
    int _giant = -1;  // index of the giant among the opponents; -1: none
    bool _hasSmallCards = false;
};
