#include "sample/server/kept_records.h"

#include "common/file.h"
#include "game/protocol/registry.h"

#include <fmt/format.h>

#include <stdexcept>

namespace sample {

// A line: the owner, a tab, and the record as Dump writes it.
KeptRecords::KeptRecords(std::string file) : m_file(std::move(file))
{
    const std::string text = m_file.empty() ? "" : common::ReadFile(m_file).value_or("");
    std::string_view rest = text;
    for (int number = 1; !rest.empty(); ++number) {
        const size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view line = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        const size_t tab = std::min(line.find('\t'), line.size());
        std::string fault = "the owner is missing";
        protocol::AnyMessage record;
        if (tab < line.size())
            record = protocol::ParseMessage(line.substr(tab + 1), &fault);
        if (!record)
            throw std::runtime_error(fmt::format("{}, line {}: {}", m_file, number, fault));
        const std::pair key(record.GetLayout().name, std::string(line.substr(0, tab)));
        m_entries[key] = {std::move(record), std::string(line.substr(tab + 1)), false};
    }
}

KeptRecords::~KeptRecords()
{
    Save();
}

void* KeptRecords::Find(const protocol::Layout& layout, std::string_view owner)
{
    Entry& entry = m_entries[{layout.name, std::string(owner)}];
    if (!entry.record)
        entry.record = protocol::AnyMessage(layout);
    entry.isTouched = true;
    return entry.record.Get();
}

void KeptRecords::Save()
{
    bool isChanged = false;
    for (auto& [key, entry] : m_entries) {
        if (!std::exchange(entry.isTouched, false))
            continue;
        protocol::SetCounts(entry.record.GetLayout(), entry.record.Get());
        std::string now = protocol::Dump(entry.record.GetLayout(), entry.record.Get(), protocol::Secrets::Show);
        if (now == entry.saved)
            continue;
        entry.saved = std::move(now);
        isChanged = true;
    }
    if (!isChanged || m_file.empty())
        return;
    std::string text;
    for (const auto& [key, entry] : m_entries)
        text += fmt::format("{}\t{}\n", key.second, entry.saved);
    if (!common::ReplaceFile(m_file, text, 0600))
        fmt::print("{} can't be written\n", m_file);
}

} // namespace sample
