#include "portal/api/endpoint.h"

#include "common/json.h"
#include "portal/api/api_client.h"
#include "portal/api/identity.h"
#include "portal/api/reports.h"
#include "portal/api/user_errors.h"
#include "portal/app/core/app_context.h"

#include <QRegularExpression>
#include <QUuid>

namespace portal {
namespace {

OrderedJson toJson(const QVariant& value)
{
    if (value.canConvert<Body>() && value.metaType() == QMetaType::fromType<Body>())
        return OrderedJson::parse(value.value<Body>().json.toStdString());
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr:
        return nullptr;
    case QMetaType::Bool:
        return value.toBool();
    case QMetaType::Double:
        return value.toDouble();
    case QMetaType::QString:
        return value.toString().toStdString();
    case QMetaType::QStringList:
    case QMetaType::QVariantList: {
        OrderedJson list = OrderedJson::array();
        for (const QVariant& entry : value.toList())
            list.push_back(toJson(entry));
        return list;
    }
    default:
        return value.toLongLong();
    }
}

QVariant fixedValue(const QString& text)
{
    bool isNumber = false;
    const Num number = text.toLongLong(&isNumber);
    const bool isFlag = text == "true" || text == "false";
    return isNumber ? QVariant(number) : isFlag ? QVariant(text == "true") : QVariant(text);
}

struct Value {
    QString name;
    QVariant value;
};

QVariant stamp(Stamp kind)
{
    const Num now = unixtime();
    return kind == Stamp::Text ? QVariant(QString::number(now)) : QVariant(kind == Stamp::Seconds ? now / 1000 : now);
}

// Turns the argument names of a row and the arguments of a call into values.
class Filler {
public:
    Filler(const Endpoint<>& row, const CallArguments& arguments) : m_row(row), m_left(arguments) {}

    QVariant take()
    {
        const size_t next = m_taken++;
        return next < m_left.size() ? m_left[next] : QVariant();
    }
    size_t taken() const { return m_taken; }

    std::vector<Value> fill(const char* names)
    {
        std::vector<Value> values;
        for (QString name : QString(names).split(' ', Qt::SkipEmptyParts)) {
            if (m_row.sign && (name == "sign" || name == "unixtime")) {
                values.push_back({name, name == "sign" ? QVariant() : m_now});
                continue;
            }
            if (const qsizetype fixed = name.indexOf('='); fixed >= 0) {
                values.push_back({name.left(fixed), fixedValue(name.mid(fixed + 1))});
                continue;
            }
            const QVariant value = take();
            const bool optional = name.endsWith('?');
            if (optional)
                name.chop(1);
            if (!optional || !value.isNull())
                values.push_back({name, value});
        }
        return values;
    }

