// Endpoints are constants, one row each:
//     inline constexpr Endpoint<List<MallCommodity>> mallList{
//         .path = "/smallTarget/score/mallList", .body = "pageSize=20 pageStart commodityType", .fail = Rethrow};
// and a call names the row and its open arguments in order:
//     const auto goods = co_await api(ep::mallList, page, type);
// It signs, sends, checks the envelope, decodes the entity and reports a failure. Then it throws, or answers an empty
// entity together with the failure, as the row says.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

#include <bit>
#include <exception>

namespace portal {

// Under which number a failure is reported. The backend knows them by their position.
enum class ApiReportKind {
    AdInfoReq,
    AddFeedback,
    AddPlayed,
    AgentListFuture,
    AgentListHistory,
    AgentListToday,
    ApproveTrueName,
    CancelCollection,
    CheckBindPhone,
    CheckLoginStatus,
    CheckUserGameToken,
    CollectionList,
    CollectionOperation,
    DeletePlayedByGroup,
    GetBillboradList,
    GetCoolingTime,
    GetLatestNotice,
    GetLoadedPic,
    GetLoggerConfig,
    GetNotice,
    GetUserBillboradList,
    GetUserMedal,
    HotSearch,
    IsCollection,
    LoginByCaptcha,
    LoginByPassword,
    NetworkError,
    OneKeyLogin,
    OpenAreaSearch,
    PlayedList,
    ProfileConfig,
    ProfileDetail,
    Register,
    Report,
    ResetPassword,
    ScanQrCode,
    ScanQrCodeOperator,
    SendCode,
    UploadHeadImage,
    UploadScreenShot,
    UserBindTel,
    UserSendCode,
    UserSendVerifyCode,
    UserUntieTel,
    VersionUpdate,
    WechatAssociatedMobilePhone,
    WechatLogin,
};

enum class Verb { Post, Get };
enum class Service { Portal, Cloud, Reports, GameLog, GameServer, Counter };
enum class OnFailure {
    Default, // reported; an empty entity with the failure beside it
    Rethrow, // reported, then thrown
    Throw,   // thrown; the caller sees to the rest
};
enum class Stamp { Milliseconds, Seconds, Text }; // how "unixtime" is written
enum class Quiet { No, Always, ExceptCps };       // kept out of the request log

// Arguments are names with blanks between. "name=20" is a fixed value, "name?" is left out when it is null, "sign"
// and "unixtime" are filled in when the row has a signature. "{}" is an empty object, "*" an object that the caller
// hands in whole, "file" a picture. T is what the entity is read as.
template <class T = void>
struct Endpoint {
    const char* path = "";     // "{name}" takes the argument of that name
    const char* cps = nullptr; // the path in the CPS package, where it differs
    const char* qwy = nullptr; // and in the brand's multi-game package
    Verb verb = Verb::Post;
    Service service = Service::Portal;
    const char* query = "";
    const char* body = "";
    const char* sign = nullptr; // what is signed, in this order: arguments, "!name" for one that isn't sent, settings
    Stamp stamp = Stamp::Milliseconds;
    OnFailure fail = OnFailure::Default;
    ApiReportKind kind = ApiReportKind::NetworkError;
    const char* log = nullptr; // logged before the error
    Quiet quiet = Quiet::No;
    bool check = true;    // a status other than true is a failure
    bool envelope = true; // the reply is wrapped; if not, it is the entity itself
    bool needed = false;  // a reply without entity is a failure
    bool toast = false;   // what the server says to a refused call is shown at once
    bool gbk = false;     // the reply is GBK text
    bool grouped = false; // the entity may be a list of lists, which counts as one
    bool login = false;   // brings another user, as long as somebody waits for him
    bool spends = false;  // points or prizes: without an answer in time, pages ask what became of them
};

// The reply's wrapping, and how the call ended.
struct Envelope {
    Num code = 0;
    bool status = false;
    std::optional<Num> count; // of all rows, for paged lists
    std::optional<Text> msg;
    std::exception_ptr error; // already reported

