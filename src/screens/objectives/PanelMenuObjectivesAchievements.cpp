#include "screens/objectives/PanelMenuObjectivesAchievements.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/frontend/MachineSign.h"
#include "player/PlayerInventory.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/AchivementManager.h"

LAYOUT_CLASS(PanelMenuObjectivesAchievements);
LAYOUT_CLASS(PanelMenuObjectivesAchievementsObject);

void PanelMenuObjectivesAchievementsObject::EnableAchievement(const AchivementBase& achievement) {
    Object().SetActive(true);
    bool done = achievement.IsComplete;
    labelTitle->SetText(achievement.GetAchHeadingText());
    labelObjective->SetText(done ? achievement.GetAchCompleteText() : achievement.GetAchObjectiveText());
    labelProgress->SetText(
        FormatText("{0}/{1}", std::min(achievement.Count, achievement.Threshold), achievement.Threshold));
    barProgress->SetValue(std::min(achievement.Progress(), 1.0f));
    labelGold->SetNumber(achievement.goldRwd);
    objOpen->SetActive(!done);
    objClaimed->SetActive(done);
}

void PanelMenuObjectivesAchievements::InitializePanel() {
    // Shows the list anew, because a robot that the player has just been given may count for an achievement.
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (!IsShown()) return;
        const glm::vec2 read = scrollAchievements->Panel().Place();
        LoadAchievements();
        scrollAchievements->MoveRelative(read - scrollAchievements->Panel().Place());
    });
    while (int(achObjects.size()) < Rows * gridAchievements->maxPerLine) {
        auto& row = Layout::Make<PanelMenuObjectivesAchievementsObject>(*gridAchievements);
        row.Object().name = fmt::format("{:02}_Achievement", achObjects.size());
        achObjects.push_back(&row);
    }
    gridAchievements->scrollbar = objScrollbar;
    gridAchievements->Init(Rows, scrollAchievements->Panel().Height(),
                           {this, &PanelMenuObjectivesAchievements::WrapRow});
}

void PanelMenuObjectivesAchievements::LoadAchievements() {
    const GameManager& hub = *GameManager::Instance;
    achList = AchivementManager::Instance->GetAchievements(hub.m_EnableFiveStarRating, hub.m_EnableSixStarRating);
    auto next = AchivementManager::GetNearest(achList, nextObjects.size());
    for (std::size_t i = 0; i < nextObjects.size(); ++i)
        if (i < next.size()) nextObjects[i]->EnableAchievement(*next[i]);
        else nextObjects[i]->DisableAchievement();
    for (int row = 0; row < Rows; ++row) WrapRow(row * gridAchievements->maxPerLine, row);
    gridAchievements->Reposition(int(achList.size()), 0);
    scrollAchievements->ResetPosition();
}

void PanelMenuObjectivesAchievements::WrapRow(int index, int row) {
    for (int i = 0; i < gridAchievements->maxPerLine; ++i) {
        auto& object = achObjects[std::size_t(index + i)];
        std::size_t shown = std::size_t(row * gridAchievements->maxPerLine + i);
        if (shown < achList.size()) object->EnableAchievement(*achList[shown]);
        else object->DisableAchievement();
    }
}

LAYOUT_CLASS(PanelPopupPlayerAchievements);

void PanelPopupPlayerAchievements::Open(const std::string& userName, const std::string& name) {
    auto& popup = PopupManager::Open<PanelPopupPlayerAchievements>();
    popup.labelTitle->SetText(Localize("k_PROFILE_HIS_ACHIEVEMENTS", MachineSign::NameOf(userName, name)));
    popup.labelResult->SetKey("k_CONNECT_FETCH");
    AskService(GetUserAchievements{{"username", userName}}, {&popup, [&popup](auto& all) {
                                                                 if (all) popup.Show(*all);
                                                                 else popup.labelResult->SetKey("k_POP_ERROR_MISC");
                                                             }});
}

void PanelPopupPlayerAchievements::Show(const std::vector<QV_UserAchievement>& all) {
    labelResult->SetKey("k_PROFILE_NO_ACHIEVEMENTS");
    for (const QV_UserAchievement& kind : all) {
        if (kind.completed_goals.empty()) continue;
        auto level = ParseEnum(kind.completed_goals.back().description, eAchivementType::None);
        const auto& known = AchivementManager::Instance->m_achListWithProgress;
        auto found = std::ranges::find(known, level, &AchivementBase::AchivementType);
        if (found == known.end()) continue;
        AchivementBase reached = *found;
        reached.Count = reached.Threshold, reached.IsComplete = true;
        auto& row = Layout::Make<PanelMenuObjectivesAchievementsObject>(*gridAchievements);
        row.EnableAchievement(reached);
        labelResult->SetText("");
    }
    gridAchievements->Reposition();
    scrollAchievements->ResetPosition();
}
