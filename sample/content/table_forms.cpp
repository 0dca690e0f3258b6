// Writes tables, settings and scripts in the protected forms that the game reads.
#include "sample/content/commands.h"
#include "sample/content/files.h"

#include "common/archive.h"
#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/data/table_lists.h"
#include "game/index/framework_pools.h"
#include "game/settings/setting_lists.h"
#include "game/util/files/crypto.h"
#include "game/util/files/table_files.h"
#include "game/util/files/vxk.h"
#include "game/util/files/zrc4.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/idata_pool.h"
#include "game/util/values/binary.h"
#include "game/util/values/record.h"

#include <fmt/format.h>
#include <pugixml.hpp>

#include <algorithm>
#include <filesystem>
#include <map>
#include <stdexcept>

namespace fs = std::filesystem;

namespace sample {
namespace {

void LoadKeys()
{
    const std::string error = common::CipherKeys::Load("sample/content/settings/ciphers.cfg");
    if (!error.empty())
        throw std::runtime_error(error + "; start the tool in the project's folder");
}

// The game's own table that reads the file; none when it has none.
IDataPool* TableOf(const std::string& path)
{
    for (const auto* pools : {&FrameworkSettingDataPoolsInfo::GetDataPools(), &DBDataPoolsInfo::GetDataPools(),
                              &GameSettingDataPoolsInfo::GetDataPools()})
        for (IDataPool* pool : *pools)
            if (fs::path(pool->Path()).stem() == fs::path(path).stem())
                return pool;
    return nullptr;
}

std::string BinaryTable(IDataPool& table, const std::string& xml)
{
    if (const std::string error = table.FromXml(xml); !error.empty())
        throw std::runtime_error(error);
    if (table.Count() == 0)
        throw std::runtime_error("there are no rows at " + table.ItemName());
    std::vector<std::string> columns;
    for (const RecordField& field : table.RealTypes().front()->Fields())
        if (!field.IsNested())
            columns.push_back(field.name);
    return table.BinaryTable(columns);
}

// For tables that the game doesn't know: one column for each attribute or child element that any row has.
std::string BinaryTable(const std::string& xml, const std::string& rowPath)
{
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    if (!parsed)
        throw std::runtime_error(fmt::format("no XML: {}, at byte {}", parsed.description(), parsed.offset));

    std::vector<std::string> columns;
    std::vector<std::map<std::string, std::string>> rows;
    const auto put = [&](const char* name, const char* value) {
        if (std::find(columns.begin(), columns.end(), name) == columns.end())
            columns.emplace_back(name);
        rows.back()[name] = value;
    };
    for (const pugi::xpath_node found : document.select_nodes(rowPath.c_str())) {
        rows.emplace_back();
        for (const pugi::xml_attribute attribute : found.node().attributes())
            put(attribute.name(), attribute.value());
        for (const pugi::xml_node child : found.node().children())
            if (child.type() == pugi::node_element)
                put(child.name(), child.text().get());
    }
    if (rows.empty())
        throw std::runtime_error("there are no rows at " + rowPath);
    BinaryWriter table;
    table.Write(int32_t(rows.size()));
    table.Write(int32_t(columns.size()));
    for (const std::string& column : columns)
        table.Text(column);
    for (auto& row : rows)
        for (const std::string& column : columns)
            table.Text(row[column]);
    return std::move(table.bytes);
}

// The file's ending names the form.
void WriteForm(const std::string& xml, const std::string& out, const std::string& rowPath)
{
    const auto enciphered = [](std::string_view bytes) {
        return Crypto::AESEncryptData(bytes, ConfigFileManager::Key(), ConfigFileManager::IvKey());
    };
    const auto binary = [&] {
        IDataPool* table = TableOf(out);
        return table ? BinaryTable(*table, xml) : BinaryTable(xml, rowPath);
    };
    const std::string extension = fs::path(out).extension();
    if (extension == ".xml")
        WriteOrThrow(out, VXK1::CryptDataVXK1(xml));
    else if (extension == ".dbe")
        WriteOrThrow(out, enciphered(xml));
    else if (extension == ".db" || extension == ".set")
        WriteOrThrow(out, binary());
    else if (extension == ".dbc")
        WriteOrThrow(out, enciphered(binary()));
    else if (extension == ".sdbe")
        WriteOrThrow(out, SignsDbeFile::Encrypt(xml));
    else
        throw std::runtime_error(out + ": the ending must be .xml (enveloped), .dbe, .db, .dbc, .set or .sdbe");
}

void WriteTable(const Words& words)
{
    if (words.size() != 2 && words.size() != 3)
        throw std::runtime_error("table needs the XML file and the file to write");
    LoadKeys();
    WriteForm(ReadOrThrow(words[0]), words[1], words.size() == 3 ? words[2] : "root/content");
}
const Command s_table{
    "table", "IN.xml OUT [ROWS]",
    "writes a table in the form that OUT's ending names; ROWS is the path of its rows in a table that the "
    "game doesn't know, root/content",
    WriteTable};

void WritePack(const Words& words)
{
    if (words.size() != 2)
        throw std::runtime_error("scripts needs the folder of the scripts and the pack to write");
    PackScripts(words[0], words[1]);
}
const Command s_scripts{"scripts", "FOLDER OUT.dz", "armours the folder's scripts and layouts and packs them",
                        WritePack};

// The folder that the game reads at run time, as an installed client has it.
void InstallResources(const std::string& sources, const std::string& out)
{
    const fs::path to = fs::path(out) / "data/Resource3D";
    fs::create_directories(to);
    fs::copy(fs::path(sources) / "resources", to, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
}
const ContentStep s_install{20, "settings and tables", InstallResources, "resources"};

// Files are plain, but for a few that come in the forms of a release.
void Release(const std::string&, const std::string& out)
{
    constexpr struct {
        const char* file;
        const char* extension;
        const char* rows;
    } Released[] = {
        {"Setting/FrameworkSetting/FontSetting", ".xml", "Root/FontData"},
        {"Setting/FrameworkSetting/MPKDivInfo", ".set", "MPKDiv/MPKDiv"},
        {"Setting/FrameworkSetting/Android/GUIAtlas", ".set", "root/content"},
        {"Setting/FrameworkSetting/Android/BundleManifest", ".set", "root/content"},
    };
    LoadKeys();
    for (const auto& [file, extension, rows] : Released) {
        const std::string path = out + "/data/Resource3D/" + file;
        const std::string xml = common::ReadFile(path + ".xml").value_or("");
        if (!xml.starts_with("<") && fs::exists(path + extension))
            continue; // it has its form since the last time
        fs::remove(path + ".xml");
        WriteForm(xml, path + extension, rows);
    }
}
const ContentStep s_release{ContentStep::kClosing, "the forms of a release", Release};

} // namespace

void PackScripts(const std::string& folder, const std::string& pack, const std::map<std::string, std::string>& made)
{
    std::vector<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    common::ZipWriter zip;
    for (const fs::path& file : files)
        zip.Add(file.lexically_relative(folder), ZRc4::ParseFileEncode(file).value());
    for (const auto& [name, text] : made)
        zip.Add(name, text);
    WriteOrThrow(pack, zip.Finish());
}

} // namespace sample
