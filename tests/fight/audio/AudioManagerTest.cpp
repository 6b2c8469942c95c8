#include "fight/audio/AudioManager.h"

#include <algorithm>
#include <cmath>

#include "Test.h"
#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "fight/arena/ArenaStage.h"
#include "fight/match/FightHands.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharacterDetails.h"
#include "ui/UISounds.h"

namespace {

using Role = eAudioSource;

class Sounds : public testing::Test {
protected:
    void SetUp() override {
        engine::Reset();
        audio = AudioManager::Create();
    }
    void TearDown() override { engine::Reset(); }
    std::string Playing(Role role) {
        const AudioManagerSource* source = audio->GetAudioSource(role);
        return source->IsPlaying() ? source->Clip()->name : "";
    }
    AudioManager* audio = nullptr;
};

// Returns a number that grows with the loudness and the length of a sound.
double Weight(const std::string& key, const char* size) {
    auto clip = Resources::Load<AudioClip>("14_AudioAssets/Sounds/" + std::string(size) + "/" + key + "_1");
    double power = 0;
    for (std::int16_t sample : clip->Unpack()) power += double(sample) * sample;
    return std::sqrt(power / clip->rate);
}

TEST_F(Sounds, TheOpponentUsesTheSameSoundsAsThePlayer) {
    audio->LoadAudioGroups("ZELT_Ingame");
    audio->LoadAudioGroups("ZELT_Ingame");  // loading a group a second time changes nothing
    audio->PlayAudio(Role::ENEMY, "SP1_Move_Activate", false, 0);
    EXPECT_EQ(Playing(Role::ENEMY), "SP1_Move_Activate");
    EXPECT_EQ(audio->GetSourceFromKey("crowd_loop"), Role::CROWD);
    audio->PlayAudio(Role::ENEMY, "no such sound", false, 0);  // a missing sound is only logged
    EXPECT_EQ(Playing(Role::ENEMY), "");
    audio->UnloadAudioGroups();
    EXPECT_FALSE(audio->HasGroup(Role::PLAYER, "SP1_Move_Activate"));
    audio->PlayAudio(Role::UI, "Button", false, 0);
    EXPECT_EQ(Playing(Role::UI), "Button");
}

TEST_F(Sounds, OnlySomeLinesInterruptTheCommentator) {
    audio->LoadAudioGroups("VO/VO_Generic");
    auto say = [&](const char* key, bool force) { audio->PlayVO(Role::VOICE_COMM1, key, false, force, 0); };
    say("Dash", false), say("First_Attack", false);
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("Dash"));
    say("First_Attack", true);
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("First_Attack"));
    say("T2T_OutOfNowhere", true);  // a line that has interrupted another one can't be interrupted
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("First_Attack"));
    ASSERT_TRUE(RunUntil([&] { return Playing(Role::VOICE_COMM1).empty(); }, 10));
    engine::RunFrames(10);
    audio->SetVolumeCommentary(0);
    say("Dash", false), engine::RunFrames(2);
    EXPECT_TRUE(audio->VOICE_COMMENTARY_1->IsPlaying());  // the commentator can't be heard, but still speaks
    EXPECT_EQ(audio->VOICE_COMMENTARY_1->EngineVolume(), 0);
    say("Pin_1", false);  // the count of a pin interrupts other lines, because it must not begin with "Two!"
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("Pin_1"));
}

TEST_F(Sounds, TheCommentatorPausesWithTheFight) {
    audio->LoadAudioGroups("VO/VO_Generic");
    audio->PlayVO(Role::VOICE_COMM1, "Dash", false, false, 0);
    FightSoundEvents::OnPlayVO("MoreRounds", 0);  // this line waits until the current one is over
    engine::RunFrames(2);
    engine::Loop::Pause(true);
    FightSoundEvents::OnPauseAudio(true);
    engine::Loop::Pause(false);  // the player returns to the window, but ends the game's pause later
    engine::RunFrames(900);
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("Dash"));
    FightSoundEvents::OnPauseAudio(false);
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("Dash"));
    EXPECT_TRUE(RunUntil([&] { return Playing(Role::VOICE_COMM1).starts_with("MoreRounds"); }, 10));
}

TEST_F(Sounds, ASoundMutedDuringAFadeStaysMuted) {
    audio->LoadAudioGroups("ZELT_Ingame");
    audio->PlayAudioWithFade(Role::CROWD, "crowd_loop", true, 0);
    engine::RunFrames(10);
    audio->SetVolumeSFX(0);
    engine::RunFrames(60);
    EXPECT_EQ(audio->crowdSource->EngineVolume(), 0);
    audio->SetVolumeSFX(1);
    EXPECT_GT(audio->crowdSource->EngineVolume(), 0);
}

