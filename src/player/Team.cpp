#include "player/Team.h"

#include "core/GameTypes.h"
#include "core/TextRecord.h"
#include "core/VersusMode.h"
#include "engine/base/Text.h"
#include "engine/resources/RecordAsset.h"
#include "player/AccountLevel.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "robots/CharMasterCollection.h"
#include "robots/WholeRating.h"

namespace {

struct SlotLayout {
    std::vector<CharacterSlot> m_characterSlots;
    FIELDS(m_characterSlots)
};
RECORD_ASSET(SlotLayout)

bool HasClass(eCharacterColors color) {
    return color != eCharacterColors::TRANSPERENT && color != eCharacterColors::MAX;
}

}  // namespace

bool CharacterSlot::IsUnlocked() const { return AccountLevel::OfPlayer() >= m_unlocklevel; }

Ptr<CharacterDetails> CharacterSlot::GetCharacter() const {
    if (!IsUnlocked() || !key_.Valid()) return {};
    if (guest_) return guest_;
    const PlayerData* player = PlayerData::Instance;
    return player ? player->GetOwnedCharacterDetails(key_.ID, key_.Rarity) : Ptr<CharacterDetails>();
}

float CharacterSlot::ClassBonus() const {
    Ptr<CharacterDetails> robot = GetCharacter();
    return robot && HasClass(m_SlotColor) && robot->m_characterColors == m_SlotColor ? m_SlotBonus : 0;
}

void CharacterSlot::SetKey(SquadInfo key) {
    key_ = key;
    guest_ = nullptr;
}

void CharacterSlot::SetCharacter(const Ptr<CharacterDetails>& robot) {
    SetKey(robot ? robot->Info() : SquadInfo());
    if (robot && GetOwned() != robot) guest_ = robot;
}

Ptr<CharacterDetails> CharacterSlot::GetOwned() const {
    const PlayerData* player = PlayerData::Instance;
    return player ? player->GetOwnedCharacterDetails(key_.ID, key_.Rarity) : Ptr<CharacterDetails>();
}

void Team::InitializeCharacterSlots(const std::string& layout) {
    if (auto slots = Resources::Load<SlotLayout>("02_PlayerData/" + layout)) m_characterSlots = slots->m_characterSlots;
}

CharacterSlot* Team::SlotAt(int index) {
    return index >= 0 && index < Count() ? &m_characterSlots[std::size_t(index)] : nullptr;
}
const CharacterSlot* Team::SlotAt(int index) const { return const_cast<Team*>(this)->SlotAt(index); }

int Team::GetUnlockedSlotCount() const {
    return int(std::ranges::count_if(m_characterSlots, &CharacterSlot::IsUnlocked));
}

int Team::GetNonEmptySlotCount() const {
    return int(std::ranges::count_if(m_characterSlots, [](auto& slot) { return bool(slot.GetCharacter()); }));
}

bool Team::IsSlotUnlocked(int index) const { return SlotAt(index) && SlotAt(index)->IsUnlocked(); }
eCharacterColors Team::GetSlotColor(int index) const {
    const CharacterSlot* slot = SlotAt(index);
    return slot && HasClass(slot->m_SlotColor) ? slot->m_SlotColor : eCharacterColors::TRANSPERENT;
}
int Team::GetSlotUnlock(int index) const { return SlotAt(index) ? SlotAt(index)->m_unlocklevel : 999; }

auto Team::GetCharacters() const -> Robots {
    Robots robots;
    for (const CharacterSlot& slot : m_characterSlots) robots.push_back(slot.GetCharacter());
    return robots;
}

auto Team::GetCharacterListForTeam() const -> Robots {
    Robots robots = GetCharacters();
    std::erase(robots, nullptr);
    return robots;
}

Ptr<CharacterDetails> Team::GetCharacterForSlot(int index) const {
    return SlotAt(index) ? SlotAt(index)->GetCharacter() : nullptr;
}

void Team::SetCharacterForSlot(const Ptr<CharacterDetails>& robot, int index) {
    m_characterSlots.at(std::size_t(index)).SetCharacter(robot);
}

