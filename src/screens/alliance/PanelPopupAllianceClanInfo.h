#pragma once
#include "screens/alliance/AllianceSign.h"
#include "screens/alliance/PanelMenuAllianceMemberObject.h"
#include "ui/PopUpBase.h"

class QV_Clan;
class QV_GameScores;

class PanelPopupAllianceClanInfo : public PopUpBase {
public:
    // `inviteId` is the id of an invitation from this alliance, or empty.
    static void Open(Ptr<QV_Clan> clan, const std::string& inviteId);
    HANDLER(OnButton_Join);
    HANDLER(OnButton_Leave);
    HANDLER(OnButton_Dissolve);

private:
    WIDGET(AllianceSign, sign);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelDesc);
    WIDGET(SceneObject, objFacts);
    WIDGET(UILabel, labelLeader);
    WIDGET(UILabel, labelMembers);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelType);
    WIDGET(UILabel, labelDateCreated);
    WIDGET(UILabel, labelSeason);  // points and rank in the current season, or in the last one
    WIDGET(UIWidget, buttonJoin);
    WIDGET(UILabel, labelJoin);
    WIDGET(SceneObject, buttonLeave);
    WIDGET(UIWidget, buttonDissolve);
    WIDGET(UIScrollView, scrollMembers);
    WIDGET(UITable, gridMembers);

    void ShowPopup(Ptr<QV_Clan> clan, const std::string& inviteId);
    void Appear() override;
    void SetInvitation(const std::string& id);
    void Ask();
    void LoadInfo();
    void TellMissing();
    Routine DelayedFollow();
    void LoadSeason();
    int _rankedFrom = 0;  // the row from which on this alliance is searched in the ranking
    void ShowSeason(const QV_GameScores& board);
    void ShowNoPoints();
    void UpdateJoinRequest();
    Ptr<QV_Clan> _clan;
    std::string _inviteId;
    bool _isOwn = false;
    bool _isTold = false;
    void TellShown();
    AllianceMemberList _members;
};
