/*
 * Keeps one record per window ID and turns it into a place on the current screen, and back.
 * GetWndPos adds or repairs the record first, then converts its numbers by the position type;
 * SetWndPos does the reverse for a record that exists. Both rely on m_size, so LoadConfig, which
 * sets it along with the file to save to, comes before them. The raw getter and setter pass the
 * kept numbers through without that conversion.
 */
#include "game/gui/wnd_pos_mgr.h"

#include "game/gui/app_delegate.h"
#include "game/gui/wnd_base.h"
#include "game/util/files/path_utility.h"

#include <algorithm>

namespace {

// The 64-bit product can't overflow, and adding 0.5 before the cut rounds to the nearest unit: 26
// hundredths of 1136 are 295.36, which gives 295.
int Share(int hundredths, int whole)
{
    return int(double(float(int64_t(hundredths) * whole) / 100) + 0.5);
}

// The reverse of Share. A whole of 0, as when a window is just as wide as the screen, gives 0
// instead of a division by zero. Whole hundredths lose detail: 300 of 1136 is 26.4, kept as 26,
// and comes back as 295.
int Hundredths(int part, int whole)
{
    return whole == 0 ? 0 : int(double(float(int64_t(part) * 100) / float(whole)) + 0.5);
}

} // namespace

POOL_INSTANCE(WndPosMgr)

bool WndPosMgr::LoadConfig()
{
    const std::string file = PathUtility::GetFileName(Path());
    PathUtility::GetRealPath(file, m_Path, PathType::Config, false);
    if (!TryReadXml(m_Path, FromXmlType::FromXml, false)) {
        std::string given;
        PathUtility::GetRealPath(file, given, PathType::GameSetting, false);
        if (!TryReadXml(given, FromXmlType::FromXml, true)) {
            CDebug::LogError("Error: 从Config,Setting中读取WndPosMgr.xml均失败");
            return false;
        }
        // Writes the template's records to m_Path, so that the next load finds them there.
        SaveXml();
    }
    // Replaces what SetMainWndSize gave earlier, so that call belongs after this one.
    m_size = {int(AppDelegate::GetWinSize().x), int(AppDelegate::GetWinSize().y)};
    return true;
}

WndPosData* WndPosMgr::Of(const RDWndBase* window) const
{
    return window ? Get(window->GetIDM()) : nullptr;
}

// A place outside the screen's corner is no place.
bool WndPosMgr::Repair(WndPosData& data) const
{
    // One negative coordinate is enough to drop both.
    return (data._PosX < 0 || data._PosY < 0) && PutBack(data);
}

// Tells whether the numbers changed, so that callers write the file only then.
bool WndPosMgr::PutBack(WndPosData& data)
{
    const bool isMoved = data._PosX != data._DefX || data._PosY != data._DefY;
    data._PosX = data._DefX;
    data._PosY = data._DefY;
    return isMoved;
}

std::optional<RDPoint> WndPosMgr::GetWndPos(const RDWndBase* window, ePosRelativeType type, RDSize size,
                                            RDPoint otherwise)
{
    if (!window || !window->IsLiveM())
        return std::nullopt;
    WndPosData* data = Of(window);
    // AddWndPos doesn't save, so a new record counts as a change.
    bool isChanged = !data;
    if (!data)
        data = &AddWndPos(window->GetIDM(), otherwise, type, "none", "");
    isChanged |= std::exchange(data->_PosType, type) != type;
    // A zero in either coordinate means that no default is given. A new default leaves the kept
    // place alone, but it has to be in the record before Repair may fall back on it.
    if (otherwise.x != 0 && otherwise.y != 0 && RDPoint{data->_DefX, data->_DefY} != otherwise) {
        data->_DefX = otherwise.x;
        data->_DefY = otherwise.y;
        isChanged = true;
    }
    isChanged |= Repair(*data);
    if (isChanged)
        SaveXml();

    const RDSize room{m_size.cx - std::max(size.cx, 0), m_size.cy - std::max(size.cy, 0)};
    RDPoint place;
    if (type == ePosRelativeType_AbsolutePos)
        place = {data->_PosX, data->_PosY};
    else if (type == ePosRelativeType_MainWndPctRel)
        place = {Share(data->_PosX, m_size.cx), Share(data->_PosY, m_size.cy)};
    else if (type == ePosRelativeType_WndSizeRel)
        place = {Share(data->_PosX, room.cx), Share(data->_PosY, room.cy)};
    // Not std::clamp, which is undefined when the upper bound is below the lower one. That happens
    // with a window larger than the screen, where room is negative and wins.
    return RDPoint{std::min(std::max(place.x, 0), room.cx), std::min(std::max(place.y, 0), room.cy)};
}

