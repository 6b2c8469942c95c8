#include "engine/base/Compress.h"

#include <lzma.h>
#include <zlib.h>

#include <algorithm>
#include <stdexcept>

namespace engine::Compress {
namespace {

int WindowBits(Frame frame, bool unpacking) {
    return frame == Frame::Raw ? -15 : unpacking ? 15 + 32 : frame == Frame::Gzip ? 15 + 16 : 15;
}

enum class Progress { More, Done, Broken };
// `step` gets a buffer and its size, and replaces the size by the number of bytes left free.
template <class Step>
Result<std::string> Unpack(std::size_t limit, Step step) {
    std::string output;
    std::vector<char> buffer(1 << 16);
    for (Progress progress = Progress::More; progress == Progress::More;) {
        std::size_t room = buffer.size();
        progress = step(buffer.data(), room);
        output.append(buffer.data(), buffer.size() - room);
        if (progress == Progress::Broken) return Fail("the packed text is broken");
        if (progress == Progress::More && room > 0) return Fail("the packed text is cut off");
        if (output.size() > limit) return Fail("the packed text is longer than allowed");
    }
    return output;
}

}  // namespace

std::string Deflate(std::string_view bytes, Frame frame) {
    z_stream stream{};
    if (deflateInit2(&stream, 9, Z_DEFLATED, WindowBits(frame, false), 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string output(deflateBound(&stream, bytes.size()) + 32, '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(output.data());
    stream.avail_out = uInt(output.size());
    deflate(&stream, Z_FINISH);
    output.resize(stream.total_out);
    deflateEnd(&stream);
    return output;
}

Result<std::string> Inflate(std::string_view packed, Frame frame, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, WindowBits(frame, true)) != Z_OK) throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = uInt(packed.size());
    auto result = Unpack(limit, [&](char* to, std::size_t& room) {
        stream.next_out = reinterpret_cast<Bytef*>(to);
        stream.avail_out = uInt(room);
        int status = inflate(&stream, Z_NO_FLUSH);
        room = stream.avail_out;
        return status == Z_STREAM_END                    ? Progress::Done
               : status == Z_OK || status == Z_BUF_ERROR ? Progress::More
                                                         : Progress::Broken;
    });
    inflateEnd(&stream);
    return result;
}

std::string Lzma(std::string_view bytes) {
    lzma_options_lzma options;
    // Higher presets are much slower.
    lzma_lzma_preset(&options, 3);
    options.dict_size = std::clamp(std::uint32_t(bytes.size()), std::uint32_t(LZMA_DICT_SIZE_MIN), options.dict_size);
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_alone_encoder(&stream, &options) != LZMA_OK) throw std::bad_alloc();
    std::string output(bytes.size() + bytes.size() / 3 + 1024, '\0');
    stream.next_in = reinterpret_cast<const std::uint8_t*>(bytes.data());
    stream.avail_in = bytes.size();
    stream.next_out = reinterpret_cast<std::uint8_t*>(output.data());
    stream.avail_out = output.size();
    if (lzma_code(&stream, LZMA_FINISH) != LZMA_STREAM_END) throw std::runtime_error("packing failed");
    output.resize(stream.total_out);
    lzma_end(&stream);
    return output;
}

Result<std::string> FromLzma(std::string_view packed, std::size_t limit) {
    lzma_stream stream = LZMA_STREAM_INIT;
    if (lzma_alone_decoder(&stream, limit + (64u << 20)) != LZMA_OK) throw std::bad_alloc();
    stream.next_in = reinterpret_cast<const std::uint8_t*>(packed.data());
    stream.avail_in = packed.size();
    auto result = Unpack(limit, [&](char* to, std::size_t& room) {
        stream.next_out = reinterpret_cast<std::uint8_t*>(to);
        stream.avail_out = room;
        lzma_ret status = lzma_code(&stream, LZMA_RUN);
        room = stream.avail_out;
        return status == LZMA_STREAM_END                       ? Progress::Done
               : status == LZMA_OK || status == LZMA_BUF_ERROR ? Progress::More
                                                               : Progress::Broken;
    });
    lzma_end(&stream);
    return result;
}

}  // namespace engine::Compress
