/*
 * Binds a settings file to its role, puts off its writing to the end of the frame and lets go of
 * it when the role leaves. Save marks the group and queues it; WriteChanged, at the Present step
 * or called directly, writes what is queued. Reset writes early, and the cleared m_HasChanged then
 * makes the queued write do nothing.
 */
#include "game/settings/settings_group.h"

#include "game/base/debug.h"
#include "game/base/owner.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include "common/file.h"
#include "engine/core/world.h"

#include <utility>
#include <vector>

namespace {

struct Waiting {
    std::vector<SettingsFile*> groups;
    engine::World::Hook endOfFrame;

    static Waiting& The()
    {
        // Never deleted, so it can still be used while static objects are destroyed at the end of
        // the program.
        static Waiting* waiting = new Waiting;
        return *waiting;
    }
};

std::vector<SettingsFile*> s_ofRole; // that are loaded for the one who plays
const AtLeaving s_next(Owner::Role, [] {
    for (SettingsFile* group : std::exchange(s_ofRole, {}))
        group->Reset();
});

} // namespace

std::string SettingsFile::Path() const
{
    std::string path;
    // Goes by the role of the record, not by who plays now, so a late write for role 11 still
    // lands in the folder 11.
    const std::string name = m_Whose == Whose::Role ? fmt::format("{}/{}", m_Role, m_Name) : m_Name;
    PathUtility::GetRealPath(name, path, PathType::Config, true);
    return path;
}

bool SettingsFile::ChooseRole()
{
    if (m_Whose == Whose::Area)
        return true;
    const uint64_t role = GameStatus::Instance().m_PlayerSelfID;
    if (role == 0)
        return false;
    m_Role = role;
    // A group that was reset and read again for the same role stands here twice; its second Reset
    // finds nothing to write.
    s_ofRole.push_back(this);
    return true;
}

void SettingsFile::ApplyCloud()
{
    if (CloudMode::CloudClient)
        TakeFromCloud(*this);
}

void SettingsFile::Save()
{
    // IsLoaded is asked first, so that without a record the mark isn't set. Further saves before
    // the write end here.
    if (!IsLoaded() || std::exchange(m_HasChanged, true))
        return;
    Waiting& waiting = Waiting::The();
    if (waiting.groups.empty())
        waiting.endOfFrame = engine::World::The().OnFrameStep(engine::FrameStep::Present, WriteChanged);
    waiting.groups.push_back(this);
}

void SettingsFile::WriteChanged()
{
    Waiting& waiting = Waiting::The();
    // The hook is held until the loop is done, since this function may be running from it. Both
    // members are emptied first, so a Save during the loop starts a new round.
    const engine::World::Hook done = std::exchange(waiting.endOfFrame, nullptr);
    for (SettingsFile* group : std::exchange(waiting.groups, {}))
        group->Write();
}

void SettingsFile::Write()
{
    if (!std::exchange(m_HasChanged, false))
        return;
    // The mark is already cleared, so after a failure the next try comes only with another Save.
    const std::string text = Text();
    if (!text.empty() && !common::ReplaceFile(Path(), text))
        CDebug::LogError("{} can't be written: what was chosen holds until the game ends", Path());
}

void SettingsFile::Reset()
{
    // Text needs the record that Forget lets go.
    Write();
    Forget();
}
