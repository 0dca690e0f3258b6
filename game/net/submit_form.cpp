#include "game/net/submit_form.h"

#include "common/cipher_keys.h"
#include "engine/core/random.h"
#include "game/base/debug.h"
#include "game/framework/modules.h"
#include "game/net/net_module.h"
#include "game/session/game_status.h"

#include <algorithm>
#include <cstring>
#include <string>

using namespace protocol;

namespace {

template <class T>
T Read(const uint8_t* at)
{
    T value;
    std::memcpy(&value, at, sizeof value);
    return value;
}

void Scramble(std::span<uint8_t> data, uint64_t key)
{
    for (size_t i = 0; i < data.size(); ++i)
        data[i] ^= uint8_t(key >> (i % 8 * 8));
}

// The name, a zero byte, and noise behind it.
std::array<uint8_t, 256> NameBlock(const std::string& name)
{
    std::array<uint8_t, 256> block;
    for (uint8_t& byte : block)
        byte = uint8_t(engine::Random::Int(1, 254));
    std::copy(name.begin(), name.end(), block.begin());
    if (name.size() < block.size())
        block[name.size()] = 0;
    return block;
}

// How many bytes of a parameter count, by its type.
int32_t SizeOf(uint8_t type, size_t length)
{
    return type >= 1 && type <= 8 ? 1 << (type - 1) / 2 : type == 9 ? int32_t(std::min<size_t>(length, 1024)) : 0;
}

} // namespace

FormNumbers FormNumbers::Load()
{
    const auto number = [](const char* name) { return std::stoull(common::CipherKeys::Get(name)); };
    return {int32_t(number("form_challenge.modulus")), number("form_scrambler.multiplier"),
            number("form_scrambler.increment"), number("form_scrambler.modulus")};
}

std::array<uint8_t, 32> AnswerFormChallenge(const std::array<uint8_t, 32>& challenge, int32_t modulus)
{
    std::array<uint8_t, 32> answer{};
    const auto write = [&](uint32_t value) { std::memcpy(answer.data(), &value, sizeof value); };
    const uint8_t* at = challenge.data() + 1;
    switch (challenge[0]) {
    case 1: {
        const uint8_t rounds = at[0];
        uint32_t ring[3] = {Read<uint32_t>(at + 1), Read<uint32_t>(at + 5), 0};
        size_t next = 2;
        for (int i = 0; i < rounds; ++i) {
            const auto sum = int32_t(ring[(next + 2) % 3] + ring[(next + 1) % 3]);
            ring[next] = uint32_t(sum % modulus);
            next = (next + 1) % 3;
        }
        write(ring[next]);
        break;
    }
    case 2:
        write((Read<uint32_t>(at + 12) * Read<uint32_t>(at) + Read<uint32_t>(at + 8)) | Read<uint32_t>(at + 4));
        break;
    case 3:
        for (int i = 0; i < 8; ++i) {
            const int32_t value = int8_t(at[2 + i]);
            answer[i] = uint8_t((uint32_t(value) << at[0] % 32) | uint32_t(value >> at[1] % 32));
        }
        break;
    default:
        break;
    }
    return answer;
}

std::optional<SubmitForm4> ScrambleForm(const SubmitForm& form, uint64_t roleId, int32_t count,
                                        const FormNumbers& numbers)
{
    SubmitForm4 scrambled;
    if (std::max(form.script_name.size(), form.function_name.size()) > scrambled.script_name.size())
        return std::nullopt;
    uint64_t state = numbers.Next(roleId);
    scrambled.form_count = uint32_t(count) ^ uint32_t(state);
    state = numbers.Next(state + uint64_t(int64_t(count)));
    scrambled.script_name = NameBlock(form.script_name);
    Scramble(scrambled.script_name, state);
    state = numbers.Next(state);
    scrambled.function_name = NameBlock(form.function_name);
    Scramble(scrambled.function_name, state);

    scrambled.num = form.num;
    for (const PARAM_INFO& parameter : form.info) {
        PARAM_INFO2& to = scrambled.info.emplace_back();
        to.value.assign(parameter.value.begin() + ptrdiff_t(std::min<size_t>(2, parameter.value.size())),
                        parameter.value.end());
        to.value.push_back(0);
        to.size = SizeOf(parameter.type, to.value.size());
        state = numbers.Next(state);
        to.type = parameter.type ^ uint8_t(state);
        state = numbers.Next(state);
        Scramble(to.value, state);
    }
    return scrambled;
}

std::optional<SubmitForm> UnscrambleForm(SubmitForm4 form, uint64_t roleId, int32_t& count, const FormNumbers& numbers)
{
    SubmitForm plain;
    const auto nameOf = [](const std::array<uint8_t, 256>& block) {
        return std::string(block.begin(), std::find(block.begin(), block.end(), 0));
    };
    uint64_t state = numbers.Next(roleId);
    count = int32_t(form.form_count ^ uint32_t(state));
    state = numbers.Next(state + uint64_t(int64_t(count)));
    Scramble(form.script_name, state);
    plain.script_name = nameOf(form.script_name);
    state = numbers.Next(state);
    Scramble(form.function_name, state);
    plain.function_name = nameOf(form.function_name);
    for (PARAM_INFO2& parameter : form.info) {
        state = numbers.Next(state);
        const uint8_t type = parameter.type ^ uint8_t(state);
        state = numbers.Next(state);
        Scramble(parameter.value, state);
        if (type < 1 || type > 9 || parameter.value.empty())
            return std::nullopt;
        if (type == 9)
            parameter.value.pop_back();
        else
            parameter.value.resize(size_t(SizeOf(type, 0)));
        PARAM_INFO& to = plain.info.emplace_back();
        to.type = type;
        to.value = {uint8_t(parameter.value.size()), uint8_t(parameter.value.size() >> 8)};
        to.value.insert(to.value.end(), parameter.value.begin(), parameter.value.end());
    }
    SetCounts(plain);
    return plain;
}

AnyMessage PackSubmitForm(SubmitForm form)
{
    SetCounts(form);
    GameStatus& status = GameStatus::Instance();
    if (status.m_UseCryptedForm) {
        const std::optional<SubmitForm4> scrambled =
            ScrambleForm(form, status.m_PlayerSelfID, status.m_SubFormCount + 1, FormNumbers::Load());
        if (!scrambled) {
            CDebug::LogError("the form {0} isn't sent: its names may have 256 bytes", form.script_name);
            return {};
        }
        ++status.m_SubFormCount;
        AnyMessage message(SubmitForm4::kLayout);
        *message.As<SubmitForm4>() = *scrambled;
        return message;
    }
    const auto& challenge = status.m_SubmitFormCheckBuff;
    if (std::any_of(challenge.begin(), challenge.end(), [](uint8_t byte) { return byte != 0; })) {
        AnyMessage message(SubmitForm2::kLayout);
        SubmitForm2& answered = *message.As<SubmitForm2>();
        Convert(form, answered);
        answered.check = AnswerFormChallenge(challenge, FormNumbers::Load().challengeModulus);
        return message;
    }
    AnyMessage message(SubmitForm::kLayout);
    *message.As<SubmitForm>() = std::move(form);
    return message;
}

bool SendSubmitForm(SubmitForm form)
{
    const AnyMessage message = PackSubmitForm(std::move(form));
    if (!message)
        return false;
    if (NetModule* net = Modules::Net())
        net->Send(message.GetLayout(), message.Get());
    return true;
}
