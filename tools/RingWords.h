#pragma once
#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "config/Localization.h"
#include "engine/base/Tracked.h"
#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/ring/games/QTETap.h"
#include "screens/fight/ring/PanelGameInput.h"
#include "ui/settings/ControlText.h"

// What an instruction asks for. Goal: strike until the screen says how to end the fight.
enum class Obeys { Card, Throw, Answer, Blow, Charge, Game, Goal };
struct RingWord {
    const char* text;  // text key
    Obeys how;
};
inline constexpr RingWord RingWords[] = {{"k_RING_NOW_PIN", Obeys::Charge},      {"k_RING_NOW_HOLD", Obeys::Charge},
                                         {"k_RING_NOW_OUT", Obeys::Throw},       {"k_RING_WEAK", Obeys::Card},
                                         {"k_RING_SOON", Obeys::Goal},           {"k_RING_ANSWER", Obeys::Answer},
                                         {"k_RING_LEARN_GRAB", Obeys::Card},     {"k_RING_LEARN_PIN", Obeys::Card},
                                         {"k_RING_LEARN_SUBMIT", Obeys::Card},   {"k_RING_LEARN_THROW", Obeys::Throw},
                                         {"k_RING_LEARN_ANSWER", Obeys::Answer}, {"k_RING_LEARN_STRIKE", Obeys::Blow},
                                         {"k_RING_LEARN_CHARGE", Obeys::Charge}, {"k_TAP_IN_BLUE", Obeys::Game},
                                         {"k_RING_HARDER", Obeys::Game},         {"k_RING_BRACE", Obeys::Game},
                                         {"k_RING_HARDEN", Obeys::Game},         {"k_RING_TWIST", Obeys::Game},
                                         {"k_RING_KICK", Obeys::Game},           {"k_RING_KEEP_HOLD", Obeys::Game},
                                         {"k_RING_BREAK_FREE", Obeys::Game},     {"k_RING_PULL_DOWN", Obeys::Game},
                                         {"k_RING_KICK_LAST", Obeys::Game}};

// Why following an instruction had no effect.
inline constexpr const char* WordFaults[] = {"nothing began", "guarded", "missed", "stopped", "answered", "no end"};

struct WordCount {
    int shown = 0, stood = 0, worked = 0;  // stood: shown for long enough to follow it
    std::array<int, std::size(WordFaults)> faults{};
};
using WordCounts = std::array<WordCount, std::size(RingWords)>;

// Uses a folder of its own for settings, so that the words already shown to the real player don't matter.
struct OwnSettings {
    OwnSettings() {
        if (mkdtemp(folder)) setenv("XDG_DATA_HOME", folder, 1);
    }
    ~OwnSettings() { std::filesystem::remove_all(folder); }
    char folder[24] = "/tmp/ring_lab.XXXXXX";
};

// A simulated player who uses the real panels and keys.
class ObedientHands : public engine::Tracked {
    // Frames: to read a word, to wait for its effect, and to wait until a move begins.
    static constexpr int Reads = 14, Longest = 900, Begins = 60;

public:
    ObedientHands(WordCounts& counts, bool isNew) : counts_(counts) {
        Settings::SetInt("RingFights", isNew ? 0 : 99);
        for (const RingWord& word : RingWords) Settings::SetBool(std::string("told_") + word.text, !isNew);
        for (const char* match : {"ELIMINATION", "SUBMISSION", "MELEE", "SPECIAL_8", "LADDER", "SPECIAL_9"})
            Settings::SetBool(std::string("told_rules_") + match, true);
        panel_ = Layout::Create<PanelGameInput>("03_UI_Assets/Prefabs/Game/PanelGameInput", &UIRoot::Get().Object());
        panel_->Initialize(true);
        panel_->Enable(true);
        ControlsScript::OnBlow.Add(this, [this](const RingBlow& blow) { Note(blow); });
    }
    ~ObedientHands() {
        Hold(engine::Key::None);
        if (panel_) Destroy(&panel_->Object());
    }

    void Step(RingMatch& match) {
        ++frame_;
        if (word_ < 0) Read();
        if (word_ >= 0) Obey(match);
        const RingExchange& exchange = match.Exchange();
        bool isOwnTurn = word_ < 0 || exchange.Game() || (pressed_ && exchange.IsOn());
        if (auto* hands = match.Player().Get<RingHands>()) hands->SetEnabled(isOwnTurn);
    }
    void End(bool hasWon) {
        if (word_ >= 0 && pressed_ && hasWon) ++counts_[std::size_t(word_)].worked;
    }

private:
    using Key = engine::Key;

