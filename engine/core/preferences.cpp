#include "engine/core/preferences.h"

#include "common/file.h"
#include "common/json.h"
#include "engine/core/device.h"
#include "engine/core/log.h"

namespace engine {
namespace {

struct State {
    nlohmann::json values = nlohmann::json::object();
    std::string path; // that the values were read from
    bool changed = false;
};

State Read()
{
    State state;
    state.path = Folders::Data() + "/preferences.json";
    if (const auto text = common::ReadFile(state.path)) {
        nlohmann::json values = nlohmann::json::parse(*text, nullptr, false);
        if (values.is_object())
            state.values = std::move(values);
        else
            LogWarning("the preferences in {} are damaged: starting with none", state.path);
    }
    return state;
}

State& The()
{
    static State state = Read();
    return state;
}

template <class T, class Is>
T Read(std::string_view key, T otherwise, Is is)
{
    const nlohmann::json& values = The().values;
    const auto found = values.find(key);
    return found != values.end() && (found.value().*is)() ? found->template get<T>() : otherwise;
}

template <class T>
void Write(std::string_view key, T value)
{
    nlohmann::json& slot = The().values[std::string(key)];
    if (slot == value)
        return;
    slot = value;
    The().changed = true;
}

} // namespace

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise)
{
    return Read<int64_t>(key, otherwise, &nlohmann::json::is_number_integer);
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise)
{
    return Read<std::string>(key, std::string(otherwise), &nlohmann::json::is_string);
}

void Preferences::Set(std::string_view key, int64_t value)
{
    Write(key, value);
}

void Preferences::Set(std::string_view key, std::string_view value)
{
    Write(key, std::string(value));
}

void Preferences::Remove(std::string_view key)
{
    if (The().values.erase(std::string(key)))
        The().changed = true;
}

bool Preferences::Save()
{
    State& state = The();
    if (!state.changed)
        return true;
    if (!common::ReplaceFile(state.path, state.values.dump(1, ' ', false, nlohmann::json::error_handler_t::replace),
                             0600))
        return false;
    state.changed = false;
    return true;
}

} // namespace engine
