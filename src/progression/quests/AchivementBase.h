#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

enum class eRarity : int;

ENUM(eAchivementType, None, StoryAccomplish1, StoryAccomplish2, StoryAccomplish3, StoryAccomplish4, StoryAccomplish5,
     SomethingSpecial1, SomethingSpecial2, SomethingSpecial3, SomethingSpecial4, SomethingSpecial5, Starman1, Starman2,
     Starman3, Starman4, Starman5, TwoCool1, TwoCool2, TwoCool3, TwoCool4, TwoCool5, ThreesACrowd1, ThreesACrowd2,
     ThreesACrowd3, ThreesACrowd4, ThreesACrowd5, FourTheWin1, FourTheWin2, FourTheWin3, FourTheWin4, FourTheWin5,
     OneToWatch1, OneToWatch2, OneToWatch3, OneToWatch4, OneToWatch5, TwoTheMax1, TwoTheMax2, TwoTheMax3, TwoTheMax4,
     TwoTheMax5, ThirdGeneration1, ThirdGeneration2, ThirdGeneration3, ThirdGeneration4, ThirdGeneration5, FourTheAges1,
     FourTheAges2, FourTheAges3, FourTheAges4, FourTheAges5, PowerUp1, PowerUp2, PowerUp3, PowerUp4, PowerUp5,
     FiveStarOwnLvl1, FiveStarOwnLvl2, FiveStarOwnLvl3, FiveStarOwnLvl4, FiveStarOwnLvl5, MaxFiveStarLvl1,
     MaxFiveStarLvl2, MaxFiveStarLvl3, MaxFiveStarLvl4, MaxFiveStarLvl5, TourAccomplish1, TourAccomplish2,
     Tour_100_Accomplish1, Tour_100_Accomplish2, SeasonAccomplish1, SeasonAccomplish2, SeasonAccomplish3,
     Season_100_Accomplish1, Season_100_Accomplish2, Season_100_Accomplish3, TourAccomplish3, Tour_100_Accomplish3,
     SeasonAccomplish4, Season_100_Accomplish4, SixStarOwnLvl1, SixStarOwnLvl2, SixStarOwnLvl3, SixStarOwnLvl4,
     SixStarOwnLvl5, MaxSixStarLvl1, MaxSixStarLvl2, MaxSixStarLvl3, MaxSixStarLvl4, MaxSixStarLvl5, Max)

enum class eAchievementCounts { OWNED, MAXED_OUT, EPISODES, SPECIALS, BOOSTS, TOURS, TOURS_100, SEASONS, SEASONS_100 };

// What all levels of one kind of achievement have in common.
struct AchievementKind {
    std::string_view name;  // name of the levels, without their number
    eAchievementCounts counts;
    eRarity rarity;                         // rarity of the robots that count; NONE for other things
    std::string_view textOne, textSeveral;  // ends of the text keys, for a threshold of 1 and for higher ones
};

struct AchData {
    eAchivementType type = eAchivementType::None;
    int threshold = 0, goldRwd = 0;
    FIELDS(type, threshold, goldRwd)
};

// All achievements. Saved progress refers to an achievement by its index, so new ones may only be added at the end.
struct AchievementList {
    static constexpr const char* AssetPath = "25_Achievements/AchievementConfigData";
    std::vector<AchData> m_lstAchievements;
    FIELDS(m_lstAchievements)
};

class AchivementBase {
public:
    AchivementBase(const AchData& data, int index);

    int AchivementID;  // index in the AchievementList
    eAchivementType AchivementType;
    int achUiIndex = 0;  // position on the screen: by kind, then by level
    int Threshold, goldRwd;
    int Count = 0;
    bool IsComplete = false;
    bool IsRewarded = false;  // the gold has gone to the inbox

    const AchievementKind* Kind() const { return kind_; }  // null for an unknown type, which never counts
    float Progress() const { return Threshold < 1 ? 0 : float(Count) / float(Threshold); }

    std::string GetAchHeadingText() const;
    std::string GetAchObjectiveText() const { return Describe("k_ACH_DESC1_"); }
    std::string GetAchCompleteText() const { return Describe("k_ACH_DESC2_"); }

    std::string Pack() const;
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text);

private:
    std::string Describe(std::string_view key) const;

    const AchievementKind* kind_ = nullptr;
};
