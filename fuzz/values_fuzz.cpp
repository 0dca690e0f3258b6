// Texts and bytes of single values, records, custom values and dialogs. The first byte chooses. What was read must read
// back from what it is written as.
#include "game/session/server_list.h"
#include "game/util/values/custom_map.h"
#include "game/util/values/data_serialize_util.h"
#include "game/util/values/string_ex.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"
#include "game/util/values/word_filter.h"

#include "engine/core/log.h"

#include <cstdlib>

namespace {

// Takes values through their text, flat and binary forms and aborts where a form that was written
// can't be read again. The first byte picks single values, structured ones or one of the larger
// users of these parsers. The round trips mostly ask whether reading succeeds, not whether the
// second value equals the first. Check() aborts by itself instead of using assert, so it also
// holds in builds with NDEBUG.
void Check(bool holds)
{
    if (!holds)
        std::abort();
}

// Tries the three forms one after another on the same two objects. A form that refuses the text is
// no failure; only what was read must survive being written. Since value isn't reset, a later form
// reads over what an earlier one left.
template <class T>
void ReadValue(std::string_view text)
{
    T value{}, again{};
    if (TypeOf<T>().fromText(text, &value)) {
        std::string written;
        TypeOf<T>().toText(&value, written);
        // An empty text is let through, as a value may have nothing to write.
        Check(written.empty() || TypeOf<T>().fromText(written, &again));
    }
    if (flat_text::ReadValue(text, value) && !TypeOf<T>().list) { // lists of structured values don't nest there
        std::string written = StringParseUtility::ToString(value);
        Check(written.empty() || flat_text::ReadValue(written, again));
    }
    BinaryReader reader(text);
    TypeOf<T>().fromBinary(reader, &value);
    if (!reader.Failed()) {
        BinaryWriter writer;
        TypeOf<T>().toBinary(&value, writer);
        BinaryReader second(writer.bytes);
        TypeOf<T>().fromBinary(second, &again);
        // Left() must be 0: the reader has to use up exactly what the writer made, else whatever
        // follows in a stream would be read from the wrong place.
        Check(!second.Failed() && second.Left() == 0);
    }
}

// The comma fold goes through the types from left to right, each with the same text and new
// objects.
template <class... T>
void ReadValues(std::string_view text)
{
    (ReadValue<T>(text), ...);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    if (!size)
        return 0;
    std::string_view text(reinterpret_cast<const char*>(data + 1), size - 1);
    switch (data[0] % 6) {
    case 0:
        ReadValues<bool, int8_t, uint16_t, int32_t, uint64_t, float, double, engine::Hash128>(text);
        break;
    case 1:
        ReadValues<glm::vec3, glm::quat, engine::Color, engine::Color32, engine::AnimationCurve, engine::Gradient,
                   std::vector<glm::vec2>, std::vector<std::string>>(text);
        break;
    case 2: {
        CustomMap map, again;
        if (map.FromStream(text)) {
            std::string bytes;
            if (map.ToStream(bytes))
                Check(again.FromStream(bytes) && again.IntMap().size() == map.IntMap().size());
        }
        break;
    }
    case 3: {
        ServerCfg group;
        // The binary form is read into the same group afterwards, so it meets fields that the text
        // may have filled.
        ServerCfg::Layout().FromString(&group, text);
        BinaryReader reader(text);
        ServerCfg::Layout().FromBinary(&group, reader);
        break;
    }
    case 4: {
        std::string utf8 = common::DecodeUnknown(text);
        // Decoded text must already be clean: cleaning it again changes nothing, and a trip
        // through UTF-16 gives the same bytes back.
        Check(common::CleanUtf8(utf8) == utf8);
        Check(common::FromUtf16(common::ToUtf16(utf8)) == utf8);
        Check(common::ToUtf16(utf8).size() == common::Utf16Length(utf8));
        int id = 0;
        Utility::IsButton(utf8, id);
        Utility::IsButtonEnd(utf8);
        Utility::Atoi(utf8);
        // The choosing byte serves as the limit too. In this case it is one of 4, 10, 16 and so on
        // up to 250.
        Utility::CheckTextLimit(utf8, data[0]);
        // Asked again in case a helper above changed the text, for instance by cutting it within a
        // character.
        Check(common::CleanUtf8(utf8) == utf8);
        std::string marks[] = {"a", "name"};
        StringParseUtility::ParseSymbol(utf8, marks);
        StringEx::GetValue<int32_t>(utf8);
        StringEx::GetValue<uint64_t>(utf8);
        StringEx::GetValue<std::map<std::string, float>>(utf8);
        break;
    }
    case 5: {
        DFA words;
        std::vector<std::string> pieces;
        Utility::SplitStringBy(text, pieces, ',');
        // The last piece is both a keyword and the text searched, so a match is likely even with
        // short inputs.
        std::string searched = pieces.empty() ? "" : pieces.back();
        for (const std::string& word : pieces)
            words.AddKeyword(word);
        // Searching may change the bytes but not the length in UTF-16 units. A Chinese character
        // of three bytes and an asterisk are one unit each.
        size_t units = common::Utf16Length(searched);
        words.Search(searched);
        Check(common::Utf16Length(searched) == units);
        break;
    }
    }
    return 0;
}
