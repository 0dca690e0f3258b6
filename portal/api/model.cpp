#include "portal/api/model.h"

#include "common/json.h"

#include <QStringList>

#include <cmath>

namespace portal {
namespace {

// Replies nest a few levels; what goes on for ever would overflow the stack.
constexpr int deepestRow = 64;
thread_local int depth = 0;
struct Level {
    Level()
    {
        if (++depth > deepestRow) {
            --depth;
            throw TypeError("nested too deep");
        }
    }
    ~Level() { --depth; }
};

[[noreturn]] void refuse(const char* wanted, const Json& value)
{
    throw TypeError(fmt::format("{} expected, {} found", wanted, value.type_name()));
}

// Reals beyond the integers' range become the nearest integer.
Num cut(double value)
{
    constexpr double limit = 9.2e18;
    return std::isnan(value) ? 0 : Num(std::clamp(value, -limit, limit));
}

// What must not reach a log reads ***.
QString shownValue(std::string_view field, const OrderedJson& value)
{
    static constexpr std::string_view secrets[] = {"token",    "loginToken", "password",   "password2", "passWord",
                                                   "verycode", "code",       "verifyCode", "idCard"};
    if (value.is_string() && std::find(std::begin(secrets), std::end(secrets), field) != std::end(secrets))
        return "***";
    return QString::fromStdString(value.is_string() ? value.get<std::string>()
                                                    : value.dump(-1, ' ', false, Json::error_handler_t::replace));
}

// Models whose line in the log has a form of its own; <name> stands for a field.
struct TextForm {
    const char* model;
    const char* form;
};
constexpr TextForm textForms[] = {
    {"AddPlayedReqVO",
     "AddPlayedReqVO{groupId: <groupId>, groupName: <groupName>, mainAgentId: <mainAgentId>, "
     "mainAgentName: <mainAgentName>, oemUrl: <oemUrl>, serverId: <serverId>, serverName: <serverName>, "
     "location: <location>}, subLocation: <subLocation>, qvxPro: <qvxPro>}"},
    {"AppTemplateDetailServerVOSList",
     "AppTemplateDetailServerVOSList{advertTime: <advertTime>, serverId: <serverId>}"},
    {"CollectionReqVO", "CollectionReqVO[groupId=<groupId>, groupName=<groupName>, mainAgentId=<mainAgentId>, "
                        "mainAgentName=<mainAgentName>, oemUrl=<oemUrl>, type=<type>, ]"},
    {"EditPasswordReqVO", "EditPasswordReqVO[username=<username>, verycode=<verycode>, ]"},
    {"SendCodeReqVO", "SendCodeReqVO[appType=<appType>, cellphone=<cellphone>, userName=<userName>, ]"},
    {"TargetRegistReqVO", "TargetRegistReqVO[gId=<gId>, mainAgentId=<mainAgentId>, mainAgentName=<mainAgentName>, "
                          "regtype=<regtype>, tId=<tId>, username=<username>, web=<web>, traceId=<traceId>, "
                          "deviceId=<deviceId>, appVersion=<appVersion>, clientType=<clientType>, ]"},
    {"TargetReportReqVO",
     "TargetReportReqVO{advertId: <advertId>, agentId: <agentId>, agentName: <agentName>, apiVersion: <apiVersion>, "
     "appType: <appType>, appVersion: <appVersion>, channel: <channel>, clientSubtype: <clientSubtype>, clientType: "
     "<clientType>, deviceId: <deviceId>, gameAgentId: <gameAgentId>, gameGroupId: <gameGroupId>, gameServerId: "
     "<gameServerId>, groupId: <groupId>, groupName: <groupName>, masterPackageId: <masterPackageId>, pageName: "
     "<pageName>, represent: <represent>, serverId: <serverId>, serverName: <serverName>, subType: <subType>, tid: "
     "<tid>, traceId: <traceId>, type: <type>, sourceId: <sourceId>, unixtime: <unixtime>, sign: <sign>, searchTerm: "
     "<searchTerm>, searchLabel: <searchLabel>}"},
    {"UserNotificationDescription",
     "UserNotificationDescription{content: <content>, createTime: <createTime>, detail: <detail>, feedbackId: "
     "<feedbackId>, feedbackReplyId: <feedBackReplyId>, help: <help>, id: <id>, partitionMonth: <partitionMonth>, "
     "replyContent: <replyContent>, screenshotList: <screenshotList>, status: <status>,type: <type>, title: <title>}"},
    {"VersionDetail",
     "VersionDetail{labelUrls: <labelUrls>, overallScore: <overallScore>, screenshots: <screenshots>, servers: "
     "<servers>, showLoggerList: <showLoggerList>, sourceId: <sourceId>, sourceName: <sourceName>, versionBurst: "
     "<versionBurst>, versionExperience: <versionExperience>, id: <id>, versionIntroduce: <versionIntroduce>, "
     "versionName: <versionName>, versionStrategy: <versionStrategy>, versionWelfare: <versionWelfare>, videos: "
     "<videos>}"},
};

} // namespace

void readRow(const Json& object, const Fields& fields, void* row)
{
    if (!object.is_object())
        throw TypeError(fmt::format("{}: an object expected, {} found", fields.model, object.type_name()));
    const Level level;
    static const Json absent;
    for (const Field& field : fields) {
        if (field.kind->local)
            continue;
        const auto found = object.find(field.key);
        const Json& value = found == object.end() ? absent : *found;
        if (value.is_null() && !field.kind->required)
            continue;
        try {
            field.kind->read(value, static_cast<char*>(row) + field.offset);
        } catch (const TypeError& error) {
            throw TypeError(fmt::format("{}.{}: {}", fields.model, field.key, error.what()));
        }
    }
}

void writeRow(const void* row, const Fields& fields, OrderedJson& to)
{
    to = OrderedJson::object();
    for (const Field& field : fields)
        if (const char* from = static_cast<const char*>(row) + field.offset;
            !field.kind->local && !(field.kind->absent && field.kind->absent(from)))
            field.kind->write(from, to[field.key]);
}

QVariantMap shownRow(const void* row, const Fields& fields)
{
    QVariantMap map;
    for (const Field& field : fields)
        map.insert(field.name, field.shown(row));
    return map;
}

QString rowText(const void* row, const Fields& fields)
{
    OrderedJson values;
    writeRow(row, fields, values);
    for (const TextForm& own : textForms)
        if (std::string_view(own.model) == fields.model) {
            QString text;
            std::string_view form = own.form;
            for (size_t open; (open = form.find('<')) != form.npos; form.remove_prefix(form.find('>') + 1)) {
                const std::string name(form.substr(open + 1, form.find('>') - open - 1));
                text += QString::fromUtf8(form.data(), qsizetype(open)) + shownValue(name, values.at(name));
            }
            return text + QString::fromUtf8(form.data(), qsizetype(form.size()));
        }
    QStringList parts;
    for (auto value = values.begin(); value != values.end(); ++value)
        parts += QString("%1: %2").arg(value.key().c_str(), shownValue(value.key(), *value));
    return QString("%1{%2}").arg(fields.model, parts.join(", "));
}

QByteArray rowJson(const void* row, const Fields& fields)
{
    OrderedJson json;
    writeRow(row, fields, json);
    return QByteArray::fromStdString(json.dump(-1, ' ', false, Json::error_handler_t::replace));
}

void readRowJson(const QByteArray& text, const Fields& fields, void* row)
{
    const Json json = Json::parse(text.begin(), text.end(), nullptr, false);
    if (json.is_discarded())
        throw TypeError(fmt::format("{}: no JSON", fields.model));
    readRow(json, fields, row);
}

namespace detail {

const Kind numKind{
    [](const Json& value, void* to) {
        if (!value.is_number())
            refuse("a number", value);
        *static_cast<Num*>(to) = value.is_number_float() ? cut(value.get<double>()) : value.get<Num>();
    },
    [](const void* from, OrderedJson& to) { to = *static_cast<const Num*>(from); },
    [](const void* from) { return QVariant(*static_cast<const Num*>(from)); },
};

const Kind intKind{
    [](const Json& value, void* to) {
        if (!value.is_number_integer())
            refuse("an integer", value);
        *static_cast<Num*>(to) = value.get<Num>();
    },
    numKind.write,
    numKind.shown,
};

const Kind realKind{
    [](const Json& value, void* to) {
        if (!value.is_number())
            refuse("a number", value);
        *static_cast<Real*>(to) = value.get<Real>();
    },
    [](const void* from, OrderedJson& to) { to = *static_cast<const Real*>(from); },
    [](const void* from) { return QVariant(*static_cast<const Real*>(from)); },
};

const Kind flagKind{
    [](const Json& value, void* to) {
        if (!value.is_boolean())
            refuse("true or false", value);
        *static_cast<Flag*>(to) = value.get<Flag>();
    },
    [](const void* from, OrderedJson& to) { to = *static_cast<const Flag*>(from); },
    [](const void* from) { return QVariant(*static_cast<const Flag*>(from)); },
};

const Kind lenientKind{
    [](const Json& value, void* to) {
        *static_cast<Flag*>(to) = value == true || (value.is_number_integer() && value == 1) || value == "1";
    },
    flagKind.write,
    flagKind.shown,
};

const Kind textKind{
    [](const Json& value, void* to) {
        if (!value.is_string())
            refuse("a text", value);
        const std::string& text = value.get_ref<const std::string&>();
        *static_cast<Text*>(to) = QString::fromUtf8(text.data(), qsizetype(text.size()));
    },
    [](const void* from, OrderedJson& to) { to = static_cast<const Text*>(from)->toStdString(); },
    [](const void* from) { return QVariant(*static_cast<const Text*>(from)); },
};

const Kind textListsKind{
    [](const Json& value, void* to) {
        if (!value.is_object())
            refuse("an object", value);
        for (const auto& [name, list] : value.items())
            ValueKind<List<Text>>::kind.read(list, &(*static_cast<TextLists*>(to))[QString::fromStdString(name)]);
    },
    [](const void* from, OrderedJson& to) {
        to = OrderedJson::object();
        for (const auto& [name, list] : static_cast<const TextLists*>(from)->asKeyValueRange())
            ValueKind<List<Text>>::kind.write(&list, to[name.toStdString()]);
    },
    [](const void* from) {
        QVariantMap map;
        for (const auto& [name, list] : static_cast<const TextLists*>(from)->asKeyValueRange())
            map[name] = ValueKind<List<Text>>::kind.shown(&list);
        return QVariant(map);
    },
};

void readList(const Json& array, void* list, void* (*append)(void* list), const Kind& element)
{
    if (!array.is_array())
        refuse("a list", array);
    for (const Json& entry : array)
        element.read(entry, append(list));
}

void writeList(size_t count, const void* list, const void* (*at)(const void* list, size_t index), const Kind& element,
               OrderedJson& to)
{
    to = OrderedJson::array();
    for (size_t i = 0; i < count; ++i)
        element.write(at(list, i), to.emplace_back());
}

QVariant shownList(size_t count, const void* list, const void* (*at)(const void* list, size_t index),
                   const Kind& element)
{
    QVariantList shown;
    for (size_t i = 0; i < count; ++i)
        shown.append(element.shown(at(list, i)));
    return shown;
}

void writeNull(OrderedJson& to)
{
    to = nullptr;
}

} // namespace detail
} // namespace portal
