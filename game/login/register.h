// What the register service is asked for: codes by SMS, new accounts, bound phones, forgotten passwords, and logins by
// phone or messenger. Whoever asks has a Register of its own; it does one thing after the other.
//
//     m_Register.SendVerifyCode(phone, Register::CodeFor::Login, [this](const GatewayReply& reply) { … });
//
// Every request answers false when nothing will be sent: the same is under way, the server list lacks something, or a
// value can't stand in a form. Main thread only.
#pragma once

#include "game/platform/pay_register_net.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

class Register {
public:
    using Done = PayRegisterNet::Done;

    // ---- Codes, passwords and phones of accounts that exist

    enum PhoneCode : int { ForBinding = 1, ForPassword = 2 };
    bool SendPhoneCode(PhoneCode purpose, const std::string& account, const std::string& phone, Done done);
    bool BindPhone(const std::string& account, const std::string& password, const std::string& phone,
                   const std::string& code, Done done);
    bool ResetPassword(const std::string& account, const std::string& password, const std::string& code, Done done);
    bool CheckUserExist(const std::string& account, Done done);
    bool CheckBindPhone(const std::string& account, Done done);

    // ---- Phones and messengers that log in

    enum VerifyCode : int { ForLogin = 4, ForRegistration = 5 };
    bool SendVerifyCode(const std::string& phone, VerifyCode purpose, Done done);
    bool SendPhoneLogin(const std::string& phone, const std::string& code, Done done);
    bool RefreshPhoneLoginToken(const std::string& phone, const std::string& token, Done done);
    bool GetPhoneLoginToken(const std::string& account, const std::string& authToken, Done done);
    bool SendWXAuthCode(const std::string& code, Done done) { return SendWX("code", code, std::move(done)); }
    bool SendWXToken(const std::string& token, Done done) { return SendWX("access_token", token, std::move(done)); }
    bool ConvertTokenToMD5(const std::string& token, const std::string& appId, int classId, const std::string& platform,
                           Done done);

    // ---- New accounts. A phone number proves itself with a code.

    bool RegesterAccount(const std::string& account, const std::string& password, const std::string& code, Done done);
    bool RegPhone(const std::string& phone, const std::string& code, Done done);

    // ---- Through whom the account came

    bool GetTid(Done done);
    bool RegOldPlayer(Done done);
    bool BindParentsPackage(Done done);

    bool IsBusy() const { return m_net.IsBusy(); }

    // Through whom this installation came; the register service gives the number out once. Empty until then.
    static std::string Tid();
    static void KeepTid(const std::string& tid);
    static bool HasPromoter();

private:
    using Fields = std::initializer_list<std::pair<std::string_view, std::string>>;
    bool SendForm(std::string_view action, Fields fields, Done done);
    bool Forward(std::string_view path, const nlohmann::ordered_json& request, Done done);
    bool SendWX(const char* kind, const std::string& value, Done done);

    PayRegisterNet m_net{PayRegisterNet::Registration};
};

// What logs may say of a request: its secrets are gone.
std::string WithoutSecrets(nlohmann::ordered_json request);

// The sign of a request for a code by SMS: the digest of its values and the key that the service has too.
std::string SignOfCode(std::string_view values);
