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

// Reads a file that the player would miss. From then on, the writer sets the file aside before replacing it if another
// program has changed it. If this fails, it writes nothing.
Result<std::string> Read(const std::string& path);
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
// Keeps the file under a second name as well, in place of an older file of that name. Call this on the writer's thread.
Result<void> KeepAs(const std::string& path, const std::string& second);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
