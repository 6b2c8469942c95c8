#include "fight/audio/FightSounds.h"

#include "engine/widgets/UIButton.h"
#include "fight/audio/AudioManager.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "ui/UISounds.h"

void FightSounds::Created() {
    audio = Get<AudioManager>();
    Listen();
    ListenToMixers();
}

void FightSounds::Listen() {
    FightSoundEvents::OnPlayAudio.Add(this, &FightSounds::OnPlayAudio);
    FightSoundEvents::OnStopAudio.Add(this, [this](eAudioSource source) { audio->StopAudio(source); });
    FightSoundEvents::OnPlayMusic.Add(this, &FightSounds::OnPlayMusic);
    FightSoundEvents::OnStopMusic.Add(this, [this](eMusicLayers layer) { audio->StopMusic(int(layer), false); });
    FightSoundEvents::OnFadeMusic.Add(this, [this](float seconds) { audio->FadeMusic(seconds); });
    FightSoundEvents::OnLoadMusic.Add(
        this, [this](eMusicLayers layer, const std::string& key) { audio->LoadMusic(int(layer), key); });
    FightSoundEvents::OnLoadAudioGroups.Add(this, &FightSounds::OnLoadAudioGroups);
    FightSoundEvents::OnUnloadAudio.Add(this, &FightSounds::OnUnloadAudio);
    PanelGamePlayerEvents::OnHealthDamageEvent.Add(this, [this](bool, int, float, float) { FollowHealth(); });
    FightSoundEvents::OnPlaySoundAt.Add(this, [this](int player, const std::string& key, glm::vec3 place) {
        audio->PlaySoundAtPoint(player, key, place, 0);
    });
    FightSoundEvents::OnPlayHitSound.Add(this,
                                         [this](int player, eRobotSize size, const std::string& key, glm::vec3 place) {
                                             audio->PlaySoundBaseOnRobotSize(player, size, key, place, 0);
                                         });
    FightSoundEvents::OnStopHitSound.Add(this, [this](int player, eRobotSize size, const std::string& key) {
        audio->StopAudio(player, eAudioSource(int(eAudioSource::FEMALE) + int(size)), key);
    });
}

void FightSounds::ListenToMixers() {
    FightSoundEvents::OnPauseAudio.Add(this, [this](bool paused) {
        audio->PauseAudio(paused);
        audio->PauseVO(paused);
    });
    FightSoundEvents::OnSetVoiceSnapshot.Add(this, [this](const std::string& name) { audio->SetVOSnapShot(name, 0); });
    FightSoundEvents::OnSpecialAudio.Add(
        this, [this](bool on, float seconds) { audio->SpecialAudio(GuidedFight::IsInFirstTutorial(), on, seconds); });
    FightSoundEvents::OnRipOffAudio.Add(
        this, [this](bool on, float seconds) { audio->RipOffAudio(GuidedFight::IsInFirstTutorial(), on, seconds); });
    FightSoundEvents::OnRoundEndAudio.Add(
        this, [this](bool on, float seconds) { audio->RoundEndAudio(GuidedFight::IsInFirstTutorial(), on, seconds); });
    FightSoundEvents::OnPinAudio.Add(
        this, [this](bool on, float seconds) { audio->SetSFX(on ? "Pindown" : "Default", seconds); });
    FightSoundEvents::OnSlowMotionAudio.Add(this, [this](bool on, float seconds) { audio->SlowMotion(on, seconds); });
}

void FightSounds::OnPlayAudio(eAudioSource source, const std::string& key, bool loop, float delay) {
    if (source == eAudioSource::VOICE_COMM1 || source == eAudioSource::VOICE_COMM2)
        return audio->PlayVO(source, key, loop, false, delay);
    if (source == eAudioSource::AMBIENT) return audio->PlayAudioWithFade(source, key, loop, delay);
    if (source != eAudioSource::CROWD) return audio->PlayAudio(source, key, loop, delay);
    audio->PlayAudioQueued(source, key, loop, 0.4f, 0, 0.25f, delay);
    // After a sound that isn't looped, such as a cheer, the crowd goes on talking.
    StopRoutine("DelayedUpdateCrowd");
    if (!loop) StartRoutine("DelayedUpdateCrowd", DelayedUpdateCrowd(audio->crowdSource));
}

void FightSounds::OnLoadAudioGroups(const std::string& path) {
    if (path.starts_with("Arena/")) audio->UnloadAudioGroup(eAudioSource::MUSIC);
    if (path == "ZELT_Ingame") {
        audio->UnloadAudioGroup(eAudioSource::VOICE_COMM1);
        audio->MainAudio(GuidedFight::IsInFirstTutorial(), 0);
    }
    audio->LoadAudioGroups(path);
}

void FightSounds::OnUnloadAudio() {
    StopAllRoutines();
    audio->SetSFX("Default", 0);
    audio->PauseAudio(false);
    audio->PauseVO(false);
    audio->StopAudio(eAudioSource::AMBIENT);
    audio->StopAudio(eAudioSource::CROWD);
    audio->StopAudio(eAudioSource::PLAYER);  // the sound of a special move may still be playing
    audio->UnloadAudioGroups();
}

void FightSounds::FollowHealth() {
    const ZELTTagManager& teams = Fight::Current().teams;
    const AnimationController *player = teams.GetCurrentPlayer(), *opponent = teams.GetCurrentOpponent();
    if (!player || !opponent) return;
    float least = std::min(player->FactorHealth(), opponent->FactorHealth());
    int intensity = least < 0.25f ? 3 : least < 0.5f ? 2 : least < 0.8f ? 1 : 0;
    if (std::exchange(intensity_, intensity) != intensity) audio->SetMusicIntensity(intensity, 1.2f);
}

