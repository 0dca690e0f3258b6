// Films over the real network of this machine.
#include "portal/app/views/video_player.h"
#include "portal/testing/backend.h"

#include "sample/server/portal_video.h"

#include <sys/resource.h>

#include <csignal>

namespace portal {
namespace {

class Films : public BackendTest {
public:
    Films() { context.globals.writablePath = data.path() + "/files"; }
    std::shared_ptr<VideoPlayer> open(const QString& path)
    {
        return VideoPlayer::make(QString::fromStdString(server.Address()) + path);
    }
    QString faultOf(const QString& path)
    {
        const auto film = open(path);
        film->play();
        waitFor([&] { return !film->fault().isEmpty(); });
        return film->fault();
    }
};

TEST_F(Films, OneIsFetchedWhenItIsPlayedAndShowsWhileItArrives)
{
    server.AddRules("slow /video/lanterns.avi 5000000", "");
    const auto film = open("/video/lanterns.avi");
    EXPECT_TRUE(film->ready());
    film->play();
    EXPECT_FALSE(film->ready());
    waitFor([&] { return !film->picture().isNull(); });
    EXPECT_LT(film->arrived(), 1);
    EXPECT_NEAR(film->duration(), 15000, 500);
    film->seek(12000);
    EXPECT_FALSE(film->ready()) << "that part isn't there yet";
    waitFor([&] { return film->ready(); });
    EXPECT_EQ(film->arrived(), 1);
    EXPECT_NEAR(film->position(), 12000, 500);
    EXPECT_TRUE(film->playing());
}

TEST_F(Films, OneThatCantBeShownSaysWhy)
{
    EXPECT_TRUE(faultOf("/nowhere.avi").startsWith("视频加载错误"));
    std::string film = sample::FilmOfLanterns();
    film.replace(film.find("I420", film.find("strf")), 4, "????"); // no decoder has heard of it
    server.Handle("/video/unknown.avi", [&](const sample::WebQuery&) { return sample::WebAnswer{.body = film}; });
    EXPECT_TRUE(faultOf("/video/unknown.avi").startsWith("视频加载错误"));

    // No file may grow beyond a megabyte, as on a disk that is nearly full.
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit small{1 << 20, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const QString fault = faultOf("/video/lanterns.avi");
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_TRUE(fault.startsWith("存储空间不足")) << fault.toStdString();
}

} // namespace
} // namespace portal
