#include "fight/audio/MenuSounds.h"

#include "engine/widgets/UIButton.h"
#include "fight/audio/AudioManager.h"
#include "ui/UISounds.h"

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
