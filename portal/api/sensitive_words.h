// Server names that the backend wants hidden: in the lists of played games, and on the pages of agents.
#pragma once

#include <QHash>
#include <QRegularExpression>
#include <QStringList>

namespace portal {

class SensitiveWords {
public:
    SensitiveWords() = default;
    // Each word is a pattern. One that is none counts as plain text.
    explicit SensitiveWords(const QStringList& words);

    bool isEmpty() const { return m_patterns.isEmpty(); }

    // The name, or one asterisk for each of its characters when a word occurs in it.
    QString masked(const QString& name) const;

    // The same in the long lists of agents, where upper and lower case are one.
    bool hides(const QString& name) const;
    QString stars(const QString& name) const;

private:
    QList<QRegularExpression> m_patterns, m_anyCase;
    mutable QHash<QString, bool> m_hidden; // what hides() said
};

} // namespace portal
