/*
 * Checks the basic helpers for texts, numbers, dates, files, encryption, compression and random
 * numbers, mostly by comparing results with fixed expected values. Much of it concerns bad input,
 * which must give an empty result or the caller's default instead of a wrong value. The tests
 * share no objects, but the locale belongs to the whole process and must be set back after use.
 */
#include <clocale>

#include "Test.h"
#include "engine/base/Compress.h"
#include "engine/base/Crypto.h"
#include "engine/base/Dates.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace {

TEST(Values, PlaceholdersSayHowNumbersAreShown) {
    // Halves are rounded away from zero: 0.125 becomes 0.13, 0.5 becomes 1 and -999.5 becomes
    // -1,000. A result that rounds to zero loses its minus sign. Doubled braces stand for one
    // brace, and placeholders that are unclosed or have no matching argument stay in the text as
    // they are.
    struct {
        const char* pattern;
        double value;
        const char* shown;
    } cases[] = {{"{0:n0}", 1234567, "1,234,567"},
                 {"{0:n0}", -999.5, "-1,000"},
                 {"{0:0.##}", 2.5, "2.5"},
                 {"{0:0.##}", 3, "3"},
                 {"{0:0.00}", 0.125, "0.13"},
                 {"{0:0.#}", 0.04, "0"},
                 {"{0:F1}", 12.25, "12.3"},
                 {"{0:F0}", 0.5, "1"},
                 {"{0:00}", 7, "07"},
                 {"{0:D2}", 7, "07"},
                 {"{0:0}", -0.2, "0"},
                 {"{0:0.000000}", 1.5, "1.500000"},
                 {"{{{0}}}", 5, "{5}"},
                 {"{0} {1} {x}", 5, "{0} {1} {x}"},
                 {"{0", 5, "{0"},
                 {"{0:N16}", 2, "2.0000000000000000"},
                 {"{0:0.0}%", 99.95, "100.0%"}};
    for (auto& c : cases) EXPECT_EQ(FormatText(c.pattern, c.value), c.shown) << c.pattern << " of " << c.value;
    EXPECT_EQ(FormatText("{1} beats {0}", "A", std::string("B")), "B beats A");
}

TEST(Values, NumbersIgnoreTheLocale) {
    // Both locales write a decimal comma. setlocale changes nothing if a locale is not installed,
    // so two are tried.
    for (const char* locale : {"de_DE.UTF-8", "fr_FR.UTF-8"}) std::setlocale(LC_ALL, locale);
    EXPECT_EQ(NumberText(0.1f), "0.1");
    EXPECT_EQ(NumberText(1.0 / 3), "0.333333333333333");
    // A float is shown with at most 7 significant digits, a double with at most 15.
    EXPECT_EQ(NumberText(12345678.f), "1.234568E+07");
    EXPECT_EQ(NumberText(0.00001), "1E-05");
    EXPECT_EQ(ParseFloat(" 1,234.5 ", 7), 1234.5f);
    EXPECT_EQ(ParseFloat("1.5x", 7), 7);
    EXPECT_EQ(ParseFloat("nan", 7), 7);
    EXPECT_EQ(ParseInt(" +42 ", 7), 42);
    // The second argument comes back unless the whole text is one number that fits: 3000000000 is
    // beyond the range of int.
    for (const char* none : {"", "4.2", "3000000000", "+-1", "1 2"}) EXPECT_EQ(ParseInt(none, 7), 7) << none;
    EXPECT_TRUE(ParseBool(" TRUE "));
    EXPECT_FALSE(ParseBool("1"));
    std::setlocale(LC_ALL, "C");
}

TEST(Values, SplittingKeepsEmptyPieces) {
    // Four separators give five pieces, so an empty text gives one empty piece and not none.
    EXPECT_EQ(Split(",a,,b,", ','), (std::vector<std::string>{"", "a", "", "b", ""}));
    EXPECT_EQ(Split("", ',').size(), 1u);
    EXPECT_EQ(Join(Split("a::b::c", "::"), "-"), "a-b-c");
}

TEST(Values, TextsBecomeUpperCaseInSeveralAlphabets) {
    // Letters are changed one by one, so accents stay and ß does not become SS.
    EXPECT_EQ(ToUpper("zelt é привет ґ ένα ß 1!"), "ZELT É ПРИВЕТ Ґ ΈΝΑ ß 1!");
}

