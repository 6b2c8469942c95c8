#pragma once
#include <functional>
#include <string>

#include "engine/base/Result.h"

// Writes whole files on a thread of its own. If several texts wait for the same path, only the newest is written.
namespace engine::FileWriter {

void Write(const std::string& path, std::string content);
// `pack` makes the text, on the writer's thread.
void Write(const std::string& path, std::function<std::string()> pack);
void Flush();  // waits until everything is on the disk
// Why the latest attempt to write this file failed. Empty if it succeeded.
std::string Trouble(const std::string& path);

// Reads a file that the player would miss. From then on, if another program has changed the file, the writer sets it
// aside before replacing it. If it can't be set aside, nothing is written.
Result<std::string> Read(const std::string& path);
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
// Also keeps the file under a second name, and replaces an older file of that name. Call this on the writer's thread.
Result<void> KeepAs(const std::string& path, const std::string& second);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
