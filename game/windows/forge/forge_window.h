// The windows of the forge. Each holds things of the player in its cells, and has the server change the first of them
// for a price:
//
//     class LampOiling : public ForgeWindow {
//     public:
//         explicit LampOiling(const std::string& ID) : ForgeWindow(ID, kOiling)
//         {
//             OnChildClick("Oil", [this] { Oil(); });
//         }
//     private:
//         int Refusal(int cell, const Thing& thing) const override { … }
//         void Oil() { if (HasAll() && CanPay(30)) Submit({.values = {"lamp oil"}}, [this] { Oil(); }); }
//     };
//
// What they ask for is a form with the places of the things in the bag. The buttons sleep until the server has
// answered; a refusal, a lost connection, another thing in a cell or five seconds of silence wake them. What a cell
// shows is always what the store has.
#pragma once

#include "game/cells/item_window.h"
#include "game/stores/game_item_data.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ItemDB;

// What makes one window of the forge another than the others. Texts are numbers of the language file.
struct ForgeWork {
    ITEMWINDOW kind;
    const char* form;                 // the server's, which opens the window and does the work
    std::vector<int> missing;         // what is said of each cell while it is empty; 0 for one that may stay empty
    int notOwn, notEnoughGold;        // a thing that isn't the player's; a price that he can't pay
    std::vector<const char*> buttons; // those that sleep
    std::vector<const char*> pictures = {}; // that show what has become of the thing
    uint32_t longest = 1000;                // milliseconds that they play
};

class ForgeWindow : public ItemWindow, private ItemView {
public:
    bool MoveItemIn(const ItemGUIData& item) override;
    void AddHeldItems(std::vector<uint64_t>& guids) const override;
    void SetAutoClose(bool on) { m_AutoClose = on; } // when the player has left the person who opened it

    const ForgeWork& Work() const { return m_work; }
    // The thing that the server works on; 0 for none.
    uint64_t GetItemGUID() const { return m_CurRefineItemGUID; }

    virtual void OnUpdataItem(); // it has come back from the server
    virtual void OnAnswer(bool isDone);
    void Forget(); // no answer will come

    // Of all open ones.
    static const std::vector<ForgeWindow*>& Open();

protected:
    struct Thing {
        const protocol::ITEM_INFO_64& item;
        const ItemDB& row;
        protocol::Equip64 equip; // blank for what isn't equipment
    };
    enum { Ignored = -1, kTakes = 0 };

    ForgeWindow(const std::string& ID, const ForgeWork& work);

    // Where a thing belongs that was dropped on a cell, or tapped in the bag (-1). -1: nowhere, and nothing is said.
    virtual int CellFor(const Thing& thing, int droppedOn) const;
    // The text that says why the thing can't lie there, Ignored, or kTakes.
    virtual int Refusal(int cell, const Thing& thing) const = 0;
    virtual void ShowCosts() {} // what the window says about its things

    void PutIn(const ItemGUIData& item, int droppedOn);
    void TakeOut(int cell);
    const ItemGUIDataCL& Cell(int cell) const { return m_MItes[size_t(cell)]; }
    const protocol::ITEM_INFO_64* ItemIn(int cell) const; // as the store has it; none for an empty cell
    std::optional<Thing> ThingIn(int cell) const;
    void UpdataProperty();

    // ---- Requests. These say what is wrong.

    bool HasAll() const;
    bool CanPay(int64_t gold) const;
    static void Tell(int text);

    struct Request {
        std::string function = "main";
        std::vector<std::string> values = {}; // behind the places of the things
        std::string question = {};            // asked first, unless empty
        std::vector<std::string> places = {}; // filled by Submit
        friend bool operator==(const Request&, const Request&) = default;
    };
    // After a question `press` is called again, with all its checks: what the player agreed to is sent, or nothing.
    void Submit(Request request, std::function<void()> press);

    // ---- What happens then

    void Sleep();
    void Wake();
    void Play(std::string picture); // once; the buttons sleep until its end
    // After more than so many milliseconds; the later call counts.
    void After(int timer, int milliseconds, std::function<void()> call);
    enum { TimerStep = 1, TimerWake };

    void UpDatedataM() override;
    void OnDestroy() override;

private:
    void OnItemReplaced(const protocol::ITEM_INFO_64& item) override;
    void StepPictures();

    const ForgeWork& m_work;
    std::array<ItemGUIDataCL, 3> m_MItes;
    uint64_t m_CurRefineItemGUID = 0;
    bool m_AutoClose = true;
    uint32_t m_shownVersion = 0; // of the store
    int64_t m_shownGold = -1;
    std::optional<Request> m_agreed;
    std::vector<std::string> m_AnimateMagic; // playing
    uint32_t m_playsSince = 0;
};
