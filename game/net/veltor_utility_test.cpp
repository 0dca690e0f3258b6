#include "game/net/veltor_utility.h"

#include <gtest/gtest.h>
#include <ogg/ogg.h>

#include <cmath>
#include <cstring>
#include <numbers>
#include <numeric>

TEST(VeltorUtility, CipherTextsTravelAsText)
{
    const std::string key(51, 'k');
    const auto sealed = VeltorUtility::DoRJEncrypt("user=林&money=100", key);
    ASSERT_TRUE(sealed);
    EXPECT_EQ(sealed->find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/="),
              std::string::npos);
    EXPECT_EQ(VeltorUtility::DoRJDecrypt(*sealed, key), "user=林&money=100");
    EXPECT_NE(VeltorUtility::DoRJEncrypt("user=林&money=100", key), sealed);
    EXPECT_FALSE(VeltorUtility::DoRJDecrypt("no cipher text", key));
}

TEST(VeltorUtility, SpeechSurvivesItsWay)
{
    std::string samples;
    for (int i = 0; i < 16384; ++i) { // a whole number of the encoder's parts
        const auto sample = int16_t(12000 * std::sin(i * 440 * 2 * std::numbers::pi / 8000));
        samples.append(reinterpret_cast<const char*>(&sample), 2);
    }
    const auto ogg = VeltorUtility::PcmToOgg(samples, 8000, 1);
    ASSERT_TRUE(ogg);
    EXPECT_LT(ogg->size(), samples.size() / 3);
    const auto wav = VeltorUtility::OggToWav(*ogg);
    ASSERT_TRUE(wav);
    ASSERT_EQ(wav->size(), 44 + samples.size());
    double error = 0;
    for (size_t i = 0; i < samples.size(); i += 2) {
        int16_t before, after;
        std::memcpy(&before, samples.data() + i, 2);
        std::memcpy(&after, wav->data() + 44 + i, 2);
        error += std::abs(before - after);
    }
    EXPECT_LT(error / 16384, 1500);
    EXPECT_FALSE(VeltorUtility::OggToWav("noise"));
    EXPECT_FALSE(VeltorUtility::PcmToOgg("", 8000, 1));
    EXPECT_FALSE(VeltorUtility::PcmToOgg(samples, -1, 1));
    EXPECT_FALSE(VeltorUtility::PcmToOgg(samples, 8000, 0));
}

// The sums of the pages are right, as a player would make them who wants to do harm.
TEST(VeltorUtility, DamagedSpeechEndsNobody)
{
    const std::string whole = *VeltorUtility::PcmToOgg(std::string(2048, '\x11'), 8000, 1);
    constexpr size_t kHeader = 27; // and the lengths of the page's parts, whose number is its last byte
    for (size_t damaged = 0; damaged < whole.size(); ++damaged) {
        std::string ogg = whole;
        ogg[damaged] = char(~ogg[damaged]);
        auto* const bytes = reinterpret_cast<unsigned char*>(ogg.data());
        for (size_t at = 0; at + kHeader <= ogg.size() && ogg.compare(at, 4, "OggS") == 0;) {
            const size_t parts = bytes[at + kHeader - 1], header = kHeader + parts;
            if (at + header > ogg.size())
                break;
            const size_t body = std::accumulate(bytes + at + kHeader, bytes + at + header, size_t(0));
            if (at + header + body > ogg.size())
                break;
            ogg_page page{bytes + at, long(header), bytes + at + header, long(body)};
            ogg_page_checksum_set(&page);
            at += header + body;
        }
        VeltorUtility::OggToWav(ogg); // whatever it makes of it
    }
    EXPECT_TRUE(VeltorUtility::OggToWav(whole));
}

TEST(VeltorUtility, FormsBecomeWellFormed)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<form a='1 & 2'> Tom & Jerry<b/></form>", "<form a=\"1 &amp; 2\"> Tom &amp; Jerry<b/></form>"},
        {"<form><script>if i<n and n <= 3 then</script>1 < 2</form>",
         "<form><script>if i&lt;n and n &lt;= 3 then</script>1 &lt; 2</form>"},
        {"<form><script_entry><![CDATA[return a<b]]></script_entry><script/><b>c</b></form>",
         "<form><script_entry><![CDATA[return a<b]]></script_entry><script/><b>c</b></form>"},
        {"<form><!-- a<b --><!-- open", ""},
        {"<form><b></form>", ""},
        {"<", ""},
        {"", ""},
    };
    for (const auto& [markup, expected] : cases)
        EXPECT_EQ(VeltorUtility::ConvertXmlString(markup), expected) << markup;
}
