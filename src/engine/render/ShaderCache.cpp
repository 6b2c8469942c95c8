#include "engine/render/ShaderCache.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <filesystem>

#include "engine/base/Files.h"

namespace engine::ShaderCache {

static bool HasRoom(const std::filesystem::path& folder) {
    constexpr std::uintmax_t ForNewOne = 16 << 20;
    std::error_code error;
    int list = open((folder / "mesa_shader_cache/index").c_str(), O_RDWR | O_CLOEXEC);
    if (list < 0) return std::filesystem::space(folder, error).available > ForNewOne && !error;
    struct stat info {};
    bool hasRoom = fstat(list, &info) == 0 && posix_fallocate(list, 0, std::max<off_t>(info.st_size, 1)) == 0;
    close(list);
    return hasRoom;
}

void MakeRoom() {
    if (!HasRoom(std::filesystem::path(Files::CacheFolder()).parent_path()))
        setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
}

}  // namespace engine::ShaderCache
