#pragma once
#include "screens/alliance/PanelMenuAllianceMemberObject.h"
#include "ui/PanelBase.h"

class QV_ClanJoinRequest;

class PanelMenuAllianceRequestObject : public engine::UIView {
public:
    void EnableRequest(Ptr<QV_ClanJoinRequest> request);
    HANDLER(OnButton_Accept);
    HANDLER(OnButton_Reject);
    HANDLER(OnButton_Select);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    // How long the request to join is still valid, and the last alliances that the player who sent it has left.
    WIDGET(UILabel, labelTrail);

    Ptr<QV_ClanJoinRequest> _request;
};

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
