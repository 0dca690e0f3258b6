/*
 * Checks widths of texts, glyph boxes at several scales, the box for unknown characters, the
 * fallback for broken files and the behaviour of a full atlas. The fixture collects log lines, so
 * a test can compare what was told as well as what was returned. Default font and atlas are shared
 * by all tests of the process.
 */
#include "engine/gfx/font.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::HasSubstr;

namespace {

struct FontTest : testing::Test {
    // Fetched before the listener exists, so whatever loading the default font logs stays out of
    // the collected text.
    Font& font = *Font::Default();
    std::string log;
    Log::Subscription listening = Log::Subscribe([this](const LogLine& line) { (log += line.text) += '\n'; });
};

TEST_F(FontTest, ATextIsAsWideAsItsCharacters)
{
    struct Case {
        const char* name;
        std::string_view utf8;
        std::u16string_view utf16;
    };
    const Case cases[] = {
        {"Latin", "Quest 12/45", u"Quest 12/45"},
        {"Chinese", "国家大事", u"国家大事"},
        {"beyond the first plane", "a\U00020021b", u"a\U00020021b"},
        {"malformed", "a\xff\xe5\x9b", u"a\xfffd\xfffd\xfffd"},
        {"a character cut off", "\xf0\x9f\x98", u"\xfffd\xfffd\xfffd"},
    };
    for (const Case& one : cases)
        for (const int size : {1, 12, 18, 33, 500}) {
            FontSize& metrics = font.At(size);
            int sum = 0;
            for (size_t i = 0; i < one.utf16.size(); ++i) {
                // A high surrogate and the low one after it are one character, here always
                // U+20021, so the index skips the second half.
                const bool isPair = one.utf16[i] >= 0xd800 && one.utf16[i] < 0xdc00;
                sum += metrics.Advance(isPair ? U'\U00020021' : char32_t(one.utf16[i]));
                i += isPair;
            }
            EXPECT_EQ(metrics.Width(one.utf8), sum) << one.name << ' ' << size;
            EXPECT_EQ(metrics.Width(one.utf16), sum) << one.name << ' ' << size;
        }
    EXPECT_EQ(font.At(20).Width("国"), 20);
    EXPECT_EQ(font.At(20).Advance(0x2000), font.At(20).Advance(' '));
    EXPECT_EQ(font.At(20).Width("\r\n"), 0);
}

TEST_F(FontTest, CharactersStayInTheirPlaceAtEachScale)
{
    for (const float scale : {1.f, 1.5f, 2.f, 2.25f}) {
        const Glyph glyph = font.GlyphOf(U'国', 24, scale);
        ASSERT_FALSE(glyph.isEmpty);
        // The edge pixel may lie outside of the character's own space, the shape may not.
        const float edge = 1.5f / scale;
        // The limits are in design units: a pixel and a half is 1.5 at scale 1 but 0.75 at scale
        // 2.
        EXPECT_GE(glyph.from.x, -edge) << scale;
        EXPECT_LE(glyph.to.x, float(font.At(24).Advance(U'国')) + edge) << scale;
        EXPECT_LE(glyph.to.y, float(font.At(24).Ascent()) + edge) << scale;
        EXPECT_NEAR(glyph.to.x - glyph.from.x, 23, 4) << scale;
    }
    EXPECT_TRUE(font.GlyphOf(U' ', 24).isEmpty);
    EXPECT_TRUE(font.GlyphOf(U'\r', 24).isEmpty);
}

TEST_F(FontTest, WhatNoFontHasIsABoxAndToldOnce)
{
    EXPECT_FALSE(font.GlyphOf(U'\ue123', 20).isEmpty);
    EXPECT_EQ(font.At(20).Advance(U'\ue123'), 20);
    font.GlyphOf(U'\ue123', 30);
    // The whole log is compared, so the second size must not add another line.
    EXPECT_EQ(log, "no font has the character U+E123: a box is shown\n");
}

TEST_F(FontTest, ABrokenFontIsToldAndTheDefaultOneTakesItsPlace)
{
    // The running program is a file that can be read but is no font.
    EXPECT_EQ(Font::FromFile("fonts/title", common::MappedFile("/proc/self/exe")), Font::Default());
    EXPECT_THAT(log, HasSubstr("font \"fonts/title\" can't be read"));
    EXPECT_EQ(Font::FromFile("fonts/empty", {}), Font::Default());
}

TEST_F(FontTest, AFullSheetMovesTheCharactersAndTellsSo)
{
    const Glyph before = font.GlyphOf(U'国', 40);
    const uint32_t version = GlyphAtlas::Version();
    for (char32_t c = 0x4e00; GlyphAtlas::Version() == version; ++c) {
        // Ends the loop after 4608 characters, should the version never change.
        ASSERT_LT(c, 0x6000u);
        ASSERT_FALSE(font.GlyphOf(c, 60).isEmpty);
    }
    const Glyph after = font.GlyphOf(U'国', 40);
    EXPECT_NE(before.uvTo, after.uvTo);
    EXPECT_EQ(before.to, after.to);
    // Never more than it can hold, however much is asked for in one frame.
    for (char32_t c = 0x4e00; c < 0x4e00 + 600; ++c)
        font.GlyphOf(c, 250);
    // 600 squares of 250 need 37.5 million pixels, and the sheet has 16.8 million.
    EXPECT_THAT(log, HasSubstr("more characters at once"));
    EXPECT_EQ(GlyphAtlas::Sheet()->Size(), glm::ivec2(4096));
    Clock::BeginFrame();
    // Size 44 is new here, so the glyph needs a place of its own on the sheet.
    EXPECT_FALSE(font.GlyphOf(U'国', 44).isEmpty) << "the next frame has room again";
}

} // namespace
