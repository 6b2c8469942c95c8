#include "screens/nodemap/PanelPopUpEnhancementChoices.h"

#include <algorithm>

#include "fight/match/FightNames.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeProgressionData.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopUpEnhancementChoicesObject);
LAYOUT_CLASS(PanelPopUpEnhancementChoices);

using ChoiceLook = PanelPopUpEnhancementChoicesObject::Look;

void PanelPopUpEnhancementChoicesObject::EnableEnhancementChoiceObject(const EnhancementData& enhancement, Look look,
                                                                       Callback<> select) {
    _select = std::move(select);
    auto& [type, value, player] = enhancement;
    labelTitle->SetText(FightNames::GetGameplayEnhancementTitle(type, value));
    labelName->SetText(FightNames::GetGameplayEnhancementDesc(type, value, player));
    spriteBkg->SetSprite(look == Look::Chosen ? "ButtonMetalSilver" : "ButtonMetalBlack");
    spriteBkg->SetColor(look == Look::Chosen ? Color{0.34f, 0.42f, 0.55f, 1} : Color::White);
    buttonUse->SetActive(look == Look::Selectable);
    labelActive->SetActive(look == Look::Chosen);
    objLocked->SetActive(look == Look::Locked);
}

PanelPopUpEnhancementChoices* PanelPopUpEnhancementChoices::Open(Ptr<EpisodeNode> node, bool teamEditable,
                                                                 const std::string& tag, PopupCallback closed) {
    if (!PopupManager::Instance) return nullptr;
    auto& popup = PopupManager::Open<PanelPopUpEnhancementChoices>(std::move(closed), tag);
    popup.epNodeData = std::move(node);
    popup.isReadOnly = teamEditable;
    popup.LoadEnhancementChoices();
    return &popup;
}

static bool IsOnMap(const EpisodeNode& place) {
    const Ptr<EpisodeData> episode = PlayedMap::Episode();
    return episode && std::ranges::any_of(episode->GetDifficulty(PlayedMap::DifficultyIndex()).Nodes,
                                          [&](auto& node) { return node.Get() == &place; });
}

const EnhancementData* PanelPopUpEnhancementChoices::SavedChoice(const EpisodeNode& place) {
    MapProgress* progress = PlayedMap::Progress();
    DifficultyProgressionData* map = progress ? progress->GetDifficultyData() : nullptr;
    // After the last fight of a map, the story has moved on to the next map, but the old nodes are still shown. The
    // choice is then in the record of the old map.
    if (auto* story = dynamic_cast<StoryModeProgressionData*>(progress); story && !IsOnMap(place))
        map =
            story->GetDifficultyData(story->m_prevSeasonIndex, story->m_prevEpisodeIndex, story->m_prevDifficultyIndex);
    const NodeProgressionData* node = map ? map->GetNode(place.m_id) : nullptr;
    return node && node->m_userChosenEnhancement.IsValid() ? &node->m_userChosenEnhancement : nullptr;
}

void PanelPopUpEnhancementChoices::LoadEnhancementChoices() {
    const EnhancementData* saved = SavedChoice(*epNodeData);
    const EnhancementData& chosen = saved ? *saved : epNodeData->m_UserChosenEnhancement;
    const auto& choices = epNodeData->m_EnhancementChoices;
    gridActive->transform().SetLocalScale(glm::vec3(3 / std::max(3.0f, float(choices.size()))));
    ShowTiles(enhancementObjects, *gridActive, choices.size(), [&](auto& tile, std::size_t i) {
        ChoiceLook look = isReadOnly             ? ChoiceLook::Locked
                          : choices[i] == chosen ? ChoiceLook::Chosen
                          : saved                ? ChoiceLook::Locked
                                                 : ChoiceLook::Selectable;
        tile.EnableEnhancementChoiceObject(
            choices[i], look, {this, [this, i] {
                                   epNodeData->SetUserChosenEnhancement(epNodeData->m_EnhancementChoices[i]);
                                   LoadEnhancementChoices();
                                   OnChosen();
                               }});
    });
    enterWaitsForChoice = !isReadOnly && std::ranges::count(choices, chosen) == 0;
}
