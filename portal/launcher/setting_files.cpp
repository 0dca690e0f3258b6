#include "portal/launcher/setting_files.h"

#include "portal/app/core/app_context.h"
#include "portal/codec/server_list_text.h"
#include "portal/launcher/download_fault.h"
#include "portal/launcher/stage_plans.h"

#include "common/encoding.h"
#include "common/file.h"

#include <pugixml.hpp>

#include <sstream>

namespace portal {
namespace {

using pugi::xml_node;

xml_node firstClass(const pugi::xml_document& document)
{
    return document.document_element().child("class");
}

void appendAttributes(xml_node node, std::initializer_list<std::pair<const char*, QString>> attributes)
{
    for (const auto& [name, value] : attributes)
        node.append_attribute(name).set_value(value.toUtf8().constData());
}

void setOrAdd(xml_node group, const char* name, const QString& value)
{
    if (xml_node row = group.find_child_by_attribute("data", "name", name)) {
        row.attribute("value").set_value(value.toUtf8().constData());
        return;
    }
    appendAttributes(group.append_child("data"), {{"type", "string"}, {"name", name}, {"value", value}, {"desc", ""}});
}

// "name|address|port|area", as the game reads them.
QStringList entries(const OemServerList& list, Num addresses, QString name, const QString& area)
{
    name.remove('|');
    QStringList texts;
    const auto known = list.ips.find(QString::number(addresses));
    for (const QString& address : known == list.ips.end() ? QStringList() : known->second) {
        const QStringList parts = address.split(':');
        if (parts.size() >= 2)
            texts += name + "|" + parts[0].trimmed() + "|" + parts[1].trimmed() + "|" + area;
    }
    return texts;
}

void fillVector(xml_node row, const QStringList& texts)
{
    row.remove_children();
    for (const QString& text : texts)
        appendAttributes(row.append_child("vec"), {{"value", text}});
}

void writeServers(xml_node group, const OemServerList& list, const Server& server)
{
    const QString area = server.serverId ? QString::number(*server.serverId) : "null";
    xml_node first = group.child("data");
    if (!first)
        throw Failure("the group ServerList has no row");
    fillVector(first,
               entries(list, server.ip.value_or(-1), server.clientName.isNull() ? "null" : server.clientName, area));
    xml_node jump = first.next_sibling("data");
    const QStringList jumps = entries(list, server.jumpIp, server.jumpName, QString::number(server.jumpAreaId));
    if (jumps.isEmpty()) {
        group.remove_child(jump);
        return;
    }
    if (!jump) {
        jump = group.append_child("data");
        appendAttributes(
            jump, {{"type", "vector"}, {"eref", "string"}, {"name", "m_JumpServerInfo"}, {"value", ""}, {"desc", ""}});
    }
    fillVector(jump, jumps);
}

void writePages(xml_node group, const OemServerList& list, const Server& server, const QString& wechatAppId)
{
    const auto setting = [&](const char* key) { return list.config.value(key); };
    const std::pair<const char*, QString> known[] = {
        {"m_AreaID", server.serverId ? QString::number(*server.serverId) : "123"},
        {"m_GroupID", setting("groupid")},
        {"m_AgentID", setting("agentid")},
        {"m_MiniClientUrl", gameSetting(list, server, "miniclient")},
        {"m_MiniClientUrl2", gameSetting(list, server, "miniclient2")},
        {"m_RegisterUrl", setting("register")},
        {"m_ContactUsUrl", setting("contactus")},
        {"m_ChgePswdUrl", setting("changepasswd")},
        {"m_FindPswdUrl", setting("findpasswd")},
        {"m_RecordUpDownloadUrl", setting("recordupdownloadurl")},
    };
    for (const auto& [name, value] : known)
        if (group.find_child_by_attribute("data", "name", name))
            setOrAdd(group, name, value);

    const HostConfig& host = app().host;
    const std::pair<const char*, QString> needed[] = {
        {"m_WXAPPID", wechatAppId},
        {"m_PromoterID", host.subAgentId},
        {"m_SubPackageId", host.subPackageId},
        {"m_PromoterName", setting("subname")},
        {"m_CloudGateList", setting("usewndregister")},
        {"m_DownloadResUrl", setting("downloadresurl")},
        {"m_UserResourceID", userResourceId(list, server)},
        {"m_oemID", setting("oemid")},
        {"m_Telephone", setting("tel")},
        {"m_Wechat", setting("wx")},
        {"m_QQ", setting("qq")},
        {"m_IsUmeng", "true"},
        {"m_IsAppStoreCheck", "false"},
        {"m_GameClientAPI", setting("gameclientapi")},
        {"m_UseOfficialLuaScript", "false"},
        {"m_CheckProtocol", "0"},
        {"m_IsAnchorPackage", "false"},
    };
    for (const auto& [name, value] : needed)
        setOrAdd(group, name, value);
}

void replace(const QString& file, const pugi::xml_document& document, pugi::xml_encoding encoding)
{
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent, encoding);
    if (!common::ReplaceFile(file.toStdString(), text.str()))
        throw Failure(file + " can't be written");
}

struct KindLook {
    const char* kind;
    const char* gridWidth;
    const char* angle;
};
constexpr KindLook looks[] = {
    {"resource2", "64", "1"}, {"resource3", "48", "2"}, {"resource4", "60", "3"},
    {"resource0", "48", "4"}, {"resource5", "48", "5"},
};

// What the game starts with when it has no settings yet.
constexpr auto startTemplate = R"(<?xml version="1.0" encoding="GB2312" standalone="yes" ?>
<root desc="游戏初始化" ver="1">
  <global>
    <data type="include" name="base.h" desc=""/>
    <data type="include" name="types.h" desc=""/>
    <data type="includestd" name="string" desc=""/>
    <data type="using" name="std::string" desc=""/>
  </global>
  <class classfile="GameStartSetting" name="GameStartSetting" desc="">
    <group name="StartSetting" desc="">
      <data type="int" name="m_ReadResourceType" value="0" desc="读取方式"/>
      <data type="bool" name="m_SaveLoginName" value="true" desc="保存登录名"/>
      <data type="string" name="m_LoginName" value="" desc="保存登录名"/>
      <data type="int" name="m_ScreenSizeIndex" value="3" desc="分辨率"/>
      <data type="bool" name="m_IsFullScreen" value="false" desc="是否全屏"/>
      <data type="bool" name="m_UseSkinFrame" value="true" desc=""/>
      <data type="int" name="m_TerrainWidth" value="2" desc=""/>
      <data type="int" name="m_TerrainHeight" value="4" desc=""/>
      <data type="int" name="m_GridWidth" value="64" desc=""/>
      <data type="int" name="m_AngleType" value="0" desc=""/>
      <data type="string" name="m_Package" value="com.trova.veltor" desc=""/>
    </group>
  </class>
</root>
)";

