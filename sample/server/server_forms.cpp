// Server forms, whichever way they come. Without scripts of its own, the server answers what it has understood.
#include "game/net/submit_form.h"
#include "game/protocol/form_messages.h"
#include "sample/server/families.h"
#include "sample/server/feature.h"
#include "sample/server/forge.h"
#include "sample/server/guard.h"
#include "sample/server/heroes.h"

#include <fmt/format.h>

#include <cstring>

namespace sample {
namespace {

using namespace protocol;

std::string Shown(const PARAM_INFO& parameter)
{
    if (parameter.value.size() < 2)
        return "<no value>";
    const std::string data(parameter.value.begin() + 2, parameter.value.end());
    if (parameter.type == 9)
        return data;
    int64_t number = parameter.type % 2 && !data.empty() && data.back() < 0 ? -1 : 0; // odd types have a sign
    std::memcpy(&number, data.data(), std::min(data.size(), sizeof number));
    return std::to_string(number);
}

std::string Shown(const SubmitForm& form)
{
    std::string text = fmt::format("{}.{}(", form.script_name, form.function_name);
    for (size_t i = 0; i < form.info.size(); ++i)
        text += (i ? ", " : "") + Shown(form.info[i]);
    return text + ")";
}

// The last challenge that went out. A person who comes back on another connection still answers it.
struct Challenge {
    std::array<u8, 32> bytes{};
};

void Answer(Client& client, const std::string& form)
{
    SubmitFormAck ack;
    ack.script_name = form.substr(0, form.find('.'));
    ack.result = form;
    client.Send(ack);
}

// Some features have an answer of their own.
void Answer(Client& client, const SubmitForm& form)
{
    if (Families::Answer(client, form.script_name, form.function_name, form.info))
        return;
    std::optional<std::string> result = Guard::Answer(client, form.script_name, form.info);
    if (!result)
        result = Forge::Answer(client, form);
    if (!result)
        result = Heroes::Answer(client, form.script_name, form.function_name);
    if (!result)
        return Answer(client, Shown(form));
    SubmitFormAck ack;
    ack.script_name = form.script_name;
    ack.result = *result;
    client.Send(ack);
}

void OnAnsweredForm(Client& client, const SubmitForm2& form)
{
    const auto expected = AnswerFormChallenge(client.Get<Challenge>().bytes, FormNumbers::Load().challengeModulus);
    SubmitForm plain;
    Convert(form, plain);
    if (form.check == expected)
        Answer(client, plain);
    else
        Answer(client, std::string("<wrong answer>"));
}

void OnScrambledForm(Client& client, const SubmitForm4& form)
{
    i32 count = 0;
    const auto plain = UnscrambleForm(form, client.session->role, count, FormNumbers::Load());
    if (plain)
        Answer(client, *plain);
    else
        Answer(client, std::string("<another role's>"));
}

void Remember(Client& client, const SubmitFormAck2& ack)
{
    client.Get<Challenge>().bytes = ack.check;
}

const Enter s_forms{
    {.loggedIn = {On<SubmitForm>(Answer), On(OnAnsweredForm), On(OnScrambledForm)}, .sends = {On(Remember)}}};

} // namespace
} // namespace sample
