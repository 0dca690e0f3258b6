// The one instance of a class, made on first use.
//
//     class Framework : public Singleton<Framework> { ... };   Framework::Instance().Update();
//
// The instance lives as long as the process, so it may be used from whatever ends last. First use from several threads
// at once makes one.
//
// Each source that asks for it compiles all that makes one. For a large class its header says, behind the class,
// `extern template class Singleton<Framework>;`, and its source `template class Singleton<Framework>;`.
#pragma once

template <class T>
class Singleton {
public:
    static T& Instance();

    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;
};

template <class T>
T& Singleton<T>::Instance()
{
    static T* instance = new T();
    return *instance;
}
