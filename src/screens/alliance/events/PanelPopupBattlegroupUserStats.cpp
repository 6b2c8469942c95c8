#include "screens/alliance/events/PanelPopupBattlegroupUserStats.h"

#include <cmath>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "player/items/EventSetItemsUsage.h"
#include "player/items/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/MemberName.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuBattlegroupStatObject);
LAYOUT_CLASS(PanelPopupBattlegroupUserStats);

std::string PanelMenuBattlegroupStatObject::ItemsUsed(const EventSetItemsUsage::Used& items) {
    const EventSetItemsUsage& rules = *Warehouse::Instance().m_AllianceEventSetItemsUsage;
    std::string used = std::to_string(EventSetItemsUsage::Count(items));
    return rules.limit >= 0 ? fmt::format("{}/{}", used, rules.limit) : used;
}

void PanelMenuBattlegroupStatObject::EnableTeam(const std::string& userName, const UserStats& stats) {
    labelUserName->SetText(MemberName(userName));
    labelContribution->SetText(FormatText("{0:n0}", std::floor(stats.Points)));
    labelWins->SetNumber(stats.Wins);
    labelItemsAvailable->SetText(ItemsUsed(stats.ItemsUsed));
    for (std::size_t i = 0; i < spritesCharacterFrame.size(); ++i) {
        const MemberRobot member = i < stats.CharacterList.size() ? stats.CharacterList[i] : MemberRobot();
        auto robot = CharMasterCollection::Instance().GetCharacter(member.info.ID, member.info.Rarity);
        SetActive(spritesCharacterFrame[i], bool(robot));
        if (!robot) continue;
        spritesCharacterFrame[i]->SetSprite(SquadLook::GetCharacterFrame(member.info.Rarity, false));
        texturesCharacter[i]->SetPicture(SquadLook::Portrait(member.info));
        texturesCharacter[i]->SetGray(member.health <= 0);
        barsHealth[i]->SetValue(member.health);
    }
}

void PanelPopupBattlegroupUserStats::Open(const Ptr<EventData>& event, int group) {
    auto& popup = PopupManager::Open<PanelPopupBattlegroupUserStats>();
    popup._event = event, popup._group = std::size_t(group);
    AllianceEventProgressionData::OnEventSetsChanged.Add(&popup, [&popup](auto&) { popup.ShowGroup(); });
    popup.ShowGroup();
}

// After the end of the set of maps, the popup keeps its last state.
void PanelPopupBattlegroupUserStats::ShowGroup() {
    const auto* record = AllianceEventProgressionData::Of(_event);
    const EventSetData* set = record ? record->ActiveEventSet() : nullptr;
    if (!set || _group >= set->m_BattleGroupList.size()) return;
    const BattleGroupData& group = set->m_BattleGroupList[_group];
    title->SetText(Localize("k_BG_GROUP", group.id + 1));
    objMap->ShowMap(*_event->m_episodeData, group);
    objEmpty->SetActive(group.userStatsData.empty());
    objColumns->SetActive(!group.userStatsData.empty());
    bool isFirst = _players.empty();
    // Fighters are listed in the order in which they have joined, so that the rows don't move while the player reads.
    std::vector<std::pair<std::string, UserStats>> fighters(group.userStatsData.begin(), group.userStatsData.end());
    StableSort(fighters, {}, [](auto& fighter) { return fighter.second.Joined; });
    ShowTiles(_players, *gridPlayers, fighters.size(),
              [&](auto& row, std::size_t i) { row.EnableTeam(fighters[i].first, fighters[i].second); });
    if (isFirst) scrollPlayers->ResetPosition();
}
