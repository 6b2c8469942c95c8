#include "config/GameVariables.h"
#include "core/SaveChanges.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "player/AchievementEvents.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/ProfileSelectData.h"
#include "player/QuestCallbackManager.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "robots/CharMasterCollection.h"
#include "robots/WholeRating.h"
#include "ui/events/PanelMenuPlayerEvents.h"

namespace {

bool Stronger(const Ptr<CharacterDetails>& a, const Ptr<CharacterDetails>& b) {
    return a->m_CharRating > b->m_CharRating;
}

template <class List, class T>
bool Holds(const List& list, const T& value) {
    return std::ranges::count(list, value);
}

float SumOfRatings(const PlayerData::Robots& robots) {
    float sum = 0;
    for (const auto& robot : robots) sum += robot->m_CharRating;
    return sum;
}

}  // namespace

Ptr<COwnedCharacter> PlayerData::GetOwnedCharacter(eCharacterNames name, eRarity rarity) const {
    if (name == eCharacterNames::None || rarity == eRarity::NONE) return {};
    const Ptr<COwnedCharacter>* owned = m_ownedCharacters.Find(CharacterKey(name, rarity));
    return owned ? *owned : Ptr<COwnedCharacter>();
}

Ptr<CharacterDetails> PlayerData::GetOwnedCharacterDetails(eCharacterNames name, eRarity rarity) const {
    Ptr<COwnedCharacter> owned = GetOwnedCharacter(name, rarity);
    return owned ? owned->m_character : Ptr<CharacterDetails>();
}

bool PlayerData::IsCharacterOwned(eCharacterNames name, eRarity rarity) const {
    return bool(GetOwnedCharacter(name, rarity));
}

std::vector<Ptr<COwnedCharacter>> PlayerData::GetOwnedCharacters() const {
    std::vector<Ptr<COwnedCharacter>> list;
    for (const auto& [key, owned] : m_ownedCharacters) list.push_back(owned);
    return list;
}

std::vector<Ptr<COwnedCharacter>> PlayerData::GetOwnedCharOfShow(eShowType show) const {
    std::vector<Ptr<COwnedCharacter>> list;
    for (const auto& [key, owned] : m_ownedCharacters)
        if (owned->m_character && owned->m_character->m_ShowType == show) list.push_back(owned);
    StableSort(list, [](auto& a, auto& b) { return a->CharacterRating() > b->CharacterRating(); });
    return list;
}

void PlayerData::AddedCharactersToOwnedList(eCharacterNames name, eRarity rarity, int quantity) {
    if (quantity < 1) return;
    Ptr<COwnedCharacter> owned = GetOwnedCharacter(name, rarity);
    int before = 0;
    if (owned) {
        before = owned->m_character ? owned->m_character->m_OverDriveLevel : 0;
        owned->SetQuantity(owned->Quantity() + quantity);
    } else {
        Ptr<CharacterDetails> robot = CharMasterCollection::Instance().GetCharacter(name, rarity, true);
        if (!robot) return Log::Error("Player", "there is no robot {}", CharacterKey(name, rarity));
        // For a robot that the catalogue lacks, `robot` is the placeholder, which the player may own already.
        if (robot->m_eNames != name) return AddedCharactersToOwnedList(robot->m_eNames, rarity, quantity);
        owned = Make<COwnedCharacter>(robot, quantity);
        m_ownedCharacters[owned->Key()] = owned;
        m_newOwnedCharacters.push_back(robot->Info());
    }
    owned->UpdateOverDrive();
    if (ReadingSave::Now()) return;

    SetTopCharacter();
    SquadInfo robot = owned->m_character->Info();
    QuestCallbackManager::Instance().m_OnCharOverdrive(robot.ID, robot.Rarity,
                                                       owned->m_character->m_OverDriveLevel - before);
    AchievementEvents::m_OnCharOwnedForRarity(robot.Rarity, GetCharCount(robot.Rarity));
    EconomyEvents::OnRobotGiven(*owned->m_character, owned->Quantity() > quantity);
}

