#include "sample/server/server_forms.h"

#include "game/net/submit_form.h"

#include <fmt/format.h>

#include <cstring>

namespace sample {
namespace {

using protocol::PARAM_INFO;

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

template <class Form>
std::string Shown(const Form& form)
{
    std::string text = fmt::format("{}.{}(", form.script_name, form.function_name);
    for (size_t i = 0; i < form.info.size(); ++i)
        text += (i ? ", " : "") + Shown(form.info[i]);
    return text + ")";
}

} // namespace

std::string ReadForm(const protocol::AnyMessage& message, uint64_t role, const std::array<uint8_t, 32>& challenge)
{
    if (const auto* plain = message.As<protocol::SubmitForm>())
        return Shown(*plain);
    if (const auto* answered = message.As<protocol::SubmitForm2>())
        return answered->check == AnswerFormChallenge(challenge, FormNumbers::Load().challengeModulus)
                   ? Shown(*answered)
                   : "<wrong answer>";
    if (const auto* scrambled = message.As<protocol::SubmitForm4>()) {
        int32_t count = 0;
        const auto plain = UnscrambleForm(*scrambled, role, count, FormNumbers::Load());
        return plain ? Shown(*plain) : "<another role's>";
    }
    return {};
}

} // namespace sample
