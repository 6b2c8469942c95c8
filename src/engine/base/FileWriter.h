#pragma once
#include <functional>
#include <string>

#include "engine/base/Result.h"

// Writes files whole on one thread of its own, so that no frame waits for a disk. Of several texts that wait for one
// path only the newest is written.
namespace engine::FileWriter {

void Write(const std::string& path, std::string content);
void Write(const std::string& path, std::function<std::string()> pack);  // runs on the writer's thread
void Flush();  // waits until everything given so far is on the disk
// Why the latest writing there has failed; empty when it went well.
std::string Trouble(const std::string& path);

// For what its owner would miss. From then on only what was read or written here gives way to what is written there:
// what couldn't be read, or has come from elsewhere, is set aside first, and as long as that fails nothing is written.
Result<std::string> Read(const std::string& path);
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});  // it was read, and is damaged
// Under a second name, in place of what stood there, unless that couldn't be read. On the writer's thread.
Result<void> KeepAs(const std::string& path, const std::string& second);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
