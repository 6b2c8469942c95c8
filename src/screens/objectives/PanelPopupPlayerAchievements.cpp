#include "screens/objectives/PanelPopupPlayerAchievements.h"

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "online/service/Ask.h"
#include "progression/quests/AchivementBase.h"
#include "progression/quests/AchivementManager.h"
#include "screens/objectives/PanelMenuObjectivesAchievements.h"

LAYOUT_CLASS(PanelPopupPlayerAchievements);

void PanelPopupPlayerAchievements::Open(const std::string& userName, const std::string& name) {
    auto& popup = PopupManager::Open<PanelPopupPlayerAchievements>();
    popup.labelTitle->SetText(Localize("k_PROFILE_HIS_ACHIEVEMENTS", UILabel::Plain(name)));
    popup.labelResult->SetKey("k_CONNECT_FETCH");
    AskService(GetUserAchievements{{"username", userName}}, {&popup, [&popup](auto& all) {
                                                                 if (all) popup.Show(*all);
                                                                 else popup.labelResult->SetKey("k_POP_ERROR_MISC");
                                                             }});
}

void PanelPopupPlayerAchievements::Show(const std::vector<QV_UserAchievement>& all) {
    labelResult->SetText("");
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
    }
    gridAchievements->Reposition();
    scrollAchievements->ResetPosition();
}