void WndPosMgr::SetWndPos(const RDWndBase* window, RDPoint place, RDSize size)
{
    if (window)
        SetWndPos(window->GetIDM(), place, size);
}

void WndPosMgr::SetWndPos(const std::string& name, RDPoint place, RDSize size)
{
    WndPosData* data = Get(name);
    if (!data)
        return;
    // Negative numbers would make Repair throw the place away at the next reading.
    place = {std::max(place.x, 0), std::max(place.y, 0)};
    const RDSize room{m_size.cx - size.cx, m_size.cy - size.cy};
    // With a screen 1000 wide and a window of 200, room is 800, so x = 400 is kept as 50.
    if (data->_PosType == ePosRelativeType_WndSizeRel)
        place = {Hundredths(std::min(room.cx, place.x), room.cx), Hundredths(std::min(room.cy, place.y), room.cy)};
    else if (data->_PosType == ePosRelativeType_MainWndPctRel)
        place = {Hundredths(place.x, m_size.cx), Hundredths(place.y, m_size.cy)};
    data->_PosX = place.x;
    data->_PosY = place.y;
    SaveXml();
}

std::optional<RDPoint> WndPosMgr::GetWndRawPos(const RDWndBase* window)
{
    WndPosData* data = Of(window);
    if (!data)
        return std::nullopt;
    if (Repair(*data))
        SaveXml();
    return RDPoint{data->_PosX, data->_PosY};
}

void WndPosMgr::SetWndRawPos(const RDWndBase* window, RDPoint place)
{
    if (WndPosData* data = Of(window)) {
        data->_PosX = std::max(place.x, 0);
        data->_PosY = std::max(place.y, 0);
        SaveXml();
    }
}

std::optional<ePosRelativeType> WndPosMgr::GetWndPosType(const RDWndBase* window) const
{
    const WndPosData* data = Of(window);
    return data ? std::optional(ePosRelativeType(data->_PosType)) : std::nullopt;
}

bool WndPosMgr::SetWndPosType(const RDWndBase* window, ePosRelativeType type)
{
    WndPosData* data = Of(window);
    if (!data)
        return false;
    data->_PosType = type;
    return SaveXml();
}

std::optional<std::string> WndPosMgr::GetWndData(const RDWndBase* window) const
{
    const WndPosData* data = Of(window);
    return data ? std::optional(data->_UserData) : std::nullopt;
}

void WndPosMgr::SetWndData(const RDWndBase* window, std::string text)
{
    if (!window)
        return;
    WndPosData* data = Of(window);
    // Unlike the setters of places, this one makes the record when there is none.
    if (!data)
        data = &AddWndPos(window->GetIDM(), {}, ePosRelativeType_AbsolutePos, "", "");
    data->_UserData = std::move(text);
    SaveXml();
}

WndPosData& WndPosMgr::AddWndPos(const std::string& name, RDPoint place, ePosRelativeType type, std::string data,
                                 std::string description)
{
    // The same numbers serve as the place and as its default.
    const int x = std::max(place.x, 0), y = std::max(place.y, 0);
    Add(name, WndPosData{name, x, y, x, y, type, std::move(data), std::move(description)});
    return *Get(name);
}

void WndPosMgr::ResetDefaultPos(const std::string& name)
{
    if (WndPosData* data = Get(name); data && PutBack(*data))
        SaveXml();
}

void WndPosMgr::ResetDefaultPosAll()
{
    for (const auto& [name, data] : Data())
        ResetDefaultPos(name);
}
