#pragma once
#include <string>
#include <string_view>

// The cipher and the packing that the framework shares with the makers' services: AES in chained blocks, texts as
// Base64. Key and start vector are settings of the project. A failure is logged and gives an empty text.
class CryptoUtil {
public:
    static std::string EncryptData(std::string_view text);  // white space around it is dropped
    static std::string EncryptBytes(std::string_view bytes);
    static std::string DecryptBytes(std::string_view bytes);

    // What a service or a shipped file holds. It is plain when it is a text that begins with "{", "[" or a quote, else
    // packed, encrypted, or packed and then encrypted, as bytes or as Base64.
    static std::string PlainText(std::string_view text);
    static std::string PlainFile(const std::string& path);  // empty when there is none

    static std::string CompressToBytes(std::string_view text);
    static std::string CompressToString(std::string_view text);  // as Base64
    static std::string DecompressBytes(std::string_view bytes);
    static std::string DecompressToString(std::string_view base64);
    static std::string GenerateMD5FromString(std::string_view text);
};
