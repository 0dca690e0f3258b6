// Classes that the lower floors make by name only. Each registers itself next to its code; a name that nobody
// registered is skipped by whoever asks.
//
//     GAME_CLASS(Module, NetModule)     // in net_module.cpp, at file scope
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

template <class Base>
class ClassTable {
public:
    using Make = std::unique_ptr<Base> (*)();
    static void Register(std::string_view name, Make make) { All()[std::string(name)] = make; }
    static std::unique_ptr<Base> Create(std::string_view name)
    {
        const auto found = All().find(name);
        return found == All().end() ? nullptr : found->second();
    }

private:
    static std::map<std::string, Make, std::less<>>& All()
    {
        static std::map<std::string, Make, std::less<>> all;
        return all;
    }
};

#define GAME_CLASS(Base, Type)                                                                                         \
    [[maybe_unused]] static const bool s_tabled##Type = [] {                                                           \
        ClassTable<Base>::Register(#Type, []() -> std::unique_ptr<Base> { return std::make_unique<Type>(); });         \
        return true;                                                                                                   \
    }();
