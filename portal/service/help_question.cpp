#include "portal/service/help_question.h"

#include "common/json.h"
#include "portal/app/core/app_context.h"

#include <zlib.h>

namespace portal {
namespace {

constexpr const char* chatKey = "RJ_QUESTION_MESSAGE_KEY";
constexpr size_t longestChat = 16 << 20;

MODEL(SavedFeedback, (Text, saveTime), (Text, saveContent))

QString today()
{
    return app().clock.now().toString("yyyy-MM-dd");
}

// Both ways without any wrapper around the stream.
std::string inflateRaw(std::string packed)
{
    z_stream stream{};
    inflateInit2(&stream, -MAX_WBITS);
    const auto end = qScopeGuard([&] { inflateEnd(&stream); });
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = uInt(packed.size());
    std::string text;
    char block[16384];
    int state = Z_OK;
    while (state == Z_OK && text.size() < longestChat) {
        stream.next_out = reinterpret_cast<Bytef*>(block);
        stream.avail_out = sizeof block;
        state = inflate(&stream, Z_NO_FLUSH);
        text.append(block, sizeof block - stream.avail_out);
    }
    if (state != Z_STREAM_END)
        throw Failure("the stored chat is damaged");
    return text;
}

std::string deflateRaw(std::string text)
{
    z_stream stream{};
    deflateInit2(&stream, 6, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, uLong(text.size())), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(text.data());
    stream.avail_in = uInt(text.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

} // namespace

List<HelpQuestion> loadStoredQuestionMessages()
{
    List<HelpQuestion> entries;
    const QString text = app().prefs.getString(chatKey);
    if (text.isEmpty())
        return entries;
    const auto saved = fromJsonText<SavedFeedback>(text.toUtf8());
    if (saved.saveTime != today() || saved.saveContent.value_or("").isEmpty())
        return entries;
    std::string packed;
    for (const Json& byte : Json::parse(saved.saveContent->toStdString()))
        packed += char(byte.get<int>());
    detail::ValueKind<List<HelpQuestion>>::kind.read(Json::parse(inflateRaw(packed)), &entries);
    return entries;
}

void storeQuestionMessages(const List<HelpQuestion>& entries)
{
    constexpr size_t most = 100;
    List<HelpQuestion> kept = entries;
    if (kept.size() > most)
        kept.erase(kept.begin() + 1, kept.end() - (most - 1));
    OrderedJson json;
    detail::ValueKind<List<HelpQuestion>>::kind.write(&kept, json);
    OrderedJson bytes = OrderedJson::array();
    for (const char byte : deflateRaw(json.dump(-1, ' ', false, Json::error_handler_t::replace)))
        bytes.push_back(uint8_t(byte));
    SavedFeedback saved;
    saved.saveTime = today();
    saved.saveContent = QString::fromStdString(bytes.dump());
    app().prefs.setString(chatKey, QString::fromUtf8(toJsonText(saved)));
}

void clearQuestionMessages()
{
    app().prefs.remove(chatKey);
}

List<HelpQuestion> readFaq(QString text)
{
    // The longer phrases first: they hold the bare word.
    for (const char* phrase :
         {"若您需要人工客服帮助，请点击切换 人工客服", "需要人工帮助？点击切换 人工客服", "人工客服"})
        text.remove(phrase);
    auto questions = fromJsonText<HelpQuestion>(text.toUtf8()).question.value_or(List<HelpQuestion>());
    if (!questions.empty())
        questions.erase(questions.begin());
    return questions;
}

} // namespace portal
