// The accounts of this device: one tap switches, the manage mode deletes.
#pragma once

#include "portal/app/core/list_model.h"
#include "portal/login/login_form.h"

namespace portal {

MODEL(AccountRow, (Local<Num>, userId), (Local<Text>, userName), (Local<Text>, nickName), (Local<Text>, headImg),
      (Local<Flag>, current), (Local<Flag>, selected))

class ReplaceAccountLogic : public LoginFormLogic {
    Q_OBJECT
    Q_PROPERTY(QObject* accounts READ accounts CONSTANT)
    Q_PROPERTY(bool managing READ managing NOTIFY selectionChanged)
    Q_PROPERTY(int selectedCount READ selectedCount NOTIFY selectionChanged)
public:
    void onInit() override;
    void onReady() override;
    void onShown() override;
    bool onBack() override;

    QObject* accounts() { return &m_rows; }
    bool managing() const { return m_managing; }
    int selectedCount() const { return int(m_selected.size()); }

    Q_INVOKABLE void setManaging(bool managing);
    // Switches to the account, or in manage mode ticks it.
    Q_INVOKABLE void tap(int index);
    Q_INVOKABLE void toggleSelectAll();
    Q_INVOKABLE void deleteSelected();
    Q_INVOKABLE void addAccount();
    Q_INVOKABLE void askLogout();
    Q_INVOKABLE void leave() { onBack(); }

signals:
    void selectionChanged();

private:
    Task<> load();
    Task<> switchTo(SavedAccount account);
    Task<> renewLogin(QString userName);
    Task<> confirmDeletion();
    Task<> deleteAccounts();
    void openLogin(QVariantMap arguments);
    void show();

    ListModel<AccountRow> m_rows;
    bool m_managing = false;
    bool m_loginChanged = false;
    std::vector<Num> m_selected; // user ids
};

} // namespace portal
