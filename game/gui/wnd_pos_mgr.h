// Where the player left each window, by its ID, in a file of his own. Places are kept so that they hold on a screen of
// another size too. Every change is saved at once. Main thread only.
#pragma once

#include "game/gui/gui_types.h"
#include "game/util/tables/data_pools.h"

#include <optional>
#include <string>
#include <string_view>

class RDWndBase;

enum ePosRelativeType : int32_t {
    ePosRelativeType_AbsolutePos,   // units from the upper left corner
    ePosRelativeType_MainWndPctRel, // hundredths of the screen
    ePosRelativeType_WndSizeRel,    // hundredths of the room that the window leaves
};

struct WndPosData {
    std::string _WndName;
    int32_t _PosX = 0, _PosY = 0, _DefX = 0, _DefY = 0, _PosType = ePosRelativeType_AbsolutePos;
    std::string _UserData, _Desc;
    RECORD_FIELDS(WndPosData, {"name", &Self::_WndName}, {"x", &Self::_PosX}, {"y", &Self::_PosY},
                  {"defx", &Self::_DefX}, {"defy", &Self::_DefY}, {"postype", &Self::_PosType},
                  {"userdata", &Self::_UserData}, {"desc", &Self::_Desc})
};

class WndPosMgr : public MapDataPool<std::string, WndPosData> {
public:
    static WndPosMgr& Instance();

    // The player's file, or else the template that it begins with. False when there is neither.
    bool LoadConfig();
    // As large as the screen, until someone says otherwise.
    void SetMainWndSize(int width, int height) { m_size = {width, height}; }
    RDSize GetMainWndSize() const { return m_size; }

    // On the screen, wholly in it if it fits. A window without a place gets the default one. None for one that is gone.
    std::optional<RDPoint> GetWndPos(const RDWndBase* window, ePosRelativeType type, RDSize size = {},
                                     RDPoint otherwise = {});
    void SetWndPos(const RDWndBase* window, RDPoint place, RDSize size = {});
    void SetWndPos(const std::string& name, RDPoint place, RDSize size = {});

    // As they are kept.
    std::optional<RDPoint> GetWndRawPos(const RDWndBase* window);
    void SetWndRawPos(const RDWndBase* window, RDPoint place);
    std::optional<ePosRelativeType> GetWndPosType(const RDWndBase* window) const;
    bool SetWndPosType(const RDWndBase* window, ePosRelativeType type);

    // A text that the window keeps with its place.
    std::optional<std::string> GetWndData(const RDWndBase* window) const;
    void SetWndData(const RDWndBase* window, std::string data);

    WndPosData& AddWndPos(const std::string& name, RDPoint place, ePosRelativeType type, std::string data,
                          std::string description); // not saved yet
    void ResetDefaultPos(const std::string& name);
    void ResetDefaultPosAll();
    bool SaveXml() const { return ToXml(m_Path); }

    std::string Path() const override { return "../../Config/WndPosMgr.xml"; }
    std::string DesName() const override { return "窗口位置"; }
    std::string ItemName() const override { return "root/wnd"; }
    std::string ItemReadName() const override { return "wnd"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    std::string GetKey(const WndPosData& row) const override { return row._WndName; }

private:
    WndPosData* Of(const RDWndBase* window) const;
    bool Repair(WndPosData& data) const;
    static bool PutBack(WndPosData& data);

    std::string m_Path; // the player's file
    RDSize m_size;
};
