#include "screens/films/PanelPopupFilm.h"

#include "config/Localization.h"
#include "engine/audio/Audio.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UIAlone.h"
#include "fight/audio/AudioManager.h"
#include "player/store/StoreCustomer.h"
#include "shop/FilmProducts.h"
#include "shop/adverts/AdMediationManager.h"
#include "shop/adverts/SponsorFilm.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupFilm);

namespace {

std::vector<std::string> Films() {
    std::vector<std::string> films = Resources::List<Resources::TextAsset>("sponsors");
    for (std::string& film : films) film = film.substr(film.rfind('/') + 1);
    return films;
}

class Sponsors : public QVAdSDK {
    bool IsAdAvailable(AdType, const std::string&) const override { return true; }
    void ShowAd(AdType type, const std::string&, Callback<End> answer) override {
        constexpr const char* Next = "NextFilm";
        constexpr float BreakSeconds = 5;
        std::vector<std::string> films = Films();
        if (films.empty()) return answer(End::Missing);
        int next = Settings::GetInt(Next);
        Settings::SetInt(Next, next + 1);
        bool isBreak = type == AdType::AD_INTERSTITIAL;
        bool opened = PanelPopupFilm::Open(films[std::size_t(next) % films.size()], isBreak ? BreakSeconds : 0,
                                           [=](bool seen) { answer(seen || isBreak ? End::Seen : End::Closed); });
        if (!opened) answer(End::Missing);
    }
};

}  // namespace

void PanelPopupFilm::OfferFilms() {
    static Sponsors sponsors;
    AdMediationManager::RegisterAdSDK("SPONSORS", sponsors);
    StoreCustomer::HasFilm = [](const StoreDataItem& item) {
        return IsThereForFilms(item) || SecondsUntilFilm(item) > 0;
    };
}

bool PanelPopupFilm::Open(const std::string& film, float seconds, Callback<bool> answer) {
    if (!PopupManager::Instance) return false;
    PopupManager::Open<PanelPopupFilm>().Begin(film, seconds, std::move(answer));
    return true;
}

void PanelPopupFilm::Begin(const std::string& film, float seconds, Callback<bool> answer) {
    _answer = std::move(answer);
    _name = film;
    _seconds = seconds;
    enterWaitsForChoice =
        IsForReward();  // a key pressed by mistake must not end the film, because the reward would be lost
    Object().Add<engine::UIAlone>();
    if (auto* sounds = AudioManager::Instance()) sounds->GiveWayToFilm(true);
    labelClose->SetText(Localize(IsForReward() ? "k_FILM_LEAVE" : "k_BUTTON_CLOSE"));
    for (UILabel* label : {labelSponsor.Get(), labelSentence.Get()}) label->SetText("");
    barTime->SetValue(0);
}

void PanelPopupFilm::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    if (!_film) Play();
    RestartRoutine("Watch", Watch());
}

void PanelPopupFilm::Play() {
    _film = SceneObject::New("Film")->Add<SponsorFilm>(_name);
    _film->SetFrame(Frame);
    labelSponsor->SetText(Localize("k_FILM_SPONSOR", Localize(_film->Sponsor())));
    _music.SetMixer(&Audio::Music());
    _music.SetVolume(0.5f * AudioSwitches::Loudness(AudioSwitches::Kind::Music));
    _music.SetClip(Resources::Load<engine::AudioClip>(_film->Music()));
    _music.Play();
}

void PanelPopupFilm::Paused(bool paused) { paused ? _music.Pause() : _music.Resume(); }

Routine PanelPopupFilm::Watch() {
    const float length = IsForReward() ? _film->Length() : _seconds;
    while (_film && _film->Seconds() < length) {
        labelSentence->SetText(Localize(_film->Sentence()));
        barTime->SetValue(_film->Seconds() / length);
        co_await NextFrame();
    }
    _seen = bool(_film);
    ClosePopup(true);
}

void PanelPopupFilm::DestroyPanel() {
    PopUpBase::DestroyPanel();
    if (_film) Destroy(&_film->Object());
    _music.Stop();
    if (!_answer) return;
    if (auto* sounds = AudioManager::Instance()) sounds->GiveWayToFilm(false);
    std::exchange(_answer, {})(_seen);
}
