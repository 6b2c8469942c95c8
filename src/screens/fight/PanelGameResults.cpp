#include <algorithm>
#include <optional>
#include <vector>

#include "alliance/AllianceTexts.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/LaunchEvents.h"
#include "core/MatchTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightForm.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "fight/view/FightEye.h"
#include "hub/GameManager.h"
#include "online/clan/ClanMembership.h"
#include "online/records/QV_Friends.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/SquadUpgrade.h"
#include "player/items/BeltBonus.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInfo.h"
#include "player/items/ItemLists.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardItem.h"
#include "player/items/UpgradeMaterials.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/NodeFight.h"
#include "progression/PlayedFight.h"
#include "progression/PlayedMap.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "robots/CharacterRank.h"
#include "save/PlayerSaveData.h"
#include "screens/fight/DefeatText.h"
#include "screens/fight/PanelGamePauseNew.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/menu/TabBar.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadObject.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/StoreOffers.h"
#include "shop/adverts/Adverts.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/PanelNotificationEvents.h"

// The results of a fight: victory or defeat, the rewards, and the way on.
class PanelGameResults : public PanelBase {
public:
    static constexpr int INIT_REWARDS = 8;
    HANDLER(OnButton_Continue);
    HANDLER(OnButton_Ad);
    HANDLER(OnButton_Upgrade);

private:
    WIDGET(SceneObject, objTween);
    WIDGET(SceneObject, objNPC);
    WIDGET(UITexture, textureWinner);
    WIDGET(SceneObject, objVictory);
    WIDGET(SceneObject, objDefeat);
    WIDGET(UILabel, labelVictoryTitle);
    WIDGET(UILabel, labelDefeatTitle);
    WIDGET(UILabel, labelDefeat);
    WIDGET(UILabel, labelHealthLeft);
    WIDGET(UISprite, spriteBackground);
    WIDGET(UISprite, spriteCover);
    WIDGET(SceneObject, objShade);
    WIDGET(UILabel, labelRewards);
    WIDGET(UILabel, labelNoPrizes);
    WIDGET(UIWidget, objPrizes);
    WIDGET(SceneObject, objRewards);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UIWidget, objBelt);
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelBelt);
    WIDGET(UILabel, labelBeltInfo);
    WIDGET(UIWidget, objBeltProgress);
    WIDGET(UISprite, spriteBeltProgress);
    WIDGET(UISprite, spriteBeltProgressBkg);
    WIDGET(ParticleSpawnner, vfxBeltProgress);
    WIDGET(SceneObject, objButtonVictory);
    WIDGET(UIGrid, objButtonDefeat);
    WIDGET(SceneObject, buttonUpgrade);
    WIDGET(UILabel, labelUpgrade);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonAd);
    WIDGET(SceneObject, objResultStats);
    WIDGET(SceneObject, objLabelVictoryStats);
    WIDGET(SceneObject, objLabelDefeatStats);
    WIDGET(UIGrid, objButtonResultStats);
    WIDGET(SceneObject, buttonUpgradeStats);
    WIDGET(UILabel, labelUpgradeStats);
    WIDGET(UILabel, labelDefeatStats);
    WIDGET(UILabel, labelRobotNamePlayer);
    WIDGET(UILabel, labelRobotNameOpponent);
    WIDGET(UILabel, labelDamageTaken);
    WIDGET(UIGrid, gridSquad);
    VALUE(Color, colorCave, Color{0.55f, 0.4f, 1, 1});
    VALUE(Color, colorCity, Color{0.3f, 0.6f, 1, 1});
    VALUE(Color, colorCityStreet, Color{1, 0.55f, 0.25f, 1});
    VALUE(Color, colorCityStreetDay, Color{1, 0.8f, 0.4f, 1});
    VALUE(Color, colorDefault, Color{1, 0.75f, 0.3f, 1});

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool) override { tabs.Show(), quiet.reset(); }
    void CompleteDisablePanel() override;

    static void Uncover(SceneObject& buttons);
    static bool InFight() { return LaunchEvents::State() == eGameState::GAME; }
    // The fight's camera, turned to the winner; null if the fight wasn't shown.
    static FightEye* LookAt(AnimationController* winner);
    void ShowVictoryOrDefeat();
    void ShowDelayedObjects(float delay);
    void TellGoals();
    void LoadVictory();
    void LoadDefeat();
    void LoadTitles();
    void TellNews();
    void OfferUpgrade(SceneObject& button, UILabel& label);
    void LoadResultStats();
    void FillSquadInfo();
    void LoadBelt(eGameMode mode);
    void EnableBelt(const BeltBonus& belt);
    void DisableBelt(bool instant);
    void PlaceRewards(float time);
    void LoadRewards(eGameMode mode, const std::vector<RewardItem>& rewards, const std::vector<RewardItem>& byBelt);
    void ShowTiles(const std::vector<ItemInfo>& display, std::size_t own);
    void FitTiles();
    PanelMenuItemObject& GetRewardObject(int i);
    void OfferFilm();
    void LoadAdRewards();

    Routine DelayedDisplayRewards(float delay);
    Routine ShowBeltAward();
    Routine DelayedUpdateBelt();
    Routine LeapTiles(int first);

    std::vector<Ref<PanelMenuItemObject>> rewardObjects;
    int rewardCount = 0;
    std::vector<Ref<PanelMenuSquadObject>> squadObjects;
    TabBar tabs;
    std::optional<NotificationPause> quiet;
    bool stateVictory = false;
    bool beltProgress = false;  // the belt was won in this fight
    bool beltShown = false;
    // After a defeat: a robot of the player's team that the player can upgrade now. Null if there is none.
    Ptr<CharacterDetails> upgradeable;
    std::vector<RewardItem> adRewards;  // rewards that are given again if the player watches a film
};

