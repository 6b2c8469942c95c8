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

// For files that the player would miss. After `Read`, the writer replaces the file only if it is still the one that was
// read or written here. Otherwise it first sets that file aside, and if this fails, it writes nothing.
Result<std::string> Read(const std::string& path);
// For a file that was read, but is damaged.
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
// Keeps the file under a second name as well, and replaces the file of that name. If that one couldn't be read, it is
// set aside first. Call this on the writer's thread.
Result<void> KeepAs(const std::string& path, const std::string& second);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