// An entry without a rarity also matches, because in older saves the list of new robots has no rarities.
bool PlayerData::MarkSeen(SquadInfo robot) {
    return std::erase_if(m_newOwnedCharacters, [&](const SquadInfo& one) {
               return one.ID == robot.ID && (one.Rarity == robot.Rarity || one.Rarity == eRarity::NONE);
           }) > 0;
}

void PlayerData::RobotLeft(SquadInfo robot) {
    m_ownedCharacters.erase(CharacterKey(robot.ID, robot.Rarity));
    MarkSeen(robot);
    m_teamSystem->RemoveCharacter(robot);
}

void PlayerData::RemoveCharacterFromOwnedList(eCharacterNames name, eRarity rarity, int count) {
    Ptr<COwnedCharacter> owned = GetOwnedCharacter(name, rarity);
    if (!owned || count < 1) return;
    owned->SetQuantity(std::max(owned->Quantity() - count, 0));
    if (owned->Quantity() > 0) owned->UpdateOverDrive();
    else RobotLeft({name, rarity});
    SetTopCharacter();
}

int PlayerData::GetCharCount(eRarity rarity) const {
    return int(std::ranges::count_if(m_ownedCharacters, [&](auto& e) { return e.second->m_RarityType == rarity; }));
}

int PlayerData::GetFullyMaxedOutCharCount(eRarity rarity) const {
    return int(std::ranges::count_if(m_ownedCharacters, [&](auto& e) {
        return e.second->m_RarityType == rarity && e.second->m_character && e.second->m_character->IsMaxedOut();
    }));
}

Ptr<CharacterDetails> PlayerData::GetUpgradedCharacter() const {
    for (const auto& [key, owned] : m_ownedCharacters)
        if (owned->m_character && owned->m_character->m_currentRank + owned->m_character->m_currentLevel > 0)
            return owned->m_character;
    return {};
}

template <class Test>
bool PlayerData::AnyRobot(Test test) const {
    return std::ranges::any_of(
        m_ownedCharacters, [&](auto& entry) { return entry.second->m_character && test(*entry.second->m_character); });
}

bool PlayerData::DoesContainCharacter(eRarity rarity, eCharacterColors color, int rank) const {
    return AnyRobot([&](const CharacterDetails& robot) {
        return robot.m_characterRarity == rarity && robot.m_characterColors == color && robot.m_currentRank == rank;
    });
}
bool PlayerData::DoesContainCharacterWithRarity(eRarity rarity) const {
    return AnyRobot([&](const CharacterDetails& robot) { return robot.m_characterRarity == rarity; });
}
bool PlayerData::DoesContainCharacterWithRarityAndClass(eRarity rarity, eCharacterColors color) const {
    return AnyRobot([&](const CharacterDetails& robot) {
        return robot.m_characterRarity == rarity && robot.m_characterColors == color;
    });
}
bool PlayerData::DoesContainCharacterWithRarities(const std::vector<eRarity>& list) const {
    return AnyRobot([&](const CharacterDetails& robot) { return Holds(list, robot.m_characterRarity); });
}
bool PlayerData::DoesContainCharacterWithNames(const std::vector<eCharacterNames>& list) const {
    return AnyRobot([&](const CharacterDetails& robot) { return Holds(list, robot.m_eNames); });
}
bool PlayerData::DoesContainCharacterWithClasses(const std::vector<eCharacterColors>& list) const {
    return AnyRobot([&](const CharacterDetails& robot) { return Holds(list, robot.m_characterColors); });
}
bool PlayerData::DoesContainCharacterWithShowTypes(const std::vector<eShowType>& list) const {
    return AnyRobot([&](const CharacterDetails& robot) { return Holds(list, robot.m_ShowType); });
}
bool PlayerData::DoesContainCharacterWithOverdrives(const std::vector<eRarity>& list) const {
    return AnyRobot([&](const CharacterDetails& robot) {
        return robot.m_OverDriveLevel > 0 && Holds(list, robot.m_characterRarity);
    });
}

