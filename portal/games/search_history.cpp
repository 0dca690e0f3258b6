/*
 * Holds the searched words in memory and in the preferences; remember() and forget() both go
 * through keep(), which writes the two together.
 */
#include "portal/games/search_history.h"

#include "portal/app/core/app_context.h"
#include "portal/app/views/dialogs.h"

namespace portal {

SearchHistory::SearchHistory(const char* key) : m_key(key), m_words(app().prefs.getStringList(key)) {}

void SearchHistory::keep(const QStringList& words)
{
    m_words = words;
    app().prefs.setStringList(m_key, words);
}

void SearchHistory::remember(const QString& word)
{
    constexpr int most = 20;
    QStringList words = m_words;
    // Removed before it is put in front, so a repeated word moves up instead of standing twice.
    words.removeAll(word);
    words.prepend(word);
    keep(words.mid(0, most));
}

Task<bool> SearchHistory::forget()
{
    const bool agreed = co_await confirm("确认删除全部历史记录?", "取消", "确定");
    if (agreed)
        keep({});
    co_return agreed;
}

} // namespace portal
