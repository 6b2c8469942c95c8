#include "player/COwnedCharacter.h"

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/AccountLevel.h"
#include "player/QuestCallbackManager.h"
#include "player/items/SeasonPass.h"
#include "player/items/Thing.h"
#include "player/items/UpgradeMaterials.h"

namespace {

const CoolDownCost& CoolDownOf(eRarity rarity) {
    const PVP_CONFIG& versus = GameVariables::Instance().m_PvPConfig;
    switch (rarity) {
        case eRarity::STAR_2:
            return versus.coolDownCost2Star;
        case eRarity::STAR_3:
            return versus.coolDownCost3Star;
        case eRarity::STAR_4:
            return versus.coolDownCost4Star;
        case eRarity::HERO:
            return versus.coolDownCostHero;
        case eRarity::STAR_5:
            return versus.coolDownCost5Star;
        case eRarity::STAR_6:
            return versus.coolDownCost6Star;
        case eRarity::RISING_STAR:
            return versus.coolDownCostRisingStar;
        default:
            return versus.coolDownCost1Star;
    }
}

}  // namespace

COwnedCharacter::COwnedCharacter()
    : OwnedItem(eItemCategory::CHARACTERS), m_CharacterName(eCharacterNames::None), m_RarityType(eRarity::NONE) {}

COwnedCharacter::COwnedCharacter(Ptr<CharacterDetails> robot, int quantity) : COwnedCharacter() {
    m_character = std::move(robot);
    m_CharacterName = m_character->m_eNames;
    m_RarityType = m_character->m_characterRarity;
    SetQuantity(quantity);
}

float COwnedCharacter::CharacterRating() const { return m_character ? m_character->m_CharRating : 0; }

ItemInfo COwnedCharacter::Info() const { return {m_CharacterName, m_RarityType}; }

int COwnedCharacter::OverDriveWith(int copies) const {
    const int steps = std::max(copies - 1, 0) + m_character->AppliedODMats();
    return std::min(steps, GameVariables::Instance().CharData.MAX_OVERDRIVE_COUNT);
}

void COwnedCharacter::UpdateOverDrive() {
    if (!m_character) return;
    m_character->m_OverDriveLevel = OverDriveWith(Quantity());
    m_character->InitCharacterDetails(true);
}

void COwnedCharacter::ApplyOverDriveMatOnOwnedChar(const Ptr<OverDriveMaterial>& material) {
    if (!m_character || !material || m_RarityType == eRarity::STAR_1 || m_character->RoomForCores() < 1) return;
    int levels = material->GetAppliedOverDriveLevel(m_RarityType, m_character->m_characterColors);
    if (levels < 1) return;
    bool colourless = material->m_eWrestlerCat == eCharacterColors::TRANSPERENT;
    (colourless ? m_character->m_iColourlessODMats : m_character->m_iOwnClassODMats) += levels;
    UpdateOverDrive();
    QuestCallbackManager::Instance().m_OnCharOverdrive(m_CharacterName, m_RarityType, 1);
    SaveChanges::Changed(SaveChanges::MY_CHARACTERS);
}

bool COwnedCharacter::ApplySkillMatOnOwnedChar(const Thing& chip) {
    if (!m_character || m_character->m_OverDriveLevel < 1 || m_character->Skill(chip.category).IsFull()) return false;
    if (chip != Thing(chip.category, m_RarityType, m_character->m_characterColors)) return false;
    m_character->Learn(chip.category);
    SaveChanges::Changed(SaveChanges::MY_CHARACTERS);
    return true;
}

bool COwnedCharacter::OnCoolDown() const {
    return m_PVPCoolDownTimer.TimeInSeconds() != QVAsyncTimer::NotSet && !m_PVPCoolDownTimer.IsExpired();
}

// The seconds for which a robot rests after a versus fight. A season pass shortens them.
int COwnedCharacter::WholeRest() const {
    const PVP_CONFIG& versus = GameVariables::Instance().m_PvPConfig;
    float seconds = float(CoolDownOf(m_RarityType).CooldownTime);
    if (versus.useCoolDownScaling) {
        float levels = std::max(versus.CoolDownXPMax - versus.CoolDownXPMin, 1.0f);
        float way = std::clamp((float(AccountLevel::OfPlayer()) - versus.CoolDownXPMin) / levels, 0.0f, 1.0f);
        seconds = std::lerp(versus.CoolDownTimeMin, versus.CoolDownTimeMax, way);
    }
    return int(SeasonPass::IsOwned() ? seconds * versus.SeasonPassCoolDownFactor : seconds);
}

void COwnedCharacter::StartPVPCoolDown() { RestSince(GameClock::Seconds()); }

void COwnedCharacter::RestSince(std::int64_t fight) {
    m_PVPCoolDownTimer.SetTimeInSeconds(fight + WholeRest());
    m_PVPCoolDownTimer.UpdateTime();
}

void COwnedCharacter::UpdatePVPCoolDown() {
    if (m_PVPCoolDownTimer.TimeInSeconds() == QVAsyncTimer::NotSet) return;
    if (m_PVPCoolDownTimer.LastAtMost(WholeRest())) SaveChanges::Changed(SaveChanges::MY_CHARACTERS);
    if (m_PVPCoolDownTimer.UpdateTime() <= 0) ResetPVPCoolDownTimer();
}

eCurrency COwnedCharacter::GetCooldownCurrency() const { return CoolDownOf(m_RarityType).CooldownCostType; }

int COwnedCharacter::CalculateCoolDownCost() const {
    std::int64_t left = m_PVPCoolDownTimer.TimeInSeconds() - GameClock::Seconds();
    if (m_PVPCoolDownTimer.TimeInSeconds() == QVAsyncTimer::NotSet || left <= 0) return 0;
    const CoolDownCost& cost = CoolDownOf(m_RarityType);
    if (cost.CooldownCostAmountPerMinute <= 0) return 0;
    if (GameSwitches::Now().m_pvpExhaustDisabled) left = WholeRest();
    return int(std::nearbyint(float(left) / (60 / cost.CooldownCostAmountPerMinute) + 0.5f));
}

void COwnedCharacter::ResetPVPCoolDownTimer() { m_PVPCoolDownTimer = {}; }