void Team::SetCharactersForSlots(eGameMode mode, const std::vector<SquadInfo>& squad, const std::string& id) {
    const PlayerData* player = PlayerData::Instance;
    for (int i = 0; i < Count(); ++i) {
        Ptr<CharacterDetails> robot;
        if (i < int(squad.size()) && squad[std::size_t(i)].Valid()) {
            const SquadInfo& info = squad[std::size_t(i)];
            if (player) robot = player->GetOwnedCharacterDetails(info.ID, info.Rarity);
            if (!robot) robot = CharMasterCollection::Instance().GetCharacter(info.ID, info.Rarity, true);
        }
        if (robot) robot->m_ActiveMode = mode;
        SlotAt(i)->SetCharacter(robot);
    }
    m_bTeamEditOptionEnabled = false;
    m_id = id;
}

void Team::ResetCharacters(eGameMode mode) {
    for (CharacterSlot& slot : m_characterSlots) {
        Ptr<CharacterDetails> robot = slot.GetCharacter();
        if (!robot) continue;
        robot->m_ActiveMode = eGameMode::NONE;
        robot->SetHealthFactor(1, mode);
    }
    m_bTeamEditOptionEnabled = true;
}

void Team::Reset() {
    for (CharacterSlot& slot : m_characterSlots) slot.SetCharacter(nullptr);
    m_bTeamEditOptionEnabled = true;
}

void Team::ResetAllPlayerSelections() {
    for (CharacterSlot& slot : m_characterSlots)
        if (slot.IsUnlocked()) slot.SetCharacter(nullptr);
    m_bTeamEditOptionEnabled = true;
}

void Team::ResetPvPCharacters(eGameMode mode, int count, bool takesBusy) {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    TeamSystem& squads = *player->m_teamSystem;
    auto isBusy = [&](SquadInfo key) {
        Ptr<COwnedCharacter> owned = player->GetOwnedCharacter(key.ID, key.Rarity);
        bool isBroken = owned && owned->m_character->CurrentHealth() <= 0;
        if (isBroken || takesBusy) return isBroken;
        // Robots may be in several squads. That costs a robot its slot only if the other squad defends the player, or
        // has a run against a rival under way.
        return (owned && owned->OnCoolDown()) || squads.BusyIn(key, mode) != eGameMode::NONE;
    };
    for (int i = 0; i < Count(); ++i) {
        CharacterSlot& slot = *SlotAt(i);
        if (i >= count || isBusy(slot.Key())) slot.SetCharacter(nullptr);
    }
}

bool Team::Holds(SquadInfo robot) const {
    return std::ranges::any_of(m_characterSlots, [&](auto& slot) {
        return slot.Key().ID == robot.ID && slot.Key().Rarity == robot.Rarity && robot.Valid();
    });
}

void Team::RemoveCharacter(SquadInfo robot) {
    for (CharacterSlot& slot : m_characterSlots)
        if (slot.Key().ID == robot.ID && slot.Key().Rarity == robot.Rarity) slot.SetCharacter(nullptr);
}

bool Team::IsCharacterInTeam(eCharacterNames name, eRarity rarity, bool teamLocked) const {
    if (teamLocked && m_bTeamEditOptionEnabled) return false;
    return std::ranges::any_of(m_characterSlots, [&](auto& slot) {
        return slot.IsUnlocked() && slot.Key().ID == name && slot.Key().Rarity == rarity;
    });
}

float Team::GetTotalRating(bool forDefenseTeam) {
    float sum = 0;
    for (const CharacterSlot& slot : m_characterSlots) {
        Ptr<CharacterDetails> robot = slot.GetCharacter();
        if (!robot) continue;
        sum += robot->m_CharRating * (forDefenseTeam ? 1 + slot.ClassBonus() : 1);
    }
    return sum;
}

int Team::StrengthInDefense() const {
    const Robots robots = GetCharacters();
    int sum = 0;
    for (std::size_t i = 0; i < robots.size(); ++i)
        if (robots[i])
            sum += WholeRating(StatsOf(*robots[i], robots, eGameMode::PVP_DEFENSE).rating *
                               (1 + m_characterSlots[i].ClassBonus()));
    return sum;
}

std::string Team::Pack() const {
    std::string text = fmt::format("{}|{}", TextRecord::Escape(m_id), int(m_bTeamEditOptionEnabled));
    for (const CharacterSlot& slot : m_characterSlots)
        text += fmt::format("|{},{}", NameOf(slot.Key().ID), NameOf(slot.Key().Rarity));
    return text;
}

