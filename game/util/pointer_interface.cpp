#include "game/util/pointer_interface.h"

#include <unordered_map>

namespace {

struct Entry {
    void* object;
    const std::type_info* type;
};

// Never destroyed: objects may end after everything else.
std::unordered_map<int, Entry>& Objects()
{
    static auto* objects = new std::unordered_map<int, Entry>;
    return *objects;
}

} // namespace

int IPointerInterface::Give(IPointerInterface& base, void* object, const std::type_info& type)
{
    static int last = 0;
    if (base.m_Pointer == 0) {
        base.m_Pointer = ++last;
        Objects()[base.m_Pointer] = {object, &type};
    }
    return base.m_Pointer;
}

bool IPointerInterface::Exists(int pointer)
{
    return Objects().contains(pointer);
}

void* IPointerInterface::Find(int pointer, const std::type_info& type)
{
    const auto found = Objects().find(pointer);
    return found != Objects().end() && *found->second.type == type ? found->second.object : nullptr;
}

void IPointerInterface::ReleasePointer()
{
    if (m_Pointer != 0)
        Objects().erase(m_Pointer);
    m_Pointer = 0;
}
