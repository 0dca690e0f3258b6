/*
 * Gathers bundles, asset names, dependencies and picture sizes in one shared object, then writes
 * them out as bundle files and XML indexes. The Add methods and Install only fill maps and sets in
 * memory; Pack turns these into files, so whatever is added after it is left out. Each bundle goes
 * to the content server's folder, and the installed ones also to the device's. The list command
 * opens a packed bundle again, with the same prefix rule that was used to write it.
 */
#include "sample/content/resources.h"

#include "sample/content/commands.h"
#include "sample/content/files.h"

#include "common/archive.h"
#include "common/digest.h"
#include "engine/assets/bundle_file.h"

#include <fmt/format.h>

#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace sample {
namespace {

constexpr const char* kPlatform = "Android";
// Joined to the output folder as it stands, hence the slashes at both ends. The download addresses
// in the publisher's server list end in the same resource3d/Resource3D/.
constexpr const char* kServedAt = "/server/resource3d/Resource3D/";

// Gives 0 to 31, the low five bits of the checksum of the bare file name: "19/19001.enc" counts as
// "19001". Folder and extension don't matter, but a renamed bundle can no longer be opened by its
// name.
uint64_t PrefixOf(const std::string& bundle)
{
    return common::Crc32(fs::path(bundle).stem().string()) & 31;
}

// Puts the filler bytes in front of the archive; a reader has to skip exactly as many. The map
// hands over the entries sorted by name, whatever order the steps added them in.
std::string BundleBytes(const std::string& name, const std::map<std::string, std::string>& entries)
{
    common::ZipWriter zip(0);
    for (const auto& [entry, bytes] : entries)
        zip.Add(entry, bytes);
    return std::string(PrefixOf(name), '\x5a') + zip.Finish();
}

// The rows go in unescaped and bring their own line breaks. With no rows the root element is still
// written, as for PackageInfo.xml.
std::string Rows(std::string_view root, const std::string& rows)
{
    return fmt::format("<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<{0}>\n{1}</{0}>\n", root, rows);
}

} // namespace

// Built on the first call, so steps in different source files share one object without depending
// on the order in which globals are set up.
Resources& Resources::The()
{
    static Resources all;
    return all;
}

// Adding an asset again under another bundle moves its name there, but the entry in the earlier
// bundle stays.
void Resources::AddAsset(const std::string& bundle, const std::string& asset, std::string bytes)
{
    m_assets[asset] = {bundle, asset};
    AddEntry(bundle, asset, std::move(bytes));
}

// The asset must have been added before, or `at` throws. The record is copied, so the new name
// keeps pointing to this bundle even if the asset is later added to another.
void Resources::AddName(const std::string& asset, const std::string& otherName)
{
    m_assets[otherName] = m_assets.at(asset);
}

void Resources::AddEntry(const std::string& bundle, const std::string& entry, std::string bytes)
{
    m_bundles[bundle][entry] = std::move(bytes);
}

void Resources::AddDependency(const std::string& bundle, const std::string& dependency)
{
    m_dependencies[bundle].insert(dependency);
}

void Resources::AddAtlas(const std::string& key, std::vector<engine::LooseSprite> sprites)
{
    // Sizes are taken first, because the sprites are moved away by the packing below. Names must
    // begin with a number, or stoll throws.
    for (const engine::LooseSprite& sprite : sprites)
        AddPicture(std::stoll(sprite.name), sprite.picture.Size());
    const std::optional<engine::PackedSprites> packed = engine::PackSprites(std::move(sprites), key + ".png");
    if (!packed)
        throw std::runtime_error("the pictures of atlas " + key + " don't fit on one page");
    // Key "19001" gives "19/19001.enc". InstallPictures builds the same name, and the two must
    // agree for Pack to find the bundle among the installed ones.
    const std::string bundle = key.substr(0, 2) + "/" + key + ".enc";
    AddAsset(bundle, key + ".spriteatlas", packed->text);
    AddEntry(bundle, key + ".png", packed->page.EncodePng());
}

void Resources::InstallPictures(std::vector<engine::LooseSprite> sprites)
{
    std::map<std::string, std::vector<engine::LooseSprite>> atlases;
    // Picture 1900100100 falls into the group "19001".
    for (engine::LooseSprite& sprite : sprites)
        atlases[sprite.name.substr(0, 5)].push_back(std::move(sprite));
    for (auto& [key, group] : atlases) {
        Install(key.substr(0, 2) + "/" + key + ".enc");
        AddAtlas(key, std::move(group));
    }
}

