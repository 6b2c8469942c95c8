#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"
#include "online/clan/AsyncAlliance.h"
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/squad/RobotPlate.h"
#include "ui/PanelBase.h"

class QV_Clan;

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
    WIDGET(SceneObject, buttonJoin, Optional);

    void Bound() override;
    Ptr<QV_Clan> _clan;
    std::string _invite;
};

class PanelMenuAllianceClanSearch : public PanelBase {
public:
    bool CloseSearch();  // returns from the search to the recommended alliances; false if the search isn't open
    HANDLER(OnButton_OpenSearch);
    HANDLER(OnButton_Search);
    HANDLER(OnButton_Filter);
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
    bool CheckCriteria();  // if a criterion is too short, tells the player and returns false
    void SendSearch(const TextMap& queries);
    void LoadClans(List<QV_Clan> clans, bool isSameSearch = false);
    Routine DelayedLookAgain();
    void ShowClans();
    void ShowFirst(const List<QV_Clan>& clans);
    void TellResult(const std::string& key);

    ::ClanPrivacy _filter = ::ClanPrivacy::none;  // none: any alliance
    std::string selectedCountryCode;              // the country to search in; empty: any
    bool isRecommended = true;
    int _searches = 0;
    TextMap _queries;
    List<QV_Clan> _found, _inviting;
    std::vector<Ref<PanelMenuAllianceClanObject>> clanObjects;
};
