// What a full square costs in the whole client as it runs: 40, 100 and 300 people who stand, walk and fight before the
// camera, and the way there. The driver counts what it is told to draw and draws nothing, so the time is the game's
// own. Draw calls, triangles and allocations are the same on every machine: the program fails when one of them grows.
#include "bench/desktop.h"
#include "bench/processor_time.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/surface.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/server_select.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"
#include "game/protocol/session_messages.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/scene_loader.h"
#include "game/scene/sound_manager.h"
#include "game/util/guid_utility.h"

#include "common/file.h"

#include <epoxy/gl.h>

namespace {

using namespace protocol;

// ---- What the driver is told

struct Drawn {
    int64_t calls = 0, triangles = 0;
} s_drawn;

void Count(GLsizei corners, GLsizei copies)
{
    ++s_drawn.calls;
    s_drawn.triangles += int64_t(corners) / 3 * copies;
}

// From here on nothing is drawn, and no picture or mesh is kept: the software driver would clear and copy its memory
// for them within the frame, up to 100 ms for a large one.
void CountInPlaceOfDrawing()
{
    glDrawElements = [](GLenum, GLsizei count, GLenum, const void*) { Count(count, 1); };
    glDrawArrays = [](GLenum, GLint, GLsizei count) { Count(count, 1); };
    glDrawElementsInstanced = [](GLenum, GLsizei count, GLenum, const void*, GLsizei copies) { Count(count, copies); };
    glDrawArraysInstanced = [](GLenum, GLint, GLsizei count, GLsizei copies) { Count(count, copies); };
    glClear = [](GLbitfield) {};
    glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
    glGenerateMipmap = [](GLenum) {};
    glTexImage2D = [](GLenum, GLint, GLint, GLsizei, GLsizei, GLint, GLenum, GLenum, const void*) {};
    glTexSubImage2D = [](GLenum, GLint, GLint, GLint, GLsizei, GLsizei, GLenum, GLenum, const void*) {};
    glTexStorage2D = [](GLenum, GLsizei, GLenum, GLsizei, GLsizei) {};
    glRenderbufferStorage = [](GLenum, GLenum, GLsizei, GLsizei) {};
    glCheckFramebufferStatus = [](GLenum) -> GLenum { return GL_FRAMEBUFFER_COMPLETE; };
    glBufferData = [](GLenum, GLsizeiptr, const void*, GLenum) {};
}

// ---- The square

constexpr uint64_t kSelf = 1;
constexpr int kStep = 20; // milliseconds that a frame counts

template <class Message>
void Tell(Message&& message)
{
    SetCounts(message);
    Handlers::Call(message);
}

void Frame()
{
    engine::World::The().Frame();
    engine::Surface::Current()->Present();
}

double s_longest = 0; // of the frames that something was awaited in

template <class Test>
void Await(const char* what, Test test)
{
    for (int i = 0; i < 20000; ++i) {
        if (test())
            return;
        const double from = ProcessorTime();
        Frame();
        s_longest = std::max(s_longest, ProcessorTime() - from);
        usleep(1000); // workers read files
    }
    fmt::print("the client doesn't come to this: {}\n", what);
    std::exit(1);
}

enum Deed { Stand, Walk, Fight };

class Square {
public:
    explicit Square(int count)
    {
        Managers::Role()->SetShowPlayerMaxNum(count);
        const ::Map& map = Managers::Scene()->Map;
        const ::Tile self = Managers::Role()->GetPlayerSelf()->Tile;
        // Round about him, with a free tile beside each.
        for (int reach = 1; int(m_homes.size()) < count; ++reach)
            for (int x = -reach; x <= reach; ++x)
                for (int z = -reach; z <= reach; ++z)
                    if (const ::Tile tile{self.x + x, self.z + z}; std::max(std::abs(x), std::abs(z)) == reach &&
                                                                   (x + z) % 2 == 0 && int(m_homes.size()) < count &&
                                                                   map.IsNotForbid(tile))
                        m_homes.push_back(map.ToServer(tile));
        for (int i = 0; i < count; ++i)
            Tell(Guest(i));
    }
    ~Square()
    {
        for (size_t i = 0; i < m_homes.size(); ++i) {
            ObjDisappearNtf gone;
            gone.obj_guid = Id(int(i));
            Tell(gone);
        }
    }