LAYOUT_CLASS(PanelGameResults);

void PanelGameResults::InitializePanel() {
    for (int i = 0; i < INIT_REWARDS; ++i) GetRewardObject(i);
    for (int i = 0; i < 3; ++i) {
        auto& card = Layout::Make<PanelMenuSquadObject>(*gridSquad);
        card.DisableSquad();
        squadObjects.push_back(&card);
    }
    auto hears = [this](EventData&) { TellNews(); };
    AllianceEventProgressionData::OnEventSetsChanged.Add(this, hears);
    CooperativeTargets::OnChanged.Add(this, hears);
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, &PanelGameResults::TellNews);
    ClanMembership::OnPlayerLeftClanEvent.Add(this, [this](auto&&) { TellNews(); });
    QV_Friends::OnChangedEvent.Add(this, [this] {
        if (IsShown() && VersusBout::IsByPoints()) LoadTitles();
    });
}

PanelMenuItemObject& PanelGameResults::GetRewardObject(int i) {
    if (i < int(rewardObjects.size())) return *rewardObjects[std::size_t(i)];
    auto& tile = Layout::Make<PanelMenuItemObject>(*gridRewards);
    tile.Object().name = "Reward_" + std::to_string(i);
    tile.InitItem(true);
    rewardObjects.push_back(&tile);
    return tile;
}

static void RiseIn(SceneObject& page) {
    page.transform.SetLocalPosition({0, -60, 0});
    TweenPosition::Begin(&page, 0.35f, {0, 0, 0})->With(Ease::Out);
}

void PanelGameResults::PrepareEnablePanel(bool) {
    UISounds::Play("Panel_Open");
    quiet.emplace();
    if (!InFight()) tabs.Hide();
    stateVictory = Fight::Current().hasPlayerWon;
    // A page with statistics comes only after fights that the player hasn't seen. It is left out after a victory in
    // several rounds. After a defeat, it also says why the player has lost.
    bool stats = !InFight() && !(stateVictory && Fight::Current().rounds.info.IsBestOfNRoundMatch());
    objResultStats->SetActive(stats);
    buttonAd->SetActive(false);
    if (!stats) return ShowVictoryOrDefeat();
    RiseIn(*objResultStats);
    for (auto& other : {objVictory, objDefeat, objNPC, objButtonVictory}) other->SetActive(false);
    SetActive(objBelt, false);
    LoadResultStats();
}

