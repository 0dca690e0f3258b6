#include "game/gui/action/action_documents.h"

#include "common/json.h"
#include "game/lua/lua_manager.h"
#include "game/util/values/json_extension.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <set>

namespace action {

using Names = std::vector<std::string>;

// What an entry may say. Each kind uses its own part of it.
struct ActionData {
    const struct ActionKind* kind = nullptr;
    const EaseKind* ease = nullptr;
    EaseParams params{};
    float duration = 0, scaleX = 0, scaleY = 0, angle = 0;
    RDPoint position;
    uint8_t opacity = 0;
    std::optional<uint32_t> times;
    std::optional<std::string> callName, callParam, tag;
    std::optional<Names> tags;
};

// ---- The kinds

using Parts = std::vector<ActionPtr>; // of the entries that it names

struct ActionKind {
    enum Reads : char { Nothing, Values, Tags, Tag, TagAndTimes, Call };

    std::string_view name;
    Reads reads;
    ActionPtr (*make)(const ActionData& data, Parts parts);
    bool isEased = false;
};

namespace {

ActionPtr MakeCall(const ActionData& data, Parts)
{
    return CallFunc::create([name = *data.callName, param = data.callParam] {
        param ? LuaManager::CallFunction(name, *param) : LuaManager::CallFunction(name);
    });
}

ActionPtr MakeCallN(const ActionData& data, Parts)
{
    return CallFuncN::create([name = *data.callName, param = data.callParam](RDWndBase* window) {
        const int handle = window ? window->GetGUIID() : 0;
        param ? LuaManager::CallFunction(name, handle, *param) : LuaManager::CallFunction(name, handle);
    });
}

using D = const ActionData&;
constexpr ActionKind kKinds[] = {
    {"Sequence", ActionKind::Tags, [](D, Parts parts) { return Sequence::create(std::move(parts)); }},
    {"Spawn", ActionKind::Tags, [](D, Parts parts) { return Spawn::create(std::move(parts)); }},
    {"Repeat", ActionKind::TagAndTimes, [](D d, Parts parts) { return Repeat::create(parts[0], *d.times); }},
    {"RepeatForever", ActionKind::Tag, [](D, Parts parts) { return RepeatForever::create(parts[0]); }},
    {"RotateTo", ActionKind::Values, [](D d, Parts) { return RotateTo::create(d.duration, -d.angle); }, true},
    {"RotateBy", ActionKind::Values, [](D d, Parts) { return RotateBy::create(d.duration, -d.angle); }, true},
    {"MoveBy", ActionKind::Values, [](D d, Parts) { return MoveBy::create(d.duration, d.position); }, true},
    {"MoveTo", ActionKind::Values, [](D d, Parts) { return MoveTo::create(d.duration, d.position); }, true},
    {"ScaleTo", ActionKind::Values, [](D d, Parts) { return ScaleTo::create(d.duration, d.scaleX, d.scaleY); }, true},
    {"ScaleBy", ActionKind::Values, [](D d, Parts) { return ScaleBy::create(d.duration, d.scaleX, d.scaleY); }, true},
    {"FadeTo", ActionKind::Values, [](D d, Parts) { return FadeTo::create(d.duration, d.opacity); }, true},
    {"FadeIn", ActionKind::Values, [](D d, Parts) { return FadeIn::create(d.duration); }, true},
    {"FadeOut", ActionKind::Values, [](D d, Parts) { return FadeOut::create(d.duration); }, true},
    {"DelayTime", ActionKind::Values, [](D d, Parts) { return DelayTime::create(d.duration); }, true},
    {"Show", ActionKind::Nothing, [](D, Parts) { return Show::create(); }},
    {"Hide", ActionKind::Nothing, [](D, Parts) { return Hide::create(); }},
    {"ToggleVisibility", ActionKind::Nothing, [](D, Parts) { return ToggleVisibility::create(); }},
    {"RemoveSelf", ActionKind::Nothing, [](D, Parts) { return RemoveSelf::create(); }},
    {"Place", ActionKind::Values, [](D d, Parts) { return Place::create(d.position); }},
    {"CallFunc", ActionKind::Call, MakeCall},
    {"CallFuncN", ActionKind::Call, MakeCallN},
};

// ---- Reading. A fault's text ends it.

struct Fault {
    std::string text;
};

template <class... Args>
[[noreturn]] void Fail(fmt::format_string<Args...> format, Args&&... args)
{
    throw Fault{fmt::format(format, std::forward<Args>(args)...)};
}

// One text after the other, each in its marks and with a blank behind it.
std::string Quoted(const Names& names)
{
    std::string text;
    for (const std::string& name : names)
        text.append("\"").append(name).append("\" ");
    return text;
}

OrderedJson ParseDoc(std::string_view document)
{
    if (document.empty())
        Fail("Json is empty");
    OrderedJson json;
    try {
        json = OrderedJson::parse(document);
    } catch (const OrderedJson::exception& error) {
        Fail("Json parse error. {0}", error.what());
    }
    if (!json.is_object())
        Fail("Json is not object");
    return json;
}

const OrderedJson* Member(const OrderedJson& object, const char* name)
{
    const auto found = object.find(name);
    return found == object.end() ? nullptr : &*found;
}

// A text that must be there, of the member that `where` names.
std::string NeedText(const OrderedJson& object, const char* name, const std::string& where)
{
    const OrderedJson* const value = Member(object, name);
    if (!value)
        Fail("{0}{1} is null", where, name);
    if (!value->is_string())
        Fail("{0}{1} is not string", where, name);
    if (value->get_ref<const std::string&>().empty())
        Fail("{0}{1} is empty", where, name);
    return *value;
}

std::optional<std::string> ReadText(const OrderedJson& entry, const char* name)
{
    const OrderedJson* const value = Member(entry, name);
    if (value && !value->is_string())
        Fail("{0} is not string", name);
    return value ? std::optional(value->get<std::string>()) : std::nullopt;
}

void ReadValues(const OrderedJson& entry, ActionData& data)
{
    const auto number = [&](const char* name) -> const OrderedJson* {
        const OrderedJson* const value = Member(entry, name);
        if (value && !value->is_number())
            Fail("{0} is not number", name);
        return value;
    };
    const auto whole = [](const OrderedJson& value) { return JsonExtension::AsInt(nlohmann::json(value)); };
    if (const OrderedJson* const value = number("Duration"))
        data.duration = value->get<float>();
    if (const OrderedJson* const value = number("PositionX"))
        data.position.x = whole(*value);
    if (const OrderedJson* const value = number("PositionY"))
        data.position.y = whole(*value);
    for (const auto& [name, field] :
         {std::pair{"ScaleX", &ActionData::scaleX}, {"ScaleY", &ActionData::scaleY}, {"Angle", &ActionData::angle}})
        if (const OrderedJson* const value = number(name))
            data.*field = value->get<float>();
    if (const OrderedJson* const value = number("Opacity"))
        data.opacity = uint8_t(whole(*value));
    if (const OrderedJson* const value = number("Times"))
        data.times = uint32_t(whole(*value));
    data.callName = ReadText(entry, "CallName");
    data.callParam = ReadText(entry, "CallParam");
    data.tag = ReadText(entry, "Tag");
    if (const OrderedJson* const tags = Member(entry, "Tags")) {
        if (!tags->is_array())
            Fail("Tags is not array");
        data.tags.emplace();
        for (size_t i = 0; i < tags->size(); ++i)
            (*tags)[i].is_string() ? data.tags->push_back((*tags)[i]) : Fail("Tags:{0} is not string", i);
    }
}

void ReadEntry(const OrderedJson& entry, ActionData& data)
{
    const ActionKind::Reads reads = data.kind->reads;
    if (reads == ActionKind::Nothing)
        return;
    ReadValues(entry, data);
    if ((reads == ActionKind::Tags && !data.tags && !data.tag) ||
        ((reads == ActionKind::Tag || reads == ActionKind::TagAndTimes) && !data.tag))
        Fail("Tags is null");
    if (reads == ActionKind::TagAndTimes && !data.times)
        Fail("Times is null");
    if (reads == ActionKind::Call && !data.callName)
        Fail("CallName is null");
}

void ReadEase(const OrderedJson& entry, const std::string& where, ActionData& data)
{
    if (!Member(entry, "Ease"))
        return;
    const std::string name = NeedText(entry, "Ease", where);
    data.ease = EaseKind::Find(name);
    if (!data.ease)
        Fail("{0}Ease({1}) is not supported", where, name);
    const OrderedJson* const params = Member(entry, "EaseParams");
    if (params && !params->is_array())
        Fail("{0}Ease({1}) EaseParams is not array", where, name);
    for (size_t i = 0; params && i < std::min<size_t>(params->size(), 5); ++i) {
        if (!(*params)[i].is_number())
            Fail("{0}Ease({1}) EaseParams({2}) is not float", where, name, i);
        if (i < data.params.size())
            data.params[i] = (*params)[i].get<float>();
    }
}

auto ParseActions(const OrderedJson& document)
{
    std::map<std::string, std::shared_ptr<const ActionData>, std::less<>> entries;
    const OrderedJson* const actions = Member(document, "Actions");
    if (actions && !actions->is_object())
        Fail("[Actions] is not object");
    int number = 0;
    if (actions)
        for (const auto& [tag, entry] : actions->items()) {
            ++number;
            if (!entry.is_object())
                Fail("[Actions({0})] is not object", number);
            if (tag.empty())
                Fail("[Actions({0})] Tag is empty", number);
            const std::string where = fmt::format("[Actions({0})] ", tag);
            const std::string kind = NeedText(entry, "Action", where);
            const auto data = std::make_shared<ActionData>();
            data->kind = std::ranges::find(kKinds, kind, &ActionKind::name);
            if (data->kind == std::end(kKinds))
                Fail("{0}Action({1}) is not supported", where, kind);
            try {
                ReadEntry(entry, *data);
            } catch (const Fault& fault) {
                Fail("{0}Action({1}) {2}", where, kind, fault.text);
            }
            ReadEase(entry, where, *data);
            entries[tag] = data;
        }
    return entries;
}

Names ParseImports(const OrderedJson& document)
{
    Names names;
    const OrderedJson* const imports = Member(document, "Imports");
    if (imports && !imports->is_array())
        Fail("[Imports] is not array");
    for (size_t i = 0; imports && i < imports->size(); ++i) {
        if (!(*imports)[i].is_string())
            Fail("[Imports({0})] is not string", i);
        if (const std::string name = (*imports)[i]; std::ranges::find(names, name) == names.end())
            names.push_back(name);
    }
    return names;
}

} // namespace

// ---- Building

struct Serialization::Builder {
    static constexpr int kMost = 10000; // an entry may be named often

