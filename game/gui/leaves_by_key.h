// For windows that the back key doesn't only close: it leads from them to where their own way back does.
#pragma once

struct LeavesByKey {
    virtual void LeaveByKey() = 0;

protected:
    ~LeavesByKey() = default;
};
