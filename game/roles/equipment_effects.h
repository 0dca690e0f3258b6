// Effects on what a figure wears: each is there as long as its part is.
#pragma once

#include "game/models/avatar.h"

#include <cstdint>
#include <functional>
#include <vector>

class EquipmentEffects {
public:
    // Makes one on the figure and answers its handle, 0 when there is none of that kind: see RoleEffects.
    using Make = std::function<uint64_t(uint32_t magic)>;

    void Add(int part, uint32_t magic);
    void Remove(int part, uint32_t magic);
    void Clear(int part);
    void Clear();
    // All that a part has, in place of what it had.
    void Set(int part, const std::vector<uint32_t>& magics);
    std::vector<uint32_t> Of(int part) const;
    bool IsEmpty() const { return m_Effects.empty(); }

    // Once a frame.
    void Update(Avatar& figure, const Make& make);

private:
    struct Effect {
        int part;
        uint32_t magic;
        uint64_t shown = 0;
    };
    template <class Test>
    void RemoveIf(Test test);

    std::vector<Effect> m_Effects;
};
