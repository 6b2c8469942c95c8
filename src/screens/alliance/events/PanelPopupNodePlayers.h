#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

struct CoopPlayerStats;
class QV_User;

// What one player has done there.
class PanelPopupNodePlayerObject : public engine::UIView {
public:
    // Null: nobody knows him any more.
    void EnablePlayer(const CoopPlayerStats& stats, const QV_User* user, const std::string& damage);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelCountry);
    WIDGET(UILabel, labelDamage);
    WIDGET(UILabel, labelDefeats);
    WIDGET(SceneObject, objOnline);
};

// The players who have fought at a place, or on a whole map that they share, whoever took most from its opponents
// first. They go on while he reads.
class PanelPopupNodePlayers : public PopUpBase {
public:
    using Players = std::function<std::vector<CoopPlayerStats>()>;  // as they are now
    using FindUser = std::function<Ptr<QV_User>(const std::string& userName)>;
    // Of an event's group. Each meets its giants as strong as fits himself, so only shares can be compared.
    static void OpenForGroup(const Players& players, const FindUser& find);
    static void OpenForPlace(const Players& players, const FindUser& find);  // those of the group who stand there now
    // Of the player's alliance. They share all opponents of a map, or only its giants.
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
