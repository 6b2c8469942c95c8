#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "progression/alliance/AsyncAlliance.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"

class QV_Clan;

// An alliance in a list. A press tells more of it.
class PanelMenuAllianceClanObject : public engine::UIView {
public:
    void EnableClan(Ptr<QV_Clan> clan);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Join);

private:
    WIDGET(AllianceSign, sign);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelMembers);
    WIDGET(UILabel, labelTrophy);
    WIDGET(UILabel, labelType);
    WIDGET(SceneObject, buttonJoin, Optional);  // a member only looks around

    void Bound() override;
    Ptr<QV_Clan> _clan;
    std::string _invite;  // of this alliance; or empty
};

// Three alliances that would take the player in; behind a button stand all that he looks for.
class PanelMenuAllianceClanSearch : public PanelBase {
public:
    bool CloseSearch();  // back to those that would take him in; false: he is there
    HANDLER(OnButton_OpenSearch);
    HANDLER(OnButton_Search);
    HANDLER(OnButton_Filter);  // any, open, on request
    HANDLER(OnButton_FlagSelect);
    HANDLER(OnClanNameChange);
    HANDLER(OnClanTagChange);

private:
    WIDGET(SceneObject, objFirst);
    WIDGET(RobotPlate, plate);
    WIDGETS(PanelMenuAllianceClanObject, clanCards);
    WIDGET(UIGrid, gridFirst);
    WIDGET(UILabel, labelFirst);
    WIDGET(UILabel, labelNone);
    WIDGET(SceneObject, objSearch);
    WIDGET(UIInput, inputName);
    WIDGET(UIInput, inputTag);
    WIDGET(UIInput, inputMembers);
    WIDGET(UILabel, labelPrivacy);
    WIDGET(UILabel, labelCountryCode);
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, scrollClans);
    WIDGET(UIGrid, gridClans);
    WIDGET(UILabel, labelResult);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void RegisterListeners() override { AttemptFetchRecommendedAlliances(); }

    void AttemptFetchRecommendedAlliances();
    bool CheckCriteria();  // tells the player what is too short
    void SendSearch(const TextMap& queries);
    void LoadClans(List<QV_Clan> clans, bool isSameSearch = false);
    Routine DelayedLookAgain();
    void ShowClans();
    void ShowFirst(const List<QV_Clan>& clans);
    void TellResult(const std::string& key);  // where alliances would stand; empty: nothing

    ::ClanPrivacy _filter = ::ClanPrivacy::none;  // none: any
    std::string selectedCountryCode;              // empty: any
    bool isRecommended = true;
    int searches_ = 0;
    TextMap queries_;  // of the last one
    List<QV_Clan> found_, inviting_;
    std::vector<Ref<PanelMenuAllianceClanObject>> clanObjects;
};
