// Login, account data, codes and the appeal.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

MODEL(UserInfo, (Text, cellphone), (Text, city), (Text, country), (Text, headImg), (Num, isNew), (Num, isQvxNew),
      (Text, loginToken), (Text, nickName), (Text, platform), (Num, platformUsrId), (Text, province), (Num, userId),
      (Text, userName), (Num, cancelFlag))
MODEL(LoginEntity, (Text, platform), (Text, token), (UserInfo, user))
MODEL(WechatLoginResult, (Num, authId), (Flag, bindAuth), (Num, bindType), (UserInfo, userResVO))
MODEL(LoginTokenCheck, (Flag, valid), (Flag, toExpire))
MODEL(UserPlayStatus, (Flag, appUserStatus), (Flag, gameUserStatus), (Text, platformUsrId), (Text, userId))
MODEL(RealNameResult, (Num, code), (Text, idCard), (Text, msg), (Real, retrySeconds), (Text, trueName))
MODEL(BindInfo, (Flag, bindPwd), (Flag, bindTel), (Text, tel))
MODEL(PhoneBindResult, (Flag, success))
MODEL(PersonalInfo, (Text, city), (Text, country), (Text, headImg), (Text, nickName), (Text, province))
MODEL(AccountListEntry, (Text, accountName), (Text, avatar), (Text, nickname))
MODEL(NewUserFlag, (Num, isNew))
MODEL(ScanQrCodeResult, (Text, deviceId), (Flag, overdueFlag), (Text, uuid))
MODEL(UploadedFile, (Text, fileName), (Text, ossUrl))
MODEL(AppealUserInfo, (Text, headImg), (Text, nickName), (Text, userName), (Flag, grey), (Text, requestNumber),
      (Text, url), (Text, urlName), (Num, dealing), (Flag, hasRecharge))
MODEL(AppealPrecheck, (Flag, grey), (Flag, hasRecharge))
MODEL(AppealResult, (Text, requestNumber), (Text, url), (Text, urlName))

// Request bodies. What is tagged IfSet goes only with the kinds of login that need it.
MODEL(LoginReqVO, (Num, appType), (Text, appVersion), (Text, chanel), (Num, gId), (Num, mainAgentId),
      (Text, mainAgentName), (Num, tId), (Text, traceId), (Text, clientType), (Text, deviceId), (Text, platform),
      (Text, subTid), (IfSet<Text>, userName), (IfSet<Text>, passWord), (IfSet<Text>, cellphone), (IfSet<Num>, isNew),
      (IfSet<Text>, verycode), (IfSet<Text>, code), (IfSet<Text>, appId), (IfSet<Num>, groupId), (IfSet<Text>, appKey),
      (IfSet<Text>, token), (IfSet<Num>, authId))
MODEL(TargetRegistReqVO, (Num, gId), (Num, mainAgentId), (Text, mainAgentName), (Text, password), (Text, password2),
      (Text, regtype), (Num, tId), (Text, username), (Text, web), (Text, deviceId), (Text, traceId), (Text, appVersion),
      (Text, clientType))
MODEL(EditPasswordReqVO, (Text, password), (Text, username), (Text, verycode))
MODEL(SendCodeReqVO, (Num, appType), (Text, cellphone), (Text, userName))

// The request with everything that is the same for each kind of login. Texts that stay empty aren't sent.
LoginReqVO newLoginRequest();
Body loginBody(LoginReqVO request);

// What a code by SMS is for.
enum class CaptchaPurpose { LOGIN, REGISTER, RESET_PASSWORD, BIND_PHONE };

