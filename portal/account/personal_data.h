// The user's profile and how safe the account is, with the way to change each.
#pragma once

#include "portal/account/avatar_crop.h"
#include "portal/api/model.h"
#include "portal/app/views/form_page.h"

namespace portal {

// A row of the page. `value` marked as a risk has a red dot.
MODEL(ProfileRow, (Text, name), (Text, title), (Text, value), (Flag, risky), (Flag, opens))

class PersonalDataLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(bool risky READ risky NOTIFY changed)
    Q_PROPERTY(QVariantList profile READ profile NOTIFY changed)
    Q_PROPERTY(QVariantList security READ security NOTIFY changed)
    Q_PROPERTY(QString headImg READ headImg NOTIFY changed)
    Q_PROPERTY(bool editingAvatar READ editingAvatar NOTIFY editingChanged)
    Q_PROPERTY(QObject* crop READ crop CONSTANT)
public:
    void onInit() override;
    void onReady() override;
    bool onBack() override;

    bool risky() const;
    QVariantList profile() const;
    QVariantList security() const;
    QString headImg() const;

    Q_INVOKABLE void choose(const QString& row);
    Q_INVOKABLE void switchAccount();
    Q_INVOKABLE void askLogout();

    // The photo that becomes the avatar.
    bool editingAvatar() const { return m_isEditing; }
    QObject* crop() { return &m_crop; }
    void editAvatar(const QImage& photo);
    Q_INVOKABLE void closeAvatarEditor();
    Q_INVOKABLE void saveAvatar();

signals:
    void changed();
    void editingChanged();

private:
    Task<> chooseRegion();
    Task<> changePhone();
    Task<> changePassword();
    Task<> proveName();
    Task<> upload();
    void openPhonePage();

    AvatarCrop m_crop;
    bool m_isEditing = false;
};

// The form for the real name, unless the backend wants the user to wait.
Task<> openRealNameForm();

class ChangeNicknameLogic : public FormPageLogic {
    Q_OBJECT
    Q_PROPERTY(QString current READ current CONSTANT)
public:
    QString current() const;
    Q_INVOKABLE void warnOfBlank();
    Q_INVOKABLE void save(const QString& name);

private:
    Task<> ask(QString name);
};

} // namespace portal