auto PlayerData::GetUnownedCharacters() const -> Robots {
    Robots unowned = CharMasterCollection::Instance().m_CharCollection;
    std::erase_if(unowned, [this](auto& robot) {
        return !CharMasterCollection::IsInPlay(*robot) || IsCharacterOwned(robot->m_eNames, robot->m_characterRarity);
    });
    return unowned;
}

Ptr<CharacterDetails> PlayerData::GetOwnedCharOfHighestRarityForSynergy(eCharacterNames baseRobot) const {
    Ptr<CharacterDetails> highest;
    for (const auto& [key, owned] : m_ownedCharacters) {
        const Ptr<CharacterDetails>& robot = owned->m_character;
        if (robot && robot->m_IsActualChar == baseRobot &&
            (!highest || robot->m_characterRarity > highest->m_characterRarity))
            highest = robot;
    }
    return highest;
}

// Robots with equal ratings stay in the order of the roster. `gender` is 0 for male, 1 for female, -1 for both.
auto PlayerData::TopRobots(int count, int gender) const -> Robots {
    Robots robots;
    for (const auto& [key, owned] : m_ownedCharacters)
        if (owned->m_character && (gender < 0 || owned->m_character->m_IsMale == (gender == 0)))
            robots.push_back(owned->m_character);
    StableSort(robots, Stronger);
    if (int(robots.size()) > count) robots.resize(std::size_t(std::max(count, 0)));
    return robots;
}

auto PlayerData::GetTopCharacters(int count) const -> Robots { return TopRobots(count, -1); }
auto PlayerData::AllCharacters() const -> Robots { return TopRobots(int(m_ownedCharacters.size()), -1); }
float PlayerData::GetTotalTopCharacterRating(int count) const { return SumOfRatings(GetTopCharacters(count)); }

double PlayerData::GetTotalRating() const {
    double sum = 0;
    for (const auto& [key, owned] : m_ownedCharacters) sum += WholeRating(owned->CharacterRating());
    return sum;
}

template <class Test>
double PlayerData::AverageRating(Test test) const {
    double sum = 0, count = 0;
    for (const auto& [key, owned] : m_ownedCharacters)
        if (owned->m_character && test(*owned->m_character)) sum += owned->CharacterRating(), ++count;
    return count > 0 ? std::ceil(sum / count) : 0;
}

double PlayerData::GetAverageCharacterRating(eRarity rarity, bool isMale) const {
    return AverageRating(
        [&](const CharacterDetails& robot) { return robot.m_characterRarity == rarity && robot.m_IsMale == isMale; });
}

void PlayerData::CalculateTopCharactersAverage() {
    Robots robots = GetTopCharacters(GameVariables::Instance().StoryModeConfig.EpisodeConfig.NumTopChars);
    m_averageRatingTopChars = robots.empty() ? 0 : SumOfRatings(robots) / float(robots.size());
    SetTopCharacter();
}

void PlayerData::SetTopCharacter() {
    if (m_profileSelectData) m_profileSelectData->m_characterCount = int(m_ownedCharacters.size());
    Robots best = GetTopCharacters(1);
    SetTopCharacter(best.empty() ? Ptr<CharacterDetails>() : best.front());
}

void PlayerData::SetTopCharacter(const Ptr<CharacterDetails>& details) {
    SquadInfo best = details ? details->Info() : SquadInfo();
    if (best == m_bestCharacter && best.Outfit == m_bestCharacter.Outfit) return;
    m_bestCharacter = best;
    if (m_profileSelectData) m_profileSelectData->m_bestCharacter = best;
    if (details && !ReadingSave::Now())
        PanelMenuPlayerEvents::OnCharacterBestEvent(details->GetCharacterIcon(), details->m_characterRarity);
}
