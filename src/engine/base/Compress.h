#pragma once
#include <string>
#include <string_view>

#include "engine/base/Result.h"

// Unpacking stops with a failure at a broken text and at more than `limit` bytes.
namespace engine::Compress {

inline constexpr std::size_t Limit = 256 << 20;

enum class Frame { Zlib, Gzip, Raw };  // the three dresses of one packing; unpacking knows Zlib and Gzip by itself

std::string Deflate(std::string_view bytes, Frame frame = Frame::Zlib);
Result<std::string> Inflate(std::string_view packed, Frame frame = Frame::Zlib, std::size_t limit = Limit);

std::string Lzma(std::string_view bytes);  // the ".lzma" form: 5 bytes of properties, 8 of length, the stream
Result<std::string> FromLzma(std::string_view packed, std::size_t limit = Limit);

}  // namespace engine::Compress

namespace Compress = engine::Compress;