    explicit operator bool() const { return !error; }
    // Throws what ended the call, or an ApiException unless the status is true. For taps, which tell their failure.
    void check() const;
};

// Whatever the server sent, not interpreted.
struct Anything {
    QByteArray json;
};

namespace detail {

// How an entity of type T is held and read. An entity that is null stays empty.
template <class T>
struct EntityKind;
template <Model Row>
struct EntityKind<Row> {
    using Type = std::optional<Row>;
    static constexpr const Kind& kind = Member<Row>::kind;
};
template <class T>
struct EntityKind<std::vector<T>> {
    using Type = std::vector<T>;
    static constexpr const Kind& kind = ValueKind<Type>::kind; // anything but an array reads as an empty list
};
template <>
struct EntityKind<Int> {
    using Type = Num;
    static constexpr const Kind& kind = intKind;
};
template <>
struct EntityKind<Flag> {
    using Type = Flag;
    static constexpr const Kind& kind = flagKind;
};
template <>
struct EntityKind<Text> {
    using Type = Text;
    static constexpr const Kind& kind = textKind;
};
extern const Kind anythingKind;
template <>
struct EntityKind<Anything> {
    using Type = Anything;
    static constexpr const Kind& kind = anythingKind;
};

} // namespace detail

template <class T>
constexpr bool isVector = false;
template <class T>
constexpr bool isVector<std::vector<T>> = true;

// A row without its type, as requests are built from it.
struct AnyEndpoint {
    Endpoint<> row;
    const Kind* kind;
    std::shared_ptr<void> (*make)(); // an empty entity
    bool isList;

    template <class T>
    AnyEndpoint(const Endpoint<T>& endpoint)
        : row(std::bit_cast<Endpoint<>>(endpoint)), kind(&detail::EntityKind<T>::kind),
          make([] { return std::shared_ptr<void>(std::make_shared<typename detail::EntityKind<T>::Type>()); }),
          isList(isVector<typename detail::EntityKind<T>::Type>)
    {
    }
    QString pathNow() const; // for this package type
    size_t arguments() const;
};

template <class T>
struct BaseApiResponse : Envelope {
    typename detail::EntityKind<T>::Type entity{};

    QString toString() const;
};

// A whole request body, made from a model or from JSON text.
struct Body {
    QByteArray json;
};
template <Model Row>
Body bodyOf(const Row& row)
{
    return {toJsonText(row)};
}

// Arguments in the form that requests are built from.
using CallArguments = std::vector<QVariant>;
inline QVariant argument(const QVariant& value)
{
    return value;
}
inline QVariant argument(const QByteArray& value)
{
    return value;
}
inline QVariant argument(const char* value)
{
    return QString::fromUtf8(value);
}
inline QVariant argument(const Body& body)
{
    return QVariant::fromValue(body);
}
template <class T>
QVariant argument(const std::optional<T>& value)
{
    return value ? argument(*value) : QVariant();
}
template <class T>
QVariant argument(const std::vector<T>& values)
{
    QVariantList list;
    for (const T& value : values)
        list.append(argument(value));
    return list;
}

// The untyped call. Reads the entity into `entity`, which outlives it. Throws a std::logic_error when the arguments are
// more or fewer than the row's.
Task<Envelope> callEndpoint(AnyEndpoint endpoint, CallArguments arguments, void* entity);

template <class T>
Task<BaseApiResponse<T>> runEndpoint(AnyEndpoint endpoint, CallArguments arguments)
{
    BaseApiResponse<T> response;
    Envelope& envelope = response;
    envelope = co_await callEndpoint(endpoint, std::move(arguments), &response.entity);
    if (envelope.error)
        response.entity = {};
    co_return response;
}

template <class T, class... Values>
Task<BaseApiResponse<T>> api(const Endpoint<T>& endpoint, const Values&... values)
{
    return runEndpoint<T>(endpoint, CallArguments{argument(values)...});
}

QString envelopeText(const Envelope& envelope, const Kind& kind, const void* entity);
template <class T>
QString BaseApiResponse<T>::toString() const
{
    return envelopeText(*this, detail::EntityKind<T>::kind, &entity);
}

// The rows stand in here, where their words are at hand.
namespace ep {
using enum ApiReportKind;
using enum OnFailure;
using enum Service;
using enum Verb;
} // namespace ep

} // namespace portal

Q_DECLARE_METATYPE(portal::Body)
