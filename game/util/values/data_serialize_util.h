// Single values in the forms that records carry them in (value_type.h), for whoever reads them one by one. Reading a
// text throws std::runtime_error when it is no such value, unless a default is given.
#pragma once

#include "common/base64.h"
#include "common/file.h"
#include "game/base/debug.h"
#include "game/util/values/record.h"
#include "game/util/values/value_type.h"

#include <stdexcept>

class DataSerializeUtil {
public:
    static std::vector<std::string> Split(std::string_view text) { return value_text::Split(text); }
    static std::string TrimItem(std::string_view text) { return value_text::TrimItem(text); }

    template <class T>
    static std::string ToString(const T& value)
    {
        std::string text;
        TypeOf<T>().toText(&value, text);
        return text;
    }
    // An empty text is a zero value.
    template <class T>
    static T FromString(std::string_view text)
    {
        T value{};
        if (!text.empty() && !TypeOf<T>().fromText(text, &value))
            throw std::runtime_error("text " + std::string(text) + " can not change to " + TypeOf<T>().name);
        return value;
    }
    template <class T>
    static T FromString(std::string_view text, T defaultValue)
    {
        if (text.empty())
            return T{};
        TypeOf<T>().fromText(text, &defaultValue);
        return defaultValue;
    }

    static bool BoolParse(std::string_view text)
    {
        bool value = false;
        if (!TryBoolParse(text, value))
            throw std::runtime_error("text " + std::string(text) + " can not change to bool");
        return value;
    }
    static bool TryBoolParse(std::string_view text, bool& value)
    {
        value = false;
        return TypeOf<bool>().fromText(text, &value);
    }

    // The value's components as attributes of the element.
    template <class T>
    static void ToXml(const T& value, pugi::xml_node& element)
    {
        TypeOf<T>().toXml(&value, element);
    }
    template <class T>
    static T FromXml(const pugi::xml_node& element)
    {
        T value{};
        TypeOf<T>().fromXml(element, &value);
        return value;
    }

    template <class T>
    static void ToBinary(const T& value, BinaryWriter& writer)
    {
        TypeOf<T>().toBinary(&value, writer);
    }
    // Zero, with an error in the log, when the bytes end early.
    template <class T>
    static T FromBinary(BinaryReader& reader)
    {
        T value{};
        TypeOf<T>().fromBinary(reader, &value);
        if (reader.Failed())
            CDebug::LogError("{} : the data ends early", TypeOf<T>().name);
        return value;
    }

    // Values one after another in a list of texts: "true" and the value's text, or "false" for none.
    template <class T>
    static void ToStringData(const std::optional<T>& value, std::vector<std::string>& texts)
    {
        texts.push_back(value ? "true" : "false");
        if (value)
            texts.push_back(ToString(*value));
    }
    template <class T>
    static T FromStringData(const std::vector<std::string>& texts, size_t& index)
    {
        T value{};
        bool given = true;
        if (index < texts.size() && TypeOf<bool>().fromText(texts[index], &given) && !given) {
            ++index;
            return value;
        }
        if (index + 1 >= texts.size() || !TypeOf<T>().fromText(texts[index + 1], &value))
            CDebug::LogError("{} : unreadable at text {}", TypeOf<T>().name, index + 1);
        index = std::min(index + 2, texts.size());
        return value;
    }
};

// Whole records as bytes: their fields in binary form.
class SerializeUtility {
public:
    static std::string BytesToString(std::string_view bytes) { return common::EncodeBase64(bytes); }
    template <class Record>
    static std::string SerializeObjectToBytes(const Record& record)
    {
        BinaryWriter writer;
        Record::Layout().ToBinary(&record, writer);
        return std::move(writer.bytes);
    }
    template <class Record>
    static std::string SerializeToString(const Record& record)
    {
        return BytesToString(SerializeObjectToBytes(record));
    }
    // False when the file couldn't be written.
    template <class Record>
    static bool SerializeToFile(const std::string& fileName, const Record& record)
    {
        return !fileName.empty() && common::ReplaceFile(fileName, SerializeObjectToBytes(record));
    }
    template <class Record>
    static bool SerializeToStringFile(const std::string& fileName, const Record& record)
    {
        return !fileName.empty() && common::ReplaceFile(fileName, SerializeToString(record));
    }
};
