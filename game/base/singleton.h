// The one instance of a class, made on first use.
//
//     class Framework : public Singleton<Framework> { ... };   Framework::Instance().Update();
//
// The instance lives as long as the process, so it may be used from whatever ends last. First use from several threads
// at once makes one.
#pragma once

template <class T>
class Singleton {
public:
    static T& Instance()
    {
        static T* instance = new T();
        return *instance;
    }

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;
};
