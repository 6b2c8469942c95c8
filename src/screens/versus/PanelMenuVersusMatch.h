#pragma once
#include <optional>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
class PanelMenuSquadObject;
struct VersusRecord;

// One of the two players of a match: name, record and robots.
class PanelMenuVersusSide : public engine::UIView {
public:
    struct Person {
        std::string name, country;
        int level = 1;
        bool hasSeasonPass = false;
        std::int64_t respect = -1;  // points in the season; -1: the best winning streak is shown instead
        bool isInDuel = false;      // the record only counts fights between these two players
        bool hasOneRecord = false;  // for bots: their wins and defeats aren't divided by mode
    };
    using Robots = std::vector<Ptr<CharacterDetails>>;
    void Show(const Person& who, const VersusRecord& record, const Robots& robots, const Robots& mates);
    void ShowFights(int won, int lost);
    void ShowSeasonPass(bool shown) { objSeasonPass->SetActive(shown); }
    HANDLER(OnButton_SeasonPass);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(SceneObject, objSeasonPass);
    WIDGET(UILabel, labelWinStreakBest);
    WIDGET(UILabel, labelWinStreakBestTitle);
    WIDGET(UILabel, labelWinStreak);
    WIDGET(UILabel, labelWinRateTitle);
    WIDGET(UILabel, labelWinRate);
    WIDGET(UILabel, labelRating);
    WIDGET(UIGrid, gridSquad);

    std::vector<Ref<PanelMenuSquadObject>> squadObjects;
};

class PanelMenuVersusMatch : public engine::UIView {
public:
    void EnableMatch();
    void DisableMatch();
    void ShowOpponent(bool shown);  // false while another opponent is searched

    Event<> OnAccept, OnFindNew;
    HANDLER(OnButton_Accept);
    HANDLER(OnButton_FindNew) {
        // A double click must not pay for another opponent before the player has seen this one.
        if (isThere) OnFindNew();
    }

private:
    WIDGET(PanelMenuVersusSide, objPlayer);
    WIDGET(PanelMenuVersusSide, objOpponent);
    WIDGET(UITable, tableMatch);
    WIDGET(SceneObject, buttonFindNew);
    WIDGET(UILabel, labelFind);
    WIDGET(SceneObject, objFindCost);  // hidden if searching another opponent is free
    WIDGET(UISprite, spriteFindCost);
    WIDGET(UILabel, labelFindCost);
    WIDGET(UILabel, labelAccept);
    WIDGET(UILabel, labelPoints);  // points for a win, or the points to beat in a duel
    // A note about the match. For example, it names robots that have beaten the player before, but aren't in the
    // opponent's defence team now.
    WIDGET(UILabel, labelAbsent);

    void Bound() override;
    void ShowDuels(const std::string& other);
    std::optional<glm::vec3> posPlayerOn, posOpponentOn;  // where each side stands after sliding in
    bool isThere = false;
};
