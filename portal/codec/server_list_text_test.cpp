#include "portal/codec/server_list_text.h"
#include "portal/testing/offline.h"

#include "common/base64.h"
#include "common/rc4.h"

namespace portal {

using ServerListText = OfflineTest;

QByteArray sealed(const std::string& bytes, const char* key)
{
    return QByteArray::fromStdString("VXK1" + common::EncodeBase64(common::Rc4(key, bytes)));
}

TEST_F(ServerListText, OpensBothEncodingsUnderTheirOwnKeys)
{
    context->settings.set("serverListKey", "one");
    context->settings.set("gameServerListKey", "two");
    EXPECT_EQ(openServerList("<servers/>"), "<servers/>");
    EXPECT_EQ(openServerList("VXK1"), "");
    EXPECT_EQ(openServerList(sealed("\xB0\xA1", "one")), "啊");
    EXPECT_EQ(openServerList(sealed("啊a", "one")), "啊a"); // though these bytes are good GBK too
    EXPECT_EQ(openGameServerList(sealed("啊a", "two")), "啊a");
    EXPECT_EQ(openGameServerList(sealed("\xB0\xA1", "two")), "啊");
    for (const QByteArray& bad : {QByteArray("VXK"), QByteArray("VXK1*"), sealed("a\xB0", "one")})
        EXPECT_THROW(openServerList(bad), Failure);
    EXPECT_EQ("VXK1" + sealFlag("flag"), sealed("flag", "one"));
    context->settings.set("serverListKey", "");
    EXPECT_THROW(sealFlag("flag"), Failure);
}

} // namespace portal
