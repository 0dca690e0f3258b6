#include "portal/app/main/main_screen.h"

#include "portal/app/core/app_context.h"
#include "portal/app/core/not_built.h"
#include "portal/login/logout.h"
#include "portal/login/user_state.h"

namespace portal {

class MainScreenLogic : public PageLogic {
    Q_OBJECT
    Q_PROPERTY(QString userName READ userName NOTIFY userChanged)
public:
    void onInit() override
    {
        NotBuilt("main screen with its tabs");
        on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { emit userChanged(); });
    }
    bool onBack() override
    {
        spawn([this] { return leave(); });
        return true;
    }

    QString userName() const { return userState().user ? userState().user->userName.value_or("") : QString(); }
    Q_INVOKABLE void logout() { portal::logout(); }

signals:
    void userChanged();

private:
    Task<> leave()
    {
        const qint64 now = app().clock.ticks();
        const bool again = m_lastBack && now - *m_lastBack < 1000;
        m_lastBack = now;
        if (again)
            co_await app().bridge.call("exit");
        else
            app().toast.show("再按一次退出App", false, 1000);
    }

    std::optional<qint64> m_lastBack;
};

std::span<const Route> mainRoutes()
{
    static const Route rows[]{
        {"/main_screen", "app/main/MainPage.qml", Login::No, make<MainScreenLogic>},
    };
    return rows;
}

} // namespace portal

#include "main_screen.moc"
