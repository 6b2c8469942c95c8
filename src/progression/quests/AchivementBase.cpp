#include "progression/quests/AchivementBase.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/TextRecord.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(AchievementList)

namespace {

using Counts = eAchievementCounts;
constexpr std::string_view Own = "CHAR_OWNED_TYPE", OwnMany = "CHAR_OWNED_TYPE_PLURAL";
constexpr std::string_view Max = "CHAR_MAX_UPGRADE_TYPE", MaxMany = "CHAR_MAX_UPGRADE_TYPE_PLURAL";

constexpr AchievementKind AchievementKinds[] = {
    {"Starman", Counts::OWNED, eRarity::STAR_1, Own, OwnMany},
    {"TwoCool", Counts::OWNED, eRarity::STAR_2, Own, OwnMany},
    {"ThreesACrowd", Counts::OWNED, eRarity::STAR_3, Own, OwnMany},
    {"FourTheWin", Counts::OWNED, eRarity::STAR_4, Own, OwnMany},
    {"FiveStarOwnLvl", Counts::OWNED, eRarity::STAR_5, Own, OwnMany},
    {"SixStarOwnLvl", Counts::OWNED, eRarity::STAR_6, Own, OwnMany},
    {"OneToWatch", Counts::MAXED_OUT, eRarity::STAR_1, Max, MaxMany},
    {"TwoTheMax", Counts::MAXED_OUT, eRarity::STAR_2, Max, MaxMany},
    {"ThirdGeneration", Counts::MAXED_OUT, eRarity::STAR_3, Max, MaxMany},
    {"FourTheAges", Counts::MAXED_OUT, eRarity::STAR_4, Max, MaxMany},
    {"MaxFiveStarLvl", Counts::MAXED_OUT, eRarity::STAR_5, Max, MaxMany},
    {"MaxSixStarLvl", Counts::MAXED_OUT, eRarity::STAR_6, Max, MaxMany},
    {"StoryAccomplish", Counts::EPISODES, eRarity::NONE, "STORIED_ACCOMPLISH", "STORIED_ACCOMPLISH"},
    {"SomethingSpecial", Counts::SPECIALS, eRarity::NONE, "SOMETHING_SPECIAL", "SOMETHING_SPECIAL"},
    {"PowerUp", Counts::BOOSTS, eRarity::NONE, "POWERUP", "POWERUP"},
    {"TourAccomplish", Counts::TOURS, eRarity::NONE, "TOUR_ACCOMPLISH_ONE", "TOUR_ACCOMPLISH"},
    {"Tour_100_Accomplish", Counts::TOURS_100, eRarity::NONE, "TOUR_100_ACCOMPLISH", "TOUR_100_ACCOMPLISH_TYPE_PLURAL"},
    {"SeasonAccomplish", Counts::SEASONS, eRarity::NONE, "SEASON_ACCOMPLISH_ONE", "SEASON_ACCOMPLISH"},
    {"Season_100_Accomplish", Counts::SEASONS_100, eRarity::NONE, "SEASON_100_ACCOMPLISH_ONE", "SEASON_100_ACCOMPLISH"},
};
constexpr int LevelsOfAKind = 10;

const char* StarWord(eRarity rarity) {
    switch (rarity) {
        case eRarity::STAR_1:
            return "One";
        case eRarity::STAR_2:
            return "Two";
        case eRarity::STAR_3:
            return "Three";
        case eRarity::STAR_4:
            return "Four";
        case eRarity::STAR_5:
            return "Five";
        case eRarity::STAR_6:
            return "Six";
        default:
            return "";
    }
}

}  // namespace

AchivementBase::AchivementBase(const AchData& data, int index)
    : AchivementID(index), AchivementType(data.type), Threshold(data.threshold), goldRwd(data.goldRwd) {
    std::string_view name = NameOf(data.type);
    if (name.empty()) return;
    auto kind = std::ranges::find(AchievementKinds, name.substr(0, name.size() - 1), &AchievementKind::name);
    if (kind == std::end(AchievementKinds)) return;
    kind_ = kind;
    achUiIndex = int(kind - AchievementKinds) * LevelsOfAKind + (name.back() - '0');
}

std::string AchivementBase::GetAchHeadingText() const {
    return Localize("k_ach_" + std::string(NameOf(AchivementType)));
}

std::string AchivementBase::Describe(std::string_view key) const {
    if (!kind_) {
        const std::string name(NameOf(AchivementType));
        return name.empty() ? std::to_string(Number(AchivementType)) : name;
    }
    return Localize(std::string(key).append(Threshold == 1 ? kind_->textOne : kind_->textSeveral), Threshold,
                    StarWord(kind_->rarity));
}

std::string AchivementBase::Pack() const { return TextRecord::Pack(*this, "$$;"); }
void AchivementBase::Saved(TextRecord::Fields& text) {
    int id = AchivementID;  // the id in the text is ignored
    text(id, Threshold, Count, IsComplete, IsRewarded);
}

// If an update of the game has made the goal harder, the player keeps the easier one.
void AchivementBase::Load(std::string_view text) {
    const int own = Threshold;
    TextRecord::Load(text, *this, "$$;");
    Threshold = std::min(own, Threshold);
}