    // The signature over what was filled in before.
    QString sign(const std::vector<Value>& query, const std::vector<Value>& body)
    {
        QString text;
        for (const QString& part : QString(m_row.sign).split(' ')) {
            const auto isPart = [&](const Value& value) { return value.name == part; };
            const auto inQuery = std::ranges::find_if(query, isPart);
            const auto inBody = std::ranges::find_if(body, isPart);
            if (part.startsWith('!')) {
                const QVariant value = take();
                text += value.isNull() ? QString("null") : value.toString();
            } else if (inQuery != query.end()) {
                text += inQuery->value.toString();
            } else if (inBody != body.end()) {
                text += inBody->value.toString();
            } else {
                text += part == "unixtime" ? m_now.toString() : app().settings.text(part);
            }
        }
        return md5Text(text);
    }

private:
    const Endpoint<>& m_row;
    const CallArguments& m_left;
    size_t m_taken = 0;
    const QVariant m_now = stamp(m_row.stamp);
};

// One picture as a form's file.
void setPicture(HttpRequest& request, const QByteArray& bytes)
{
    const QByteArray boundary = "portal-" + QUuid::createUuid().toByteArray(QUuid::Id128);
    request.contentType = "multipart/form-data; boundary=" + boundary;
    request.body = "--" + boundary +
                   "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"header.png\"\r\n"
                   "Content-Type: image/png\r\n\r\n" +
                   bytes + "\r\n--" + boundary + "--\r\n";
}

// One part of an address's path, whatever the text holds.
QByteArray pathPart(const QString& text)
{
    const QByteArray part = QUrl::toPercentEncoding(text);
    // Dots alone lead to another folder, and a single encoding is undone on the way.
    return part == "." || part == ".." ? QByteArray(part).replace(".", "%252E") : part;
}

QString pathNow(const Endpoint<>& row)
{
    const AppConfig& config = app().config;
    return config.isCps() && row.cps ? row.cps : config.isQwyMulti() && row.qwy ? row.qwy : row.path;
}

HttpRequest build(const Endpoint<>& row, Filler& filler)
{
    HttpRequest request;
    request.method = row.verb == Verb::Get ? "GET" : "POST";
    request.path = pathNow(row);
    static const QRegularExpression placeholder("\\{\\w+\\}");
    for (auto hole = placeholder.match(request.path); hole.hasMatch(); hole = placeholder.match(request.path))
        request.path.replace(hole.capturedStart(), hole.capturedLength(), pathPart(filler.take().toString()));
    const QString address = apiClient().address(row.service);
    if (row.service == Service::Portal || row.service == Service::Cloud)
        request.base = address;
    else
        request.path = address + request.path;

    if (row.quiet == Quiet::Always || (row.quiet == Quiet::ExceptCps && !app().config.isCps()))
        request.headers.emplace_back("skipLogger", "1");
    if (row.gbk)
        request.headers.emplace_back("gbk", "true");
    if (!row.envelope)
        request.headers.emplace_back("NotBaseResponse", "true");
    if (row.verb == Verb::Get && (row.service == Service::GameServer || row.service == Service::Counter))
        request.headers.emplace_back("Content-Type", request.contentType);
    if (row.service == Service::GameLog)
        request.headers.emplace_back("sign", reportSignature().toLatin1());

    std::vector<Value> query = filler.fill(row.query);
    const std::string_view form = row.body;
    std::vector<Value> body;
    if (form == "file")
        setPicture(request, filler.take().toByteArray());
    else if (form == "*")
        request.body = filler.take().value<Body>().json;
    else if (form == "{}")
        request.body = "{}";
    else
        body = filler.fill(row.body);

    const QString sign = row.sign ? filler.sign(query, body) : QString();
    OrderedJson object = OrderedJson::object();
    for (auto* values : {&query, &body})
        for (Value& value : *values) {
            if (row.sign && value.name == "sign")
                value.value = sign;
            if (values == &body)
                object[value.name.toStdString()] = toJson(value.value);
            else if (!value.value.isNull())
                request.query.emplace_back(value.name, value.value.toString());
        }
    if (!body.empty() || form.ends_with('?'))
        request.body = QByteArray::fromStdString(object.dump(-1, ' ', false, Json::error_handler_t::replace));
    return request;
}

const Json& member(const Json& object, const char* name)
{
    static const Json absent;
    const auto found = object.find(name);
    return found == object.end() ? absent : *found;
}

void readEnvelope(const Json& json, Envelope& envelope)
{
    if (!json.is_object())
        throw TypeError(std::string("the reply is no object but ") + json.type_name());
    detail::numKind.read(member(json, "code"), &envelope.code);
    detail::flagKind.read(member(json, "status"), &envelope.status);
    if (const Json& count = member(json, "count"); !count.is_null())
        detail::numKind.read(count, &envelope.count.emplace());
    if (const Json& msg = member(json, "msg"); !msg.is_null())
        detail::textKind.read(msg, &envelope.msg.emplace());
}

Json flat(const Json& groups)
{
    Json rows = Json::array();
    for (const Json& group : groups)
        if (group.is_array())
            rows.insert(rows.end(), group.begin(), group.end());
        else
            rows.push_back(group);
    return rows;
}

} // namespace

