// The portal's tests run without a screen. Any warning of QML fails the test that caused it.
#include <QGuiApplication>

#include <gtest/gtest.h>

// The software renderer keeps the textures of pictures that are shown when their window ends, and loses them.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:QSGTexture::QSGTexture\n";
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    testing::InitGoogleTest(&argc, argv);
    QGuiApplication app(argc, argv);
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        if (type == QtWarningMsg || type == QtCriticalMsg || type == QtFatalMsg)
            ADD_FAILURE() << text.toStdString();
    });
    return RUN_ALL_TESTS();
}