void Team::Load(std::string_view text) {
    std::vector<std::string> fields = Split(text, '|');
    if (fields.size() < 2) return;
    m_id = TextRecord::Unescape(fields[0]);
    m_bTeamEditOptionEnabled = fields[1] != "0";
    for (std::size_t i = 2; i < fields.size() && i - 2 < m_characterSlots.size(); ++i) {
        std::vector<std::string> values = Split(fields[i], ',');
        if (values.size() < 2) continue;
        m_characterSlots[i - 2].SetKey(
            {ParseEnum(values[0], eCharacterNames::None), ParseEnum(values[1], eRarity::NONE)});
    }
}

void TeamSystem::Initialize() {
    m_storyModeTeam.InitializeCharacterSlots("CharacterSlotsStory");
    m_pveEventTeam.InitializeCharacterSlots("CharacterSlotsPvE");
    m_pvpRivalDefenseTeam.InitializeCharacterSlots("CharacterSlotsPvPDefense");
    m_pvpEventTeam.InitializeCharacterSlots("CharacterSlotsPvPEvent");
    m_pvpRivalTeam.InitializeCharacterSlots("CharacterSlotsPvPRival");
    m_allianceDefenseTeam.InitializeCharacterSlots("CharacterSlotsAllianceDefense");
    m_allianceEventTeam.InitializeCharacterSlots("CharacterSlotsAllianceEvent");
    m_allianceWarAttackTeam.InitializeCharacterSlots("CharacterSlotsAllianceWar");
}

Team* TeamSystem::GetTeam(eGameMode mode) {
    switch (mode) {
        case eGameMode::STORY_MODE:
            return &m_storyModeTeam;
        case eGameMode::PVE_EVENT:
            return &m_pveEventTeam;
        case eGameMode::PVP_DEFENSE:
            return &m_pvpRivalDefenseTeam;
        case eGameMode::PVP_EVENT:
            return &m_pvpEventTeam;
        case eGameMode::PVP_RIVAL:
            return &m_pvpRivalTeam;
        case eGameMode::ALLIANCE_DEFENSE:
            return &m_allianceDefenseTeam;
        case eGameMode::ALLIANCE_EVENT:
            return &m_allianceEventTeam;
        case eGameMode::ALLIANCE_WAR:
            return &m_allianceWarAttackTeam;
        default:
            return nullptr;
    }
}

Team* TeamSystem::GetTeam(eVersusMode mode) { return mode == eVersusMode::RIVALS ? &m_pvpRivalTeam : &m_pvpEventTeam; }

RobotStats TeamSystem::StatsIn(eGameMode mode, const CharacterDetails& robot, const CharacterDetails* opponent) const {
    const Team* team = const_cast<TeamSystem*>(this)->GetTeam(mode);
    const Team::Robots mates = team ? team->GetCharacters() : Team::Robots();
    const bool isMember = std::ranges::count(mates, &robot, [](auto& mate) { return mate.Get(); }) > 0;
    return ::StatsOf(robot, isMember ? mates : Team::Robots(), mode, opponent);
}

eGameMode TeamSystem::BusyIn(SquadInfo robot, eGameMode mode) const {
    if (mode != eGameMode::PVP_DEFENSE && m_pvpRivalDefenseTeam.Holds(robot)) return eGameMode::PVP_DEFENSE;
    bool isUnderWay = !m_pvpRivalTeam.TeamEditable() && m_pvpRivalTeam.Holds(robot);
    return isUnderWay && mode != eGameMode::PVP_RIVAL ? eGameMode::PVP_RIVAL : eGameMode::NONE;
}

std::array<Team*, 8> TeamSystem::Teams() {
    return {&m_storyModeTeam, &m_pveEventTeam,        &m_pvpRivalDefenseTeam, &m_pvpEventTeam,
            &m_pvpRivalTeam,  &m_allianceDefenseTeam, &m_allianceEventTeam,   &m_allianceWarAttackTeam};
}

void TeamSystem::RemoveCharacter(SquadInfo robot) {
    for (Team* team : Teams()) team->RemoveCharacter(robot);
}

void TeamSystem::Reset() {
    for (Team* team : Teams()) team->Reset(), team->m_id.clear();
}

std::string TeamSystem::Pack() const {
    std::vector<std::string> texts;
    for (const Team* team : const_cast<TeamSystem*>(this)->Teams()) texts.push_back(team->Pack());
    return engine::Join(texts, ";");
}

void TeamSystem::Load(std::string_view text) {
    std::vector<std::string> texts = Split(text, ';');
    auto teams = Teams();
    for (std::size_t i = 0; i < teams.size() && i < texts.size(); ++i) teams[i]->Load(texts[i]);
}
