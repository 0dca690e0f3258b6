#include "game/util/values/record.h"

#include "game/util/values/xml_text.h"

#include <pugixml.hpp>

#include <fmt/format.h>

#include <bitset>
#include <cstring>

namespace {

constexpr size_t kMostFields = 512;

std::string TextOf(const RecordField& field, const void* record)
{
    std::string text;
    field.type->toText(field.In(record), text);
    return text;
}

std::string Unreadable(const RecordField& field, std::string_view text)
{
    return fmt::format("{}: text {} can not change to {}", field.name, text, field.type->name);
}

} // namespace

void RecordType::Finish()
{
    if (m_fields.size() > kMostFields)
        std::abort();
    m_onlyAttributes = std::all_of(m_fields.begin(), m_fields.end(), [](const RecordField& field) {
        return !field.child && !field.name.empty() && !field.rule.missing && !field.rule.strict && !field.IsNested();
    });
}

const RecordField* RecordType::Find(std::string_view name) const
{
    size_t index = IndexOf(name, 0);
    return index < m_fields.size() ? &m_fields[index] : nullptr;
}

// Files keep the order of the table, so the guess is nearly always right.
size_t RecordType::IndexOf(std::string_view name, size_t guess) const
{
    for (size_t i = guess; i < m_fields.size(); ++i)
        if (m_fields[i].name == name)
            return i;
    for (size_t i = 0; i < guess && i < m_fields.size(); ++i)
        if (m_fields[i].name == name)
            return i;
    return m_fields.size();
}

namespace {

// Where a field's row stands: its group and its name there.
std::pair<std::string, const char*> PlaceOf(const RecordField& field)
{
    const size_t slash = field.name.find('/');
    return slash == field.name.npos ? std::pair(std::string(), field.name.c_str())
                                    : std::pair(field.name.substr(0, slash), field.name.c_str() + slash + 1);
}

} // namespace

void RecordType::FromDataRows(void* record, const pugi::xml_node& element) const
{
    for (const RecordField& field : m_fields) {
        const auto [groupName, name] = PlaceOf(field);
        const pugi::xml_node group =
            groupName.empty() ? element : element.find_child_by_attribute("group", "name", groupName.c_str());
        const pugi::xml_node row = *name ? group.find_child_by_attribute("data", "name", name) : group.child("data");
        void* value = field.In(record);
        if (!row)
            continue;
        if (!field.type->list) {
            field.type->fromText(row.attribute("value").value(), value);
            continue;
        }
        const ListAccess& list = *field.type->list;
        list.clear(value);
        size_t next = 0;
        for (const pugi::xml_node item : row.children("vec")) {
            void* place = list.append               ? list.append(value)
                          : next < list.size(value) ? const_cast<void*>(list.at(value, next))
                                                    : nullptr;
            if (!place)
                break;
            list.item().fromText(item.attribute("value").value(), place);
            ++next;
        }
    }
}

void RecordType::ToDataRows(const void* record, pugi::xml_node element) const
{
    const auto write = [](const ValueType& type, const void* value, pugi::xml_node row) {
        std::string text;
        type.toText(value, text);
        row.append_attribute("value") = text.c_str();
    };
    for (const RecordField& field : m_fields) {
        const auto [groupName, name] = PlaceOf(field);
        pugi::xml_node group = element;
        if (!groupName.empty()) {
            group = element.find_child_by_attribute("group", "name", groupName.c_str());
            if (!group) {
                group = element.append_child("group");
                group.append_attribute("name") = groupName.c_str();
            }
        }
        pugi::xml_node row = group.append_child("data");
        if (*name)
            row.append_attribute("name") = name;
        const void* value = field.In(record);
        if (!field.type->list) {
            write(*field.type, value, row);
            continue;
        }
        const ListAccess& list = *field.type->list;
        for (size_t i = 0; i < list.size(value); ++i)
            write(list.item(), list.at(value, i), row.append_child("vec"));
    }
}

std::string RecordType::FromXml(void* record, const pugi::xml_node& element) const
{
    if (m_inDataRows) {
        FromDataRows(record, element);
        return {};
    }
    std::bitset<kMostFields> read;
    std::string error;
    size_t next = 0;
    for (pugi::xml_attribute attribute = element.first_attribute(); attribute; attribute = attribute.next_attribute()) {
        const char* name = attribute.name();
        const bool isNext = next < m_fields.size() && std::strcmp(name, m_fields[next].name.c_str()) == 0;
        const size_t index = isNext ? next : IndexOf(name, next);
        if (index == m_fields.size() || m_fields[index].child || m_fields[index].IsNested())
            continue;
        next = index + 1;
        const RecordField& field = m_fields[index];
        std::string_view text = attribute.value();
        read[index] = field.type->fromText(text, field.In(record));
        if (!read[index] && field.rule.strict && !text.empty())
            return Unreadable(field, text);
    }
    for (size_t i = 0; !m_onlyAttributes && i < m_fields.size() && error.empty(); ++i)
        if (!read[i])
            error = ReadOther(m_fields[i], record, element);
    return error;
}

