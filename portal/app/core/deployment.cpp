/*
 * Reads a JSON file into a flat map of texts and answers lookups by name. A missing file or name
 * gives empty texts and a log line, not an error.
 */
#include "portal/app/core/deployment.h"

#include "common/file.h"
#include "common/json.h"

#include <QDebug>
#include <QSet>

namespace portal {

Deployment Deployment::read(const QString& file)
{
    Deployment settings;
    settings.m_file = file;
    const auto bytes = common::ReadFile(file.toStdString());
    // Bad JSON throws nothing, and comments in the file are allowed.
    const auto json = nlohmann::json::parse(bytes.value_or(""), nullptr, false, true);
    if (!json.is_object()) {
        qInfo("deployment settings: %s is missing or no JSON object", qUtf8Printable(file));
        return settings;
    }
    // Values that aren't texts keep their JSON form, so true becomes "true".
    for (const auto& [name, value] : json.items())
        settings.m_values[QString::fromStdString(name)] =
            QString::fromStdString(value.is_string() ? value.get<std::string>() : value.dump());
    return settings;
}

QString Deployment::text(const QString& name) const
{
    const auto found = m_values.find(name);
    if (found != m_values.end())
        return *found;
    // Shared by all instances: a missing name is logged once per process, however often it is
    // asked for.
    static QSet<QString> told;
    if (!told.contains(name))
        qInfo("deployment settings: %s has no \"%s\"", qUtf8Printable(m_file), qUtf8Printable(name));
    told.insert(name);
    return {};
}

} // namespace portal
