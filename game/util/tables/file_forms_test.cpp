#include "common/archive.h"
#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/util/files/crypto.h"
#include "game/util/files/directory_utility.h"
#include "game/util/files/encrypt_manager.h"
#include "game/util/files/file_system.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/table_files.h"
#include "game/util/files/vxk.h"
#include "game/util/files/web_request_file_downloader.h"
#include "game/util/files/zrc4.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/data_pools.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/binary.h"

#include "engine/core/device.h"
#include "engine/core/main_thread.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

struct Item {
    uint16_t ID = 0;
    std::string Name;

    RECORD_FIELDS(Item, {"ID", &Self::ID}, {"Name", &Self::Name})
};

struct ItemTable : MapDataPool<uint16_t, Item> {
    std::string Path() const override { return "../../DB/item.xml"; }
    std::string DesName() const override { return "道具表"; }
    PathType CfgPathType() const override { return type; }
    uint16_t GetKey(const Item& row) const override { return row.ID; }

    PathType type = PathType::DB;
};

const std::string Xml = R"(<root><content ID="1" Name="剑"/><content ID="2" Name="盾"/></root>)";

std::string FaultOf(const std::function<void()>& run)
{
    try {
        run();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

class Files : public testing::Test {
protected:
    const std::string m_root = fs::temp_directory_path() / ("file_forms_" + std::to_string(getpid()));

    void SetUp() override
    {
        fs::remove_all(m_root);
        engine::Folders::Set(m_root + "/package", m_root + "/data");
        ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
        LoadManager::Instance() = LoadManager();
    }
    void TearDown() override
    {
        ConfigFileManager::Instance().Exit();
        fs::remove_all(m_root);
    }
    std::string Put(std::string_view path, std::string_view bytes) const
    {
        const std::string full = PathUtility::GetResource3DPath(path);
        EXPECT_TRUE(common::ReplaceFile(full, bytes));
        return full;
    }
    static std::string Enciphered(std::string_view bytes)
    {
        return Crypto::AESEncryptData(bytes, ConfigFileManager::Key(), ConfigFileManager::IvKey());
    }
    static std::string Binary()
    {
        ItemTable table;
        table.FromXml(Xml);
        return table.BinaryTable({"ID", "Name"});
    }
    // Frames until the condition holds.
    static bool Wait(const std::function<bool()>& isDone)
    {
        for (int i = 0; i < 5000 && !isDone(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::MainThread::RunPosted(engine::MainThread::InFrame);
        }
        return isDone();
    }
};
using ConfigFiles = Files;
using Armour = Files;
using Package = Files;

} // namespace

TEST_F(ConfigFiles, EveryFormGivesTheSameRows)
{
    const struct {
        const char* file;
        std::string bytes;
        PathType type;
    } forms[] = {
        {"DB/item.dbc", Enciphered(Binary()), PathType::DB},
        {"DB/item.db", Binary(), PathType::DB},
        {"DB/item.dbe", Enciphered(Xml), PathType::DB},
        {"DB/item.xml", Xml, PathType::DB},
        {"DB/item.xml", *WebEnvelope::CryptData(Xml, 1, common::Encoding::Gb2312), PathType::DB},
        {"DB/item.xml", VXK1::CryptDataVXK1(Xml), PathType::DB},
        {"Setting/FrameworkSetting/item.set", Binary(), PathType::FrameworkSetting},
        {"Setting/FrameworkSetting/item.xml", Xml, PathType::FrameworkSetting},
        {"Setting/FrameworkSetting/Android/item.xml", Xml, PathType::PlatformSetting},
    };
    // Each file stands beside those before it and wins over them.
    for (const auto& [file, bytes, type] : forms) {
        const std::string path = Put(file, bytes);
        ItemTable table;
        table.type = type;
        ConfigForm form;
        EXPECT_EQ(ConfigFileManager::Instance().GetUrl(table, form), path);
        EXPECT_TRUE(ConfigFileManager::Instance().Load(table)) << file;
        ASSERT_EQ(table.Count(), 2) << file;
        EXPECT_EQ(table.Get(2)->Name, "盾") << file;
    }
    EXPECT_EQ(LoadManager::Instance().ErrorText(), "");
    EXPECT_EQ(LoadManager::Instance().Text(), "正在玩命加载道具表，此过程不消耗流量");
}

TEST_F(ConfigFiles, TheAreasOwnCopyWins)
{
    Put("DB/item.xml", Xml);
    Put("Extra/7/DB/item.xml", R"(<root><content ID="9"/></root>)");
    ItemTable table;
    std::string site = "7";
    const DoorFilled area(PathUtility::areaID, [&] { return site; });
    ConfigFileManager::Instance().Load(table);
    EXPECT_TRUE(table.Has(9));
    site.clear();
    ConfigFileManager::Instance().Load(table);
    EXPECT_FALSE(table.Has(9));
}

TEST_F(ConfigFiles, UnusableFilesBlockEnteringAndLeaveTheRows)
{
    std::string otherKey = Crypto::AESEncryptData(Xml, "another key", "another start");
    const struct {
        const char* name;
        const char* file;
        std::string bytes;
        const char* reason;
        bool couldBeRead;
    } cases[] = {
        {"empty", "DB/item.dbc", "", "read error : ", false},
        {"cut", "DB/item.dbc", Enciphered(Binary()).substr(0, 20), "AES-128-CBC: damaged data or another key", false},
        {"half a table", "DB/item.db", Binary().substr(0, 25), "", true},
        {"wrong key", "DB/item.dbe", otherKey, "", false},
        {"no table", "DB/item.xml", "<root><content ID=", "", true},
        {"unknown envelope", "DB/item.xml", "VXK7abcd", "", true},
    };
    ItemTable table;
    table.FromXml(Xml);
    for (const auto& [name, file, bytes, reason, couldBeRead] : cases) {
        const std::string path = Put(file, bytes);
        for (const bool beside : {false, true}) {
            LoadManager& screen = LoadManager::Instance();
            screen = LoadManager();
            bool ended = false;
            if (beside) {
                ConfigFileManager::Instance().LoadAsyn(table, [&] { ended = true; });
                EXPECT_TRUE(Wait([&] { return ended; }));
            } else {
                EXPECT_EQ(ConfigFileManager::Instance().Load(table), couldBeRead) << name;
            }
            EXPECT_TRUE(screen.ForbiddenEnter) << name;
            EXPECT_NE(screen.ErrorText().find(path), std::string::npos) << name << ": " << screen.ErrorText();
            EXPECT_NE(screen.ErrorText().find(reason), std::string::npos) << name << ": " << screen.ErrorText();
            EXPECT_EQ(table.Count(), 2) << name;
        }
    }
}

TEST_F(ConfigFiles, AFileThatVanishesBeforeItIsReadBlocksEntering)
{
    std::string rows; // enough for the reader to be busy meanwhile
    for (int i = 0; i < 60000; ++i)
        rows += fmt::format(R"(<content ID="{}" Name="剑"/>)", i);
    Put("DB/item.xml", "<root>" + rows + "</root>");
    const std::string vanishing = Put("Config/item.xml", Xml);
    ItemTable first, second;
    second.type = PathType::Config;
    second.FromXml(Xml);
    bool ended = false;
    ConfigFileManager::Instance().LoadAsyn(first);
    ConfigFileManager::Instance().LoadAsyn(second, [&] { ended = true; });
    fs::remove(vanishing);
    EXPECT_TRUE(Wait([&] { return ended; }));
    EXPECT_TRUE(LoadManager::Instance().ForbiddenEnter);
    EXPECT_EQ(LoadManager::Instance().ErrorText(), "read error : " + vanishing);
    EXPECT_EQ(second.Count(), 2);
}

TEST_F(ConfigFiles, ReaderServesInOrderAndStartsAgainAfterExit)
{
    Put("DB/item.xml", Xml);
    const std::string vanishing = Put("Config/item.xml", Xml);
    ItemTable tables[3];
    tables[1].type = PathType::Config;
    std::string order;
    ConfigFileManager& loader = ConfigFileManager::Instance();
    for (int i = 0; i < 3; ++i)
        loader.LoadAsyn(tables[i], [&, i] { order += char('a' + i); });
    EXPECT_EQ(tables[0].Count(), 0) << "nothing goes live before the main thread takes it";
    EXPECT_TRUE(Wait([&] { return order.size() == 3; }));
    EXPECT_EQ(order, "abc");
    EXPECT_EQ(tables[2].Count(), 2);

    loader.Exit();
    fs::remove(vanishing);
    loader.LoadAsyn(tables[1], [&] { order += '-'; });
    EXPECT_EQ(order, "abc-") << "a table without a file ends at once";
    loader.LoadAsyn(tables[0], [&] { order += 'a'; });
    EXPECT_TRUE(Wait([&] { return order == "abc-a"; }));
}

TEST_F(ConfigFiles, MissingTablesAreNamedUnlessTheyMayBeMissing)
{
    for (const auto& [type, text] : {std::pair{PathType::PlatformSetting, ""}, std::pair{PathType::Config, ""},
                                     std::pair{PathType::FrameworkSetting, "ItemTable unkonw load url."}}) {
        ItemTable table;
        table.type = type;
        ConfigFileManager::Instance().LoadAsyn(table);
        EXPECT_EQ(LoadManager::Instance().ErrorText(), text);
    }
}

TEST_F(Package, TablesAndServerListOpenInEveryForm)
{
    const auto put = [&](std::string_view path, std::string_view bytes) {
        ASSERT_TRUE(common::ReplaceFile(PathUtility::GetStreamAssetPath(path), bytes));
    };
    put("Setting/ServerList.xml", Xml);
    EXPECT_EQ(FileSystem::ReadXml("Setting/ServerList.xml"), Xml);
    put("Setting/ServerList.xml", VXK1::CryptDataVXK1(Xml));
    EXPECT_EQ(FileSystem::ReadXml("Setting/ServerList.xml"), Xml);

    put("db/item.xml", "<plain/>");
    EXPECT_EQ(FileSystem::ReadXml("db/item.xml"), "<plain/>");
    put("db/item.sdbe", SignsDbeFile::Encrypt(Xml));
    EXPECT_EQ(FileSystem::ReadXml("db/item.xml"), Xml) << "the signed form wins";
    EXPECT_TRUE(FileSystem::FileExists("db/item.sdbe"));
    EXPECT_FALSE(AndroidAssets::FileExists("db/item.sdbe"));

    ItemTable table;
    EXPECT_EQ(table.FromStreamAsset("db/item.xml"), "");
    EXPECT_EQ(table.Count(), 2);

    put("lines", "a\r\nb\n");
    EXPECT_EQ(FileSystem::ReadAllLines("lines"), (std::vector<std::string>{"a", "b", ""}));
    EXPECT_EQ(FileSystem::ReadAllText("nothing"), std::nullopt);
}

TEST_F(Files, TableFilesComeBack)
{
    for (const std::string& plain : {std::string(), Xml, std::string(1 << 20, 'x')}) {
        const std::string bytes = SignsDbeFile::Encrypt(plain);
        EXPECT_EQ(bytes.size() % 16, 0u);
        EXPECT_EQ(SignsDbeFile::Decrypt(bytes), plain);
    }
    EXPECT_EQ(SignsDbeFile::Decrypt(Crypto::AESEncryptData("no frame", Crypto::Key(), Crypto::IvKey())), std::nullopt);
    EXPECT_EQ(SignsDbeFile::TranslationDFileExtName("db/item.xml"), "db/item.sdbe");
    EXPECT_EQ(SignsDbeFile::TranslationXmlExtName("item.sdbe"), "/item.xml");
    EXPECT_FALSE(SignsDbeFile::IsDbeFile("db/item.SDBE"));

    const std::string packed = DbeFile::CompressToFile(Xml, "db/item.xml", m_root);
    EXPECT_EQ(packed, m_root + "/item.dbe");
    EXPECT_TRUE(DbeFile::DeCompressToFile(packed, m_root + "/item.xml"));
    EXPECT_EQ(common::ReadFile(m_root + "/item.xml"), Xml);
    EXPECT_EQ(FaultOf([] { DbeFileByVXK1::EncryptToFile(Xml, "item.xml", "/proc/nowhere"); }),
              "/proc/nowhere/item.dbe can't be written");
}

TEST_F(Files, PatchFilesSayWhatIsWrong)
{
    const std::string packed = ZipUtility::Compress(Xml);
    const auto patch = [&](uint16_t mark, uint16_t version, uint16_t record, int begin, int more = 0) {
        BinaryWriter file;
        file.Write(mark);
        file.Write(version);
        file.Bytes(std::string(56, '\0'));
        file.Write(record);
        file.Write(int32_t(begin));
        file.Write(uint16_t(0));
        file.Write(uint32_t(0));
        file.Write(uint32_t(packed.size()) + uint32_t(more));
        file.Bytes(packed);
        return file.bytes;
    };
    constexpr uint16_t PZ = DbeFile::PATCHFILEMARK, PR = DbeFile::PATCHRECORDMARK;
    EXPECT_EQ(PZ, DbeFile::MakeWord('P', 'Z'));
    EXPECT_EQ(PR, DbeFile::MakeWord('P', 'R'));
    const struct {
        std::string file;
        const char* message;
    } cases[] = {
        {patch(PZ, 0x3032, PR, 1), ""},
        {patch(PR, 0x3032, PR, 1), "不是补丁包文件,PZ标记不匹配!"},
        {patch(PZ, 0x3031, PZ, 1), "补丁包文件读取错误,记录标记不匹配!"},
        {patch(PZ, 0x3032, PR, 0), "补丁包文件读取错误,文件开始标志不匹配!"},
        {patch(PZ, 0x3031, PR, 1), "文件版本错误,(1.0)"},
        {patch(PZ, 0x3033, PR, 1), "文件版本错误,(0x3033)"},
    };
    for (const auto& [file, message] : cases) {
        std::optional<std::string> plain;
        EXPECT_EQ(DbeFile::DecryptDbeData(file, plain), message);
        EXPECT_EQ(plain, *message ? std::nullopt : std::optional(Xml));
    }
    std::optional<std::string> plain;
    EXPECT_NE(FaultOf([&] { DbeFile::DecryptDbeData(patch(PZ, 0x3032, PR, 1, 1), plain); }), "");
    EXPECT_NE(FaultOf([&] { DbeFile::DecryptDbeData("PZ", plain); }), "");
}

TEST_F(Armour, BlocksComeBack)
{
    const std::string script = "-- 脚本\nreturn 1\n" + std::string(300, '=');
    const std::string file = Put("Lua/main.lua", script);
    const std::string block = ZRc4::ParseFileEncode(file).value();
    EXPECT_TRUE(block.starts_with("--DEBEG--\r\n"));
    EXPECT_EQ(block.find("\r\n", 11), 11u + 76);
    EXPECT_EQ(ZRc4::ParseFileDecode(block), script);
    EXPECT_EQ(ZRc4::ParseFileDecode("plain"), "plain");
    EXPECT_EQ(ZRc4::ParseDataDecode("a" + block + "b--ENBEG--c"), "a" + script + "bc");

    std::string worn = block; // padding lost, a remark added
    worn.insert(worn.find("\r\n--DEEND--"), " DATA:who wrote it");
    std::erase(worn, '=');
    EXPECT_EQ(ZRc4::ParseFileDecode(worn), script);

    ZRc4::ParseDirEncode(PathUtility::GetResource3DPath("Lua"));
    EXPECT_EQ(ZRc4::ParseFileEncode(file, true), std::nullopt) << "armoured once, not twice";
    EXPECT_EQ(ZRc4::ParseFileDecode(common::ReadFile(file).value()), script);

    EXPECT_EQ(ZRc4::ParseDataEncode("no region"), "");
    EXPECT_EQ(ZRc4::ParseDataDecode(ZRc4::ParseDataEncode("a--ENBEG--b--ENEND--c")), "abc");
    EXPECT_NE(FaultOf([] { ZRc4::ParseDataEncode("--ENBEG--b"); }), "");
    EXPECT_NE(FaultOf([] { ZRc4::ParseDataDecode("--DEBEG--b"); }), "");
    // A key of no bytes, and a length beyond the data.
    EXPECT_NE(FaultOf([] { ZRc4::Decode("rgDMgICAzQAAAAAA"); }), "");
    EXPECT_EQ(ZRc4::Decode(ZRc4::Encode("")), "");
}

TEST_F(Armour, PackedScriptsGiveThePartForThisProcess)
{
    BinaryWriter both;
    both.Write(int32_t(0));
    both.Write(int32_t(2));
    both.Write(int32_t(3));
    both.Bytes("32");
    both.Bytes("x64");
    EXPECT_EQ(ZRc4Utility::GetDecodeBytes(both.bytes), PlatformUtility::IsX64() ? "x64" : "32");
    EXPECT_EQ(ZRc4Utility::GetDecodeBytes(both.bytes.substr(0, 14)), std::nullopt);

    common::ZipWriter pack;
    pack.Add("GUI/main.lua", "return 1");
    pack.Add("other/main.lua", "return 2");
    pack.Add("broken.lua", "--DEBEG--");
    pack.Add("last.lua", both.bytes);
    const std::string path = Put("Lua/GUIScript.dz", pack.Finish());
    GZipUtility::FileDic scripts;
    GZipUtility::UnzipToLuaDic(path + " ", scripts);
    EXPECT_EQ(scripts, (GZipUtility::FileDic{{"main.lua", "return 1"}, {"last.lua", "x64"}}));
    EXPECT_EQ(GZipUtility::GetFileContentFromZip(path, "last.lua"), both.bytes);
    EXPECT_EQ(GZipUtility::GetFileContentFromZip(path, "Last.lua"), std::nullopt);
}

TEST_F(Files, PackedFoldersUnpackElsewhere)
{
    Put("Lua/a/one.lua", "1");
    Put("Lua/two.lua", "2");
    const std::string folder = PathUtility::GetResource3DPath("Lua"), zip = m_root + "/lua.zip";
    for (const std::string& path : {folder, folder + "/"}) {
        GZipUtility::CompressionFileOrDir(path, zip);
        GZipUtility::UnzipToFolderFromFile(zip, m_root + "/out");
        EXPECT_EQ(common::ReadFile(m_root + "/out/Lua/a/one.lua"), "1");
        fs::remove_all(m_root + "/out");
    }
    GZipUtility::CompressFiles({folder + "/two.lua"}, zip);
    GZipUtility::UnzipToFolderFromBytes(common::ReadFile(zip).value(), m_root + "/out");
    EXPECT_EQ(common::ReadFile(m_root + "/out/Lua/two.lua"), "2");
    EXPECT_EQ(FaultOf([&] { GZipUtility::ZipFile("nothing", "n", m_root + "/no.zip", 6); }), "file not exist: nothing");
    EXPECT_FALSE(fs::exists(m_root + "/no.zip"));

    DirectoryUtility::CopyFolder(folder, folder + "/below/copy", {}); // ends
    DirectoryUtility::DeleteFolder(folder + "/below", true);
    DirectoryUtility::CopyFolderSpecifiedExt(folder, m_root + "/copy", {});
    EXPECT_TRUE(fs::is_empty(m_root + "/copy/a"));
    DirectoryUtility::MoveFolderByExt(folder, m_root + "/copy", {"*.lua", "two.*"});
    EXPECT_EQ(DirectoryUtility::GetDirSize(m_root + "/copy"), 2);
    EXPECT_EQ(DirectoryUtility::GetFiles(m_root + "/copy", "*.lua", true).size(), 2u);
}

TEST_F(Files, TextCiphersCheckTheirKeys)
{
    using common::Encoding;
    const std::string enciphered = Crypto::AESEncrypt("密码", Encoding::Utf8, Crypto::Key(), Crypto::IvKey());
    EXPECT_EQ(Crypto::AESDecrypt(enciphered, Encoding::Utf8, Crypto::Key(), Crypto::IvKey()), "密码");
    EXPECT_EQ(FaultOf([] { Crypto::AESEncrypt("a", Encoding::Utf8, "k", ""); }), "dt key is null");
    EXPECT_EQ(Crypto::AESDecryptData(Crypto::AESEncryptData("a", "k", ""), "k", ""), "a");
    EXPECT_EQ(Crypto::DES3Decrypt(Crypto::DES3Encrypt("text", "12345678", "abcdefgh", "ABCDEFGH"), "12345678",
                                  "abcdefgh", "ABCDEFGH"),
              "text");
    EXPECT_EQ(FaultOf([] { Crypto::DESEncrypt("text", "1234567"); }), "密钥必须为8位");
    for (const auto& [key, fault] :
         {std::pair{"1234", "密钥必须为5-16位"}, std::pair{"12345", ""}, std::pair{"1234567890123456", ""},
          std::pair{"12345678901234567", "密钥必须为5-16位"}})
        EXPECT_EQ(FaultOf([&] { EXPECT_EQ(Crypto::RC2Decrypt(Crypto::RC2Encrypt("text", key), key), "text"); }), fault);
    EXPECT_EQ(FaultOf([] { Crypto::MD5Encrypt(""); }), "dt file is null");
}

TEST_F(Files, ScrambledFilesReadFromAnyPlace)
{
    const std::string path = Put("role.bundle", "");
    EncryptStream(path, std::ios::out).Write("0123456789");
    EXPECT_NE(common::ReadFile(path), "0123456789");
    EXPECT_EQ(EncryptManager::GetEncryptMemory(path), "0123456789");
    EncryptManager& manager = EncryptManager::Instance();
    EncryptStream& stream = manager.GetEncryptStream(path, 1);
    std::string bytes(6, '-');
    stream.Seek(7);
    EXPECT_EQ(stream.Read(std::span(bytes).subspan(2)), 3u);
    EXPECT_EQ(bytes, "--789-");
    EXPECT_EQ(&manager.GetEncryptStream(path, 1), &stream);
    manager.Dispose(path, 1);
    EXPECT_NE(FaultOf([&] { manager.GetEncryptStream("nothing", 1); }), "");
}

TEST_F(Files, DownloadsReplaceOnlyWhenComplete)
{
    const std::string source = Put("source", "new"), target = m_root + "/folder/target";
    const auto download = [&](const std::string& name) {
        const auto result = WebRequestFileDownloader("file://" + source).DownloadFileAsync(name, target);
        float part = 0;
        result->OnProgressCallback([&](const ProgressInfo& progress) { part = progress.Value(); });
        Wait([&] {
            engine::World::The().Frame();
            return result->IsDone();
        });
        EXPECT_EQ(part, result->Failed() ? 0 : 1);
        return result;
    };
    EXPECT_EQ(download("source")->Result(), target);
    EXPECT_EQ(common::ReadFile(target), "new");
    EXPECT_TRUE(download("nothing")->Failed());
    EXPECT_EQ(common::ReadFile(target), "new");
    EXPECT_EQ(std::distance(fs::directory_iterator(m_root + "/folder"), {}), 1);
    engine::World::End();
}

TEST_F(Files, WebTextsOpenByTheirVersion)
{
    for (const int version : {0, 1, 2}) {
        const std::string sealed = WebEnvelope::CryptData("用户=1", version, common::Encoding::Gb2312).value();
        EXPECT_EQ(WebEnvelope::DecryptData(sealed), "用户=1");
        EXPECT_EQ(WebEnvelope::CryptData(sealed, 1, common::Encoding::Utf8).has_value(), true);
    }
    EXPECT_EQ(WebEnvelope::DecryptData("VXK0plain"), "plain");
    EXPECT_EQ(WebEnvelope::DecryptData("VXK3plain"), std::nullopt);
    EXPECT_EQ(WebEnvelope::DecryptData(""), std::nullopt);
    EXPECT_EQ(WebEnvelope::CryptData("text", 3, common::Encoding::Utf8), std::nullopt);
}

TEST(Paths, HelpersTakeTheOddCases)
{
    EXPECT_EQ(PathUtil::StandardizePath("Setting\\A.XML"), "setting/a.xml");
    EXPECT_TRUE(PathUtil::Equal("a/B", "A/b"));
    EXPECT_FALSE(PathUtil::Equal("a\\b", "a/b"));
    EXPECT_FALSE(PathUtil::EndsWith("a", ""));
    EXPECT_EQ(PathUtil::GetDirectory("a"), "");
    EXPECT_EQ(PathUtility::Combine("a", ""), "");
    EXPECT_EQ(PathUtility::Combine("", "b"), "");
    EXPECT_EQ(PathUtility::Combine("a\\b", "c"), "a/b/c");
    EXPECT_TRUE(PathUtility::Equal("Setting\\A.xml", "setting/a.xml"));
    EXPECT_TRUE(PathUtility::Contains("", ""));
    EXPECT_EQ(PathUtility::RemoveExtensionName("a.b.c"), "a.b");
    EXPECT_EQ(PathUtility::GetLastDirectoryName("a/b/c.txt"), "b");
    EXPECT_EQ(PathUtility::RemoveLastDirectoryName("a/b/c.txt"), "a/");
    EXPECT_EQ(PathUtility::GetRelativePath("/x/Assets/y/z", true), "Assets/y/z");
}