    void Pass(Deed deed)
    {
        ++m_now;
        for (int i = 0; i < int(m_homes.size()); ++i) {
            if (deed == Walk && (m_now + i) % (kStride / kStep) == 0)
                Tell(NextStep(i));
            else if (deed == Fight && (m_now + 7 * i) % (kBlow / kStep) == 0)
                Strike(i);
        }
        Frame();
    }

private:
    static constexpr int kStride = 400, kBlow = 1200; // milliseconds
    static constexpr int64_t kHealth = 1000;
    static uint64_t Id(int i) { return uint64_t(E_OBJ_PLAYER) << 60 | uint64_t(0x10000 + i); }

    PlayerAppearNtf64 Guest(int i) const
    {
        constexpr uint16_t kWeapons[] = {0, 101, 102, 103}, kClothes[] = {0, 111, 112};
        PlayerAppearNtf64 look;
        look.player_guid = Id(i);
        look.name = fmt::format("灯客{}", i);
        look.gender = uint8_t(1 + i % 2);
        look.job = uint8_t(1 + i % 3);
        look.level = uint32_t(1 + i % 40);
        look.dst_x = uint16_t(m_homes[size_t(i)].x);
        look.dst_y = uint16_t(m_homes[size_t(i)].y);
        look.dir = uint8_t(i % 8);
        look.body = kClothes[i / 2 % 3];
        look.weapon = kWeapons[i / 3 % 4];
        look.hair = uint16_t(1 + i / 5 % 2);
        look.hp = look.max_hp = kHealth;
        look.mp = look.max_mp = 100;
        look.move_speed = kStride;
        look.attack_speed = kBlow;
        look.reserve_values = {0, 1};
        return look;
    }

    // Round a tile's corners.
    MoveNtf NextStep(int i) const
    {
        const int step = (m_now + i) / (kStride / kStep) % 4;
        MoveNtf move;
        move.guid = Id(i);
        move.type = move_run;
        move.dst_x = uint16_t(m_homes[size_t(i)].x + (step == 1 || step == 2));
        move.dst_y = uint16_t(m_homes[size_t(i)].y + (step >= 2));
        return move;
    }

    void Strike(int i) const
    {
        constexpr uint16_t kSkill = 25;
        const int other = std::min(i ^ 1, int(m_homes.size()) - 1);
        static SpellNtf spell; // keeps room for its targets
        spell.actor = Id(i);
        spell.id = kSkill;
        spell.target_x = uint16_t(m_homes[size_t(other)].x);
        spell.target_y = uint16_t(m_homes[size_t(other)].y);
        spell.targets.assign(1, Id(other));
        Tell(spell);
        AttrShowNtfEx64 hit;
        hit.actor = Id(i);
        hit.skill_id = kSkill;
        hit.target = Id(other);
        hit.target_hp_ref = -(10 + i % 30);
        hit.target_hp = kHealth + hit.target_hp_ref;
        Tell(hit);
    }

