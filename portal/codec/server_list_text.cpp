#include "portal/codec/server_list_text.h"

#include "portal/app/core/app_context.h"
#include "portal/codec/gbk.h"

#include "common/base64.h"
#include "common/encoding.h"
#include "common/rc4.h"

namespace portal {
namespace {

std::string key(const char* name)
{
    const std::string text = app().settings.text(name).toStdString();
    if (text.empty())
        throw Failure(QString("the deployment settings have no %1").arg(name));
    return text;
}

std::optional<std::string> asUtf8(const std::string& bytes)
{
    return common::IsUtf8(bytes) ? std::optional(bytes) : std::nullopt;
}

std::optional<std::string> asGbk(const std::string& bytes)
{
    try {
        return gbkToUtf8(bytes);
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}

QString open(const QByteArray& text, const char* keyName)
{
    if (text.size() < 4)
        throw Failure("the server list is cut");
    std::string bytes = text.toStdString();
    if (text.startsWith("VXK1")) {
        const auto enciphered = common::DecodeBase64(bytes.substr(4));
        if (!enciphered)
            throw Failure("the server list is damaged");
        bytes = common::Rc4(key(keyName), *enciphered);
    }
    auto plain = asUtf8(bytes); // first: most UTF-8 would pass as GBK too
    if (!plain)
        plain = asGbk(bytes);
    if (!plain)
        throw Failure("the server list is no text");
    return QString::fromStdString(*plain);
}

} // namespace

QString openServerList(const QByteArray& text)
{
    return open(text, "serverListKey");
}

QString openGameServerList(const QByteArray& text)
{
    return open(text, "gameServerListKey");
}

QByteArray sealFlag(const QString& text)
{
    return QByteArray::fromStdString(common::EncodeBase64(common::Rc4(key("serverListKey"), text.toStdString())));
}

} // namespace portal
