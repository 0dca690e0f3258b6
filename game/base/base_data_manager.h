// A feature's data: one for the process, and what belongs to a login can be cleared.
#pragma once

#include "game/base/singleton.h"

#include <string>

class IBaseDataManager {
public:
    virtual ~IBaseDataManager() = default;
    std::string LogicScript; // the script that carries its logic
    virtual void Clear() = 0;
    virtual void Initialization() {}
};

template <class T>
class BaseDataManager : public Singleton<T>, public IBaseDataManager {};