    const Entries& entries;
    Names open{}; // that are being built
    int made = 0;

    ActionPtr Build(const std::string& tag)
    {
        const auto found = entries.find(tag);
        if (found == entries.end())
            Fail("Tag:({0}) is not exist", tag);
        if (std::ranges::find(open, tag) != open.end())
            Fail("Tag:({0}) names itself", tag);
        if (++made > kMost)
            Fail("Tag:({0}) has more than {1} actions", tag, kMost);
        open.push_back(tag);
        const ActionData& data = *found->second;
        ActionPtr action = data.kind->make(data, PartsOf(data));
        if (action && data.ease && data.kind->isEased)
            action = Ease::create(action, data.ease->name, data.params);
        open.pop_back();
        return action;
    }

    Parts PartsOf(const ActionData& data)
    {
        const ActionKind::Reads reads = data.kind->reads;
        if (reads != ActionKind::Tags && reads != ActionKind::Tag && reads != ActionKind::TagAndTimes)
            return {};
        const Names names = reads == ActionKind::Tags && data.tags ? *data.tags : Names{*data.tag};
        if (names.empty() || names.front().empty())
            Fail("Tags is empty");
        Parts parts;
        for (const std::string& name : names) {
            parts.push_back(Build(name));
            if (!parts.back())
                Fail("Tag:{0} create failed", name);
        }
        return parts;
    }
};

Expected<bool> Serialization::addGlobalAction(std::string_view document)
try {
    for (auto& [tag, entry] : ParseActions(ParseDoc(document)))
        _globalActions[tag] = entry;
    return true;
} catch (const Fault& fault) {
    return ExpectedError{fault.text};
}

Expected<ActionPtr> Serialization::addAction(std::string_view document) const
try {
    const OrderedJson json = ParseDoc(document);
    const Names imports = ParseImports(json);
    Names missing, twice;
    std::ranges::copy_if(imports, std::back_inserter(missing),
                         [this](const std::string& name) { return !_globalActions.contains(name); });
    if (!missing.empty())
        Fail("[Imports] The [{0}] not exist in GlobalTags", Quoted(missing));
    Entries entries = ParseActions(json);
    for (const auto& [tag, entry] : entries)
        if (_globalActions.contains(tag))
            twice.push_back(tag);
    if (!twice.empty())
        Fail("[Actions] The [{0}] duplicate with GlobalTags", Quoted(twice));
    for (const std::string& name : imports)
        entries[name] = _globalActions.find(name)->second;

    const OrderedJson* const what = Member(json, "RunAction");
    if (!what)
        Fail("[RunAction] is null");
    if (!what->is_object())
        Fail("[RunAction] is not object");
    const std::string tag = NeedText(*what, "Tag", "[RunAction] "), run = NeedText(*what, "Run", "[RunAction] ");
    if (!entries.contains(run))
        Fail("[RunAction] Run({0}) not exist", run);
    const ActionPtr action = Builder{entries}.Build(run);
    if (!action)
        Fail("Tag:({0}) Run:({1}) create failed", tag, run);
    action->tag = tag;
    return action;
} catch (const Fault& fault) {
    return ExpectedError{fault.text};
}

} // namespace action
