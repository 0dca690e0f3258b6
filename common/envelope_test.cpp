#include "common/base64.h"
#include "common/cipher_keys.h"
#include "common/envelope.h"
#include "common/file.h"
#include "common/rc4.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace common;

TEST(Rc4, StreamsAsPublished)
{
    EXPECT_EQ(Rc4("Key", "Plaintext"), "\xBB\xF3\x16\xE8\xD9\x40\xAF\x0A\xD3");
    EXPECT_EQ(Rc4("Wiki", "pedia"), "\x10\x21\xBF\x04\x20");
    // Only the first 256 bytes of a key count.
    const std::string longKey(300, 'k');
    EXPECT_EQ(Rc4(longKey, "text"), Rc4(longKey.substr(0, 256), "text"));
}

TEST(Rc4, GoesOnBetweenCallsAndStartsOverOnReset)
{
    const uint8_t input[8] = {1, 2, 3, 4, 5, 6, 7, 8};
    uint8_t whole[8], parts[8], again[8];
    RC4 cipher("secret");
    cipher.ProcessBytes(input, 0, 8, whole, 0);
    cipher.Reset();
    cipher.ProcessBytes(input, 0, 3, parts, 0);
    cipher.ProcessBytes(input, 3, 5, parts, 3);
    cipher.SetKey("secret");
    cipher.ProcessBytes(input, 0, 8, again, 0);
    EXPECT_TRUE(std::equal(whole, whole + 8, parts));
    EXPECT_TRUE(std::equal(whole, whole + 8, again));
}

TEST(Rc4, RefusesWhatDoesNotFit)
{
    const uint8_t input[4] = {};
    uint8_t output[3] = {7, 7, 7};
    RC4 cipher("secret");
    const auto messageOf = [&](size_t offset, size_t length) -> std::string {
        try {
            cipher.ProcessBytes(input, offset, length, output, 0);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(messageOf(1, 4), "input buffer too short");
    EXPECT_EQ(messageOf(0, 4), "output buffer too short");
    EXPECT_EQ(output[0], 7);
    EXPECT_THROW(cipher.SetKey(""), std::invalid_argument);
    EXPECT_THROW(cipher.ReturnByte(1), std::logic_error);
}

TEST(Base64, EachDecoderTakesWhatItShould)
{
    const struct {
        const char* name;
        std::string_view text;
        std::optional<std::string> strict, loose;
    } cases[] = {
        {"one byte", "Zg==", "f", "f"},
        {"two bytes", "Zm8=", "fo", "fo"},
        {"three bytes", "Zm9v", "foo", "foo"},
        {"nothing", "", "", ""},
        {"line breaks between groups", "Zm9v\r\nZm9v\r\n", "foofoo", "foofoo"},
        {"line breaks within groups", "Zm\n9vZ\tm9v", "foofoo", std::nullopt},
        {"padding lost", "Zm8", std::nullopt, std::nullopt},
        {"stray character", "Zm9*", std::nullopt, "fo@"},
        {"above z", "Zm9~", std::nullopt, std::nullopt},
        {"text after the padding", "Zg==Zg==", std::nullopt, "ff"},
        {"padding alone", "====", std::nullopt, std::string(1, '\0')},
    };
    for (const auto& [name, text, strict, loose] : cases) {
        EXPECT_EQ(DecodeBase64(text), strict) << name;
        EXPECT_EQ(DecodeBase64Loosely(text), loose) << name;
    }
    std::string all;
    for (int i = 0; i < 256; ++i) {
        all.push_back(char(i));
        EXPECT_EQ(DecodeBase64(EncodeBase64(all)), all);
        EXPECT_EQ(DecodeBase64Url(EncodeBase64Url(all)), all);
    }
    EXPECT_EQ(EncodeBase64Url("\xFB\xFF"), "-_8");
    EXPECT_EQ(DecodeBase64Url("A"), std::nullopt);
}

TEST(Envelope, OpensWhatItSealed)
{
    const std::string key = "HjK8";
    EXPECT_EQ(SealFileEnvelope("", key), "VXK1");
    EXPECT_EQ(OpenFileEnvelope("VXK1", key), "");
    EXPECT_EQ(OpenFileEnvelope(SealFileEnvelope("<root/>", key), key), "<root/>");
    EXPECT_EQ(OpenFileEnvelope("VXK2" + SealFileEnvelope("<root/>", key).substr(4), key), std::nullopt);
    EXPECT_EQ(OpenFileEnvelope("<root/>", key), std::nullopt);
    EXPECT_FALSE(FindEnvelope("vxk1"));
    EXPECT_EQ(FindEnvelope("VXK0abc")->payload, "abc");
}

TEST(CipherKeys, ShippedFileHasThemAndBrokenOnesAreNamed)
{
    ASSERT_EQ(CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    EXPECT_EQ(CipherKeys::Get("file_envelope.key").size(), 76u);
    EXPECT_EQ(CipherKeys::Get("table.iv"), "Kpw3ruQa/vh5Te7m28ZXbN==");
    const std::string path = std::filesystem::temp_directory_path() / ("broken_ciphers." + std::to_string(getpid()));
    ReplaceFile(path, "# keys\ntable.key\n");
    EXPECT_EQ(CipherKeys::Load(path), path + " line 2: expected `name = value`");
    EXPECT_TRUE(CipherKeys::Has("table.iv")) << "the good keys stay";
    EXPECT_THROW(CipherKeys::Get("nobody"), std::runtime_error);
    std::filesystem::remove(path);
}
