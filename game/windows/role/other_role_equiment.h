// What another player wears, or the player's own hero, as the server tells those who ask. It stays open while they ask
// about others.
#pragma once

#include "game/protocol/role_messages.h"
#include "game/windows/role/equiment_page.h"

#include <cstdint>
#include <string>
#include <vector>

class OtherRoleEquiment : public EquimentPage {
public:
    explicit OtherRoleEquiment(const std::string& ID);
    void ShowPlayer(const protocol::PlayerQueryNtf64& player);

protected:
    void OnDestroy() override;

private:
    void SetPlayerInfo(const protocol::PlayerQueryNtf64& player);
    void SetEquiement(const std::vector<protocol::ITEM_INFO_64>& items);
    void ClearRoleEquipItem();

    uint64_t m_PlayerGuid = 0;
    std::string m_PlayerName;
    std::vector<uint64_t> m_EquimentItem; // the store knows them for as long as they are shown
};
