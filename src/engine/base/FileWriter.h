#pragma once
#include <functional>
#include <string>

#include "engine/base/Result.h"

// Writes whole files on a thread of its own, so that no frame waits for the disk. If several texts wait for the same
// path, only the newest is written.
namespace engine::FileWriter {

void Write(const std::string& path, std::string content);
// `pack` makes the text, on the writer's thread.
void Write(const std::string& path, std::function<std::string()> pack);
void Flush();  // waits until everything is on the disk
// Why the latest attempt to write this file failed. Empty if it succeeded.
std::string Trouble(const std::string& path);

// Reads a file that the player would miss. From then on, the writer replaces this file only if no other program has
// changed it. Otherwise it first sets the changed file aside, and if this fails, it writes nothing.
Result<std::string> Read(const std::string& path);
// Sets aside a file that was read, but is damaged.
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
// Keeps the file under a second name as well, in place of an older file of that name. If the older file couldn't be
// read, it is set aside first. Call this on the writer's thread.
Result<void> KeepAs(const std::string& path, const std::string& second);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
