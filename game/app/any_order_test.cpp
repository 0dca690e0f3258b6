// Quick fingers: whatever is pressed, said by a server, closed by a script or left for another role, in any order. What
// is left dangling shows under the sanitizers.
#include "game/app/testing/windows_in_world.h"
#include "game/base/testing/own_process.h"
#include "game/roles/testing/test_town.h"

#include "game/data/quest_tables.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/net/sent_watch.h"
#include "game/protocol/item_extension.h"
#include "game/protocol/servant_messages.h"
#include "game/stores/family_data.h"
#include "game/stores/forge_forms.h"
#include "game/stores/friend_data.h"
#include "game/stores/game_item_data.h"
#include "game/stores/mail_data.h"
#include "game/stores/team_data.h"
#include "game/windows/forge/forge_window.h"

#include "engine/core/log.h"

#include <gmock/gmock.h>

#include <cstring>
#include <map>
#include <random>
#include <stdexcept>

namespace {

using namespace protocol;

// Scripts close windows whenever they hear of something.
constexpr const char* kMeddler = R"lua(
    local heard, calls = OnGameLuaEvent, 0
    function OnGameLuaEvent(event)
        heard(event)
        calls = calls + 1
        local window = calls % 17 == 0 and GUI:WndFindWindow(0, Meddled[calls % #Meddled + 1]) or 0
        if window ~= 0 then
            GUI:WndClose(window)
        end
    end
)lua";

constexpr const char* kForms[] = {"精炼表单", "精炼表单2", "精炼改变表单", "精炼转移表单", "鉴定表单",
                                  "开光表单", "归元表单",  "开光成功表单", "精炼表单Ex",   "行会战申请表单"};

// Holds the dice and the deeds that both tests draw from. Every choice comes from m_random, so a
// seed fixes the choices as long as the game asks for them in the same order. Say() fills a random
// message and tells it, Touch() works a random control, and m_last keeps the name of the latest of
// these for the log watcher.
class AnyOrder : public WindowsInWorld {
protected:
    AnyOrder()
    {
        // The script can't see kWindows, so the names are handed over as a Lua table, set before
        // the script that indexes it. Lua allows the comma left after the last name.
        std::string names = "Meddled = {";
        for (const char* const window : kWindows)
            names += fmt::format("'{}', ", window);
        LuaState::DoString(names + "}", "test");
        LuaState::DoString(kMeddler, "test");
    }
    // See is static and may hold a lambda over locals of a test. It is cleared here too, before
    // the base class is torn down, in case a test ended early.
    ~AnyOrder() override { SentWatch::See = nullptr; }

    // ---- Chance

    size_t Any(size_t count) { return m_random() % count; }
    // The list must not be empty, as Any(0) would divide by zero. The result refers into the list
    // and lives no longer than it does.
    template <class List>
    const auto& OneOf(const List& list)
    {
        return list[Any(std::size(list))];
    }

    // Who and what there is, the edges of numbers, and nonsense.
    u64 Number()
    {
        // Built anew at each call, since several entries roll the dice. The ranges match those
        // used elsewhere: 21 to 24 are guests, and 100000 to 100019 are the items added by the
        // test.
        const u64 known[] = {kRoles[0],
                             kRoles[1],
                             TestTown::Id(E_OBJ_DUMMY, 5),
                             21 + Any(4),
                             TestTown::Id(EObjType(Any(8)), Any(4)),
                             100'000 + Any(20),
                             u64(kBagSlots.first) + Any(20),
                             5001,
                             u64(-1),
                             u64(INT32_MIN),
                             u64(m_random()) << 32 | m_random()};
        // Half of the numbers are 0 to 23, which often fit small ids, indices and states; the
        // others are one of the eleven above.
        return Any(2) ? Any(24) : OneOf(known);
    }
    std::string Text()
    {
        // Among them are a UTF-8 character broken off after two of its three bytes, a number too
        // long for 64 bits, unfinished markup and a text of 250 marks.
        static const std::string texts[] = {"",
                                            "小棠",
                                            "阿澈",
                                            "1",
                                            "12:30",
                                            "守灯人",
                                            "x,1|2,",
                                            "#COLOR<A:1,R#",
                                            "{0}{1}%",
                                            "\xe5\xb0",
                                            "thing1",
                                            "{\"a\":1}",
                                            "0.5",
                                            "精炼表单",
                                            "\n\n",
                                            "#IMAGE<ID=1>#",
                                            "99999999999999999999",
                                            std::string(250, '#')};
        return OneOf(texts);
    }
    void Fill(const Field& field, void* at)
    {
        if (field.kind == Kind::Record) {
            Fill(*field.record, at);
        } else if (field.kind == Kind::Number && !field.isText) {
            const u64 number = Number();
            // Copies only as many bytes as the field has, so a width may be 8 at most. On a
            // little-endian machine 5001, which is 0x1389, leaves 0x89 or 137 in a field of one
            // byte.
            std::memcpy(at, &number, field.width);
        } else if (field.kind == Kind::Text) {
            std::string& text = *static_cast<std::string*>(at);
            // One byte less than the limit is kept, and nothing if the limit is 0. The cut counts
            // bytes: a limit of 5 leaves four bytes of a text of two Chinese characters, so the
            // second one is broken.
            text = Text().substr(0, field.limit ? field.limit - 1 : 0);
        }
    }
    // Arrays are as long as a decoder lets them be, which isn't always what the layouts of windows have room for.
    void Fill(const Layout& layout, void* message)
    {
        std::map<u16, size_t> sizes; // by the field that rules them
        for (const Field& field : layout.fields) {
            u8* at = static_cast<u8*>(message) + field.offset;
            // Counts are left out here and set at the end from the real sizes. A random count
            // would contradict its array.
            if (field.isCount)
                continue;
            size_t size = field.amount == Amount::Fixed ? field.fixed : 1;
            if (field.amount == Amount::Counted) {
                // Arrays ruled by the same count must be equally long, so the first one rolls the
                // size and the later ones take it over.
                const auto [known, isNew] = sizes.try_emplace(field.count);
                // Eleven times in twelve there are 0 to 6 elements, else up to 126 for a count of
                // one byte and up to 159 for a wider one.
                if (isNew)
                    known->second = Any(12) ? Any(7) : Any(field.countWidth == 1 ? 127 : 160);
                size = known->second;
                // From here on the elements are where resize() says, no longer at the offset of
                // the field.
                at = static_cast<u8*>(field.array->resize(at, size));
            }
            for (size_t i = 0; i < size; ++i)
                Fill(field, at + i * field.stride);
        }
        SetCounts(layout, message);
    }
    void Say()
    {
        const AnyMessage message(*OneOf(m_news));
        Fill(message.GetLayout(), message.Get());
        // Set before the telling, so that an exception logged on the way is put down to this
        // message.
        m_last = message.GetLayout().name;
        try {
            TestTown::Tell(message);
        } catch (const std::runtime_error&) {
            // An item has no such attribute, say. The connection takes that.
        }
    }

    // ---- Fingers

    RDWndBase* AnyControl()
    {
        RDWndBase* at = m_windows.GetDeskTopM();
        // The desktop is left whenever it has children. Further down, the walk stops at each level
        // one time in four, so that windows and panels are met as well as their innermost
        // controls.
        while (at && at->GetChildCount() > 0 && (at == m_windows.GetDeskTopM() || Any(4)))
            at = at->GetChildM(int(Any(size_t(at->GetChildCount()))));
        // Null means that no window is open; the desktop itself is never handed out.
        return at == m_windows.GetDeskTopM() ? nullptr : at;
    }
    void Touch()
    {
        RDWndBase* const at = AnyControl();
        if (!at)
            return;
        m_last = at->GetIDM();
        if (auto* const edit = dynamic_cast<RDWndEdit*>(at); edit && Any(2))
            return edit->SetTextM(Text());
        if (Any(2)) { // as a finger does it, perhaps from one control to another
            const auto middle = [](const RDWndBase& control) {
                return control.GetPosInScreenM(control.GetSizeM().cx / 2, control.GetSizeM().cy / 2);
            };
            const RDPoint from = middle(*at);
            const RDWndBase* const other = Any(3) ? at : AnyControl();
            // Both points are taken before anything is posted. A press may close the window, and
            // neither control is used after the first message.
            const RDPoint to = other ? middle(*other) : from;
            const bool isRight = Any(5) == 0;
            m_windows.PostMessageM(isRight ? RBUTTONDOWN : LBUTTONDOWN, 0, float(from.x), float(from.y), 0);
            if (from != to)
                m_windows.PostMessageM(MOUSEMOVE, 0, float(to.x), float(to.y), 0);
            // Now and then the world goes on between press and release, so the release may come to
            // a window that has changed or gone.
            if (Any(8) == 0)
                Pass();
            m_windows.PostMessageM(isRight ? RBUTTONUP : LBUTTONUP, 0, float(to.x), float(to.y), 0);
            return;
        }
        constexpr int kEvents[] = {
            mouse_lbDown,  mouse_lbUp,    mouse_lbClick,   mouse_rbUp,         mouse_lbDbClick,
            check_change,  select_change, popupMenu_click, messageBox_closeOk, messageBox_closeCancel,
            mouse_rbClick, key_enter};
        // Raised straight at the control, whether or not it would raise such an event by itself,
        // with a small random value and position.
        at->RaiseEventM(OneOf(kEvents), {at, int64_t(Any(9)), {int(Any(40)), int(Any(40))}});
    }

    void CloseAny()
    {
        // Most names belong to windows that aren't open at the moment; then nothing is found and
        // nothing happens.
        if (RDWndBase* const window = m_windows.GetDeskTopM()->FindChildM(OneOf(kWindows)))
            window->CloseM();
    }

    std::mt19937 m_random;
    std::string m_last; // what was done, for whoever looks for a fault
    std::string m_thrown;
    // Declared after the two strings it writes to. Members are destroyed in reverse order, so the
    // subscription ends while the strings still exist.
    const engine::Log::Subscription m_log = engine::Log::Subscribe([this](const engine::LogLine& line) {
        if (line.text.find("Exception") != line.text.npos)
            m_thrown += m_last + ": " + std::string(line.text) + "\n";
    });
};

TEST_F(AnyOrder, AnythingMayHappenInAnyOrder)
{
    if (!InOwnProcess())
        return;
    static unsigned seed = 7; // with --gtest_repeat each round is another one
    m_random.seed(seed++);
    bool isMeddling = false;
    // Hears of messages being sent and one time in nine meddles right there, in the middle of the
    // code that sends. Callers must therefore bear that their window is gone once they have sent
    // something.
    SentWatch::See = [&](const Layout&, const void*) { // while somebody is at work
        // Closing or saying something may send messages too. The flag keeps these from meddling
        // again, which could otherwise go on without end.
        if (isMeddling || Any(9))
            return;
        isMeddling = true;
        // Lowers the flag even if an exception leaves the lambda; if it stayed up, there would be
        // no more meddling in this test.
        const ScopeGuard end([&] { isMeddling = false; });
        Any(4) ? CloseAny() : Say();
    };
    // The deeds share it by reference: new items go to this role, and a change of role sets it
    // before entering.
    size_t role = 0;
    const std::function<void()> deeds[] = {
        [&] { Pass(uint32_t(Any(400))); },
        [&] { GUIFormManager::Instance().ShowByName(OneOf(kWindows)); },
        [&] { CloseAny(); },
        [&] { ForgeForms::Show(OneOf(kForms), Text()); },
        [&] {
            const u64 hero = TestTown::Id(E_OBJ_DUMMY, 5);
            // One time in three the hero goes, whether or not it was there. Otherwise it is
            // created first and then shown as a guest under the same id.
            if (Any(3) == 0)
                return TestTown::Tell(HeroDestroyNtf{hero});
            TestTown::Tell(HeroCreateNtf{hero});
            TestTown::Tell(TestTown::Guest(hero, 11, 10, "阿苇"));
        },
        [&] { Any(3) ? TestTown::Tell(TestTown::Guest(21 + Any(4), 12, 12)) : TestTown::Vanish(21 + Any(4)); },
        [&] {
            ITEM_INFO_64 thing;
            // Everything is random at first; then guid, id, role and site are set to values that
            // make the item likely to be taken up. The guid is from the range that Number() also
            // gives, so later messages can mean this very item.
            Fill(ITEM_INFO_64::kLayout, &thing);
            thing.guid = 100'000 + Any(20);
            thing.id = u16(1 + Any(12));
            thing.role = Any(4) ? kRoles[role] : TestTown::Id(E_OBJ_DUMMY, 5);
            thing.site = u16(Any(60));
            if (Any(4)) { // else its extension is broken
                Equip64 equip;
                equip.RefineLevel = u8(Any(6));
                equip.RefineData = {10, 1};
                WriteExtension(thing, equip);
            }
            GameItemData::Instance().AddItem(thing);
        },
        [&] {
            // Only one roll in eight changes the role, so that windows and stores have time to
            // fill up in between.
            if (Any(8))
                return;
            Leave();
            role = Any(2);
            // Asked between leaving and entering, the one moment when these stores must be empty.
            // The next role may be the same one again, and it too must start with nothing.
            EXPECT_TRUE(FriendDataMgr::Instance().GetFriendDataMap().IsEmpty() &&
                        FriendDataMgr::Instance().GetMinimized().empty() && !TeamDataMgr::Instance().IsInTeam() &&
                        MailDataMgr::Instance().GetSysMails().IsEmpty() && !FamilyDataMgr::Instance().HasFamily())
                << "something of the former role is left";
            Enter(kRoles[role]);
        },
    };
    // Of 1500 steps about half are touches, since two of the four rolls lead to default; messages
    // and deeds get a quarter each.
    for (int i = 0; i < 1500; ++i)
        switch (Any(4)) {
        case 0:
            Say();
            break;
        case 1:
            OneOf(deeds)();
            break;
        default:
            Touch();
        }
    // Switched off before leaving, so that nobody says or closes anything while the end is being
    // put in order.
    SentWatch::See = nullptr;
    Leave();
    // Windows that fade are still there for a while after closing. Time passes before the check
    // below, else they would be reported as open.
    Pass(4000); // some fade first
    Pass();
    for (const ForgeWindow* const window : ForgeWindow::Open())
        ADD_FAILURE() << window->GetIDM() << " is still open";
    // An item still marked as held would stay so after its window is gone.
    EXPECT_TRUE(ItemWindow::AllHeldItems().empty());
    EXPECT_EQ(m_thrown, "");
}

// The same random messages without any fingers or windows being opened, but many more of them, and
// with the handlers for movement and combat at work.
TEST_F(AnyOrder, TheWorldBearsAnyNews)
{
    if (!InOwnProcess())
        return;
    static unsigned seed = 7;
    m_random.seed(seed++);
    HandleMovementMessages();
    HandleCombatMessages();
    // Say() picks from m_news, so the list is taken only after both sets of handlers are in place.
    m_news = Heard();
    // One step in six lets up to 399 units of time pass, and one in eight of the others shows a
    // guest somewhere. That leaves about 4375 of the 6000 steps for messages.
    for (int i = 0; i < 6000; ++i) {
        if (Any(6) == 0)
            Pass(uint32_t(Any(400)));
        else if (Any(8) == 0)
            TestTown::Tell(TestTown::Guest(21 + Any(4), u16(Any(30)), u16(Any(30))));
        else
            Say();
    }
    EXPECT_EQ(m_thrown, "");
}

} // namespace
