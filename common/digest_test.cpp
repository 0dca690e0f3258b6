#include "common/digest.h"

#include <gtest/gtest.h>

TEST(Digest, Md5AsPublished)
{
    EXPECT_EQ(common::Md5Hex(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(common::Md5Hex("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
}
