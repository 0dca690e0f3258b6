#include "portal/account/personal_data.h"

#include "portal/account/region_picker.h"
#include "portal/account/security_pages.h"
#include "portal/app/core/app_context.h"
#include "portal/app/core/helpers.h"
#include "portal/app/views/dialogs.h"
#include "portal/app/views/permissions.h"
#include "portal/app/views/photos.h"
#include "portal/login/account_risk.h"
#include "portal/login/account_text.h"
#include "portal/login/logout.h"
#include "portal/login/saved_accounts.h"
#include "portal/login/user_data.h"
#include "portal/login/user_state.h"

#include <QBuffer>

namespace portal {
namespace {

UserInfo currentUser()
{
    return userState().user ? *userState().user : UserInfo();
}

QString regionText(const UserInfo& user)
{
    const QString country = user.country.value_or("");
    if (country == "海外")
        return country;
    const QString region = (user.province.value_or("") + ' ' + user.city.value_or("")).trimmed();
    const bool isHere = country.isEmpty() || country == "中国大陆";
    return isHere && !region.isEmpty() ? region : "请选择地区";
}

ProfileRow realNameRow()
{
    ProfileRow row{"realName", "实名认证", "", false, true};
    const auto& result = userState().realNameResult;
    if (!result)
        return row;
    switch (result->code.value_or(0)) {
    case 1:
        row.value = result->trueName.value_or("") + ' ' + result->idCard.value_or("");
        row.opens = false;
        break;
    case 2:
        row.value = "实名认证中";
        row.opens = false;
        break;
    case 3:
        row.value = "认证失败";
        row.risky = true;
        break;
    default:
        row.value = "未认证(有风险)";
        row.risky = true;
    }
    return row;
}

QVariantList shown(const std::vector<ProfileRow>& rows)
{
    QVariantList list;
    for (const ProfileRow& row : rows)
        list += toMap(row);
    return list;
}

// Camera or album.
class AvatarSourceLogic : public PageLogic {
    Q_OBJECT
public:
    explicit AvatarSourceLogic(const std::shared_ptr<PersonalDataLogic>& page) : m_page(page) {}

    Q_INVOKABLE void take()
    {
        spawnOnce("photo", [this] { return fetch(true); });
    }
    Q_INVOKABLE void pick()
    {
        spawnOnce("photo", [this] { return fetch(false); });
    }

private:
    Task<> fetch(bool fromCamera)
    {
        const auto ended = qScopeGuard([this] {
            if (!m_backedOut)
                close();
        });
        const QString needed = fromCamera ? "camera" : "storage";
        const bool isAllowed = co_await ensurePermission(needed);
        if (!isAllowed)
            co_return;
        QByteArray file;
        if (fromCamera) {
            file = co_await takePhoto();
        } else {
            const int one = 1;
            const QList<QByteArray> files = co_await pickPhotos(one);
            file = files.isEmpty() ? QByteArray() : files.front();
        }
        m_backedOut = file.isEmpty();
        if (m_backedOut)
            co_return;
        const int side = AvatarCrop::photoSide;
        const QFuture<QImage> reading = readPhoto(file, side);
        const QImage photo = co_await reading;
        if (const auto page = m_page.lock(); page && !photo.isNull())
            page->editAvatar(photo);
    }