void Resources::Pack(const std::string& out) const
{
    const std::string resources = out + "/data/Resource3D/";
    std::string bundles, local, assets, manifest, pictures, divisions;
    for (const auto& [name, entries] : m_bundles) {
        const std::string bytes = BundleBytes(name, entries);
        // The checksum covers the whole file, filler bytes included.
        const std::string row = fmt::format("  <content BundlName=\"{}\" CRC=\"{}\"/>\n", name, common::Crc32(bytes));
        bundles += row;
        WriteOrThrow(out + kServedAt + kPlatform + "/" + name, bytes);
        // A name that was installed but never got an entry isn't reached here, so it yields
        // neither file nor row.
        if (m_installed.contains(name)) {
            WriteOrThrow(resources + kPlatform + "/" + name, bytes);
            local += row;
        }
        // A bundle without dependencies still gets its row.
        manifest += fmt::format("  <content Key=\"{}\">", name);
        if (const auto needs = m_dependencies.find(name); needs != m_dependencies.end())
            for (const std::string& one : needs->second)
                manifest += fmt::format("<Dependencies>{}</Dependencies>", one);
        manifest += "</content>\n";
    }
    for (const auto& [asset, name] : m_assets)
        assets +=
            fmt::format("  <content Name=\"{}\" RealName=\"{}\" BundlName=\"{}\"/>\n", asset, name.entry, name.bundle);
    for (const auto& [id, size] : m_pictures)
        pictures += fmt::format("  <content Name=\"{}\" CRC=\"0\" Width=\"{}\" Height=\"{}\"/>\n", id, size.x, size.y);
    for (const auto& [id, level] : m_divisions)
        divisions += fmt::format("  <MPKDiv ID=\"{}\" Div=\"{}\"/>\n", id, level);

    // Where a client that is its own launcher begins.
    WriteOrThrow(resources + "config.xml", "<root><ClientVersion>http://127.0.0.1:8090/launcher/ClientVersion.xml"
                                           "</ClientVersion></root>\n");

    // Two mirrors.
    WriteOrThrow(out + "/server/web.rules", "files / .\nfiles /second/ .\n");

    const std::string settings = resources + "Setting/FrameworkSetting/", own = settings + kPlatform + "/";
    // BundleInfo.xml lists every bundle, while LocalBundleInfo.xml below lists just those already
    // on the device.
    WriteOrThrow(own + "BundleInfo.xml", Rows("root", bundles));
    WriteOrThrow(own + "AssetInfo.xml", Rows("root", assets));
    WriteOrThrow(own + "BundleManifest.xml", Rows("root", manifest));
    WriteOrThrow(own + "GUIAtlas.xml", Rows("root", pictures));
    WriteOrThrow(own + "PackageInfo.xml", Rows("root", ""));
    WriteOrThrow(settings + "MPKDivInfo.xml", Rows("MPKDiv", divisions));
    WriteOrThrow(resources + "Config/" + kPlatform + "/LocalBundleInfo.xml", Rows("root", local));
}

namespace {

// Steps that add content have to run before this one, and the publisher's step, numbered 990,
// reads the files it leaves.
const ContentStep s_pack{900, "bundles and their indexes",
                         [](const std::string&, const std::string& out) { Resources::The().Pack(out); }};

void ListBundle(const Words& words)
{
    if (words.size() != 1)
        throw std::runtime_error("list needs the file of a bundle");
    std::string error;
    // The prefix length follows from the file name alone, so a path to the bundle in any folder
    // will do.
    const std::shared_ptr<const engine::BundleFile> bundle =
        engine::BundleFile::Open(words[0], PrefixOf(words[0]), error);
    if (!bundle)
        throw std::runtime_error(error);
    for (const std::string& name : bundle->Names()) {
        // An entry that can't be read is shown as damaged, and the listing goes on.
        const std::optional<std::string> bytes = bundle->Read(name, error);
        fmt::print("{:>10}  {}\n", bytes ? std::to_string(bytes->size()) : "damaged", name);
    }
}
const Command s_list{"list", "BUNDLE", "shows what a bundle holds", ListBundle};

} // namespace
} // namespace sample
