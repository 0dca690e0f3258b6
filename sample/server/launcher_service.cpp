#include "sample/server/launcher_service.h"

#include "common/archive.h"
#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"
#include "common/json.h"
#include "common/resource_list.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/picture.h"

#include <fmt/format.h>
#include <glm/vec4.hpp>

#include <map>

namespace sample {
namespace {

using Files = std::map<std::string, std::string>; // bytes by path

// A folder of files with its list.
void ServeFolder(WebServer& web, const std::string& folder, const std::string& listName, const Files& files)
{
    common::ResourceList list;
    for (const auto& [path, bytes] : files) {
        common::ListedFile& file = list.emplace_back();
        file.path = path;
        file.size = int64_t(bytes.size());
        file.md5 = common::Md5Hex(bytes);
        web.Handle(folder + path, [bytes = bytes](const WebQuery&) { return WebAnswer{200, bytes}; });
    }
    web.Handle(folder + listName,
               [text = common::ResourceListText(list)](const WebQuery&) { return WebAnswer{200, text}; });
}

std::string Pack(const Files& files)
{
    common::ZipWriter zip;
    for (const auto& [path, bytes] : files)
        zip.Add(path, bytes);
    return zip.Finish();
}

std::string Servers(const std::string& address, uint16_t gamePort)
{
    return fmt::format(R"(<root>
  <config><oemid></oemid><groupid>11</groupid><agentid>5</agentid><userresourceid>0</userresourceid>
    <officialupinfo>{0}/launcher/official/UpdateInfo.xml</officialupinfo>
    <updateserver>{0}/launcher/extra/</updateserver>
    <downmmpkurl>{0}/resource3d/Resource3D/</downmmpkurl></config>
  <groups><group id="1" GroupLocation="9"><name>浮灯</name></group>
    <group id="2" GroupLocation="0"><name>旧渡口</name></group></groups>
  <serverlistv2><server id="1" realareaid="1" ip="1" groupid="1" flag="new">浮灯一区</server>
    <server id="2" realareaid="2" ip="1" groupid="1">浮灯二区</server>
    <server id="3" realareaid="3" ip="1" groupid="2" flag="stop">渡口一区</server></serverlistv2>
  <ips><ip id="1">127.0.0.1:{1}</ip></ips>
</root>
)",
                       address, gamePort);
}

// The picture with the code: four bars, for whoever can't read it knows it anyway.
std::string Captcha()
{
    engine::Picture picture(glm::ivec2(138, 38));
    for (int y = 0; y < 38; ++y)
        for (int x = 0; x < 138; ++x)
            picture.At(x, y) = engine::ToPixel((x / 8 + y / 12) % 2 ? glm::vec4(0.9f, 0.8f, 0.5f, 1)
                                                                    : glm::vec4(0.2f, 0.25f, 0.4f, 1));
    return "data:image/png;base64," + common::EncodeBase64(picture.EncodePng());
}

WebAnswer LogIn(const WebQuery& query)
{
    const Json request = Json::parse(query.body, nullptr, false);
    const bool isRight = request.is_object() && request.value("captcha", "") == "2207" &&
                         request.value("passWord", "") == common::Md5Hex(common::Md5HexUpper("lantern") + "2207");
    return {200, (isRight ? Json{{"code", 0}, {"entity", {{"agentId", 5}}}}
                          : Json{{"code", 1}, {"msg", "账号、密码或验证码不对"}})
                     .dump()};
}

} // namespace

void ServeLauncher(WebServer& web, uint16_t gamePort, const std::string& texts)
{
    const std::string address = web.Address();
    const auto serve = [&](const char* path, std::string text) {
        web.Handle(path, [text = std::move(text)](const WebQuery&) { return WebAnswer{200, text}; });
    };
    serve(
        "/launcher/ClientVersion.xml",
        fmt::format("<root><ver>1</ver><url></url><OEMServerList>{}/launcher/OEMServerList.xml</OEMServerList></root>",
                    address));
    serve("/launcher/OEMServerList.xml", common::Encode(Servers(address, gamePort), common::Encoding::Gb2312));
    serve("/launcher/official/UpdateInfo.xml",
          "<root><class><group><data name=\"m_bUpdateResByMPK\" value=\"true\"/></group></class></root>");
    ServeFolder(web, "/launcher/official/", "full.txt",
                {{"Notes/river.dz", Pack({{"tide.txt", "涨潮时灯顺水。"}, {"wind.txt", "晚风向东。"}})},
                 {"Notes/boats.bin", std::string(3 << 20, 'b')}});
    std::string own = common::ReadFile(texts).value_or("");
    constexpr std::string_view kNoBlanks = "名字里不能有空格";
    if (const size_t at = own.find(kNoBlanks); at != own.npos)
        own.replace(at, kNoBlanks.size(), "这一区的名字里不能有空格");
    for (const int area : {1, 2, 3}) {
        Files files{{"Notes/area.txt", fmt::format("{}", area)},
                    {"Lua/GUIScript.dz",
                     Pack({{"Area.lua", "UI:Lua_AddDelayTask(\"win_msg_up('这一区的灯都点上了')\", 500, 1)"}})}};
        if (!own.empty())
            files["Setting/MultiLanguages.xml"] = own;
        ServeFolder(web, fmt::format("/launcher/extra/{}/", area), "filelist.txt", files);
    }

    serve("/tools/api/open/login/captchaBase64",
          nlohmann::json{{"code", 0}, {"entity", {{"imgBase64", Captcha()}, {"cacheKey", "k-1"}}}}.dump());
    web.Handle("/tools/api/open/login/once", LogIn);
}

} // namespace sample
