#include "portal/app/core/prefs.h"

#include "common/file.h"
#include "common/json.h"

#include <QDebug>
#include <QDir>
#include <QFile>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>

namespace portal {

namespace {

constexpr int sealSize = 32;
constexpr int nonceSize = 12;
constexpr int tagSize = 16;
constexpr std::array sealedKeys{"RJ_LOGIN_COOKIE", "RJ_LOGIN_ENTITY", "RJ_LOGIN_HISTORY"};

bool isSealed(const QString& key)
{
    return std::ranges::any_of(sealedKeys, [&](const char* sealed) { return key == QLatin1String(sealed); });
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char* raw(const QByteArray& bytes)
{
    return reinterpret_cast<const unsigned char*>(bytes.constData());
}

// AES-256-GCM. The key's name is authenticated too, so a value can't be moved to another key. Gives nonce, tag, cipher.
QByteArray close(const QByteArray& seal, const QString& name, const QByteArray& plain)
{
    QByteArray closed(nonceSize + tagSize + plain.size(), '\0');
    auto* out = reinterpret_cast<unsigned char*>(closed.data());
    const QByteArray label = name.toUtf8();
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    if (RAND_bytes(out, nonceSize) != 1 ||
        EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, raw(seal), out) != 1 ||
        EVP_EncryptUpdate(cipher.get(), nullptr, &size, raw(label), int(label.size())) != 1 ||
        EVP_EncryptUpdate(cipher.get(), out + nonceSize + tagSize, &size, raw(plain), int(plain.size())) != 1 ||
        EVP_EncryptFinal_ex(cipher.get(), out + closed.size(), &size) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, out + nonceSize) != 1)
        return {};
    return closed;
}

std::optional<QString> open(const QByteArray& seal, const QString& name, const QByteArray& closed)
{
    if (closed.size() < nonceSize + tagSize)
        return std::nullopt;
    QByteArray plain(closed.size() - nonceSize - tagSize, '\0');
    auto* out = reinterpret_cast<unsigned char*>(plain.data());
    QByteArray tag = closed.mid(nonceSize, tagSize);
    const QByteArray label = name.toUtf8();
    const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    if (EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, raw(seal), raw(closed)) != 1 ||
        EVP_DecryptUpdate(cipher.get(), nullptr, &size, raw(label), int(label.size())) != 1 ||
        EVP_DecryptUpdate(cipher.get(), out, &size, raw(closed) + nonceSize + tagSize, int(plain.size())) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) != 1 ||
        EVP_DecryptFinal_ex(cipher.get(), out + plain.size(), &size) != 1)
        return std::nullopt;
    return QString::fromUtf8(plain);
}

QByteArray installationSeal(const QString& file)
{
    if (const auto kept = common::ReadFile(file.toStdString()); kept && kept->size() == sealSize)
        return QByteArray::fromStdString(*kept);
    QByteArray seal(sealSize, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(seal.data()), sealSize) != 1)
        throw std::runtime_error("preferences: the system gives no random bytes");
    if (!common::ReplaceFile(file.toStdString(), seal.toStdString(), 0600))
        qInfo("preferences: can't write %s; the login will be forgotten", qUtf8Printable(file));
    return seal;
}

} // namespace

Prefs::Prefs(const QString& folder) : m_folder(folder)
{
    QDir().mkpath(folder);
    QFile::setPermissions(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    m_seal = installationSeal(folder + "/seal");
    load();
}

void Prefs::load()
{
    const QString file = m_folder + "/preferences.json";
    const auto bytes = common::ReadFile(file.toStdString());
    if (!bytes)
        return;
    const Json kept = Json::parse(*bytes, nullptr, false);
    if (!kept.is_object()) {
        QFile::remove(file + ".damaged");
        QFile::rename(file, file + ".damaged");
        qInfo("preferences: %s is damaged; kept as .damaged, starting with defaults", qUtf8Printable(file));
        return;
    }
    bool plainSecret = false;
    for (const auto& [name, value] : kept.items()) {
        const QString key = QString::fromStdString(name);
        if (value.is_string()) {
            m_values[key] = QString::fromStdString(value.get<std::string>());
            plainSecret |= isSealed(key);
        } else if (value.is_boolean()) {
            m_values[key] = value.get<bool>();
        } else if (value.is_number_integer()) {
            m_values[key] = value.get<qint64>();
        } else if (value.is_array()) {
            QStringList list;
            for (const Json& entry : value)
                if (entry.is_string())
                    list += QString::fromStdString(entry.get<std::string>());
            m_values[key] = list;
        } else if (value.is_object() && value.contains("sealed") && value["sealed"].is_string()) {
            const QByteArray closed = QByteArray::fromBase64(QByteArray::fromStdString(value["sealed"]));
            if (const auto text = open(m_seal, key, closed))
                m_values[key] = *text;
            else
                qInfo("preferences: %s can't be opened with this installation's seal; forgotten", name.c_str());
        }
    }
    if (plainSecret)
        save();
}

void Prefs::save() const
{
    Json kept = Json::object();
    for (const auto& [key, value] : m_values) {
        Json& to = kept[key.toStdString()];
        if (const auto* text = std::get_if<QString>(&value)) {
            if (isSealed(key))
                to["sealed"] = close(m_seal, key, text->toUtf8()).toBase64().toStdString();
            else
                to = text->toStdString();
        } else if (const auto* list = std::get_if<QStringList>(&value)) {
            to = Json::array();
            for (const QString& entry : *list)
                to.push_back(entry.toStdString());
        } else if (const auto* flag = std::get_if<bool>(&value)) {
            to = *flag;
        } else {
            to = std::get<qint64>(value);
        }
    }
    const std::string file = m_folder.toStdString() + "/preferences.json";
    if (!common::ReplaceFile(file, kept.dump(1, ' ', false, Json::error_handler_t::replace), 0600))
        qInfo("preferences: can't write %s", file.c_str());
}

template <class T>
T Prefs::get(const QString& key, T otherwise) const
{
    const auto found = m_values.find(key);
    if (found == m_values.end())
        return otherwise;
    if (const T* value = std::get_if<T>(&found->second))
        return *value;
    qInfo("preferences: %s holds another type than was asked for", qUtf8Printable(key));
    return otherwise;
}

template QString Prefs::get(const QString&, QString) const;
template qint64 Prefs::get(const QString&, qint64) const;
template bool Prefs::get(const QString&, bool) const;
template QStringList Prefs::get(const QString&, QStringList) const;

void Prefs::set(const QString& key, Value value)
{
    m_values[key] = std::move(value);
    save();
}

void Prefs::remove(const QString& key)
{
    if (m_values.erase(key))
        save();
}

} // namespace portal
