#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"

namespace engine::Files {

Result<std::string> Read(const std::string& path);

// After a crash or a full disk, the path holds either the old text or the new one, never a part. Makes missing folders.
Result<void> WriteWhole(const std::string& path, std::string_view content);
Result<void> Append(const std::string& path, std::string_view content);
// `WriteWhole` for files that can be downloaded or made again. Ignores an empty text. Logs a failure and returns false.
bool Keep(const std::string& path, std::string_view content);

bool Exists(const std::string& path);  // also true without permission to read the file
bool IsFolder(const std::string& path);
bool MakeFolder(const std::string& path);  // true if the folder exists afterwards
// Removes a file, or a folder with everything in it. True if nothing is left.
bool Remove(const std::string& path);
std::vector<std::string> List(const std::string& folder, bool withSubfolders = false);

// Renames a damaged file, because the player may still want it: to the next free name of the form PATH.damaged-1, where
// PATH is `beside` or else the file's own path. Returns the new name.
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
// The existing files and folders PATH.KIND-1, PATH.KIND-2 and so on, in this order.
std::vector<std::string> PlacesBeside(const std::string& path, std::string_view kind);
std::string FreePlaceBeside(const std::string& path, std::string_view kind);  // the next unused name PATH.KIND-N

// Removes temporary files of a killed `WriteWhole`: those of this file, or all in this folder.
void RemoveHalfWritten(const std::string& path);

// Returns false if another running program has claimed this file. The claim ends with this program, also after a crash.
bool Claim(const std::string& path);

// The folder for files that must last, such as the saves of all players who use this desktop account. Made if it is
// missing.
std::string DataFolder();
std::string CacheFolder();  // the player may empty it at any time
// The folder with the data that ships with the game. $GAME_CONTENT can name another one.
std::string ContentFolder();
const std::string& Program();

// The path of `name` below `folder`, for names from outside. Fails if the name could lead out of the folder.
Result<std::string> Below(const std::string& folder, std::string_view name);

}  // namespace engine::Files

namespace Files = engine::Files;