// The buttons ignore the keyboard until the player has stopped hammering keys. Otherwise the results would be skipped.
void PanelGameResults::Uncover(SceneObject& buttons) {
    buttons.SetActive(true);
    MainButton::RestUntilCalm();
}

void PanelGameResults::CompleteEnablePanel() {
    if (!objResultStats->IsActive()) return ShowDelayedObjects(InFight() ? 0 : 0.25f);
    Uncover(objButtonResultStats->Object());
    if (!stateVictory) TellGoals();
}

void PanelGameResults::TellGoals() {
    quiet.reset();
    PanelNotificationEvents::ShowPendingNotifications();
}

void PanelGameResults::CompleteDisablePanel() {
    if (auto* eye = FightEye::Current()) eye->MakeRoomBeside(nullptr);
}

// Turns the camera so that there is room beside the winner.
FightEye* PanelGameResults::LookAt(AnimationController* winner) {
    FightEye* eye = InFight() ? FightEye::Current() : nullptr;
    if (!eye) return nullptr;
    if (winner) eye->MakeRoomBeside(&winner->Object());
    FightEffectEvents::OnSetBigScreenTextEvent("", 600);
    return eye;
}

void PanelGameResults::ShowVictoryOrDefeat() {
    objButtonVictory->SetActive(false);
    SetActive(objButtonDefeat, false);
    objVictory->SetActive(stateVictory);
    objDefeat->SetActive(!stateVictory);
    spriteCover->SetAlpha(1);
    objPrizes->SetAlpha(0);
    if (stateVictory) LoadVictory();
    else LoadDefeat();
    LoadTitles();
    TellNews();
    RiseIn(*objTween);
}

// In a duel between players the points count, and not who has won the fight.
void PanelGameResults::LoadTitles() {
    const VersusBout& bout = VersusBout::Current();
    bool isByPoints = VersusBout::IsByPoints();
    const std::string points = Localize("k_CHALLENGE_POINTS", bout.reached);
    labelVictoryTitle->SetText(isByPoints ? points : Localize("k_RESULT_VICTORY"));
    const bool haveAlliesWon = !stateVictory && DefeatText::HaveAlliesWon();
    labelDefeatTitle->SetText(isByPoints      ? points
                              : haveAlliesWon ? Localize("k_RESULT_TOGETHER")
                                              : Localize("k_RESULT_DEFEAT"));
    labelVictoryTitle->SetColor(Theme::GetColor(isByPoints && bout.IsMissed() ? "red" : "gold"));
    const bool isGood = isByPoints ? !bout.IsMissed() : haveAlliesWon;
    labelDefeatTitle->SetColor(Theme::GetColor(isGood ? "gold" : "red"));
    std::string rewards = Localize("k_RESULT_REWARDS");
    for (const std::string& more :
         {PlayedFight::PartText(), AllianceTexts::PointsOfWarFight(), PlayedFight::ShowTeamText(Fight::Current())})
        if (!more.empty()) rewards += " · " + more;
    labelRewards->SetText(isByPoints ? bout.Outcome() : rewards);
    if (isByPoints) labelDefeat->SetText(bout.Outcome(true) + "\n" + bout.PrizeRule());
    SetActive(labelNoPrizes, isByPoints && !bout.HasPrize());
}

void PanelGameResults::ShowDelayedObjects(float delay) {
    if (!stateVictory) return Uncover(objButtonDefeat->Object()), TellGoals();
    StartRoutine("DelayedDisplayRewards", DelayedDisplayRewards(delay));
    if (beltShown) StartRoutine("DelayedUpdateBelt", DelayedUpdateBelt());
}

