// What the user has searched for, the newest first. It outlasts the app.
#pragma once

#include "portal/app/core/task.h"

#include <QStringList>

namespace portal {

class SearchHistory {
public:
    // The preference that keeps it.
    explicit SearchHistory(const char* key);

    const QStringList& words() const { return m_words; }
    void remember(const QString& word);
    // Asks the user first; false when the words stay.
    Task<bool> forget();

private:
    void keep(const QStringList& words);

    const char* m_key;
    QStringList m_words;
};

} // namespace portal
