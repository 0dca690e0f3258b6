// Typed values of one XML element, for readers that do more than a field table does (record.h). A value is addressed by
// name: an attribute; with a leading "+" the text of a child element, by its path; without a name the element's own
// text.
//
// XmlUtility never fails: a missing or unreadable value is the default. XmlUtil takes a missing value as 0 or an empty
// text and throws std::runtime_error for an unreadable one, unless it is given a default.
#pragma once

#include "common/encoding.h"
#include "game/util/values/value_type.h"

#include <pugixml.hpp>

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// None when it is missing.
std::optional<std::string> FindXmlText(const pugi::xml_node& xml, std::string_view name);
void WriteXmlText(pugi::xml_node xml, std::string_view name, const std::string& text);

class XmlUtility {
public:
    static std::string ReadString(const pugi::xml_node& xml, std::string_view name, std::string_view defaultValue = {})
    {
        return FindXmlText(xml, name).value_or(std::string(defaultValue));
    }
    template <class T>
    static T Read(const pugi::xml_node& xml, std::string_view name, T defaultValue = {})
    {
        if (std::optional<std::string> text = FindXmlText(xml, name))
            TypeOf<T>().fromText(*text, &defaultValue);
        return defaultValue;
    }
    template <class T>
    static void Write(pugi::xml_node xml, std::string_view name, const T& value)
    {
        std::string text;
        TypeOf<T>().toText(&value, text);
        WriteXmlText(xml, name, text);
    }
    static void Write(pugi::xml_node xml, std::string_view name, const char* value) { WriteXmlText(xml, name, value); }

    // clang-format off
#define READERS(X) \
    X(ReadSByte, int8_t) X(ReadByte, uint8_t) X(ReadInt16, int16_t) X(ReadUInt16, uint16_t) X(ReadInt32, int32_t) \
    X(ReadUInt32, uint32_t) X(ReadInt64, int64_t) X(ReadUInt64, uint64_t) X(ReadSingle, float) \
    X(ReadDouble, double) X(ReadBoolean, bool)
// clang-format on
#define X(Reader, T)                                                                                                   \
    static T Reader(const pugi::xml_node& xml, std::string_view name, T defaultValue)                                  \
    {                                                                                                                  \
        return Read<T>(xml, name, defaultValue);                                                                       \
    }
    READERS(X)
#undef X
    // One character that is no digit.
    static char ReadChar(const pugi::xml_node& xml, std::string_view name, char defaultValue)
    {
        char read = Read<char>(xml, name, defaultValue);
        return read >= '0' && read <= '9' ? defaultValue : read;
    }
};

class XmlUtil {
public:
    static std::string ReadString(const pugi::xml_node& xml, std::string_view name, std::string_view = {})
    {
        return FindXmlText(xml, name).value_or("");
    }
    template <class T>
    static T Read(const pugi::xml_node& xml, std::string_view name)
    {
        T value{};
        std::optional<std::string> text = FindXmlText(xml, name);
        bool mayMiss = !std::is_same_v<T, bool> && !std::is_same_v<T, char>;
        if ((!text || text->empty()) && mayMiss)
            return value;
        if (!TypeOf<T>().fromText(text.value_or(""), &value))
            throw std::runtime_error("text " + text.value_or("") + " can not change to " + TypeOf<T>().name);
        return value;
    }
    template <class T>
    static T Read(const pugi::xml_node& xml, std::string_view name, T defaultValue)
    {
        try {
            return Read<T>(xml, name);
        } catch (const std::runtime_error&) {
            return defaultValue;
        }
    }
    template <class T>
    static void Write(pugi::xml_node xml, std::string_view name, const T& value)
    {
        XmlUtility::Write(xml, name, value);
    }

#define X(Reader, T)                                                                                                   \
    static T Reader(const pugi::xml_node& xml, std::string_view name) { return Read<T>(xml, name); }                   \
    static T Reader(const pugi::xml_node& xml, std::string_view name, T defaultValue)                                  \
    {                                                                                                                  \
        return Read<T>(xml, name, defaultValue);                                                                       \
    }
    READERS(X)
    X(ReadChar, char)
#undef X
#undef READERS
};

// One document and its file.
class XmlFile {
public:
    // A new document, saved to that path later in GB2312.
    void OpenForWrite(const std::string& path, const std::string& root = {});
    // A missing file leaves an empty document. False for a damaged one.
    bool Read(const std::string& path);
    bool Read(std::string_view bytes, common::Encoding encoding);
    bool ReadXml(std::string_view text);
    void Release();
    bool Save() const;

    pugi::xml_document& Doc() { return m_Doc; }
    pugi::xml_node Element() const { return m_Doc.document_element(); }

    // By path from the root element; an empty node when nothing is there.
    pugi::xml_node GetNode(const char* xPath) const;
    std::vector<pugi::xml_node> GetNodes(const char* xPath) const;
    std::optional<std::string> GetValue(const char* xPath) const;
    std::vector<std::string> GetValues(const char* xPath) const;
    std::optional<std::string> GetAttributeValue(const char* xPath, const char* attributeName) const;
    std::vector<std::optional<std::string>> GetAttributeValues(const char* xPath, const char* attributeName) const;
    // Copies the node under the root element.
    void AppendNode(const pugi::xml_node& node);
    // Removes the first node that the path from the document finds. It must stand right under the root element.
    bool RemoveNode(const char* xPath);

private:
    std::string m_Path;
    pugi::xml_document m_Doc;
};
