#pragma once
#include <array>

#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class Contender;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eSP_LEVEL : int;

// Attacks earn energy points, and special moves cost them. Every 100 points allow a higher level of special move.
class BattleGaugeSystem : public Component {
public:
    static constexpr int MAX_BGP = 300;
    static constexpr float m_fBattleGaugePointPercentageOnOpponentBlockingAttack = 0.5f;

    void InitBattleGuageConstants(bool a_isplayer, const Contender& MyInfo);

    void IncreamentBattleGaugeOnAttack(float val);
    void IncreamentBattleGaugeOnOpponentBlockingAttack(float val);
    void IncreamentBattleGauge(float val);
    void DecreamentBGP(float val);
    void ConsumeBattleGaugeOnAbility(float val);
    float BattleGaugePoints() const { return m_fBattleGaugePoints; }
    void SetBattleGaugePoints(float value);

    float BattleMeterBarValue() const { return m_fBattleGaugePoints / MAX_BGP; }
    bool IsInSpecial() const { return m_fBattleGaugePoints >= SP_BattleguagePoints[0]; }
    float GetMaxBGPBasedOnSPLevelUnlocked() const { return Threshold(MAX_SPLVL_UNLOCKED); }
    float Threshold(eSP_LEVEL level) const { return SP_BattleguagePoints[std::size_t(level)]; }
    int ReachedLevel() const;  // the level of special move for which the energy is enough: 0 to 2, or -1 for none
    bool CheckSpecailMoveAvailable();
    CharacterState GetSpecialmove() const;  // the move for the level that CheckSpecailMoveAvailable found

    void UpdateBattleMeterBar();
    void RefreshBattleMeterBar();
    void EnableSPButtonAndHUDAnimations();
    void DisableSPButtonAndHUDAnimations();
    bool UpdateAbilities();

    void Update() override;

    std::array<float, 3> SP_BattleguagePoints{100, 200, 300};  // energy that each level of special moves costs
    eSP_LEVEL mCurrentSplevel{};
    eSP_LEVEL MAX_SPLVL_UNLOCKED{};
    float m_fBattleGaugePoints = 0;
    float m_fBattleGaugePointsMultiplier = 1;  // factor on the points from moves, not on those from abilities
    bool isplayer = false;
    float m_EnergyGain = 0, m_EnergyBleed = 0;  // points of energy a second that the latest ability gives and takes

private:
    void ReportLevelAndShare() const;
    bool AddTutorialGain(float val);
    void ReportFull() const;
    bool Bleed(eAbilityCategoryType category);
};