    std::weak_ptr<PersonalDataLogic> m_page;
    bool m_backedOut = false;
};

} // namespace

void PersonalDataLogic::onInit()
{
    on<LoginStateChangeEvent>([this](const LoginStateChangeEvent&) { emit changed(); });
    on<AccountChangedEvent>([this](const AccountChangedEvent&) { emit changed(); });
}

void PersonalDataLogic::onReady()
{
    constexpr int pauseMs = 3000;
    spawn([] { return loadBindInfo(); });
    every(pauseMs, [this] { // the page says when the name is proved
        constexpr Num beingVerified = 2;
        const auto& name = userState().realNameResult;
        if (isTop() && name && name->code == beingVerified)
            spawn([] { return loadBindInfo(); });
    });
}

bool PersonalDataLogic::onBack()
{
    if (!m_isEditing)
        return false;
    closeAvatarEditor();
    return true;
}

bool PersonalDataLogic::risky() const
{
    return hasBindingRisk();
}

QString PersonalDataLogic::headImg() const
{
    return currentUser().headImg.value_or("");
}

QVariantList PersonalDataLogic::profile() const
{
    const UserInfo user = currentUser();
    return shown({{"account", "账号", displayAccountName(user.userName.value_or("")), false, false},
                  {"nickname", "昵称", user.nickName.value_or(""), hasDefaultNickname(), true},
                  {"avatar", "头像", "", hasDefaultAvatar(), true},
                  {"region", "地区", regionText(user), false, true}});
}

QVariantList PersonalDataLogic::security() const
{
    // What isn't known yet is no risk.
    const bool lacksPhone = userState().phoneBound == false, lacksPassword = userState().passwordSet == false;
    const QString phone = maskPhoneNumber(userState().boundPhone);
    return shown({{"phone", "绑定手机", lacksPhone ? "未绑定(有风险)" : phone, lacksPhone, true},
                  realNameRow(),
                  {"password", "修改登录密码", lacksPassword ? "未设置(有风险)" : "", lacksPassword, true}});
}

void PersonalDataLogic::choose(const QString& row)
{
    if (row == "nickname")
        open("/change_nickname_screen");
    else if (row == "avatar")
        router().show(
            "account/AvatarSourceSheet.qml",
            std::make_shared<AvatarSourceLogic>(std::static_pointer_cast<PersonalDataLogic>(shared_from_this())),
            {.kind = PageKind::Sheet});
    else if (row == "region")
        spawnOnce("region", [this] { return chooseRegion(); });
    else if (row == "phone")
        spawnOnce("phone", [this] { return changePhone(); });
    else if (row == "password")
        spawnOnce("password", [this] { return changePassword(); });
    else if (row == "realName" && needsRealNameAuth() && acceptTap())
        spawnOnce("realName", [] { return openRealNameForm(); });
}

Task<> PersonalDataLogic::chooseRegion()
{
    const UserInfo user = currentUser();
    const QString country = user.country.value_or(""), province = user.province.value_or(""),
                  city = user.city.value_or("");
    auto region = co_await showRegionPicker(country, province, city);
    if (!region)
        co_return;
    qDebug("onAreaSelectResult--->%s", toJsonText(*region).constData());
    if (region->countyName == Text("海外"))
        region->provinceName = region->cityName = "";
    const QString headImg = user.headImg.value_or(""), nickName = "";
    const auto isAsker = userState().asker();
    const auto reply = co_await api(ep::updatePersonalInfo, headImg, nickName, region->countyName, region->provinceName,
                                    region->cityName);
    if (reply.entity && isAsker())
        changeProfile({.country = reply.entity->country.value_or(""),
                       .province = reply.entity->province.value_or(""),
                       .city = reply.entity->city.value_or("")});
}

void PersonalDataLogic::openPhonePage()
{
    open("/bind_phone_screen", {{"toBindPhone", userState().phoneBound == false}});
}

// The pages of phone and password differ with what the account has.
static Task<> ensureBindingsKnown()
{
    if (!userState().phoneBound)
        co_await askBindings();
    if (!userState().phoneBound)
        throw Failure("the backend doesn't tell the account's bindings");
}

Task<> PersonalDataLogic::changePhone()
{
    co_await ensureBindingsKnown();
    if (userState().phoneBound == false || userState().passwordSet == true)
        openPhonePage();
    else
        co_await askForPassword();
}

Task<> PersonalDataLogic::changePassword()
{
    co_await ensureBindingsKnown();
    if (userState().passwordSet == false || userState().phoneBound == true) {
        open("/setting_reset_pwd_start_screen");
        co_return;
    }
    DialogText text;
    text.message = "您还没有绑定手机号码，请先绑定手机号";
    text.mainText = "去绑定";
    const Choice choice = co_await showCommonDialog(text);
    if (choice == Choice::Main)
        openPhonePage();
}

Task<> openRealNameForm()
{
    const auto stays = router().stay();
    const auto reply = co_await api(ep::getCoolingTime);
    if (!stays())
        co_return;
    if (reply.entity && reply.entity->code == Num(0))
        router().open("/real_name_auth_screen");
    else if (reply.entity && !reply.entity->msg.value_or("").isEmpty())
        showToast(*reply.entity->msg);
}

void PersonalDataLogic::switchAccount()
{
    open("/replace_account_screen");
}

void PersonalDataLogic::askLogout()
{
    spawnOnce("logout", [this] { return showLogoutPrompt([this] { switchAccount(); }); });
}

void PersonalDataLogic::editAvatar(const QImage& photo)
{
    m_crop.setPhoto(photo);
    m_isEditing = true;
    emit editingChanged();
}

void PersonalDataLogic::closeAvatarEditor()
{
    m_isEditing = false;
    emit editingChanged();
    m_crop.setPhoto({}); // a photo takes much memory
}

void PersonalDataLogic::saveAvatar()
{
    if (!m_crop.photo().isNull())
        submit([this] { return upload(); });
}

Task<> PersonalDataLogic::upload()
{
    QByteArray file;
    QBuffer buffer(&file);
    m_crop.cut().save(&buffer, "PNG");
    const auto isAsker = userState().asker();
    try {
        const auto stored = co_await api(ep::uploadHeadImg, file);
        if (stored.entity.isEmpty())
            throw Failure("the stored avatar has no address");
        if (!isAsker()) // or the next user would wear it
            co_return;
        const QVariant unchanged;
        const auto reply =
            co_await api(ep::updatePersonalInfo, stored.entity, unchanged, unchanged, unchanged, unchanged);
        if (reply.entity && !reply.entity->headImg.value_or("").isEmpty() && isAsker())
            changeProfile({.headImg = reply.entity->headImg});
        closeAvatarEditor();
    } catch (const std::exception& error) {
        logException(error);
        showToast("上传头像失败，请稍后再试");
    }
}

QString ChangeNicknameLogic::current() const
{
    return userState().nickName();
}

void ChangeNicknameLogic::warnOfBlank()
{
    showToast("昵称中不能包含空格");
}

void ChangeNicknameLogic::save(const QString& name)
{
    constexpr int longest = 12; // an emoji counts twice
    if (name.size() <= longest)
        submit([this, name] { return ask(name); }, Centred);
    else
        spawnOnce("tooLong", [] { return tell("昵称长度不能超过12个字符", "好的"); });
}

Task<> ChangeNicknameLogic::ask(QString name)
{
    const QString headImg = "";
    const QVariant unchanged;
    const auto isAsker = userState().asker();
    const auto reply = co_await api(ep::updatePersonalInfo, headImg, name, unchanged, unchanged, unchanged);
    if (!reply.entity || !reply.entity->nickName || !isAsker())
        co_return;
    changeProfile({.nickName = reply.entity->nickName});
    close();
}

} // namespace portal

#include "personal_data.moc"
