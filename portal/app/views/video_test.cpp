// Films over the real network of this machine.
#include "portal/app/views/video_player.h"
#include "portal/testing/backend.h"

#include <sys/resource.h>

#include <csignal>

namespace portal {
namespace {

class Films : public BackendTest {
public:
    Films() { context.globals.writablePath = data.path() + "/files"; }
    std::shared_ptr<VideoPlayer> open(const QString& path)
    {
        const auto film = VideoPlayer::make(QString::fromStdString(server.Address()) + path);
        waitFor([&] { return film->ready() || !film->fault().isEmpty(); });
        return film;
    }
};

TEST_F(Films, OneIsFetchedAndSaysHowLongItIs)
{
    const auto film = open("/video/lanterns.avi");
    EXPECT_EQ(film->fault(), "");
    EXPECT_EQ(film->arrived(), 1);
    EXPECT_NEAR(film->duration(), 15000, 500);
}

TEST_F(Films, OneThatCantBeShownSaysWhy)
{
    EXPECT_TRUE(open("/nowhere.avi")->fault().startsWith("视频加载错误"));

    // No file may grow beyond a megabyte, as on a disk that is nearly full.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small{1 << 20, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const auto film = open("/video/lanterns.avi");
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_TRUE(film->fault().startsWith("存储空间不足")) << film->fault().toStdString();
}

} // namespace
} // namespace portal
