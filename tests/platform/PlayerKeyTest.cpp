#include "platform/manager/PlayerKey.h"

#include <cstdlib>

#include "Test.h"
#include "engine/base/Files.h"

// A new account belongs to the player's key. If the key were never written to the disk, the player would lose the
// account.
TEST(PlayerKey, IsWrittenOnceItsFolderCanBeMade) {
    const std::string home = std::getenv("XDG_DATA_HOME"), disk = TestFolder() + "/disk";
    ASSERT_TRUE(Files::WriteWhole(disk, "no folder can be made here"));
    setenv("XDG_DATA_HOME", disk.c_str(), 1);
    AllowErrors("can't make the folder");
    const std::string key = PlayerKey::Get();
    ASSERT_TRUE(Files::Remove(disk));
    EXPECT_EQ(PlayerKey::Get(), key);
    EXPECT_EQ(Files::Read(disk + "/robot-fighting/player.key").Or({}), key);
    setenv("XDG_DATA_HOME", home.c_str(), 1);
}
