// The three lists of servers that the game hall shows: open today, soon, and opened before.
#pragma once

#include "portal/api/endpoints/hall.h"

namespace portal {

enum class OpenArea { Today, Future, History };

// What a load brought. After a failure `rows` are those known from before.
struct OpenAreaPage {
    List<GameInfo> rows;
    size_t received = 0;      // in the reply; a full page has 30
    std::exception_ptr error; // already reported

    explicit operator bool() const { return !error; }
};

class OpenAreaCache {
public:
    OpenAreaCache();
    ~OpenAreaCache();

    static constexpr int fullPage = 30;

    // With the cache on the reply becomes the list that everyone sees and is stored for later starts; an empty reply
    // brings back the stored list. With the cache off the page is only handed back.
    Task<OpenAreaPage> load(OpenArea area, bool useCache, int pageStart = 1);

    const List<GameInfo>& rows(OpenArea area) const { return m_rows[size_t(area)]; }

    // Servers that open at the same time come together, in an order that changes from load to load.
    static void appendGrouped(const List<GameInfo>& rows, List<GameInfo>& to);

private:
    List<GameInfo> m_rows[3];
};

// The app's one.
OpenAreaCache& openAreaCache();

} // namespace portal