void FightSounds::OnPlayMusic(eMusicLayers layer) {
    StopRoutine("DelayedResultMusic");
    intensity_ = 0;
    switch (layer) {
        case eMusicLayers::ArenaBuildUp:
            audio->StopMusic(int(eMusicLayers::ArenaIntro), false);
            [[fallthrough]];
        case eMusicLayers::ArenaIntro:
            return audio->PlaySheduleIngameMiusic(layer);
        case eMusicLayers::ArenaLoop:
            return audio->PlayPreAssignMusic(int(layer), "Arena_Music_Loop", true);
        case eMusicLayers::MenuIntro:
            return audio->PlaySheduleMenuMiusic();
        case eMusicLayers::MenuLoop:
            return audio->PlayPreAssignMusic(int(layer), "Menu_Music_Loop", true);
        case eMusicLayers::MenuTransition:
            return audio->PlayPreAssignMusic(int(layer), "Menu_Music_Transition", false);
        case eMusicLayers::ArenaTransition:  // a short fight may end during the opening music, which has to stop then
            for (eMusicLayers opening : {eMusicLayers::ArenaIntro, eMusicLayers::ArenaBuildUp})
                audio->StopMusic(int(opening), false);
            audio->PlayPreAssignMusic(int(layer), "Arena_Music_Transition", false);
            StartRoutine("DelayedResultMusic", DelayedResultMusic(audio->musicSources[std::size_t(layer)]));
    }
}

Routine FightSounds::DelayedUpdateCrowd(Ref<AudioManagerSource> source) {
    while (source->IsPlaying()) co_await NextFrame();
    audio->PlayAudioWithFade(eAudioSource::CROWD, "crowd_loop", true, 0);
}
Routine FightSounds::DelayedResultMusic(Ref<AudioManagerSource> source) {
    while (source->IsPlaying()) co_await NextFrame();
    if (Fight::Current().IsGoingOn()) co_return;
    audio->PlayMusic(int(eMusicLayers::ArenaIntro), Fight::Current().hasPlayerWon ? "Music_Win" : "Music_Lose", true);
}

namespace {
using Kind = AudioSwitches::Kind;

void Apply(AudioManager& audio, Kind kind) {
    float loudness = AudioSwitches::Loudness(kind);
    if (kind == Kind::Music) audio.SetVolumeMusic(loudness);
    else if (kind == Kind::Commentary) audio.SetVolumeCommentary(loudness);
    else audio.SetVolumeSFX(loudness);
}
}  // namespace

void MenuSounds::Created() {
    audio = Get<AudioManager>();
    if (!AudioManager::Loaded()) audio->InitAudioGroups();
    for (Kind kind : {Kind::Music, Kind::Commentary, Kind::Effects}) Apply(*audio, kind);
    AudioSwitches::OnChange.Add(this, [this](Kind kind) { Apply(*audio, kind); });
    UISounds::OnPlay.Add(this, &MenuSounds::Play);
    UISounds::OnStop.Add(this, [this](const std::string& key) {
        audio->StopAudio(audio->HasGroup(eAudioSource::UI, key) ? eAudioSource::UI : eAudioSource::UI_STATE);
    });
    UISounds::OnMusic.Add(this, &MenuSounds::ChangeMusic);
    UIButton::OnAnyClick.Add(this, [this](UIButton* button) {
        if (!button->sound.empty()) Play(button->sound, false);
    });
    engine::Scenes::OnLoaded.Add(this, &MenuSounds::OnSceneLoaded);
}

void MenuSounds::Play(const std::string& key, bool loop) {
    if (audio->HasGroup(eAudioSource::VOICE_COMM1, key) || audio->HasGroup(eAudioSource::VOICE_COMM2, key))
        return audio->PlayVO(key);
    audio->PlayAudio(audio->HasGroup(eAudioSource::UI, key) ? eAudioSource::UI : eAudioSource::UI_STATE, key, loop, 0);
}

void MenuSounds::OnSceneLoaded(const std::string& scene, engine::LoadMode mode) {
    if (scene == "_Menu" && mode == engine::LoadMode::Single) EnterMenu();
}

void MenuSounds::EnterMenu() {
    audio->UnloadAudioGroups();
    audio->InitAudioGroups();
    audio->SetVOSnapShot("Default", 0);
    audio->MainAudio(false, 0);
    audio->SetMenuMusicSoName();
    musicSet.clear();
    // The voices are loaded even if the player has switched them off, because the menu can switch them on again.
    for (const char* voices : {"VO/Audio_VO_Gacha", "VO/VO_Female_Menu"}) audio->LoadAudioGroups(voices);
    audio->StopAudio(eAudioSource::AMBIENT);
    audio->StopAudio(eAudioSource::CROWD);
    StartMusic();
}

void MenuSounds::ChangeMusic(const std::string& set) {
    if (musicSet == set) return;
    musicSet = set;
    StartMusic();
}

void MenuSounds::StartMusic() {
    audio->StopMusic();
    audio->UnloadAudioGroup(eAudioSource::MUSIC);
    audio->LoadAudioGroups(musicSet.empty() ? audio->Menu_Music_SO_File_Name : musicSet);
    audio->LoadMusic(int(eMusicLayers::MenuIntro), "Menu_Music_Intro");
    audio->LoadMusic(int(eMusicLayers::MenuLoop), "Menu_Music_Loop");
    audio->LoadMusic(int(eMusicLayers::MenuTransition), "Menu_Music_Transition");
    audio->PlaySheduleMenuMiusic();
}
