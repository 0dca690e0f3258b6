// Potions that a role drinks by itself when its health or mana is low, as the protection settings say. The hero
// companion has rules of its own, and a bag.
#pragma once

#include "game/settings/protect_setting.h"

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

class ItemGUIDataCL;
class PlayerSelf;

class Protection {
public:
    using Rules = std::array<SelfProtectData, GameProtectSettingData::PROTECT_DATA_COUNT>;

    explicit Protection(PlayerSelf& self) : m_Self(self) {}
    virtual ~Protection() = default;

    // Takes the settings over; no rule acts before its own delay has passed.
    virtual void LoadProtectSettingData();
    const Rules& GetProtectData() const { return m_SelfProtectData; }

    void Update();                        // once a frame
    void SelfOnAttack(uint64_t attacker); // he was hit

protected:
    virtual GameProtectSettingData* Settings() const;
    virtual bool UNPackItemByItemID(uint32_t item);
    // Every cell of the bag until one of them was used.
    virtual bool SearchBag(const std::function<bool(const ItemGUIDataCL&)>& use);

    bool IsTriggered(const SelfProtectData& rule) const;
    bool OnPreTriggerProtect(int index) const; // the scripts may forbid it
    bool UseProtectItemOrUnpackItem(int index);
    bool UseIf(const ItemGUIDataCL& slot, SelfProtectData& rule, bool fits);

    PlayerSelf& m_Self;
    Rules m_SelfProtectData{};
};
