/*
 * Compiles each word into two patterns, one that minds case and one that doesn't, and turns a name
 * that a pattern hits into asterisks. Verdicts of the second kind are remembered for each name.
 */
#include "portal/api/sensitive_words.h"

#include <algorithm>

namespace portal {
namespace {

bool hasMatch(const QList<QRegularExpression>& patterns, const QString& name)
{
    return std::any_of(patterns.begin(), patterns.end(),
                       [&](const QRegularExpression& pattern) { return pattern.match(name).hasMatch(); });
}

QString asterisks(const QString& name)
{
    // An empty name can match too, with a pattern such as x*, and then still shows one asterisk.
    return QString(std::max<qsizetype>(name.size(), 1), '*');
}

} // namespace

SensitiveWords::SensitiveWords(const QStringList& words)
{
    for (const QString& word : words) {
        QRegularExpression pattern(word);
        // The word "a(" is no valid pattern; escaped, it is looked for literally.
        if (!pattern.isValid())
            pattern.setPattern(QRegularExpression::escape(word));
        pattern.optimize();
        m_patterns += pattern;
        // The copy already in m_patterns keeps its own options, so it still minds case.
        pattern.setPatternOptions(QRegularExpression::CaseInsensitiveOption);
        m_anyCase += pattern;
    }
}

QString SensitiveWords::masked(const QString& name) const
{
    return hasMatch(m_patterns, name) ? asterisks(name) : name;
}

bool SensitiveWords::hides(const QString& name) const
{
    const auto known = m_hidden.constFind(name);
    return known != m_hidden.constEnd() ? *known : m_hidden[name] = hasMatch(m_anyCase, name);
}

QString SensitiveWords::stars(const QString& name) const
{
    return hides(name) ? asterisks(name) : name;
}

} // namespace portal