namespace detail {
const Kind anythingKind{
    [](const Json& value, void* to) { static_cast<Anything*>(to)->json = QByteArray::fromStdString(value.dump()); },
    [](const void* from, OrderedJson& to) {
        const QByteArray& json = static_cast<const Anything*>(from)->json;
        to = json.isEmpty() ? OrderedJson() : OrderedJson::parse(json.toStdString());
    },
    [](const void* from) { return QVariant(QString::fromUtf8(static_cast<const Anything*>(from)->json)); },
};
} // namespace detail

QString AnyEndpoint::pathNow() const
{
    return portal::pathNow(row);
}

size_t AnyEndpoint::arguments() const
{
    const CallArguments none;
    Filler filler(row, none);
    build(row, filler);
    return filler.taken();
}

void Envelope::check() const
{
    if (error)
        std::rethrow_exception(error);
    if (!status)
        throw ApiException(code, msg.value_or("").isEmpty() ? "数据获取错误，请稍后重试" : *msg);
}

Task<Envelope> callEndpoint(AnyEndpoint endpoint, CallArguments arguments, void* entity)
{
    const Endpoint<>& row = endpoint.row;
    Filler filler(row, arguments);
    HttpRequest request = build(row, filler);
    if (filler.taken() != arguments.size())
        throw std::logic_error(
            fmt::format("{} takes {} arguments, not {}", row.path, filler.taken(), arguments.size()));
    if (row.login)
        apiClient().login = request.cancel;
    const int awaited = row.quiet == Quiet::No ? 1 : 0; // nobody waits for a report
    app().waiting.countRequest(awaited);
    const auto answered = qScopeGuard([awaited] {
        if (hasApp())
            app().waiting.countRequest(-awaited);
    });
    Envelope envelope;
    try {
        const HttpReply reply = co_await apiClient().http.send(std::move(request));
        static const Json nothing;
        // Who reads nothing of it takes any text.
        const bool takesAny = !row.envelope && (reply.body.isEmpty() || endpoint.kind == &detail::anythingKind);
        if (!reply.json && !takesAny)
            throw TypeError("the reply is no JSON");
        const Json* value = reply.json ? reply.json.get() : &nothing;
        if (row.envelope) {
            readEnvelope(*value, envelope);
            value = &member(*value, "entity");
            if (row.check) // before the entity, which a refusal may fill with anything
                envelope.check();
        }
        if (row.grouped && value->is_array()) {
            const Json rows = flat(*value);
            endpoint.kind->read(rows, entity);
        } else if (!value->is_null() && (!endpoint.isList || value->is_array())) {
            endpoint.kind->read(*value, entity);
        }
        if (row.needed && value->is_null())
            throw TypeError("the reply has no entity");
    } catch (const ApiException& refusal) {
        envelope.error = std::current_exception();
        if (row.toast)
            showToast(QString::fromUtf8(refusal.what()));
        if (row.log)
            qInfo("%s%s", row.log, refusal.what());
    } catch (const std::exception& error) {
        envelope.error = std::current_exception();
        if (row.log)
            qInfo("%s%s", row.log, error.what());
    }
    if (!envelope.error)
        co_return envelope;
    if (row.spends && isUnanswered(envelope.error)) {
        app().events.post(PointsChangedEvent{});
        app().events.post(CloudOrderChangedEvent{});
    }
    if (row.fail != OnFailure::Throw)
        reportApiError(envelope.error, row.service == Service::Cloud ? cloudFailure : int(row.kind));
    if (row.fail != OnFailure::Default)
        std::rethrow_exception(envelope.error);
    co_return envelope;
}

QString envelopeText(const Envelope& envelope, const Kind& kind, const void* entity)
{
    OrderedJson value;
    kind.write(entity, value);
    return QString("BaseApiResponse{entity: %1, code: %2, status: %3, count: %4, msg: %5}")
        .arg(QString::fromStdString(value.dump(-1, ' ', false, Json::error_handler_t::replace)))
        .arg(envelope.code)
        .arg(envelope.status ? "true" : "false", envelope.count ? QString::number(*envelope.count) : "null",
             envelope.msg.value_or("null"));
}

} // namespace portal