// What isn't an attribute, or isn't there.
std::string RecordType::ReadOther(const RecordField& field, void* record, const pugi::xml_node& element) const
{
    void* value = field.In(record);
    if (field.type->record) {
        pugi::xml_node own = element.child(field.name.c_str());
        return own ? field.type->record().FromXml(value, own) : std::string{};
    }
    if (field.IsNested()) {
        const ListAccess& list = *field.type->list;
        const ValueType& item = list.item();
        list.clear(value);
        for (pugi::xml_node own : element.children(field.name.c_str())) {
            if (list.appendKind) {
                const char* kind = own.attribute("type").value();
                if (!*kind)
                    continue; // it is nothing
                const auto [type, item] = list.appendKind(value, kind);
                const std::string error =
                    type ? type->FromXml(item, own) : fmt::format("nobody knows the type {}", kind);
                if (!error.empty())
                    return error;
                continue;
            }
            void* added = list.append(value);
            std::string error;
            if (item.record)
                error = item.record().FromXml(added, own);
            else if (std::string text = InnerText(own); !item.fromText(text, added) && field.rule.strict)
                error = Unreadable(field, text);
            if (!error.empty())
                return error;
        }
        return {};
    }
    std::optional<std::string> text;
    if (field.name.empty())
        text = InnerText(element);
    else if (pugi::xml_node own = field.child ? element.first_element_by_path(field.name.c_str()) : pugi::xml_node{})
        text = InnerText(own);
    if (text && field.type->fromText(*text, value))
        return {};
    if (field.rule.missing)
        field.type->fromText(field.rule.missing, value);
    else if (field.rule.strict && ((text && !text->empty()) || field.type == &TypeOf<bool>()))
        return Unreadable(field, text.value_or(""));
    return {};
}

void RecordType::ToXml(const void* record, pugi::xml_node element) const
{
    if (m_inDataRows)
        return ToDataRows(record, element);
    for (const RecordField& field : m_fields) {
        const void* value = field.In(record);
        const char* name = field.name.c_str();
        if (field.type->record) {
            field.type->record().ToXml(value, element.append_child(name));
        } else if (field.IsNested()) {
            const ListAccess& list = *field.type->list;
            const ValueType& item = list.item();
            for (size_t i = 0; i < list.size(value); ++i) {
                pugi::xml_node own = element.append_child(name);
                if (list.kindOf) {
                    const RecordType& type = list.kindOf(list.at(value, i));
                    own.append_attribute("type") = type.Name().c_str();
                    type.ToXml(list.at(value, i), own);
                } else if (item.record) {
                    item.record().ToXml(list.at(value, i), own);
                } else {
                    std::string text;
                    item.toText(list.at(value, i), text);
                    own.text() = text.c_str();
                }
            }
        } else if (field.child) {
            element.append_child(name).text() = TextOf(field, record).c_str();
        } else if (field.name.empty()) {
            element.text() = TextOf(field, record).c_str();
        } else {
            element.append_attribute(name) = TextOf(field, record).c_str();
        }
    }
}

std::string RecordType::ToString(const void* record) const
{
    std::string text;
    for (const RecordField& field : m_fields)
        value_text::AppendItem(text, TextOf(field, record), &field == m_fields.data());
    return text;
}

std::string RecordType::FromString(void* record, std::string_view text) const
{
    std::vector<std::string> items = value_text::SplitAll(text);
    for (size_t i = 0; i < m_fields.size() && i < items.size(); ++i)
        if (!m_fields[i].type->fromText(items[i], m_fields[i].In(record)))
            return Unreadable(m_fields[i], items[i]);
    return {};
}

void RecordType::FromBinary(void* record, BinaryReader& reader) const
{
    for (const RecordField& field : m_fields)
        field.type->fromBinary(reader, field.In(record));
}

void RecordType::ToBinary(const void* record, BinaryWriter& writer) const
{
    for (const RecordField& field : m_fields)
        field.type->toBinary(field.In(record), writer);
}

std::vector<const RecordField*> RecordType::Columns(const std::vector<std::string>& names) const
{
    std::vector<const RecordField*> columns;
    const bool isBare = m_fields.size() == 1 && m_fields[0].name.empty(); // its column may have any name
    for (const std::string& name : names)
        columns.push_back(isBare ? &m_fields[0] : Find(name));
    return columns;
}

void RecordType::FromCells(void* record, BinaryReader& reader, std::span<const RecordField* const> columns) const
{
    for (const RecordField* field : columns) {
        std::string_view cell = reader.Text();
        if (field)
            field->type->fromText(cell, field->In(record));
    }
    if (!m_onlyAttributes)
        for (const RecordField& field : m_fields)
            if (field.IsNested() && std::find(columns.begin(), columns.end(), &field) == columns.end())
                field.type->fromBinary(reader, field.In(record));
}

void RecordType::ToCells(const void* record, BinaryWriter& writer, std::span<const RecordField* const> columns) const
{
    for (const RecordField* field : columns)
        writer.Text(field ? TextOf(*field, record) : std::string{});
    for (const RecordField& field : m_fields)
        if (field.IsNested() && std::find(columns.begin(), columns.end(), &field) == columns.end())
            field.type->toBinary(field.In(record), writer);
}
