#include "common/archive.h"
#include "common/cipher.h"
#include "common/compression.h"
#include "common/digest.h"
#include "common/file.h"
#include "common/leftovers.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <stdexcept>

#include <sys/wait.h>
#include <unistd.h>

using namespace common;

namespace {

std::string Sample(size_t size)
{
    std::string bytes;
    uint32_t state = 1;
    while (bytes.size() < size) {
        state = state * 1664525 + 1013904223;
        bytes += (state >> 28) ? "<content Id=\"1\"/>" : std::string(1, char(state >> 20));
    }
    bytes.resize(size);
    return bytes;
}

std::string FaultOf(const std::function<void()>& run)
{
    try {
        run();
    } catch (const std::runtime_error& error) {
        return error.what();
    }
    return "";
}

class Folder : public testing::Test {
protected:
    const std::string m_path = std::filesystem::temp_directory_path() / ("packing_" + std::to_string(getpid()));
    void SetUp() override { std::filesystem::remove_all(m_path); }
    void TearDown() override { std::filesystem::remove_all(m_path); }
};
using Archive = Folder;
using Files = Folder;

} // namespace

TEST(Cipher, PublishedBlocks)
{
    const struct {
        BlockCipher cipher;
        std::string key, iv, plain, firstBlock;
    } cases[] = {
        {BlockCipher::Aes, std::string("\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c", 16),
         std::string("\x00\x01\x02\x03\x04\x05\x06\x07\x08\x09\x0a\x0b\x0c\x0d\x0e\x0f", 16),
         std::string("\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a", 16),
         std::string("\x76\x49\xab\xac\x81\x19\xb2\x46\xce\xe9\x8e\x9b\x12\xe9\x19\x7d", 16)},
        {BlockCipher::Des, std::string("\x01\x23\x45\x67\x89\xab\xcd\xef", 8), std::string(8, '\0'), "Now is t",
         "\x3f\xa4\x0e\x8a\x98\x4d\x48\x15"},
        // 64 effective bits, key and plain text zero but for their ends.
        {BlockCipher::Rc2, std::string("\x30\x00\x00\x00\x00\x00\x00\x00", 8), std::string(8, '\0'),
         std::string("\x10\x00\x00\x00\x00\x00\x00\x01", 8), "\x30\x64\x9e\xdf\x9b\xe7\xd2\xc2"},
    };
    for (const auto& [cipher, key, iv, plain, firstBlock] : cases) {
        const std::string enciphered = Encipher(cipher, key, iv, plain);
        EXPECT_EQ(enciphered.size(), plain.size() * 2) << "a full block gets one of padding";
        EXPECT_EQ(enciphered.substr(0, plain.size()), firstBlock);
        EXPECT_EQ(Decipher(cipher, key, iv, enciphered), plain);
        EXPECT_EQ(Decipher(cipher, key, iv, Encipher(cipher, key, iv, "")), "");
        EXPECT_THROW(Decipher(cipher, key, iv, enciphered.substr(1)), std::runtime_error);
        EXPECT_THROW(Encipher(cipher, key + std::string(16, 'k'), iv, plain), std::runtime_error);
    }
}

TEST(Compression, GivesBackWhatWentIn)
{
    for (const size_t size : {0, 1, 1000, 3'000'000}) {
        const std::string bytes = Sample(size);
        EXPECT_EQ(ZlibUnpack(ZlibPack(bytes)), bytes);
        const std::string lzma = LzmaPack(bytes);
        EXPECT_EQ(lzma.substr(0, 5), std::string("\x5D\x00\x00\x80\x00", 5));
        EXPECT_EQ(LzmaUnpack(lzma), bytes);
        EXPECT_EQ(LzmaUnpack(lzma.substr(0, 5) + lzma.substr(13), size), bytes);
        EXPECT_NE(FaultOf([&] { LzmaUnpack(lzma.substr(0, lzma.size() - 5)); }), "");
        EXPECT_NE(FaultOf([&] { ZlibUnpack(ZlibPack(bytes).substr(0, 7)); }), "");
    }
    EXPECT_EQ(FaultOf([] { LzmaUnpack("1234"); }), "input .lzma is too short");
    EXPECT_EQ(FaultOf([] { LzmaUnpack("12345678"); }), "Can't Read 1");
    // The largest dictionary and size there are, from a few bytes.
    const std::string greedy =
        std::string("\x5D\xFF\xFF\xFF\xFF", 5) + std::string("\0\0\0\0\0\1\0\0", 8) + "\0\1\2\3\4\5";
    EXPECT_EQ(FaultOf([&] { LzmaUnpack(greedy); }), "the .lzma data claims more than it can hold");
    // Very well packed data still opens.
    const std::string zeros(20'000'000, '\0');
    EXPECT_EQ(LzmaUnpack(LzmaPack(zeros)), zeros);
}