void PanelGameResults::LoadVictory() {
    const FightSetup& setup = Fight::Current().setup;
    switch (setup.arena) {
        case eArenaType::CAVE:
            spriteBackground->SetColor(colorCave);
            break;
        case eArenaType::CITY:
            spriteBackground->SetColor(colorCity);
            break;
        case eArenaType::CITY_STREET:
            spriteBackground->SetColor(colorCityStreet);
            break;
        case eArenaType::CITY_STREET_DAY:
            spriteBackground->SetColor(colorCityStreetDay);
            break;
        default:
            spriteBackground->SetColor(colorDefault);
    }
    const ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    auto robot = team ? team->OnFloor() : nullptr;
    FightEye* eye = LookAt(Fight::Current().teams.GetCurrentPlayer());
    spriteCover->SetAlpha(eye ? 0.01f : 1);  // nearly transparent, but still keeps presses from reaching the fight
    objShade->SetActive(eye);
    spriteBackground->Object().SetActive(!eye);
    objNPC->SetActive(robot && !eye);
    if (robot && !eye) {
        textureWinner->SetPicture(SquadLook::Portrait(robot->GetCharacterTexture()));
        glm::vec3 place = objNPC->transform.LocalPosition();
        objNPC->transform.SetLocalPosition({-1700, place.y, place.z});
        TweenPosition::Begin(objNPC.Get(), 0.5f, {-640, place.y, place.z})->With(Ease::Out);
    }
    LoadBelt(setup.mode);
    const NodeFight* fight = PlayedMap::NodesFight();
    const PrizeParts prize = PlayedMap::PrizeWon(setup.nodeDifficulty);
    // Hides the belt, which has no effect in this fight.
    if (fight && prize.ofBelt.empty() && !beltProgress) DisableBelt(true);
    adRewards = prize.own;
    adRewards.insert(adRewards.end(), prize.ofBelt.begin(), prize.ofBelt.end());
    std::erase_if(adRewards, [](auto& item) { return item.m_quantity < 1; });
    LoadRewards(setup.mode, prize.own, prize.ofBelt);
}

void PanelGameResults::LoadBelt(eGameMode mode) {
    if (const BeltBonus* belt = PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(mode)) EnableBelt(*belt);
    else DisableBelt(true);
}

void PanelGameResults::EnableBelt(const BeltBonus& belt) {
    const NodeFight* fight = PlayedMap::NodesFight();
    bool male = true;
    if (fight && !fight->m_opponentList.empty() && fight->m_opponentList[0]->m_characterDetails)
        male = fight->m_opponentList[0]->m_characterDetails->m_IsMale;
    std::string picture = BeltBonus::GetBeltSprite(male);
    spriteBelt->SetSprite(picture);
    spriteBeltProgress->SetSprite(picture);
    labelBeltInfo->SetText(belt.GetBeltInfo());
    belt.NoteTold();
    beltShown = true;
    // Belts can't be won in an alliance war.
    const bool isOfWar = Fight::Current().setup.mode == eGameMode::ALLIANCE_WAR;
    beltProgress = fight && !isOfWar && FightForm::GetFightTitle(fight->m_fightType);
    objBelt->SetAlpha(0);
    SetActive(objBelt, true);
    PlaceRewards(0);
}

void PanelGameResults::DisableBelt(bool instant) {
    beltShown = beltProgress = false;
    SetActive(objBelt, false);
    PlaceRewards(instant ? 0 : 0.5f);
}

void PanelGameResults::PlaceRewards(float time) {
    const float title = beltShown ? 112 : 25, toTiles = 165;
    TweenPosition::Begin(&labelRewards->Object(), time, {labelRewards->Place().x, title, 0});
    TweenPosition::Begin(objRewards.Get(), time, {objRewards->transform.LocalPosition().x, title - toTiles, 0});
}

static void AddSponsoredPoints(std::vector<ItemInfo>& display) {
    const VersusBout& bout = VersusBout::Current();
    if (bout.mode != eVersusMode::TAG || !bout.event || !bout.event->IsSponsored()) return;
    ItemInfo points(eItemCategory::SPONSORED_EV_POINTS, -1);
    points.Value = bout.points;
    display.push_back(points);
}

