#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"
#include "player/items/PlayerWallet.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/widgets/NewsBadge.h"

// The bar above every menu screen: who plays, at which level, with how much energy and money. Amounts count up and
// down to the wallet's. Next to the gold one slot shows the other currencies in turn, and the gauge beside it the
// energy that belongs to them.
class PanelMenuPlayer : public PanelBase, public PanelMenuPlayerEvents {
public:
    static constexpr float TIME_TALLY = 1, TIME_TOGGLE_CHAR = 4, TIME_TOGGLE_UPDATE = 4, TIME_TOGGLE = 0.4f;
    MEMBER_ENUM(eToggleDisplay, DEFAULT, VERSUS, SPECIAL, SPECIAL2, ALLIANCE, METTLE, MAX)

    HANDLER(OnButton_Back);
    HANDLER(OnButton_Settings);
    HANDLER(OnButton_Objectives);
    HANDLER(OnButton_CurrencyHard);
    HANDLER(OnButton_CurrencySoft);
    HANDLER(OnButton_Store);
    HANDLER(OnButton_Energy);
    HANDLER(OnButton_Inbox);
    HANDLER(OnButton_Offer);
    HANDLER(OnButton_PlayerProfile);

    // The level also tells how the connection is: in brackets after the service's error, with a dash without the chat.
    void UpdateHintText(bool bServerError, bool bChatNotConnected);
    void RefreshCurrencies();
    static int CountNews();  // gifts; else whether there are messages, or friends and others in private wait
    static void Reset();     // another player, or the same one anew
    eToggleDisplay Display() const { return toggleDisplay; }
    eCurrency InSlot() const;  // that has its turn beside the gold

private:
    WIDGET(SceneObject, backButton);
    WIDGET(SceneObject, settingButton);
    WIDGET(NewsBadge, badgeInbox);
    WIDGET(NewsBadge, badgeObjectives);
    WIDGET(SceneObject, objPlayer);
    WIDGET(UIWidget, objSeasonPass);
    WIDGET(UIWidget, objCharacter);
    WIDGET(UISprite, spriteCharacterFrame);
    WIDGET(UISprite, spriteNobody);  // until the first robot is there
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelPlayer);
    WIDGET(UILabel, labelExperienceLevel);
    WIDGET(UILabel, labelExperience);
    WIDGET(UIProgressBar, barExperience);
    WIDGET(SceneObject, objWallet);
    WIDGET(UIWidget, widgetEnergy);
    WIDGET(UILabel, labelEnergy);
    WIDGET(UILabel, labelEnergyTimer);
    WIDGET(UISprite, spriteTimerBg);
    WIDGET(UISprite, spriteEnergy);
    WIDGET(UIProgressBar, barEnergy);
    WIDGET(ParticleSpawnner, vfxEnergy);
    VALUE(Color, colorEnergyDefault, Color::White);
    VALUE(Color, colorEnergyAlliance, Color::White);
    VALUE(Color, colorEnergyWar, Color::White);
    WIDGET(UIWidget, objEnergyTween);
    WIDGET(UISprite, spriteEnergyTween);
    WIDGET(UILabel, labelEnergyTween);
    WIDGET(UIWidget, objCashTween);
    WIDGET(UILabel, labelCashTween);
    WIDGET(UIWidget, objGoldTween);
    WIDGET(UILabel, labelGoldTween);
    WIDGET(UISprite, spriteCurrencySoft);
    WIDGET(UILabel, labelCurrencySoft);
    WIDGET(UIWidget, widgetCurrencySoft);
    WIDGET(UILabel, labelCurrencyName);  // of all but cash: they take its place for a while
    WIDGET(UISprite, spriteCurrencyHard);
    WIDGET(UILabel, labelCurrencyHard);
    WIDGET(SceneObject, objCurrencyBadge);
    WIDGET(UILabel, labelCurrencyBadge);
    WIDGET(UIWidget, objOffer);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void DestroyPanel() override;

    // One currency of the bar. All but gold share the slot.
    struct Purse {
        eCurrency currency;
        eToggleDisplay display;
        double shown = 0;        // a float would never get from 600,000 to 600,001
        std::int64_t total = 0;  // what a running tally counts towards
        std::int64_t flies = 0;
    };
    static constexpr std::size_t Purses = 7;
    static constexpr std::size_t Soft = 0, Hard = 1;

    // level, name and portrait
    void ShowFace();
    void InitPlayer();
    void ShowLevel();
    void ListenToConnection();
    void OnExperienceToggle(bool label, bool tally);
    void OnCharacterBest(const std::string& character, eRarity rarity);
    void OnSeasonPassChanged(bool active, bool owned);
    Routine DelayedToggleCharacter();
    Routine DelayedUpdateHint();
    void OnObjectivesRefresh();
    void RefreshInbox();
    void OnInboxRefresh(int inbox, int invites);
    void CountInbox();
    Routine DelayedCountInbox();
    void OnMenuSubstateChange(int state);

    // money: PanelMenuPlayer_Currencies.cpp
    void ListenToMoney();
    Routine DelayedCountFromLastSeen();
    void CountToBalance();
    void OnCurrencyToggle(std::size_t purse, int amt);
    void OnCurrencyChange(std::size_t purse, std::int64_t total, int add);
    void StartTally(std::size_t purse);
    void ShowPurse(std::size_t purse);
    void HoldDisplay(std::size_t purse);
    void OnPriceShown(eCurrency currency);
    UILabel& LabelOf(std::size_t purse) const;
    Routine DelayedTallyCurrency(std::size_t purse);
    Routine DelayedFlyer(std::size_t purse, std::int64_t amount);
    void LowCurrencyConverter(eCurrency currency, int amount, std::int64_t delta, const std::string& sink,
                              const PlayerWallet::WalletUpdateCallback& callback, const PlayerWallet::Details& details);
    void OfferExchange(int amount, std::int64_t delta, const std::string& sink,
                       const PlayerWallet::WalletUpdateCallback& callback, const PlayerWallet::Details& details);
    void AskForGold(const char* title);
    void OnPopupStore(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void OnCurrencyBadge();
    void OnStoreOffer(bool offer);

    // what is shown in turn, and the energy: PanelMenuPlayer_Display.cpp
    void ToggleDisplay(eToggleDisplay display, float time);
    void SetEnergy(eToggleDisplay display);
    void SetCurrency(eToggleDisplay display);
    static eEnergyMode GetEnergyDisplay(eToggleDisplay display);
    void ValidateEnergyTimer();
    void OnEnergyChange(eEnergyMode type, int energy, int max);
    void ShowEnergyOf(eEnergyMode energy);
    void KeepSeen();  // of his money
    void OnEnergyEffect(eEnergyMode energy);
    void OnEnergyConsume(int cost, eEnergyMode energy);
    static bool DisplayInPlay(eToggleDisplay display);
    bool NamesPrice() const;  // in cash
    bool IsWorthATurn(eToggleDisplay display) const;
    Routine DelayedToggleUpdate();
    Routine DelayedToggleDisplay(float half);
    Routine DelayedUpdateEnergy(eEnergyMode energyMode);
    Routine Fly(Ref<UIWidget> flyer, float rises, float fades);

    std::array<Purse, Purses> purses{{{eCurrency::Cash, eToggleDisplay::DEFAULT},
                                      {eCurrency::Gold, eToggleDisplay::MAX},
                                      {eCurrency::Respect, eToggleDisplay::VERSUS},
                                      {eCurrency::Special, eToggleDisplay::SPECIAL},
                                      {eCurrency::Special2, eToggleDisplay::SPECIAL2},
                                      {eCurrency::MatchChips, eToggleDisplay::ALLIANCE},
                                      {eCurrency::Mettle, eToggleDisplay::METTLE}}};
    // What the player last saw before he left for a fight: from there the amounts count on when he returns.
    static std::optional<std::array<std::int64_t, Purses>> lastSeen;
    eToggleDisplay toggleDisplay{}, toggleDisplayPrev{};
    eToggleDisplay priceDisplay = eToggleDisplay::MAX;  // keeps the slot while a price is shown that is paid with it
    bool togglePaused = false;                          // something on the bar moves: the slot stays as it is
    bool displayTally = true, displayCurrencyFlyer = false;
    bool isInboxAsked = false;        // the service, which has yet to answer
    std::array<int, 3> energyRoom{};  // the most that the bar has shown of each kind
    bool offerActive = false;
    static bool _offerTapped;
};
