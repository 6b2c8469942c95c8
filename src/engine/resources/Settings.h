#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine {
class Json;
}

// Small values that outlive the program, in one file of the player's folder. What is set counts at once and is written
// soon after, on another thread. For the main thread.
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
void Save();    // hands what changed to the writer now
void Reload();  // forgets what is in memory and reads the file again
// For who plays next, in a folder of his own: what he had set there, else what is set here, with these on top.
Result<void> LayFor(const std::string& folder, const Json& own);

}  // namespace engine::Settings

namespace Settings = engine::Settings;
