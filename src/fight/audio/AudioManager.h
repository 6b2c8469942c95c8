#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include <glm/vec3.hpp>

#include "fight/audio/AudioGroup.h"
#include "fight/audio/AudioManagerSource.h"
#include "ui/events/FightSoundEvents.h"

// Plays the game's sounds. A key names a group of clips that was loaded for a source.
class AudioManager : public Component {
public:
    static AudioManager* Create();  // the manager stays when scenes change
    static AudioManager* Instance();
    static bool Loaded();  // whether the sounds of the menus are loaded

    AudioManagerSource* GetAudioSource(eAudioSource _source) const;

    void InitAudioGroups();
    // Loads the sounds in a file below "14_AudioAssets/". If a source already has a sound with the same key, that one
    // stays.
    void LoadAudioGroups(const std::string& path);
    void UnloadAudioGroup(eAudioSource source);
    void UnloadAudioGroups();  // all but the music and the sounds of the screens
    void ClearAudioPool();
    // The groups with this key, from all sources. `Source` names the last source that has one.
    AudioSourceGroup GetSourceGroup(const std::string& key) const;
    eAudioSource GetSourceFromKey(const std::string& key) const;
    bool HasGroup(eAudioSource source, const std::string& key) const;
    const std::set<std::string>& MissingSounds() const { return missing; }

    void PlayAudio(eAudioSource source, const std::string& key, bool loop, float delay);
    void PlayAudioWithFade(eAudioSource source, const std::string& key, bool loop, float delay);
    void PlayAudioQueued(eAudioSource source, const std::string& key, bool loop, float fadeIn, float fadeOut,
                         float prevFadeOut, float delay);
    void FadeAudio(eAudioSource source, float fade);
    void FadeInAudio(eAudioSource source, float fadeSpeed, float targetVolume);
    void StopAudio(eAudioSource source);
    void PlayResourcesAudio(eAudioSource _sourceName, const std::string& key, const std::string& clipPathWithName);

    // While a commentator speaks, other lines for the same commentator are dropped, unless they may interrupt.
    void PlayVO(const std::string& key);  // spoken by the commentator who has this line
    void PlayVO(eAudioSource source, const std::string& key, bool loop, bool force, float _delay);
    void FadeVO(eAudioSource source, float fade);
    void PauseVO(bool pause);
    void GiveWayToFilm(bool isShown);

    // `index`: the layer on which the music plays, as a number of eMusicLayers.
    void LoadMusic(int index, const std::string& key);
    void PlayMusic(int index, const std::string& key, bool loop);
    void PlayPreAssignMusic(int index, const std::string& key, bool loop);
    void PlaySheduleMenuMiusic();  // plays the intro of the menu music and then its loop, without a gap
    void PlaySheduleIngameMiusic(eMusicLayers _name);
    // A fight's looped music has several layers. With intensity 0, only the first can be heard, and with 3 all of them.
    void PlayMusicInit(double startTime);
    void SetMusicIntensity(int index, float time);
    void FadeMusic(float fade);
    void StopMusic();
    void StopMusic(int index, bool _removeAsset);
    void ResetMusicLoopVars() { _randomMusicClip = nullptr; }
    // Chooses another of the three sets of menu music than last time.
    void SetMenuMusicSoName();

    void PauseAudio(bool pause);
    void IntroAudio(bool intro, float time);
    void SlowMotion(bool _enable, float _time);
    void SpecialAudio(bool isFTUE, bool special, float time);
    void RipOffAudio(bool isFTUE, bool intro, float time);
    void RoundEndAudio(bool isFTUE, bool intro, float time);
    void MainAudio(bool isFTUE, float time);
    void SetSFX(const std::string& snapshot, float time);
    void SetMusic(const std::string& snapshot, float time);
    void SetVOSnapShot(const std::string& snapshot, float time);

    // The player's volume settings. At 0, a sound plays on, but can't be heard.
    void SetVolumeSFX(float volume);
    void SetVolumeMusic(float volume);
    void SetVolumeCommentary(float volume);

    SceneObject* PlaySoundAtPoint(int _playerNo, const std::string& sndName, glm::vec3 pt, float delay);
    SceneObject* PlaySoundBaseOnRobotSize(int _playerNo, eRobotSize _category, const std::string& sndName, glm::vec3 pt,
                                          float delay);
    void StopAudio(int _playerNo, eAudioSource _source, const std::string& _sndName);
    void MoveToDeactivePool();

    Ref<AudioManagerSource> VOICE_COMMENTARY_1, VOICE_COMMENTARY_2, crowdSource;
    std::vector<Ref<AudioManagerSource>> musicSources;
    std::vector<Ref<AudioManagerSource>> CachedAudioManagerSources;
    std::string Menu_Music_SO_File_Name;

    void Created() override;
    void LateUpdate() override;
    void Paused(bool paused) override;
    void Destroyed() override;

private:
    using Pool = std::map<eAudioSource, std::vector<Ref<AudioManagerSource>>>;

    AudioManagerSource* AddSource(eAudioSource role);
    void PauseAll();
    AudioGroup GroupOf(eAudioSource source, const std::string& key) const;  // an empty group for an unknown key
    bool HasGroups(eAudioSource source) const { return audioGroups.contains(source); }
    Ptr<const AudioClip> GetRandomAudioClip(const AudioGroup& group);
    Ptr<const AudioClip> GetNextAudioClip(const AudioGroup& group);
    Ptr<const AudioClip> NextClip(const AudioGroup& group);
    bool PutClip(eAudioSource source, const std::string& key, const std::string& clipPath);
    bool MaySpeak(eAudioSource source) const;
    Routine checkToSkipForceVO(float _delay);
    void PlayLayer(eMusicLayers layer, const char* key, bool loop, double startTime);
    double LengthOf(eMusicLayers layer) const;
    SceneObject* PlayShot(eAudioSource role, int _playerNo, const std::string& sndName, glm::vec3 pt, float delay);
    AudioManagerSource* TakeShot(eAudioSource role);
    void Retire(eAudioSource role, std::size_t index);

    static Ref<AudioManager> _instance;
    std::map<eAudioSource, Ref<AudioManagerSource>> audioSources;
    std::map<eAudioSource, std::map<std::string, AudioGroup>> audioGroups;
    std::map<std::string, int> previousPlayedClipIndex;
    mutable std::set<std::string> missing;
    Pool activePoolDict, deactivePoolDict;
    Ptr<const AudioClip> _randomMusicClip;
    float _volumeSFX = 1;
    bool _StopVoOverRide = false, isVoicePaused_ = false, isAway_ = false, isFilmShown_ = false;
    static bool _loaded;
};