TEST(Values, LongLinesAreBrokenAtBlanks) {
    // The limit counts the blank and is inclusive: "one two" fits into 7, "four five" needs 9 and
    // is broken at 8. A word longer than the limit stays whole.
    EXPECT_EQ(engine::BreakLines("one two three\nfour five", 8), "one two\nthree\nfour\nfive");
    EXPECT_EQ(engine::BreakLines("one two", 7), "one two");
    EXPECT_EQ(engine::BreakLines("/a/very/long/path and more", 5), "/a/very/long/path\nand\nmore");
}

TEST(Values, CuttingATextNeverSplitsACharacter) {
    // Start and length count characters, not bytes: the four characters taken here fill 2 + 2 + 3
    // + 4 = 11 bytes.
    EXPECT_EQ(Utf8::Cut("aäö€😀z", 1, 4), "äö€😀");
    EXPECT_EQ(Utf8::Encode(Utf8::Decode("aäö€😀")), "aäö€😀");
    // An overlong form of the zero character is invalid in UTF-8, so each of its two bytes is
    // decoded as a character of its own.
    EXPECT_EQ(Utf8::Decode("\xC0\x80").size(), 2u);
    // These are the first two of the three bytes of €.
    EXPECT_FALSE(Utf8::IsValid("a\xE2\x82"));
    EXPECT_TRUE(Utf8::IsValid("€"));
}

TEST(Values, DatesAreReadAndPrinted) {
    DateTime date(2024, 2, 29, 13, 5, 9, 45);
    EXPECT_EQ(date.Text("yyyy-MM-dd HH:mm:ss zzz"), "2024-02-29 13:05:09 +00:00");
    // ffff prints four digits of the fraction of a second: 45 milliseconds are 0.0450.
    EXPECT_EQ(date.Text("ddd, d MMM yyyy h:mm tt ffff"), "Thu, 29 Feb 2024 1:05 PM 0450");
    EXPECT_EQ(DateTime::Parse("2024-02-29 15:05:09.045 +02:00"), date);
    // Only whole seconds are compared, because this text form carries no milliseconds.
    EXPECT_EQ(DateTime::Parse("Thu, 29 Feb 2024 13:05:09 GMT")->UnixSeconds(), date.UnixSeconds());
    EXPECT_EQ((date + TimeSpan::FromHours(24)).Date().Text("yyyy/MM/dd"), "2024/03/01");
    // The difference is one day and 13 hours, and Days gives whole days only.
    EXPECT_EQ((date - DateTime(2024, 2, 28)).Days(), 1);
    EXPECT_TRUE(DateTime().IsEmpty());
    EXPECT_EQ(DateTime().Year(), 1);
    for (const char* none : {"", "2023-02-29", "2024-13-01", "2024-02-01 25:00", "today", "2024-02-01 10:00 x",
                             "Thu, 29 Feb 2024 13:05:09 EST"})
        EXPECT_FALSE(DateTime::Parse(none)) << none;
}

TEST(Values, OnlyTheFirstClaimOnAFileSucceeds) {
    EXPECT_TRUE(Files::Claim(TestFolder() + "/claimed"));
    EXPECT_FALSE(Files::Claim(TestFolder() + "/claimed"));
    EXPECT_TRUE(Files::Claim(TestFolder() + "/another"));
}

TEST(Values, ReplacingAFileLeavesNoTemporaryFiles) {
    std::string path = TestFolder() + "/deep/er/file";
    ASSERT_TRUE(Files::WriteWhole(path, "old"));
    // The length is given because the text contains a zero byte, at which a plain C string would
    // end.
    ASSERT_TRUE(Files::WriteWhole(path, std::string("new\0text", 8)));
    EXPECT_EQ(*Files::Read(path), std::string("new\0text", 8));
    // Replacing a folder by a file must fail, and the list below shows that the failed attempt
    // leaves nothing behind either.
    EXPECT_FALSE(Files::WriteWhole(TestFolder() + "/deep", "a folder stands there"));
    EXPECT_EQ(Files::List(TestFolder() + "/deep", true), std::vector<std::string>{"er/file"})
        << "temporary files are left";
    EXPECT_FALSE(Files::Read(TestFolder() + "/none"));
    for (const char* bad : {"../x", "/etc/passwd", "a/../../x", "", "a\\b"})
        EXPECT_FALSE(Files::Below("/data", bad)) << bad;
    EXPECT_EQ(*Files::Below("/data", "a/b.txt"), "/data/a/b.txt");
}

