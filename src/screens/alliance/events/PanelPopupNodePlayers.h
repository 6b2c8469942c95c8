#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

struct CoopPlayerStats;
class QV_User;

class PanelPopupNodePlayerObject : public engine::UIView {
public:
    // `user` is null if the player is no longer known.
    void EnablePlayer(const CoopPlayerStats& stats, const QV_User* user, const std::string& damage);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelCountry);
    WIDGET(UILabel, labelDamage);
    WIDGET(UILabel, labelDefeats);
    WIDGET(SceneObject, objOnline);
};

// Lists the players who have fought at a map node or on a shared map.
class PanelPopupNodePlayers : public PopUpBase {
public:
    using Players = std::function<std::vector<CoopPlayerStats>()>;
    using FindUser = std::function<Ptr<QV_User>(const std::string& userName)>;
    // Shows each player's damage as a share of the opponents' health. The numbers themselves couldn't be compared,
    // because giants are as strong as the player who fights them.
    static void OpenForGroup(const Players& players, const FindUser& find);
    static void OpenForPlace(const Players& players, const FindUser& find);
    // With `onlyGiants`, the members fight together only against the giants of the map, and otherwise against all
    // opponents.
    static void OpenForMembers(const Players& players, bool onlyGiants);

protected:
    WIDGET(UIScrollView, scrollPlayers);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelColumnDefeats);
    WIDGET(UILabel, labelColumnDamage);

private:
    static PanelPopupNodePlayers* Open(const Players& players, const FindUser& find, bool onlyGiants, bool isInShares);
    void Show();
    void SeeWhoIsHere() const;
    void Appear() override;
    Routine DelayedFollow();

    Players _players;
    FindUser _find;
    bool _isInShares = false;
    std::vector<Ref<PanelPopupNodePlayerObject>> _rows;
};
