#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/JsonForward.h"
#include "engine/base/Result.h"

// Small values that survive the end of the program, in one file of the player's folder. Use it on the main thread only.
namespace engine::Settings {

int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetText(std::string_view key, std::string_view fallback = {});
bool GetBool(std::string_view key, bool fallback = false);
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
void SetBool(std::string_view key, bool value);

bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();
void Save();
void Reload();                               // reads the file again when a value is next needed
engine::Json Of(const std::string& folder);  // the settings of another player, whose files are in that folder
// Prepares the settings of another player: that player's own, or else a copy of the current ones, changed by `own`.
Result<void> LayFor(const std::string& folder, const Json& own);

}  // namespace engine::Settings

namespace Settings = engine::Settings;