// The texts in it are GB2312, and pass as they are: each byte counts as a character.
void rewriteStartText(const std::string& text, const QString& file, const QString& kind, bool is3D)
{
    pugi::xml_document document;
    const pugi::xml_parse_result read =
        document.load_buffer(text.data(), text.size(), pugi::parse_full, pugi::encoding_latin1);
    if (!read || !document.document_element())
        throw Failure(QString("no XML: %1").arg(read.description()));
    const auto found = std::ranges::find_if(looks, [&](const KindLook& look) { return kind == look.kind; });
    const KindLook& look = found == std::end(looks) ? looks[0] : *found;
    if (xml_node group = firstClass(document).find_child_by_attribute("group", "name", "StartSetting")) {
        for (const auto& [name, value] :
             {std::pair("m_GridWidth", look.gridWidth), {"m_Package", "com.trova.veltor"}, {"m_AngleType", look.angle}})
            if (xml_node row = group.find_child_by_attribute("data", "name", name))
                row.attribute("value").set_value(value);
        if (!is3D && !group.find_child_by_attribute("data", "name", "m_AngleType"))
            appendAttributes(group.append_child("data"),
                             {{"type", "int"}, {"name", "m_AngleType"}, {"value", look.angle}, {"desc", ""}});
    }
    replace(file, document, pugi::encoding_latin1);
}

} // namespace

void rewriteServerList(const OemServerList& list, Num serverId, const QString& file, const QString& wechatAppId)
{
    constexpr auto message = "ServerList保存失败";
    const ServerPtr server = list.findServer(serverId, true);
    if (!server) {
        qInfo("%s server = null serverId=%lld", message, serverId);
        throw DownloadException(DownloadErrorKind::SERVER_LIST_SAVE, message,
                                QString("serverId:%1 oemserver groupId = %2").arg(serverId).arg(list.groupId()));
    }
    try {
        const auto bytes = common::ReadFile(file.toStdString());
        if (!bytes)
            throw Failure(file + " can't be read");
        const std::string text = openGameServerList(QByteArray::fromStdString(*bytes)).toStdString();
        pugi::xml_document document;
        const pugi::xml_parse_result read =
            document.load_buffer(text.data(), text.size(), pugi::parse_full, pugi::encoding_utf8);
        const xml_node settings = firstClass(document);
        if (!read || !settings)
            throw Failure(QString("it has no class: %1").arg(read.description()));
        for (const xml_node& group : settings.children("group")) {
            const std::string_view name = group.attribute("name").value();
            if (name == "ServerList")
                writeServers(group, list, *server);
            else if (name == "website")
                writePages(group, list, *server, wechatAppId);
        }
        if (pugi::xml_attribute encoding = document.first_child().attribute("encoding");
            document.first_child().type() == pugi::node_declaration && encoding)
            encoding.set_value("utf-8");
        replace(file, document, pugi::encoding_utf8);
    } catch (const std::exception& error) {
        qInfo("%s exception: %s", message, error.what());
        throw DownloadException(DownloadErrorKind::SERVER_LIST_SAVE, message,
                                QString("exception info: %1").arg(error.what()));
    }
}

void rewriteStartSettings(const QString& file, const QString& resourceKind, bool is3D)
{
    try {
        const auto text = common::ReadFile(file.toStdString());
        if (!text)
            throw Failure(file + " can't be read");
        rewriteStartText(*text, file, resourceKind, is3D);
        return;
    } catch (const std::exception& error) {
        qInfo("GameStartSetting = %s; it is made anew", error.what());
    }
    try {
        rewriteStartText(common::Encode(startTemplate, common::Encoding::Gb2312), file, resourceKind, is3D);
    } catch (const std::exception& error) {
        qInfo("GameStartSetting = %s", error.what());
        throw DownloadException(DownloadErrorKind::START_SETTING_SAVE, "GameStartSetting保存失败",
                                QString("exception info: %1").arg(error.what()));
    }
}

} // namespace portal