static void AddReward(std::vector<ItemInfo>& display, const RewardItem& reward) {
    ItemInfo item(reward);
    auto same = std::ranges::find_if(display, [&](const ItemInfo& other) { return other.Equals(item); });
    if (same == display.end()) display.push_back(item);
    else if (item.IsAmount()) same->Value += item.Value;
    else same->Quantity += item.Quantity;
}

void PanelGameResults::LoadRewards(eGameMode mode, const std::vector<RewardItem>& rewards,
                                   const std::vector<RewardItem>& byBelt) {
    std::vector<ItemInfo> display;
    if (mode == eGameMode::PVP_EVENT) AddSponsoredPoints(display);
    for (const RewardItem& reward : rewards) AddReward(display, reward);
    StableSort(display, {}, [](const ItemInfo& item) { return ItemBase::GetItemOrder(item.Item); });
    // The extra rewards for a team of one show, and those from a belt, have tiles of their own, so that the player can
    // check the sums.
    const std::vector<RewardItem> ofShow = PlayedFight::ShowTeamPrize(Fight::Current());
    std::ranges::copy(ItemLists::Merge({ofShow.begin(), ofShow.end()}), std::back_inserter(display));
    std::size_t own = display.size();
    for (const RewardItem& reward : byBelt) display.emplace_back(reward);
    ShowTiles(display, own);
}

void PanelGameResults::ShowTiles(const std::vector<ItemInfo>& display, std::size_t own) {
    rewardCount = int(display.size());
    SetActive(labelRewards, rewardCount > 0 || VersusBout::IsByPoints());
    for (std::size_t i = display.size(); i < rewardObjects.size(); ++i) rewardObjects[i]->DisableItem();
    for (std::size_t i = 0; i < display.size(); ++i) {
        PanelMenuItemObject& tile = GetRewardObject(int(i));
        tile.EnableItem(display[i]);
        if (i >= own) tile.SetFrame(PanelMenuItemObject::eItemFrame::TITLE);
        tile.TellName();
    }
    FitTiles();
}

void PanelGameResults::FitTiles() {
    constexpr float fitting = 5;  // tiles of full size that fit side by side
    constexpr float halfHeight = 0.7f;
    bool isHigh = rewardCount > 7;
    gridRewards->maxPerLine = isHigh ? (rewardCount + 1) / 2 : 0;
    float tiles = float(std::max(isHigh ? gridRewards->maxPerLine : rewardCount, 1));
    gridRewards->transform().SetLocalScale(glm::vec3(std::min(isHigh ? halfHeight : 1, fitting / tiles)));
    gridRewards->Reposition();
    scrollView->ResetPosition();
}

Routine PanelGameResults::DelayedDisplayRewards(float delay) {
    if (delay > 0) co_await Seconds(delay);
    if (beltProgress) co_await ShowBeltAward();
    objPrizes->SetAlpha(1), objBelt->SetAlpha(1);
    Uncover(*objButtonVictory);
    Settings::SetInt("FightWinCount", Settings::GetInt("FightWinCount") + 1);
    OfferFilm();
    co_await LeapTiles(0);
    TellGoals();
}

Routine PanelGameResults::LeapTiles(int first) {
    for (int i = first; i < rewardCount; ++i) {
        PanelMenuItemObject& tile = *rewardObjects[std::size_t(i)];
        tile.ToggleInput(true);
        TweenScale::Begin(&tile.Object(), 0, 1.15f);
        TweenScale::Begin(&tile.Object(), 0.125f, 1);
        co_await Seconds(0.075f);
    }
}