TEST_F(Archive, WritesAndReadsEntriesInOrder)
{
    ZipWriter writer;
    writer.Add("Lua/a.lua", "return 1");
    writer.Add("Lua/empty/", "");
    writer.Add("b.lua", Sample(200'000));
    writer.Add("nothing", "");
    const std::string bytes = writer.Finish();
    ASSERT_TRUE(ReplaceFile(m_path + "/pack.zip", bytes));
    ZipReader readers[] = {ZipReader::OpenBytes(bytes), ZipReader::OpenFile(m_path + "/pack.zip")};
    for (ZipReader& zip : readers) {
        ASSERT_TRUE(zip.Next());
        EXPECT_EQ(zip.Name(), "Lua/a.lua");
        EXPECT_EQ(zip.FileName(), "a.lua");
        EXPECT_EQ(zip.Read(), "return 1");
        ASSERT_TRUE(zip.Next());
        EXPECT_EQ(zip.Read(), Sample(200'000));
        ASSERT_TRUE(zip.Next());
        EXPECT_EQ(zip.Read(), "");
        EXPECT_FALSE(zip.Next());
    }
    EXPECT_EQ(JoinZipStream(bytes), "return 1" + Sample(200'000));
    EXPECT_EQ(FaultOf([&] { JoinZipStream(std::string_view(bytes).substr(0, bytes.size() / 2)); }),
              "the zip data is damaged or cut");
    EXPECT_NE(FaultOf([&] { ZipReader::OpenBytes("no archive"); }), "");
}

TEST_F(Archive, RefusesEntriesThatLeadOut)
{
    for (const std::string name : {"../evil", "/evil", "a/../../evil", "a\\..\\..\\evil", "C:\\evil", "\\evil"}) {
        ZipWriter writer;
        writer.Add("good/first", "1");
        writer.Add(name, "2");
        const std::string bytes = writer.Finish();
        ZipReader zip = ZipReader::OpenBytes(bytes);
        EXPECT_EQ(FaultOf([&] { UnpackTo(zip, m_path + "/in"); }),
                  "the archive's entry \"" + name + "\" leads out of the folder " + m_path + "/in");
        EXPECT_EQ(ReadFile(m_path + "/in/good/first"), "1");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(m_path), {}), 1) << name;
    }
    EXPECT_TRUE(StaysInFolder("a..b/..c"));
}

TEST_F(Archive, RefusesToFillTheDisk)
{
    ZipWriter writer;
    const std::string zeros(20 << 20, '\0');
    for (const char* name : {"a", "b", "c", "d", "e"})
        writer.Add(name, zeros);
    const std::string bytes = writer.Finish(), file = m_path + "/bomb.zip";
    ASSERT_TRUE(ReplaceFile(file, bytes));
    for (const bool isFile : {false, true}) {
        ZipReader zip = isFile ? ZipReader::OpenFile(file) : ZipReader::OpenBytes(bytes);
        EXPECT_NE(FaultOf([&] { UnpackTo(zip, m_path + "/out"); }).find("far more"), std::string::npos);
    }
}

TEST_F(Files, SumsOfWholeFiles)
{
    const std::string path = m_path + "/digits";
    EXPECT_EQ(Crc32OfFile(path), std::nullopt);
    ASSERT_TRUE(ReplaceFile(path, "123456789"));
    EXPECT_EQ(Crc32OfFile(path), 0xCBF43926);
    EXPECT_EQ(Md5HexUpperOfFile(path), Md5HexUpper("123456789"));
    EXPECT_EQ(Md5HexUpper(""), "D41D8CD98F00B204E9800998ECF8427E");
}

TEST_F(Files, NewFileAppearsOnlyWhenComplete)
{
    const std::string path = m_path + "/folder/file";
    {
        NewFile file(path);
        file.Write("half");
    }
    EXPECT_TRUE(std::filesystem::is_empty(m_path + "/folder"));
    NewFile file(path);
    file.Write("the ");
    file.Write("whole");
    EXPECT_TRUE(file.Commit());
    EXPECT_EQ(ReadFile(path), "the whole");
}

TEST_F(Files, WhatABrokenOffProgramLeftGoes)
{
    const std::string killed = m_path + "/maps/river", running = m_path + "/maps/bridge";
    const pid_t child = fork();
    if (child == 0) {
        auto* const file = new NewFile(killed); // never ends
        file->Write("half");
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    ReplaceFile(m_path + "/maps/a.new-old", "a name like any other");
    NewFile file(running);
    EXPECT_EQ(RemoveLeftovers(m_path), 1);
    EXPECT_EQ(RemoveLeftovers(m_path), 0);
    EXPECT_TRUE(file.Write("whole") && file.Commit());
    EXPECT_EQ(ReadFile(running), "whole");
    EXPECT_TRUE(std::filesystem::exists(m_path + "/maps/a.new-old"));
}
