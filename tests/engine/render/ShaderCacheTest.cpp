#include "engine/render/ShaderCache.h"

#include <sys/stat.h>

#include <filesystem>

#include "Test.h"
#include "engine/base/Files.h"

// Creates the index file of the shader cache like the graphics driver does: large, but without disk space.
TEST(ShaderCache, TheDriversIndexFileGetsItsWholeDiskSpace) {
    std::string list = TestFolder() + "/mesa_shader_cache/index";
    ASSERT_TRUE(Files::WriteWhole(list, ""));
    std::filesystem::resize_file(list, 1'310'728);
    auto taken = [&] {
        struct stat info {};
        stat(list.c_str(), &info);
        return std::int64_t(info.st_blocks) * 512;
    };
    if (taken() >= 1'310'728) GTEST_SKIP() << "files have no holes here";
    engine::ShaderCache::MakeRoom();
    EXPECT_GE(taken(), 1'310'728);
    EXPECT_EQ(std::filesystem::file_size(list), 1'310'728u);
}