Routine PanelGameResults::ShowBeltAward() {
    SceneObject& picture = spriteBeltProgress->Object();
    TweenPosition::Begin(&picture, 0, {0, 0, 0});
    TweenScale::Begin(&picture, 0, 1);
    TweenAlpha::Begin(&spriteBeltProgressBkg->Object(), 0, 1);
    SetActive(objBeltProgress, true);
    spriteBeltProgressBkg->SetSize(UIRoot::Screen() + glm::vec2(20));
    objBeltProgress->SetAlpha(0);
    TweenAlpha::Begin(&objBeltProgress->Object(), 0.5f, 1);
    co_await Seconds(1.25f);
    TweenAlpha::Begin(&spriteBeltProgressBkg->Object(), 0.25f, 0);
    TweenScale::Begin(&picture, 0.25f, 0.25f);
    TweenPosition::Begin(&picture, 0.25f, spriteBelt->Object().transform.Position(), true);
    co_await Seconds(0.25f);
    vfxBeltProgress->PlayParticle();
    objBelt->SetAlpha(1);
    SetActive(objBeltProgress, false);
    UISounds::Play("Upgrade_Level");
    co_await Seconds(0.75f);
}

Routine PanelGameResults::DelayedUpdateBelt() {
    while (beltShown) {
        auto& belts = PlayerData::Instance->m_activeBeltBonusList;
        BeltBonus* belt = belts ? belts->GetActiveBelt(Fight::Current().setup.mode) : nullptr;
        if (!belt) break;
        labelBelt->SetText(ItemLook::GetTimer(std::max<std::int64_t>(belt->m_beltTimer.UpdateTime(), 0)));
        co_await NextFrame();
    }
    if (beltShown) DisableBelt(false);
}

void PanelGameResults::OfferFilm() {
    int every = Adverts::Offer(Adverts::PLACEMENT_FIGHT_REWARDS);
    bool isTurn = every > 0 && Settings::GetInt("FightWinCount") % every == 0;
    buttonAd->SetActive(isTurn && !adRewards.empty());
    gridButtons->Reposition();
}

void PanelGameResults::OnButton_Ad() {
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_FIGHT_REWARDS, {this, [this](bool seen) {
                                                                      if (seen) LoadAdRewards();
                                                                  }});
}

void PanelGameResults::LoadAdRewards() {
    RewardAnalyser::ProcessRewardList(adRewards);
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER, true);
    int first = rewardCount;
    for (const ItemInfo& item : ItemLists::Merge({adRewards.begin(), adRewards.end()})) {
        PanelMenuItemObject& tile = GetRewardObject(rewardCount++);
        tile.EnableItem(item);
        tile.TellName();
    }
    FitTiles();
    StartRoutine("LeapTiles", LeapTiles(first));
    buttonAd->SetActive(false);
    gridButtons->Reposition();
}

// Whether the player has enough chips for the robot's next level, or the gear for its next rank.
static bool CanGrow(const CharacterDetails& robot) {
    if (SquadUpgrade::HasParts(robot)) return true;
    int experience = 0;
    for (auto& unit : PlayerData::Instance->m_PlayerInventory->GetOwnedLevelUpMaterial())
        if (unit->m_color == eCharacterColors::TRANSPERENT || unit->m_color == robot.m_characterColors)
            experience += unit->GetXP(robot.m_characterColors);
    return robot.HasLevelsLeft() && experience >= robot.GetRequiredXPToLevelFromCurrent(robot.m_currentLevel + 1);
}

// Offers to upgrade the robot that was beaten last, or else another of the team.
void PanelGameResults::OfferUpgrade(SceneObject& button, UILabel& label) {
    const ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    upgradeable = nullptr;
    const bool helps = DefeatText::CanComeBackStronger() && !DefeatText::WhomToRepair();
    for (int i = -1; team && i < team->PlayerCount() && helps; ++i)
        if (auto robot = i < 0 ? team->OnFloor() : team->GetPlayerDetails(i); robot && !upgradeable && CanGrow(*robot))
            upgradeable = robot;
    button.SetActive(bool(upgradeable));
    if (upgradeable) label.SetText(Localize("k_RESULT_UPGRADE", ToUpper(upgradeable->GetNameDisplay())));
}

void PanelGameResults::OnButton_Upgrade() {
    if (InFight()) return PanelMenuSquadInfo::ShowAfterFight(upgradeable), OnButton_Continue();
    OnButton_Continue();
    PanelMenuSquadInfo::ShowSquad(upgradeable);
}

