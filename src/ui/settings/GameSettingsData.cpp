#include "ui/settings/GameSettingsData.h"

#include "engine/input/Feedback.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UILabel.h"
#include "ui/UISounds.h"
#include "ui/settings/QualityCheck.h"

namespace {

using Kind = AudioSwitches::Kind;
constexpr Kind switches[] = {Kind::Effects, Kind::Music, Kind::Commentary};

// Stores a setting, unless it is unchanged. A default isn't stored, because it may change with the machine.
template <class T>
void Store(const char* key, T value, T standard, T (*get)(std::string_view, T), void (*set)(std::string_view, T)) {
    if (Settings::Has(key) && get(key, standard) == value) return;
    value == standard ? Settings::Delete(key) : set(key, value);
}

}  // namespace

void GameSettingsData::Load() {
    GraphicsLevel = Settings::GetInt("graphicsLevel", -1);
    ResoultionFactor = Settings::GetFloat("resolutionFactor", -1);
    for (Kind kind : switches) AudioSwitches::Mute(kind, AudioSwitches::IsMuted(kind));
    UILabel::SetLarger(Settings::GetBool("largerText"));
    Feedback::SetOn(Settings::GetBool("shaking", true));
    QualityCheck::Init(GraphicsLevel, ResoultionFactor);
    isSaverUsual = QualityCheck::IsBatterySaverOnDefault();
    IsBatterySaverOn = Settings::GetInt("IsBatterySaverOn", isSaverUsual) != 0;
}

void GameSettingsData::Save() {
    Store("graphicsLevel", GraphicsLevel, QualityCheck::m_GraphicsDefaultLevel, Settings::GetInt, Settings::SetInt);
    Store("resolutionFactor", ResoultionFactor, QualityCheck::ResolutionDefaultLevel(), Settings::GetFloat,
          Settings::SetFloat);
    Store<int>("IsBatterySaverOn", IsBatterySaverOn, isSaverUsual, Settings::GetInt, Settings::SetInt);
    Settings::SetBool("largerText", UILabel::IsLarger());
    Settings::SetBool("shaking", Feedback::IsOn());
    Settings::Save();
}

void GameSettingsData::ResetData() {
    for (Kind kind : switches) AudioSwitches::Mute(kind, false), AudioSwitches::SetVolume(kind, 1);
    for (const char* key : {"graphicsLevel", "resolutionFactor", "IsBatterySaverOn", "largerText", "shaking"})
        Settings::Delete(key);
    Load();
}
