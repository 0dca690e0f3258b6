// An object that scripts may hold: they know it by a number, which it gets when it is first handed to them. Numbers
// count from 1 and are never used again.
//
// A number means that very object and nothing else. A copy has none, not even the one that a move
// makes, and when the object ends or goes back to its pool
// the number means nothing any more. Main thread only.
#pragma once

#include <typeinfo>

class IPointerInterface {
public:
    IPointerInterface() = default;
    IPointerInterface(const IPointerInterface&) noexcept {}
    IPointerInterface& operator=(const IPointerInterface&) noexcept { return *this; } // keeps its own
    ~IPointerInterface() { ReleasePointer(); }

    int GetPointer() const { return m_Pointer; } // 0 for none
    // For pools: the next use of the object is another thing to the scripts.
    void ReleasePointer();

    template <class T>
    static int Give(T& object)
    {
        return Give(object, &object, typeid(T));
    }
    // For an object that has it as a member.
    template <class T>
    static int Give(IPointerInterface& pointer, T& object)
    {
        return Give(pointer, &object, typeid(T));
    }
    static bool Exists(int pointer); // of whatever class
    // None when the number means nothing, or an object of another class.
    template <class T>
    static T* Find(int pointer)
    {
        return static_cast<T*>(Find(pointer, typeid(T)));
    }

private:
    static int Give(IPointerInterface& base, void* object, const std::type_info& type);
    static void* Find(int pointer, const std::type_info& type);

    int m_Pointer = 0;
};