    bool IsShown(int word) const {
        std::string text = ControlText(RingWords[word].text);
        text = text.substr(0, text.find('{'));
        return std::ranges::any_of(panel_->Object().GetAllInChildren<UILabel>(), [&](const UILabel* label) {
            return label->Object().IsActiveInScene() && label->Text().starts_with(text);
        });
    }
    void Read() {
        // From the last text to the first, because the lessons' texts are the last ones and hide the others.
        for (int i = int(std::size(RingWords)) - 1; i >= 0; --i)
            if (IsShown(i)) {
                word_ = i, since_ = frame_, pressed_ = 0, fault_ = 0;
                ++counts_[std::size_t(i)].shown;
                return;
            }
    }
    void Obey(RingMatch& match) {
        WordCount& count = counts_[std::size_t(word_)];
        if (!pressed_) {
            if (frame_ - since_ < Reads) return;
            if (!IsShown(word_)) return Forget();
            ++count.stood, pressed_ = frame_;
            before_ = match.Player().tally, theirs_ = match.Opponent().tally;
            if (RingWords[word_].how != Obeys::Goal && RingWords[word_].how != Obeys::Game) Hold(KeyFor(match));
            return;
        }
        int since = frame_ - pressed_;
        if (since == (held_ == Key::K ? 20 : 4)) Hold(Key::None);  // a charge needs the key to be held
        if (RingWords[word_].how == Obeys::Goal && since % 24 == 0) Hold(since % 48 ? Key::None : Key::J);
        if (RingWords[word_].how == Obeys::Game) return AwaitEndOfGame(match.Exchange());
        if (HasWorked(match)) return ++count.worked, Forget();
        if (match.Opponent().tally.answered > theirs_.answered) fault_ = 4;
        bool isIdle = match.Player().IsFree() && !match.Exchange().IsOn() && !match.Player().IsAsked();
        bool isOver = since > Longest || (isIdle && since > Begins && RingWords[word_].how != Obeys::Goal);
        if (!isOver) return;
        bool hasHeld = match.Player().tally.done > before_.done;
        ++count.faults[std::size_t(hasHeld && !fault_ ? 5 : fault_)];
        Forget();
    }
    void AwaitEndOfGame(const RingExchange& exchange) {
        hasScored_ = hasScored_ || HasScored(exchange);
        if (exchange.Game() && IsShown(word_)) return;
        WordCount& count = counts_[std::size_t(word_)];
        count.worked += hasScored_, count.faults[0] += !hasScored_;
        Forget();
    }
    Key KeyFor(const RingMatch& match) const {
        switch (RingWords[word_].how) {
            case Obeys::Throw:
                return Key::I;
            case Obeys::Blow:
                return Key::J;
            case Obeys::Charge:
                return Key::K;
            case Obeys::Card:  // the first card that can be paid
                for (auto [card, key] : {std::pair(eButton::MOVE_2, Key::I), {eButton::MOVE_3, Key::U}})
                    if (const Card* one = match.Player().CardOf(card); one && match.Player().CanPay(*one)) return key;
                return Key::K;
            default:
                return Key::Space;
        }
    }
    bool HasWorked(const RingMatch& match) const {
        const ControlsScript& player = match.Player();
        std::string_view text = RingWords[word_].text;
        bool isHolder = match.Exchange().Holder() == &player;
        switch (RingWords[word_].how) {
            case Obeys::Goal:
                return IsShown(0) || IsShown(1) || IsShown(2);
            case Obeys::Blow:
                return player.tally.stops > before_.stops;
            case Obeys::Answer:
                return isHolder;
            default:
                if (text == "k_RING_LEARN_GRAB" || text == "k_RING_LEARN_CHARGE") return isHolder;
                return player.tally.pins > before_.pins;
        }
    }
    static bool HasScored(const RingExchange& exchange) {
        if (auto* meter = exchange.GameAs<QTEMeter>()) return meter->IsOver() && meter->IsHit();
        if (auto* circle = exchange.GameAs<QTECircle>()) return circle->Hits() > 0;
        if (auto* arrows = exchange.GameAs<QTEMatch>()) return arrows->Rows() > 0;
        if (auto* taps = exchange.GameAs<QTETap>()) return taps->Value() > 0.3f;
        return false;
    }
    void Note(const RingBlow& blow) {
        if (word_ < 0 || !pressed_ || fault_) return;
        bool isPlayer = blow.striker->IsPlayer(), hasLanded = blow.outcome == eRingOutcome::Landed;
        if (isPlayer && !hasLanded) fault_ = blow.outcome == eRingOutcome::Missed ? 2 : 1;
        if (!isPlayer && hasLanded) fault_ = 3;
    }
    void Forget() {
        Hold(Key::None);
        word_ = -1, hasScored_ = false;
    }
    void Hold(Key key) {
        if (held_ != Key::None) engine::Input::FeedKey(held_, false);
        if (key != Key::None) engine::Input::FeedKey(key, true);
        held_ = key;
    }

    WordCounts& counts_;
    PanelGameInput* panel_ = nullptr;
    int frame_ = 0, word_ = -1, since_ = 0, pressed_ = 0, fault_ = 0;
    bool hasScored_ = false;
    Key held_ = Key::None;
    ControlsScript::Tally before_, theirs_;
};
