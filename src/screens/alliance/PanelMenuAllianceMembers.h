#pragma once
#include "screens/alliance/PanelMenuAllianceMemberObject.h"
#include "ui/PanelBase.h"

class QV_ClanJoinRequest;

// Somebody who wants to join the player's alliance.
class PanelMenuAllianceRequestObject : public engine::UIView {
public:
    void EnableRequest(Ptr<QV_ClanJoinRequest> request);
    HANDLER(OnButton_Accept);
    HANDLER(OnButton_Reject);
    HANDLER(OnButton_Select);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelTrail);  // how long he waits, and in which alliances he was

    Ptr<QV_ClanJoinRequest> _request;
};

// Who is in the player's alliance, and who would like to be.
class PanelMenuAllianceMembers : public PanelBase {
public:
    void Refresh();
    HANDLER(OnButton_Search);

private:
    WIDGET(UILabel, labelMembersTotal);
    WIDGET(UIScrollView, scrollMembers);
    WIDGET(UITable, gridMembers);
    WIDGET(UIScrollView, scrollRequests);
    WIDGET(UIGrid, gridRequests);
    WIDGET(SceneObject, objRequests);
    WIDGET(SceneObject, objNoRequests);
    WIDGET(UILabel, labelNoRequests);

    void PrepareEnablePanel(bool instant) override;
    Routine FollowRequests();

    AllianceMemberList members_;
    std::vector<Ref<PanelMenuAllianceRequestObject>> requests_;
};