TEST_F(Sounds, OtherSoundsStayPausedDuringASponsorsFilm) {
    audio->LoadAudioGroups("ZELT_Ingame");
    audio->PlayAudio(Role::CROWD, "crowd_loop", true, 0);
    audio->GiveWayToFilm(true);
    engine::Loop::Pause(true);
    engine::Loop::Pause(false);
    EXPECT_TRUE(audio->crowdSource->IsPaused());
    engine::Loop::Pause(true);
    audio->GiveWayToFilm(false);  // the film ended while the player was away
    EXPECT_TRUE(audio->crowdSource->IsPaused());
    audio->PlayAudio(Role::PLAYER, "SP1_Move_Activate", false, 0);
    engine::Frame();
    EXPECT_TRUE(audio->GetAudioSource(Role::PLAYER)->IsPaused()) << "the sound began while the player was away";
    engine::Loop::Pause(false);
    EXPECT_FALSE(audio->crowdSource->IsPaused());
    EXPECT_FALSE(audio->GetAudioSource(Role::PLAYER)->IsPaused());
}

TEST_F(Sounds, TheNextLineOfALessonWaitsForTheFirst) {
    audio->LoadAudioGroups("VO/FTUE_2");
    FightSoundEvents::OnPlayVO("Tap_Light", 1);
    engine::RunFrames(90);
    FightSoundEvents::OnPlayVO("Tap_Heavy", 1);
    EXPECT_TRUE(Playing(Role::VOICE_COMM1).starts_with("Tap_Light"));
    EXPECT_TRUE(RunUntil([&] { return Playing(Role::VOICE_COMM1).starts_with("Tap_Heavy"); }, 10));
}

TEST_F(Sounds, TheArenasPiecesOfMusicFollowOneAnother) {
    audio->LoadAudioGroups("Arena/Stadium");
    for (auto [layer, key] : {std::pair{eMusicLayers::ArenaIntro, "Arena_Music_Intro"},
                              {eMusicLayers::ArenaBuildUp, "Arena_Music_BuildUp"},
                              {eMusicLayers::ArenaLoop, "Arena_Music_Loop"}})
        audio->LoadMusic(int(layer), key);
    audio->PlaySheduleIngameMiusic(eMusicLayers::ArenaIntro);
    double length = audio->musicSources[int(eMusicLayers::ArenaIntro)]->Clip()->Length() +
                    audio->musicSources[int(eMusicLayers::ArenaBuildUp)]->Clip()->Length();
    engine::RunFrames(int(length * 60) + 2);
    EXPECT_FALSE(audio->musicSources[int(eMusicLayers::ArenaBuildUp)]->IsPlaying());
    EXPECT_TRUE(audio->musicSources[int(eMusicLayers::ArenaLoop)]->IsPlaying());
    audio->FadeMusic(0.5f);
    engine::RunFrames(32);
    EXPECT_FALSE(audio->musicSources[int(eMusicLayers::ArenaLoop)]->IsPlaying());
    for (std::string last; int i : {1, 2, 3, 4, 5}) {
        audio->SetMenuMusicSoName();
        EXPECT_NE(audio->Menu_Music_SO_File_Name, last) << i;
        last = audio->Menu_Music_SO_File_Name;
    }
}

TEST_F(Sounds, AShortFightEndsWithOnePieceOfMusic) {
    audio->LoadAudioGroups("Arena/Stadium");
    for (auto [layer, key] : {std::pair{eMusicLayers::ArenaIntro, "Arena_Music_Intro"},
                              {eMusicLayers::ArenaBuildUp, "Arena_Music_BuildUp"},
                              {eMusicLayers::ArenaLoop, "Arena_Music_Loop"},
                              {eMusicLayers::ArenaTransition, "Arena_Music_Transition"}})
        audio->LoadMusic(int(layer), key);
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaIntro);
    engine::RunFrames(600);
    FightSoundEvents::OnStopMusic(eMusicLayers::ArenaLoop);
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaTransition);
    auto isHeard = [](auto& layer) { return layer->IsPlaying(); };
    EXPECT_EQ(std::ranges::count_if(audio->musicSources, isHeard), 1);
}

