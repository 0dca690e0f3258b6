#include "portal/api/sensitive_words.h"

#include <algorithm>

namespace portal {

SensitiveWords::SensitiveWords(const QStringList& words)
{
    for (const QString& word : words) {
        QRegularExpression pattern(word);
        if (!pattern.isValid())
            pattern.setPattern(QRegularExpression::escape(word));
        pattern.optimize();
        m_patterns += pattern;
    }
}

QString SensitiveWords::masked(const QString& name) const
{
    const bool hidden = std::any_of(m_patterns.begin(), m_patterns.end(),
                                    [&](const QRegularExpression& pattern) { return pattern.match(name).hasMatch(); });
    return hidden ? QString(std::max<qsizetype>(name.size(), 1), '*') : name;
}

} // namespace portal
