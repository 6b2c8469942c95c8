#pragma once
#include <optional>
#include <vector>

#include "online/records/QV_Types.h"
#include "robots/SquadInfo.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/nodemap/PanelMenuNodeSelectShardObject.h"
#include "ui/PanelBase.h"

class PanelMenuAllianceHome : public PanelBase {
public:
    // The best robots of other members, at most three, the rarest first. If the alliance has a single member, that
    // member's best robot.
    static std::vector<SquadInfo> RobotsOf(const QV_Clan& clan);
    void Refresh();
    void AskForSeason();
    Event<> OnSearch;
    HANDLER(OnButton_Fight);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_Search) { OnSearch(); }
    HANDLER(OnButton_Edit);
    HANDLER(OnButton_Icon);
    HANDLER(OnButton_Leave);
    HANDLER(OnButton_Dissolve);

private:
    WIDGET(AllianceSign, sign);
    WIDGET(UILabel, labelAllianceName);
    WIDGET(UILabel, labelDescription);
    WIDGET(UILabel, labelLeader);
    WIDGET(UILabel, labelMembers);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelSeasonLoyalty);  // the alliance's points in the current season, or in the last one
    WIDGET(UILabel, labelSeasonRank);
    WIDGET(UILabel, labelAllianceType);
    WIDGET(UILabel, labelCountry);
    WIDGET(UILabel, labelDateCreated);
    WIDGET(PanelMenuNodeSelectShardObject, shardObject);
    WIDGETS(UILabel, labelsNews);
    WIDGETS(UILabel, labelsNewsTime);
    WIDGET(SceneObject, objNoNews);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonEdit);
    WIDGET(SceneObject, buttonLeave);
    WIDGET(UIWidget, buttonDissolve);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    void ShowRobots(const QV_Clan& clan);
    void ShowSeason();
    void ShowNews();
    Routine DelayedShowNews();
    Routine DelayedExplain();

    std::optional<std::vector<SquadInfo>> beside;
};