TEST_F(Sounds, TheMenuPlaysItsMusicAndButtonSounds) {
    Scenes::Register("_Menu", [] {});
    Scenes::Load("_Menu");
    auto& intro = audio->musicSources[int(eMusicLayers::MenuIntro)];
    ASSERT_TRUE(RunUntil([&] { return intro->IsPlaying(); }, 1));
    EXPECT_TRUE(RunUntil([&] { return !intro->IsPlaying(); }, 20));
    EXPECT_TRUE(audio->musicSources[int(eMusicLayers::MenuLoop)]->IsPlaying());
    UISounds::Play("Numbers", true);
    UISounds::Play("Purchased");
    EXPECT_EQ(Playing(Role::UI_STATE), "Numbers");  // the sound of counting numbers plays on
    UISounds::Stop("Numbers");
    EXPECT_EQ(Playing(Role::UI_STATE), "");
    EXPECT_EQ(Playing(Role::UI), "Purchased");
    EXPECT_TRUE(audio->MissingSounds().empty());
}

TEST_F(Sounds, ACageThatComesDownIsHeardEvenWithoutAHeavyRobot) {
    SceneObject::New("Arena")->Add<ArenaStage>("Stadium")->Furnish("Cage");
    EXPECT_TRUE(RunUntil([] { return FindObject("1_SoundGO_Fall_Impact_Metal"); }, 6));
}

TEST_F(Sounds, HeavierBlowsSoundHeavier) {
    for (const char* size : {"Female", "Light", "Middle", "Heavy"}) {
        double last = 0;
        for (const char* blow :
             {"Tiny_Attack", "Small_Attack", "Medium_Attack", "Heavy_Attack", "Super_Heavy_Attack", "Extreme_Attack"}) {
            double weight = Weight(blow, size);
            EXPECT_GT(weight, last * 1.1) << size << " " << blow;
            last = weight;
        }
        EXPECT_GT(Weight("Heavy_Attack", size), Weight("Small_Attack", size) * 2) << size;
    }
}

TEST_F(Sounds, EverySoundFileOfEverySoundGroupExists) {
    int groups = 0;
    for (const std::string& path : Resources::List<AudioManagerGroup>("14_AudioAssets"))
        for (const AudioSourceGroup& source : Resources::Load<AudioManagerGroup>(path)->Sources) {
            EXPECT_FALSE(source.Groups.empty()) << path;
            for (const AudioGroup& group : source.Groups) {
                ++groups;
                EXPECT_FALSE(group.clips.empty()) << path << " " << group.groupID;
                for (const AudioGroupClip& clip : group.clips) {
                    auto loaded = clip.Load();
                    EXPECT_TRUE(loaded && loaded->Length() > 0.01) << path << " " << PrintJson(clip);
                }
            }
        }
    EXPECT_GT(groups, 400);
}

// Plays a whole fight with the sounds of two real robots. No sound may be missing. The commentators must not say the
// same line twice in a row, or speak at the same time.
TEST_F(Sounds, AWholeFightHasItsSoundsAndLines) {
    auto robot = [](eCharacterNames name, const char* file) {
        auto made = HeadlessFight::Robot();
        made->m_eNames = name;
        made->m_soundAssetName = file;
        return HeadlessFight::Team{made};
    };
    Random::Game.Seed(5);
    FightSetup setup;
    setup.arena = eArenaType::THE_PIT;
    HeadlessFight fight(robot(eCharacterNames::Tavro, "tavro"), robot(eCharacterNames::Zada, "zada"), setup,
                        FightHands::Human(3, 0.6f));
    std::string last;
    int lines = 0, both = 0;
    fight.onStep = [&] {
        bool first = audio->VOICE_COMMENTARY_1->IsPlaying(), second = audio->VOICE_COMMENTARY_2->IsPlaying();
        both = first && second ? both + 1 : 0;
        EXPECT_LT(both, 10);  // frames in which both commentators are heard; one who is interrupted fades out
        const AudioManagerSource& voice = first ? *audio->VOICE_COMMENTARY_1 : *audio->VOICE_COMMENTARY_2;
        static const AudioClip* now = nullptr;
        const AudioClip* clip = first || second ? voice.Clip().Get() : nullptr;
        if (clip == now) return;
        now = clip;
        if (!clip) return;
        EXPECT_NE(clip->name, last);
        last = clip->name, ++lines;
    };
    ASSERT_TRUE(fight.Run(600));
    EXPECT_GT(lines, 5);
    EXPECT_TRUE(audio->MissingSounds().empty()) << *audio->MissingSounds().begin();
}

}  // namespace
