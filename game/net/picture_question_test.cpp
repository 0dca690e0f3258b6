#include "game/net/picture_question.h"

#include "common/cipher_keys.h"
#include "common/compression.h"

#include <gtest/gtest.h>

TEST(PictureQuestion, OpensOnlyWithItsSeed)
{
    ASSERT_EQ(common::CipherKeys::Load("sample/content/settings/ciphers.cfg"), "");
    PictureQuestion::Picture picture{};
    picture[0] = 0x80;                        // cell 0, upper left
    picture[PictureQuestion::kBytes - 1] = 1; // cell 7, lower right
    const std::string data = PictureQuestion::Pack(4711, picture);
    const auto opened = PictureQuestion::Unpack(4711, data);
    ASSERT_TRUE(opened);
    EXPECT_TRUE(PictureQuestion::IsSet(*opened, 0, 0));
    EXPECT_TRUE(PictureQuestion::IsSet(*opened, 255, 127));
    EXPECT_FALSE(PictureQuestion::IsSet(*opened, 1, 0));

    EXPECT_FALSE(PictureQuestion::Unpack(4712, data)) << "another seed";
    EXPECT_FALSE(PictureQuestion::Unpack(4711, data.substr(0, data.size() / 2))) << "cut";
    EXPECT_FALSE(PictureQuestion::Unpack(4711, "")) << "empty";
}

TEST(PictureQuestion, UnpacksNoMoreThanAPicture)
{
    const std::string bomb = common::ZlibPack(std::string(64 << 20, 'x'));
    EXPECT_EQ(common::ZlibUnpack(bomb, PictureQuestion::kBytes), std::string(PictureQuestion::kBytes, 'x'));
}
