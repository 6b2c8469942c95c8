#pragma once
#include "engine/audio/AudioSource.h"
#include "ui/PopUpBase.h"

class SponsorFilm;

// A sponsor's film: it has the screen to itself, and the player can leave it at any moment.
class PanelPopupFilm : public PopUpBase {
public:
    PanelPopupFilm() { sound = nullptr; }
    static void OfferFilms();  // from now on the game's sponsors are asked, too
    // The answer comes once: whether he has stayed for so many seconds, or, where it brings something, to the end (0).
    // False when it can't be shown.
    static bool Open(const std::string& film, float seconds, Callback<bool> answer);

    void OnButton_Close() override { ClosePopup(true); }

private:
    static constexpr float Frame = 0.76f;  // of the screen's height, between the two bars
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
    bool IsForReward() const { return _seconds <= 0; }  // to its end

    std::string _name;
    Ref<SponsorFilm> _film;
    AudioSource _music;
    float _seconds = 0;
    bool _seen = false;
    Callback<bool> _answer;
};