static std::string WithPay(const std::string& text) {
    const std::string ofShow = PlayedFight::ShowTeamText(Fight::Current());
    return ofShow.empty() ? text : text + "\n" + ofShow;
}

void PanelGameResults::TellNews() {
    if (!objDefeat->IsActive()) return;
    LoadTitles();
    if (std::string news = DefeatText::News(); !news.empty()) labelDefeat->SetText(WithPay(news));
    if (!DefeatText::HaveAlliesWon()) return;
    labelHealthLeft->SetText("");
    StoreOffers::ForgetDefeat();
}

void PanelGameResults::LoadDefeat() {
    OfferUpgrade(*buttonUpgrade, *labelUpgrade);
    objButtonDefeat->Reposition();
    objNPC->SetActive(false);
    AnimationController* winner = Fight::Current().teams.GetCurrentOpponent();
    FightEye* eye = LookAt(winner);
    if (auto* beaten = Fight::Current().teams.GetCurrentPlayer(); eye && beaten) eye->LayBeside(*beaten);
    spriteCover->SetAlpha(eye ? 0.01f : 1);
    DisableBelt(true);
    if (std::string text = DefeatText::Reason(); !text.empty()) labelDefeat->SetText(WithPay(text));
    labelHealthLeft->SetText(DefeatText::HealthLeft());
}

void PanelGameResults::LoadResultStats() {
    SetActive(objButtonResultStats, false);
    objLabelVictoryStats->SetActive(stateVictory);
    objLabelDefeatStats->SetActive(!stateVictory);
    labelRobotNamePlayer->SetText(UILabel::Plain(UIManager::GetUserName()));
    labelRobotNameOpponent->SetText(Localize("OPPONENT"));
    SetActive(labelRobotNamePlayer, stateVictory);
    SetActive(labelRobotNameOpponent, !stateVictory);
    labelDamageTaken->SetText(Localize("k_TOTAL_DAMAGE_TAKEN") + FormatText(" {0}", Fight::Current().damageTaken));
    FillSquadInfo();
    SetActive(labelDefeatStats, !stateVictory);
    buttonUpgradeStats->SetActive(false);
    if (!stateVictory) {
        labelDefeatStats->SetText(WithPay(DefeatText::Reason()));
        OfferUpgrade(*buttonUpgradeStats, *labelUpgradeStats);
    }
    objButtonResultStats->Reposition();
}

void PanelGameResults::FillSquadInfo() {
    ZELTTagManager& teams = Fight::Current().teams;
    ZELTTagTeam* winner = stateVictory ? teams.PlayerTagTeam() : teams.OpponentTagTeam();
    for (int i = 0; i < int(squadObjects.size()); ++i) {
        PanelMenuSquadObject& card = *squadObjects[std::size_t(i)];
        if (winner && i < winner->PlayerCount())
            card.EnableSquadSelect(winner->GetPlayerDetails(i), *winner->InFight()[std::size_t(i)]);
        else card.DisableSquad();
    }
    gridSquad->Reposition();
}

void PanelGameResults::OnButton_Continue() {
    if (InFight()) {
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        FightSoundEvents::OnStopAudio(eAudioSource::AMBIENT);
        FightSoundEvents::OnStopAudio(eAudioSource::CROWD);
        FightSoundEvents::OnUnloadAudio();
        return;
    }
    if (objResultStats->IsActive() && stateVictory) {
        objResultStats->SetActive(false);
        ShowVictoryOrDefeat();
        return ShowDelayedObjects(0.25f);
    }
    eGameMode mode = Fight::Current().setup.mode;
    if (mode == eGameMode::STORY_MODE) UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    else if (mode == eGameMode::PVE_EVENT) UIManager::OnMenuUITransitionEvent(UIManager::MenuState::EVENTS);
    else if (mode == eGameMode::PVP_EVENT) UIManager::OnMenuUITransitionEvent(UIManager::MenuState::VERSUS);
    else return UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    if (stateVictory && UIManager::Instance) UIManager::Instance->AttemptShowProgress(false);
}
