#pragma once
#include <string>
#include <string_view>

#include "engine/base/Result.h"

// Unpacking fails if the packed text is broken or would grow beyond `limit` bytes.
namespace engine::Compress {

inline constexpr std::size_t Limit = 256 << 20;

// `Inflate` recognises Zlib and Gzip by itself; Raw data have no header.
enum class Frame { Zlib, Gzip, Raw };

std::string Deflate(std::string_view bytes, Frame frame = Frame::Zlib);
Result<std::string> Inflate(std::string_view packed, Frame frame = Frame::Zlib, std::size_t limit = Limit);

std::string Lzma(std::string_view bytes);  // the ".lzma" format: 5 bytes of properties, 8 of length, then the stream
Result<std::string> FromLzma(std::string_view packed, std::size_t limit = Limit);

}  // namespace engine::Compress

namespace Compress = engine::Compress;