TEST(Values, EncryptionAndDigestsFollowTheirStandards) {
    // The key, the text and its encrypted form below are the first block of the AES-128 example for CBC in NIST SP
    // 800-38A.
    auto bytes = [](std::string_view hex) {
        std::string text;
        for (std::size_t i = 0; i < hex.size(); i += 2)
            text += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
        return text;
    };
    std::string key = bytes("2b7e151628aed2a6abf7158809cf4f3c"), vector = bytes("000102030405060708090a0b0c0d0e0f");
    std::string plain = bytes("6bc1bee22e409f96e93d7e117393172a");
    // The text is exactly one block of 16 bytes, so without padding the result is one block, too.
    // Default padding would add a second.
    EXPECT_EQ(Crypto::Hex(*Crypto::Encrypt(plain, key, vector, Crypto::Padding::None)),
              "7649abac8119b246cee98e9b12e9197d");
    EXPECT_EQ(*Crypto::Decrypt(*Crypto::Encrypt("hello", key, vector), key, vector), "hello");
    // Nine bytes are not a whole number of blocks.
    EXPECT_FALSE(Crypto::Decrypt("too short", key, vector));
    EXPECT_FALSE(Crypto::Encrypt("x", "short key", vector));
    EXPECT_EQ(Crypto::Hex(Crypto::Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(Crypto::Hex(Crypto::Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Crypto::Base64("any carnal pleas"), "YW55IGNhcm5hbCBwbGVhcw==");
    EXPECT_EQ(Crypto::FromBase64("YW55IGNh\ncm5hbCBwbGVhcw=="), "any carnal pleas");
    EXPECT_EQ(Crypto::FromBase64(""), "");
    // In turn: too few characters, padding in the middle, too much padding, and a character
    // outside the alphabet.
    for (const char* bad : {"a", "ab=c", "a===", "ab*d"}) EXPECT_FALSE(Crypto::FromBase64(bad)) << bad;
}

TEST(Values, CompressedTextsCanBeReadAndBrokenOnesFail) {
    std::string text;
    // The numbers repeat after 977 steps, so the text can be packed well.
    for (int i = 0; i < 20000; ++i) text += std::to_string(i * i % 977);
    for (auto frame : {Compress::Frame::Zlib, Compress::Frame::Gzip, Compress::Frame::Raw}) {
        std::string packed = Compress::Deflate(text, frame);
        EXPECT_EQ(*Compress::Inflate(packed, frame), text);
        EXPECT_FALSE(Compress::Inflate(packed.substr(0, packed.size() / 2), frame));
        // The last argument limits the unpacked size. The text is far longer than 1000 bytes, so
        // unpacking must fail instead of returning a part.
        EXPECT_FALSE(Compress::Inflate(packed, frame, 1000));
    }
    std::string packed = Compress::Lzma(text);
    EXPECT_LT(packed.size(), text.size() / 2);
    EXPECT_EQ(*Compress::FromLzma(packed), text);
    EXPECT_FALSE(Compress::FromLzma(packed.substr(0, packed.size() / 2)));
    EXPECT_FALSE(Compress::FromLzma("nonsense that is no packed text"));
    EXPECT_EQ(*Compress::Inflate(Compress::Deflate("")), "");
}

TEST(Values, ASeedAlwaysGivesTheSameRandomNumbers) {
    Random random(42), same(42);
    int counts[6] = {};
    for (int i = 0; i < 6000; ++i) {
        // The upper end is excluded: -3 to 2 are six values, which value + 3 maps to the places 0
        // to 5 of counts. Each is expected 6000 / 6 = 1000 times.
        int value = random.Range(-3, 3);
        ASSERT_EQ(value, same.Range(-3, 3));
        ++counts[value + 3];
    }
    for (int count : counts) EXPECT_NEAR(count, 1000, 150);
    EXPECT_EQ(random.Range(5, 5), 5);
    // The width of this range does not fit into an int, so computing it must not overflow. Two
    // equal draws would hint at a collapsed range.
    EXPECT_EQ(random.Range(INT32_MIN, INT32_MAX) == random.Range(INT32_MIN, INT32_MAX), false);
}

}  // namespace