    std::vector<ServerTile> m_homes;
    int m_now = 0; // frames
};

void Enter()
{
    if (const std::string error =
            engine::LoadScene(common::ReadFile(engine::Folders::Package() + "/scenes/start.json").value_or(""));
        !error.empty()) {
        fmt::print("{}\n", error);
        std::exit(1);
    }
    Await("the choice of servers", [] { return GUIFormManager::Instance().GetClass<ServerSelect>(); });
    GUIFormManager::Instance().CloseClass<ServerSelect>();
    EnterGSAck ack;
    ack.roleguid = kSelf;
    Tell(ack);
    EnterMapNtf map;
    map.mapcode = 1;
    map.logic = "reed_town";
    Tell(map);
    PlayerAppearNtf64 self;
    self.player_guid = kSelf;
    self.name = "阿澈";
    self.gender = self.job = 1;
    self.level = 5;
    self.dst_x = 60;
    self.dst_y = 53;
    self.dir = 4;
    self.hair = 1;
    self.body = 111;
    self.weapon = 101;
    self.hp = self.max_hp = 1000;
    self.mp = self.max_mp = 100;
    self.move_speed = 300;
    self.attack_speed = 1000;
    self.reserve_values = {0, 1};
    Tell(self);
    Managers::Sound()->StopAll(); // music that no server sends
    s_longest = 0;
    Await("the town", [] {
        const GameSceneManager& scene = *Managers::Scene();
        return !scene.IsSceneLoading() && scene.Map.Loader().PendingCount() == 0 && scene.Map.Loader().LoadedCount();
    });
}

// ---- What it may cost

struct Figures {
    double calls = 0, triangles = 0, allocations = 0; // in a frame
};

struct Case {
    int people;
    Deed deed;
    Figures most;
};

// A tenth above what they are, as room for new content; 600,000 triangles are the most for a small phone.
constexpr Case kCases[] = {
    {40, Stand, {110, 190000, 0}},  {40, Walk, {110, 190000, 0}},  {40, Fight, {130, 200000, 0}},
    {100, Stand, {115, 330000, 0}}, {100, Walk, {115, 340000, 0}}, {100, Fight, {135, 360000, 0}},
    {300, Stand, {120, 600000, 0}}, {300, Walk, {120, 600000, 0}}, {300, Fight, {145, 600000, 0}},
};

bool Measure(const Case& one)
{
    constexpr int kFrames = 120; // each of them has struck twice
    Square square(one.people);
    Await("everybody's model", [] {
        return std::ranges::none_of(Managers::Role()->GetNearbyPlayers(),
                                    [](const Player* player) { return player->IsAvatarLoading(); });
    });
    for (int i = 0; i < 2 * kFrames; ++i)
        square.Pass(one.deed);
    double fastest = 1e9;
    Figures found{0, 0, 1e9};
    for (int round = 0; round < 5; ++round) {
        s_drawn = {};
        const AllocationCount before;
        const double from = ProcessorTime();
        for (int i = 0; i < kFrames; ++i)
            square.Pass(one.deed);
        fastest = std::min(fastest, (ProcessorTime() - from) / kFrames);
        found = {double(s_drawn.calls) / kFrames, double(s_drawn.triangles) / kFrames,
                 std::min(found.allocations, double(before.Since()) / kFrames)}; // lists still grow in the first ones
    }
    const bool isGood = found.calls <= one.most.calls && found.triangles <= one.most.triangles &&
                        found.allocations < one.most.allocations + 0.5; // a list grows now and then
    constexpr const char* kDeeds[] = {"stand", "walk", "fight"};
    fmt::print("{} {:3} people {:5}: {:.2f} ms, {:.0f} draw calls (at most {}), {:.0f} triangles (at most {}), "
               "{:.1f} allocations (at most {})\n",
               isGood ? "good  " : "MISSED", one.people, kDeeds[one.deed], fastest, found.calls, one.most.calls,
               found.triangles, one.most.triangles, found.allocations, one.most.allocations);
    std::fflush(stdout);
    return isGood;
}

} // namespace

// A number of people measures only them.
int main(int argc, char** argv)
{
    const auto data = std::filesystem::temp_directory_path() / fmt::format("halvric_square_{}", getpid());
    if (!FindSampleContent(data))
        return 1;
    setenv("ALSOFT_DRIVERS", "null", true);
    engine::Clock::SetStep(kStep);
    engine::Random::Seed(1);
    engine::Log::SetLevel(engine::LogLevel::None);
    const std::unique_ptr<engine::Surface> surface = engine::Surface::Offscreen({1280, 720});
    if (!surface)
        return 1;
    CountInPlaceOfDrawing();
    Enter();
    constexpr double kFrame = 33;
    fmt::print("{} the longest frame on the way into the town: {:.0f} ms (at most {})\n",
               s_longest <= kFrame ? "good  " : "MISSED", s_longest, kFrame);
    bool isGood = true;
    for (const Case& one : kCases)
        if (argc < 2 || argv[1][0] == '-' || std::to_string(one.people) == argv[1])
            isGood &= Measure(one);
    std::fflush(stdout);
    std::filesystem::remove_all(data);
    std::_Exit(isGood ? 0 : 1); // nothing is kept
}
