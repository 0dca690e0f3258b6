// What the launcher fetches: the server list of the sample's group, and the resources that a new phone lacks, as their
// publisher would lay them out. The addresses are those of `./play portal`.
#include "sample/content/commands.h"
#include "sample/content/files.h"

#include "common/archive.h"
#include "common/digest.h"
#include "common/resource_list.h"

#include <fmt/format.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace sample {
namespace {

// Goes into the server list as the base of the resource and update addresses. Its path matches the
// folder that MakePublisher fills under the output folder, so the two have to change together.
constexpr const char* kAddress = "http://127.0.0.1:8080/publisher/mobile";
// The same areas as in the table of ServerList; a server added there with a new area needs that
// area here too, or it gets no update list.
constexpr int kAreas[] = {71, 72, 73, 74};

// Puts a file on the list and beside it.
void Publish(const std::string& folder, const std::string& path, std::string_view bytes, common::ResourceList& list)
{
    // `path` has to begin with a slash, since it is joined to the folder as it stands. Size and
    // digest come from the same bytes that are written, so the list agrees with the file.
    WriteOrThrow(folder + path, bytes);
    common::ListedFile& file = list.emplace_back();
    file.path = path;
    file.size = int64_t(bytes.size());
    file.md5 = common::Md5Hex(bytes);
}

// Entries are named relative to the folder, so its own name is not in the archive: DB/a/b.txt is
// stored as a/b.txt.
std::string PackFolder(const fs::path& folder)
{
    common::ZipWriter zip;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            zip.Add(entry.path().lexically_relative(folder).string(), ReadOrThrow(entry.path()));
    return zip.Finish();
}

// Folders with many small files come as one archive each.
void PublishResources(const fs::path& resources, const std::string& out)
{
    common::ResourceList list;
    // A file at the top keeps its name, DB becomes the single file /DB.dz, and other folders are
    // listed file by file with the folder in the path, as in /Config/Android/LocalBundleInfo.xml.
    for (const auto& entry : fs::directory_iterator(resources)) {
        const std::string name = entry.path().filename();
        if (!entry.is_directory())
            Publish(out, "/" + name, ReadOrThrow(entry.path()), list);
        else if (name == "DB")
            Publish(out, "/" + name + ".dz", PackFolder(entry.path()), list);
        else
            for (const auto& file : fs::recursive_directory_iterator(entry.path()))
                if (file.is_regular_file())
                    Publish(out, "/" + file.path().lexically_relative(resources).string(), ReadOrThrow(file.path()),
                            list);
    }
    // Written last, when the list is complete; it doesn't list itself.
    WriteOrThrow(out + "/full.txt", common::ResourceListText(list));
}

std::string ServerList()
{
    // `addresses` is an id from the ips element below: 苇桥一区 has 2, the entry with port 9002.
    constexpr struct {
        const char* name;
        int area, addresses;
    } Servers[] = {{"浮灯一区", 71, 1}, {"浮灯二区", 72, 1}, {"苇桥一区", 73, 2}, {"晚汀一区", 74, 1}};
    std::string servers;
    for (const auto& [name, area, addresses] : Servers)
        servers += fmt::format("    <server id=\"{0}\" realareaid=\"{0}\" ip=\"{2}\" groupid=\"1\" res=\"resource2\" "
                               "clientverno=\"0\" serverlabelid=\"1\" starttime=\"2026-05-01 10:00:00\" "
                               "clientname=\"{1}\" gameinfoid=\"23\">{1}</server>\n",
                               area, name, addresses);
    // Braces are placeholders here, so a literal one would have to be doubled. The server rows
    // bring their own line breaks.
    return fmt::format(R"(<?xml version="1.0" encoding="utf-8"?>
<oem>
  <config>
    <groupid>11</groupid>
    <agentid>5</agentid>
    <gameinfoid>23</gameinfoid>
    <wxappid></wxappid>
    <userresourceid>0</userresourceid>
    <downloadresurl>http://127.0.0.1:8090/resource3d/Resource3D/;http://127.0.0.1:8090/second/resource3d/Resource3D/</downloadresurl>
    <jvq>
      <officialupinfo>{0}/resource3d/full.txt;{0}/second/resource3d/full.txt</officialupinfo>
      <updateserver>{0}/extra/</updateserver>
    </jvq>
  </config>
  <groups>
    <group id="1" GroupLocation="9"><name>浮灯</name><tags><tag serverlabelids="1">全部</tag></tags></group>
  </groups>
  <serverlistv2>
{1}  </serverlistv2>
  <ips><ip id="1">127.0.0.1:9001</ip><ip id="2">127.0.0.1:9002</ip></ips>
</oem>
)",
                       kAddress, servers);
}

void MakePublisher(const std::string&, const std::string& out)
{
    const std::string place = out + "/publisher/mobile";
    // Copies what Resources::Pack has written, so the bundles must be packed by now.
    PublishResources(fs::path(out) / "data" / "Resource3D", place + "/resource3d");
    for (const int area : kAreas)
        WriteOrThrow(fmt::format("{}/extra/{}/filelistv2.txt", place, area), common::ResourceListText({}));
    WriteOrThrow(place + "/fudeng/OemServerList.xml", ServerList());
    // Nothing is written under second/: the second rule leads that prefix back to the folder
    // mobile, so both addresses in the server list reach the same files.
    WriteOrThrow(out + "/publisher/web.rules", "files /publisher/ .\nfiles /publisher/mobile/second/ mobile\n");
    WriteOrThrow(
        place + "/resource3d/so/release/SoVersion.xml",
        "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
        "<so><soVerCode>1</soVerCode><soVerName>1.0.0</soVerName><soUrl></soUrl><info md5=\"\" size=\"0\"/></so>\n");
}
const ContentStep s_publisher{990, "what the launcher fetches", MakePublisher};

} // namespace
} // namespace sample
