#pragma once
#include "engine/audio/AudioSource.h"
#include "ui/PopUpBase.h"

class SponsorFilm;

// Shows a sponsor's film on the whole screen.
class PanelPopupFilm : public PopUpBase {
public:
    PanelPopupFilm() { sound = nullptr; }
    static void OfferFilms();  // from now on the game's own invented sponsors offer films, too
    // Returns false if the film can't be shown. Otherwise `answer` is called once, when the film closes: with true if
    // the player watched it for `seconds`, or to its end where `seconds` is 0 (a film that brings a reward).
    static bool Open(const std::string& film, float seconds, Callback<bool> answer);

    void OnButton_Close() override { ClosePopup(true); }

private:
    static constexpr float Frame = 0.76f;  // share of the screen's height, between the two bars
    WIDGET(UILabel, labelSponsor);
    WIDGET(UILabel, labelSentence);
    WIDGET(UIProgressBar, barTime);
    WIDGET(UILabel, labelClose);
    void CompleteEnablePanel() override;
    void DestroyPanel() override;
    void Paused(bool paused) override;

    void Begin(const std::string& film, float seconds, Callback<bool> answer);
    void Play();
    Routine Watch();
    bool IsForReward() const { return _seconds <= 0; }

    std::string _name;
    Ref<SponsorFilm> _film;
    AudioSource _music;
    float _seconds = 0;
    bool _seen = false;
    Callback<bool> _answer;
};
