#pragma once
#include <functional>
#include <string>

// Writes files whole on one thread of its own, so that no frame waits for a disk. Of several texts that wait for one
// path only the newest is written.
namespace engine::FileWriter {

void Write(const std::string& path, std::string content);
void Write(const std::string& path, std::function<std::string()> pack);  // runs on the writer's thread
void Flush();  // waits until everything given so far is on the disk
// Why the latest writing there has failed; empty when it went well.
std::string Trouble(const std::string& path);

}  // namespace engine::FileWriter

namespace FileWriter = engine::FileWriter;