namespace ep {

inline constexpr Endpoint<LoginEntity> login{
    .path = "/smallTarget/login", .body = "*", .fail = Rethrow, .kind = LoginByPassword, .login = true};
inline constexpr Endpoint<UserInfo> mobileLogin{
    .path = "/smallTarget/mobileLogin", .body = "*", .fail = Rethrow, .kind = LoginByCaptcha, .login = true};
inline constexpr Endpoint<UserInfo> oneClickLogin{.path = "/smallTarget/oneClickLogin",
                                                  .body = "*",
                                                  .fail = Rethrow,
                                                  .kind = OneKeyLogin,
                                                  .log = "oneKeyLogin exception: ",
                                                  .login = true};
inline constexpr Endpoint<WechatLoginResult> wechatLogin{
    .path = "/smallTarget/wechatLogin", .body = "*", .fail = Rethrow, .kind = WechatLogin, .login = true};
inline constexpr Endpoint<UserInfo> wechatAssociatedMobilePhone{.path = "/smallTarget/wechatAssociatedMobilePhone",
                                                                .body = "*",
                                                                .fail = Rethrow,
                                                                .kind = WechatAssociatedMobilePhone,
                                                                .login = true};
inline constexpr Endpoint<LoginEntity> registerAccount{
    .path = "/smallTarget/register", .body = "*", .fail = Rethrow, .kind = Register, .login = true};
inline constexpr Endpoint<Anything> editPassword{
    .path = "/smallTarget/editPassword", .body = "*", .fail = Rethrow, .kind = ResetPassword};
inline constexpr Endpoint<Anything> findPasswordRecheck{
    .path = "/smallTarget/findPasswordRecheck", .body = "username verycode", .fail = Rethrow};
// The code of the answer tells: 0 bound, 9002 not.
inline constexpr Endpoint<Anything> checkBindPhone{.path = "/smallTarget/checkBindPhone/{account}",
                                                   .verb = Get,
                                                   .kind = CheckBindPhone,
                                                   .log = "check bind phone exception ",
                                                   .check = false};
inline constexpr Endpoint<LoginTokenCheck> checkLoginToken{
    .path = "/qvx/user/checkLoginToken", .kind = CheckUserGameToken, .log = "check user game token req exception: "};
inline constexpr Endpoint<UserPlayStatus> checkLoginStatus{
    .path = "/qvx/user/check", .kind = CheckLoginStatus, .log = "check login status exception "};
inline constexpr Endpoint<Flag> bindWechat{.path = "/qvx/app/wx/bind", .body = "code appId", .fail = Rethrow};
inline constexpr Endpoint<ScanQrCodeResult> scanQrCode{.path = "/smallTarget/scanCode/scanQrCode",
                                                       .body = "uuid",
                                                       .kind = ScanQrCode,
                                                       .log = "scan qr code req exception: "};
inline constexpr Endpoint<ScanQrCodeResult> updateBindingStatus{.path = "/smallTarget/scanCode/updateBindingStatus",
                                                                .body = "oprType uuid",
                                                                .kind = ScanQrCodeOperator,
                                                                .log = "scan qr code operator req exception: "};

inline constexpr Endpoint<NewUserFlag> sendCode{
    .path = "/smallTarget/sendCode", .body = "appType cellphone userName", .fail = Rethrow, .kind = SendCode};
inline constexpr Endpoint<Anything> sendBindCode{
    .path = "/qvx/user/sendCode", .body = "appType=1 cellphone userName", .fail = Rethrow, .kind = UserSendCode};
inline constexpr Endpoint<Anything> sendVerifyCode{
    .path = "/qvx/user/sendVerifyCode", .body = "tel", .kind = UserSendVerifyCode};
inline constexpr Endpoint<PhoneBindResult> bindTel{
    .path = "/qvx/user/bindTel", .body = "tel verifyCode", .kind = UserBindTel};
inline constexpr Endpoint<PhoneBindResult> untieTel{
    .path = "/qvx/user/untieTel", .body = "tel verifyCode", .kind = UserUntieTel};

inline constexpr Endpoint<BindInfo> isBindByInfo{
    .path = "/qvx/user/isBindByInfo", .kind = GetLatestNotice, .log = "doCheckUserBindInfo exception "};
inline constexpr Endpoint<RealNameResult> getAccountStatus{.path = "/qvx/app/auth/getAccountStatus",
                                                           .kind = CheckUserGameToken,
                                                           .log = "queryUserRealNameAuthState exception: "};
inline constexpr Endpoint<RealNameResult> getCoolingTime{
    .path = "/qvx/app/auth/getCoolingTime", .fail = Rethrow, .kind = GetCoolingTime};
inline constexpr Endpoint<RealNameResult> approveTrueName{
    .path = "/qvx/app/auth/approveTrueName", .body = "trueName idCard", .fail = Rethrow, .kind = ApproveTrueName};
inline constexpr Endpoint<PersonalInfo> updatePersonalInfo{.path = "/smallTarget/updatePersonalInfo",
                                                           .body = "headImg nickName country province city",
                                                           .fail = Rethrow,
                                                           .kind = CheckLoginStatus,
                                                           .log = "update personal info exception "};
inline constexpr Endpoint<List<AccountListEntry>> getAccountInfos{.path = "/smallTarget/getAccountInfos",
                                                                  .body = "accountNames"};

inline constexpr Endpoint<Text> uploadHeadImg{.path = "/smallTarget/uploadHeadImg",
                                              .body = "file",
                                              .fail = Rethrow,
                                              .kind = UploadHeadImage,
                                              .log = "upload head image exception: "};
inline constexpr Endpoint<UploadedFile> uploadScreenshot{.path = "/smallTarget/uploadScreenshot",
                                                         .body = "file",
                                                         .kind = UploadScreenShot,
                                                         .log = "uploadScreenShot exception: "};

inline constexpr Endpoint<AppealUserInfo> checkAppealing{
    .path = "/smallTarget/checkAppealing", .body = "userName", .fail = Rethrow, .toast = true};
inline constexpr Endpoint<AppealPrecheck> prepAppealing{
    .path = "/smallTarget/prepAppealing", .body = "userName", .fail = Rethrow, .toast = true};
inline constexpr Endpoint<Anything> appealingGetSms{
    .path = "/smallTarget/appealingGetSms", .body = "mobile", .fail = Rethrow};
inline constexpr Endpoint<Anything> appealingCheckSms{
    .path = "/smallTarget/appealingCheckSms", .body = "mobile code", .fail = Rethrow};
inline constexpr Endpoint<AppealResult> appealing{.path = "/smallTarget/appealing", .body = "*", .fail = Rethrow};

} // namespace ep

// Hands pictures to the backend, all at once, and gives their addresses. Throws when one isn't stored.
Task<List<Text>> uploadPictures(QList<QByteArray> files);

// Sends a code to the phone, for the account of that name or, without one, of that phone.
Task<BaseApiResponse<NewUserFlag>> sendCode(QString phone, CaptchaPurpose purpose, QString account = "");

} // namespace portal
