#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"

// Files as the game uses them: read whole, replaced whole.
namespace engine::Files {

Result<std::string> Read(const std::string& path);

// After a crash or a full disk the path holds the old text or the new one, never a part: written beside it, flushed to
// the disk, then renamed. Makes missing folders.
Result<void> WriteWhole(const std::string& path, std::string_view content);
Result<void> Append(const std::string& path, std::string_view content);
// WriteWhole for what can be fetched or made again: a failure is logged, and false.
bool Keep(const std::string& path, std::string_view content);

bool Exists(const std::string& path);  // also true where nobody may look
bool IsFolder(const std::string& path);
bool MakeFolder(const std::string& path);  // true when it stands afterwards
bool Remove(const std::string& path);      // a file, or a folder with all that it holds; true when it is gone
std::vector<std::string> List(const std::string& folder, bool withSubfolders = false);  // files, relative, by name

// What can't be read may still be worth something to its owner. It goes to the next free place of those beside
// `beside`, else beside itself: PATH.damaged-1 and so on. The new name, or why it has to stay.
Result<std::string> SetAside(const std::string& path, const std::string& beside = {});
std::vector<std::string> PlacesBeside(const std::string& path, std::string_view kind);  // PATH.KIND-1, ..., by number
std::string FreePlaceBeside(const std::string& path, std::string_view kind);            // behind the last of them

// What a program that was killed had not finished writing: of that file, or of all files in that folder.
void RemoveHalfWritten(const std::string& path);

// False when another program that runs now has claimed that file. The claim ends with this program, however it ends.
bool Claim(const std::string& path);

// Where the player's own files go: the folder of this game below $XDG_DATA_HOME, made when missing.
std::string DataFolder();
std::string CacheFolder();  // may be emptied at any time
// What the game ships, found from the program: in its package, or beside the folder in which it was built.
// $GAME_CONTENT when set.
std::string ContentFolder();
const std::string& Program();  // the file that was started

// A name from outside may only lead to a place below `folder`: nothing for "..", absolute names and the like.
Result<std::string> Below(const std::string& folder, std::string_view name);

}  // namespace engine::Files

namespace Files = engine::Files;
