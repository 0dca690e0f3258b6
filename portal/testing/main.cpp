// The portal's tests run without a screen. Any warning of QML fails the test that caused it. With PORTAL_LOG set they
// print what the app logs.
#include <QGuiApplication>

#include <gtest/gtest.h>

// What Qt itself loses when things end while they are under way: the software renderer the textures of shown pictures,
// a network manager what its thread had still to do, a film's player what it read with. Replies are the manager's
// children and can't be lost by us.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:QSGTexture::QSGTexture\nleak:libQt6Network\nleak:libavutil\n";
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("QML_DISABLE_DISK_CACHE", "1"); // as the app itself does
    qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    testing::InitGoogleTest(&argc, argv);
    QGuiApplication app(argc, argv);
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        for (const char* lack : {"PulseAudioService", "No RHI backend", "No SW decoder found"})
            if (text.contains(lack)) // no sound, no graphics card, nothing that shows an unknown film
                return;
        if (type == QtWarningMsg || type == QtCriticalMsg || type == QtFatalMsg)
            ADD_FAILURE() << text.toStdString();
        else if (qEnvironmentVariableIsSet("PORTAL_LOG"))
            std::fprintf(stderr, "%s\n", qUtf8Printable(text));
    });
    return RUN_ALL_TESTS();
}
