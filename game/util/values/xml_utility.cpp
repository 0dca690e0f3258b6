#include "game/util/values/xml_utility.h"

#include "common/file.h"
#include "game/util/values/xml_text.h"

#include <filesystem>
#include <sstream>

std::optional<std::string> FindXmlText(const pugi::xml_node& xml, std::string_view name)
{
    if (name.empty())
        return InnerText(xml);
    if (name.front() == '+') {
        pugi::xml_node child = xml.first_element_by_path(std::string(name.substr(1)).c_str());
        return child ? std::optional(InnerText(child)) : std::nullopt;
    }
    pugi::xml_attribute attribute = xml.attribute(std::string(name).c_str());
    return attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
}

void WriteXmlText(pugi::xml_node xml, std::string_view name, const std::string& text)
{
    if (name.empty()) {
        xml.remove_children();
        xml.text() = text.c_str();
    } else if (name.front() == '+') {
        xml.append_child(std::string(name.substr(1)).c_str()).text() = text.c_str();
    } else {
        std::string attribute(name);
        pugi::xml_attribute there = xml.attribute(attribute.c_str());
        (there ? there : xml.append_attribute(attribute.c_str())) = text.c_str();
    }
}

void XmlFile::OpenForWrite(const std::string& path, const std::string& root)
{
    m_Path = std::filesystem::absolute(path);
    m_Doc.reset();
    pugi::xml_node declaration = m_Doc.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = "GB2312";
    if (!root.empty())
        m_Doc.append_child(root.c_str());
}

bool XmlFile::Read(const std::string& path)
{
    m_Path = std::filesystem::absolute(path);
    m_Doc.reset();
    std::optional<std::string> bytes = common::ReadFile(m_Path);
    return !bytes || ReadXml(common::DecodeUnknown(*bytes));
}

bool XmlFile::Read(std::string_view bytes, common::Encoding encoding)
{
    return ReadXml(common::Decode(bytes, encoding));
}

bool XmlFile::ReadXml(std::string_view text)
{
    constexpr unsigned kKeepDeclaration = pugi::parse_default | pugi::parse_declaration;
    return bool(m_Doc.load_buffer(text.data(), text.size(), kKeepDeclaration, pugi::encoding_utf8));
}

void XmlFile::Release()
{
    m_Doc.reset();
}

bool XmlFile::Save() const
{
    std::ostringstream text;
    m_Doc.save(text, "  ",
               pugi::format_default | pugi::format_no_declaration * !m_Doc.first_child().attribute("version"),
               pugi::encoding_utf8);
    std::string_view encoding = m_Doc.first_child().attribute("encoding").value();
    bool chinese = encoding == "GB2312" || encoding == "gb2312" || encoding == "GBK";
    return common::ReplaceFile(
        m_Path, common::Encode(std::move(text).str(), chinese ? common::Encoding::Gb2312 : common::Encoding::Utf8));
}

pugi::xml_node XmlFile::GetNode(const char* xPath) const
{
    std::vector<pugi::xml_node> nodes = GetNodes(xPath);
    return nodes.empty() ? pugi::xml_node{} : nodes.front();
}

std::vector<pugi::xml_node> XmlFile::GetNodes(const char* xPath) const
{
    std::vector<pugi::xml_node> nodes;
    pugi::xpath_node_set found = Element().select_nodes(xPath);
    found.sort();
    for (const pugi::xpath_node& each : found)
        nodes.push_back(each.node());
    return nodes;
}

std::optional<std::string> XmlFile::GetValue(const char* xPath) const
{
    pugi::xml_node node = GetNode(xPath);
    return node ? std::optional(InnerText(node)) : std::nullopt;
}

std::vector<std::string> XmlFile::GetValues(const char* xPath) const
{
    std::vector<std::string> values;
    for (const pugi::xml_node& node : GetNodes(xPath))
        values.push_back(InnerText(node));
    return values;
}

std::optional<std::string> XmlFile::GetAttributeValue(const char* xPath, const char* attributeName) const
{
    return FindXmlText(GetNode(xPath), attributeName);
}

std::vector<std::optional<std::string>> XmlFile::GetAttributeValues(const char* xPath, const char* attributeName) const
{
    std::vector<std::optional<std::string>> values;
    for (const pugi::xml_node& node : GetNodes(xPath))
        values.push_back(FindXmlText(node, attributeName));
    return values;
}

void XmlFile::AppendNode(const pugi::xml_node& node)
{
    Element().append_copy(node);
}

bool XmlFile::RemoveNode(const char* xPath)
{
    pugi::xml_node node = m_Doc.select_node(xPath).node();
    return node && node.parent() == Element() && Element().remove_child(node);
}
