#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/widgets/Widgets.h"
#include "player/items/PlayerWallet.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/widgets/NewsBadge.h"

// The bar at the top of the menu's screens: the player's portrait, level, energy and money. Amounts count up or down to
// the new value.
class PanelMenuPlayer : public PanelBase, public PanelMenuPlayerEvents {
public:
    static constexpr float TIME_TALLY = 1, TIME_TOGGLE_CHAR = 4, TIME_TOGGLE_UPDATE = 4, TIME_TOGGLE = 0.4f;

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

    // The level also shows the state of the connection: in brackets after a server error, with a dash if the chat isn't
    // connected.
    void UpdateHintText(bool bServerError, bool bChatNotConnected);
    void RefreshCurrencies();
    // What the badge of the inbox shows: the number of gifts. Without gifts, -1 (a dot) if there are unread messages,
    // invitations, private chats or open matters with friends, else 0 (no badge).
    static int CountNews();
    static void Reset();  // forgets the amounts in `lastSeen`, because another player or a new profile follows
    eCurrency InSlot() const { return inSlot; }

private:
    WIDGET(SceneObject, backButton);
    WIDGET(SceneObject, settingButton);
    WIDGET(NewsBadge, badgeInbox);
    WIDGET(NewsBadge, badgeObjectives);
    WIDGET(SceneObject, objPlayer);
    WIDGET(UIWidget, objSeasonPass);
    WIDGET(UIWidget, objCharacter);
    WIDGET(UISprite, spriteCharacterFrame);
    WIDGET(UISprite, spriteNobody);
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
    WIDGET(UILabel, labelCurrencyName);
    WIDGET(UISprite, spriteCurrencyHard);
    WIDGET(UILabel, labelCurrencyHard);
    WIDGET(SceneObject, objCurrencyBadge);
    WIDGET(UILabel, labelCurrencyBadge);
    WIDGET(UIWidget, objOffer);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void DestroyPanel() override;

    // What the bar shows of one currency.
    struct Purse {
        double shown = 0;        // a double, because a float would lose the small steps from 600,000 to 600,001
        std::int64_t total = 0;  // the amount to which the number counts
        std::int64_t flies = 0;
    };
    Purse& Of(eCurrency currency) { return purses.at(std::size_t(currency)); }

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
    void ShowWayBack();
    int substate_ = 0;  // 0: a screen's first page; above 0: a page inside it; below 0: no back or settings button
    bool isTalking_ = false;  // a dialogue runs; the back and settings buttons are hidden

    void ListenToMoney();
    Routine DelayedCountFromLastSeen();
    void CountToBalance();
    void OnCurrencyToggle(eCurrency currency, int amt);
    void OnCurrencyChange(eCurrency currency, std::int64_t total, int add);
    void StartTally(eCurrency currency);
    void ShowPurse(eCurrency currency);
    void HoldDisplay(eCurrency currency);
    void OnPriceShown(eCurrency currency);
    UILabel& LabelOf(eCurrency currency) const;
    Routine DelayedTallyCurrency(eCurrency currency);
    Routine DelayedFlyer(eCurrency currency, std::int64_t amount);
    void LowCurrencyConverter(eCurrency currency, int amount, std::int64_t delta, const std::string& sink,
                              const PlayerWallet::WalletUpdateCallback& callback, const PlayerWallet::Details& details);
    void OfferExchange(int amount, std::int64_t delta, const std::string& sink,
                       const PlayerWallet::WalletUpdateCallback& callback, const PlayerWallet::Details& details);
    void AskForGold(const char* title);
    void OnPopupStore(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void OnCurrencyBadge();
    void OnStoreOffer(bool offer);

    void ToggleDisplay(eCurrency currency, float time);
    void SetEnergy(eCurrency currency);
    void SetCurrency(eCurrency currency);
    static eEnergyMode EnergyOf(eCurrency currency);
    void ValidateEnergyTimer();
    void OnEnergyChange(eEnergyMode type, int energy, int max);
    void ShowEnergyOf(eEnergyMode energy);
    void KeepSeen();  // stores the bar's amounts in `lastSeen`
    void OnEnergyEffect(eEnergyMode energy);
    void OnEnergyConsume(int cost, eEnergyMode energy);
    static bool IsInPlay(eCurrency currency);
    bool NamesPrice() const;
    bool IsWorthATurn(eCurrency currency) const;
    Routine DelayedToggleUpdate();
    Routine DelayedToggleDisplay(float half);
    Routine DelayedUpdateEnergy(eEnergyMode energyMode);
    Routine Fly(Ref<UIWidget> flyer, float rises, float fades);

    std::array<Purse, std::size_t(eCurrency::Max)> purses;
    // The amounts that the player saw before leaving for a fight.
    static std::optional<Currencies> lastSeen;
    eCurrency inSlot = eCurrency::Cash, inSlotBefore = eCurrency::Cash;
    // The currency of the price that the page shows; None for gold, or if there is no price.
    eCurrency priced = eCurrency::None;
    bool togglePaused = false;  // a number is moving, so the bar doesn't change to the next currency
    bool displayTally = true, displayCurrencyFlyer = false;
    bool isInboxAsked = false;        // the inbox was requested, and the answer hasn't come yet
    std::array<int, 3> energyRoom{};  // the highest possible energy as the bar shows it, by kind of energy
    bool offerActive = false;
    static bool _offerTapped;
};
