// Effects that wait, hidden and with their models, for their next use. One stack for each class and configuration. Main
// thread only.
#pragma once

#include "game/skills/magic.h"

#include <cstdint>
#include <typeindex>
#include <vector>

class MagicCache {
public:
    static constexpr size_t kMost = 500;   // that wait
    static constexpr double kLongest = 60; // seconds that one waits

    static MagicCache& The();

    // The one that came last, ready to begin anew; none when nobody waits.
    template <class T>
    NodeRef<T> Take(int32_t id)
    {
        return static_cast<T*>(Take(typeid(T), id).Get());
    }
    void Give(NodeRef<Magic> magic);
    // Sometimes: those that waited too long go, and some when there are too many.
    void Trim();
    void Clear();
    size_t Count() const;

private:
    struct Idle {
        NodeRef<Magic> magic;
        double since;
    };
    struct Stack {
        std::type_index kind;
        int32_t id;
        std::vector<Idle> idle;
    };
    NodeRef<Magic> Take(std::type_index kind, int32_t id);
    Stack* Find(std::type_index kind, int32_t id);

    std::vector<Stack> m_Stacks;
    double m_Timer = 0;
};
