// The player's achievements, as the server tells them. The scripts show them, and claim what they are worth.
#pragma once

#include "game/base/owner.h"
#include "game/protocol/dialog_messages.h"

#include <cstdint>
#include <map>

class AchieveDataMgr : public OwnedStore<AchieveDataMgr, Owner::Role> {
public:
    struct FinishStatic {
        int Finish = 0, All = 0;
    };

    static void AchieveStateQueryReq();
    void OnRecv_GloryStateAck(const protocol::GloryStateAck& states);

    uint8_t StateByAchieveID(int id) const;                          // 1 is unfinished; 0 for one that nobody told of
    const FinishStatic* FinishStaticByAchieveTypeID(int type) const; // none without any
    const FinishStatic& AllFinishStatic() const { return m_AchieveFinishAllStatic; }

private:
    std::map<int, uint8_t> m_AchieveMap; // states by id
    std::map<int, FinishStatic> m_AchieveFinishMap;
    FinishStatic m_AchieveFinishAllStatic;
};
