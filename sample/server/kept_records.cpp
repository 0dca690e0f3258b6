#include "sample/server/kept_records.h"

#include "game/protocol/registry.h"

#include <fmt/format.h>

#include <stdexcept>
#include <tuple>
#include <vector>

namespace sample {

KeptRecords::KeptRecords(const std::string& file) : m_file(file), m_world(std::make_shared<WorldStore>(file))
{
    // Nobody waits for the disk. A killed server loses nothing by it, and a machine that loses its power a few seconds.
    m_file.Run("PRAGMA synchronous = NORMAL");
    m_file.Run("CREATE TABLE IF NOT EXISTS kept (type TEXT, owner TEXT, record TEXT, PRIMARY KEY (type, owner))");
    m_file.Run("SELECT owner, record FROM kept", {}, [&](const Database::Row& row) {
        std::string fault, text = row[1];
        protocol::AnyMessage record = protocol::ParseMessage(text, &fault);
        if (!record)
            throw std::runtime_error(
                fmt::format("{}, a record of {}: {}. Another version kept it, or a hand has changed "
                            "it: mend it, or move the file away and the world begins anew.",
                            file, row[0], fault));
        const std::pair key(record.GetLayout().name, row[0]);
        m_entries[key] = {std::move(record), std::move(text), false};
    });
}

KeptRecords::~KeptRecords()
{
    try {
        Save();
    } catch (const std::exception&) { // whoever saved last has said so; what stood in the file stands there
    }
}

void* KeptRecords::Find(const protocol::Layout& layout, std::string_view owner)
{
    Entry& entry = m_entries[{layout.name, std::string(owner)}];
    if (!entry.record)
        entry.record = protocol::AnyMessage(layout);
    entry.isTouched = true;
    return entry.record.Get();
}

// Either all that has changed or nothing of it: a thing that goes from one to another is neither lost nor doubled.
void KeptRecords::Save()
{
    std::vector<std::tuple<const Key*, Entry*, std::string>> changed;
    for (auto& [key, entry] : m_entries) {
        if (!entry.isTouched)
            continue;
        protocol::SetCounts(entry.record.GetLayout(), entry.record.Get());
        std::string now = protocol::Dump(entry.record.GetLayout(), entry.record.Get(), protocol::Secrets::Show);
        if (now == entry.saved)
            entry.isTouched = false;
        else
            changed.emplace_back(&key, &entry, std::move(now));
    }
    if (changed.empty())
        return;
    m_file.Together([&] {
        for (const auto& [key, entry, now] : changed)
            m_file.Run("INSERT OR REPLACE INTO kept VALUES (?, ?, ?)", {key->first, key->second, now});
    });
    for (auto& [key, entry, now] : changed) {
        entry->saved = std::move(now);
        entry->isTouched = false;
    }
}

} // namespace sample
