#pragma once
#include <optional>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
class PanelMenuSquadObject;
struct VersusRecord;

// One of the two who meet: his name, how he has fared, and his robots.
class PanelMenuVersusSide : public engine::UIView {
public:
    struct Person {
        std::string name, country;
        int level = 1;
        bool hasSeasonPass = false;
        std::int64_t respect = -1;  // of rivals
        bool isInDuel = false;      // then only their duels against each other count
        bool hasOneRecord = false;  // for all modes: whom the game plays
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

// Face to face with the opponent that was found: the player takes him on, or pays for another one.
class PanelMenuVersusMatch : public engine::UIView {
public:
    void EnableMatch();  // with who is there now
    void DisableMatch();
    void ShowOpponent(bool shown);  // not while another one is looked for

    Event<> OnAccept, OnFindNew;
    HANDLER(OnButton_Accept);
    HANDLER(OnButton_FindNew) {
        if (isThere) OnFindNew();  // a double click pays for no opponent whom he hasn't seen
    }

private:
    WIDGET(PanelMenuVersusSide, objPlayer);
    WIDGET(PanelMenuVersusSide, objOpponent);
    WIDGET(UITable, tableMatch);
    WIDGET(SceneObject, buttonFindNew);  // not for a rival who was asked for by name
    WIDGET(UILabel, labelFind);
    WIDGET(SceneObject, objFindCost);  // hidden where it is free
    WIDGET(UISprite, spriteFindCost);
    WIDGET(UILabel, labelFindCost);
    WIDGET(UILabel, labelAccept);
    WIDGET(UILabel, labelPoints);  // what a win is worth
    WIDGET(UILabel, labelAbsent);  // who has beaten the player, and isn't there when he takes revenge

    void Bound() override;
    void ShowDuels(const std::string& other);
    std::optional<glm::vec3> posPlayerOn, posOpponentOn;  // each comes in from his side
    bool isThere = false;
};
