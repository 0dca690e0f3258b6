// What differs between deployments and must not stand in the code: keys, addresses, publisher texts. One JSON file of
// names and texts.
#pragma once

#include <QHash>
#include <QString>

namespace portal {

class Deployment {
public:
    // A missing or damaged file gives empty settings and a log line that names it.
    static Deployment read(const QString& file);

    // A missing setting is "" and is logged once.
    QString text(const QString& name) const;
    void set(const QString& name, const QString& value) { m_values[name] = value; }

private:
    QString m_file;
    QHash<QString, QString> m_values;
};

} // namespace portal
