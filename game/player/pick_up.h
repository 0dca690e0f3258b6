// Things on the ground that the player takes: what he stands on, and, when he has said so, whatever lies around.
#pragma once

#include <cstdint>
#include <optional>

class PlayerSelf;
class RoleItem;
struct ItemDB;

class PickUp {
public:
    // What he would take.
    enum Wish : int { Auto = 1, Manual = 2, Force = 4 };

    explicit PickUp(PlayerSelf& self) : m_Self(self) {}

    // From the tile where he stands: the gold there, and one other thing.
    void DoPickUpItem(int wishes);
    void TakeUsual(); // what he takes without a word: when he arrives, and while he rests

    // ---- All that lies around, one after the other, until nothing is left

    bool IsAutoPickUpItem() const { return m_bAutoPickUpItem; }
    void SetAutoPickUpItem(bool on);
    void Update(); // once a frame
    void Reset();  // he is sent elsewhere

    // The assistant's: true while he is busy with something that lies so near.
    bool Fetch(int distance);

private:
    bool MayTake() const;
    bool Wants(const RoleItem& item, int wishes) const;
    void Ask(const RoleItem& item);
    void GoTo(const RoleItem& item);

    PlayerSelf& m_Self;
    bool m_bAutoPickUpItem = false;
    uint64_t m_pAutoPickItem = 0;           // that he walks to
    std::optional<uint32_t> m_LastPickTick; // game clock
};
