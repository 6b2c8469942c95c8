#pragma once
#include <string>
#include <string_view>

// AES in CBC mode, as the web services use it. After a failure, functions return an empty text.
class CryptoUtil {
public:
    static std::string EncryptData(std::string_view text);  // ignores white space around the text
    static std::string EncryptBytes(std::string_view bytes);
    static std::string DecryptBytes(std::string_view bytes);

    // Decodes a text that may be plain, compressed, encrypted, or compressed and then encrypted, as bytes or Base64.
    static std::string PlainText(std::string_view text);
    static std::string PlainFile(const std::string& path);  // empty if there is no file

    static std::string CompressToBytes(std::string_view text);
    static std::string CompressToString(std::string_view text);  // returned as Base64
    static std::string DecompressBytes(std::string_view bytes);
    static std::string DecompressToString(std::string_view base64);
    static std::string GenerateMD5FromString(std::string_view text);
};
