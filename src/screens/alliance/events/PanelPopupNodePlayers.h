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
    void EnablePlayer(const CoopPlayerStats& stats, const QV_User* user);  // null: nobody knows him any more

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
    static void Open(const Players& players, const FindUser& find);
    static void OpenForMembers(const Players& players);  // of the player's alliance

protected:
    WIDGET(UIScrollView, scrollPlayers);
    WIDGET(UIGrid, gridPlayers);

private:
    void Show();
    void Appear() override;
    Routine DelayedFollow();

    Players _players;
    FindUser _find;
    std::vector<Ref<PanelPopupNodePlayerObject>> _rows;
};
