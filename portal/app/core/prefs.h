// The small values that outlive the app. Reads are from memory and never fail; a write is on disk when it returns.
#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>

#include <map>
#include <variant>

namespace portal {

class Prefs {
public:
    // Keeps its files in `folder`, which only the user can open. A damaged file is set aside and the store starts
    // empty.
    explicit Prefs(const QString& folder);

    QString getString(const QString& key) const { return get<QString>(key, {}); }
    qint64 getInt(const QString& key) const { return get<qint64>(key, 0); }
    bool getBool(const QString& key, bool otherwise = false) const { return get<bool>(key, otherwise); }
    QStringList getStringList(const QString& key) const { return get<QStringList>(key, {}); }
    bool containsKey(const QString& key) const { return m_values.contains(key); }

    void setString(const QString& key, const QString& value) { set(key, value); }
    void setInt(const QString& key, qint64 value) { set(key, value); }
    void setBool(const QString& key, bool value) { set(key, value); }
    void setStringList(const QString& key, const QStringList& value) { set(key, value); }
    void remove(const QString& key);

private:
    using Value = std::variant<QString, qint64, bool, QStringList>;
    template <class T>
    T get(const QString& key, T otherwise) const;
    void set(const QString& key, Value value);
    void load();
    void save() const;

    QString m_folder;
    QByteArray m_seal; // made once for each installation; closes the values that open a session
    std::map<QString, Value> m_values;
};

} // namespace portal
