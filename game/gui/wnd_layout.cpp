// Windows out of layouts.
#include "game/base/debug.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/util/gzip_utility.h"
#include "game/util/path_utility.h"

#include <pugixml.hpp>

UIWndProperty RDWndBase::GetUIWndProperty() const
{
    UIWndProperty record(ENUM_UITYPE_WND);
    record.PosX = m_Position.x;
    record.PosY = m_Position.y;
    record.ImageID = m_ImageID;
    record.UIID = m_ID;
    record.SizeX = m_UISize.cx ? m_UISize.cx : 100;
    record.SizeY = m_UISize.cy ? m_UISize.cy : 100;
    return record;
}

void RDWndBase::UpdataByProperty(const UIWndProperty& record)
{
    if (record.ImageID == 0)
        return;
    SetPosM(record.PosX, record.PosY);
    SetImageID(record.ImageID);
}

bool RDWndBase::LoadLayOut(std::string_view name)
{
    static const GZipUtility::FileDic files = [] {
        GZipUtility::FileDic all;
        GZipUtility::UnzipToLuaDic(PathUtility::GetResource3DPath("Lua/GUILayout.dz"), all);
        return all;
    }();
    const auto found = files.find(std::string(name) + ".lay");
    if (found == files.end()) {
        DebugView::LogError("LoadLayOut Error");
        return false;
    }
    return LoadLayOutString(found->second);
}

bool RDWndBase::LoadLayOutString(const std::string& xml)
{
    if (xml.empty()) {
        DebugView::LogError("LoadLayOutString LoadFile Error!");
        return false;
    }
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size())) {
        DebugView::LogError("LoadLayOutString LoadXml Error");
        return false;
    }
    const pugi::xml_node own = document.child("Root").child("ClassProperty");
    if (own.attribute("UIType").as_int() == ENUM_UITYPE_CLASS) {
        DebugView::LogError("LoadLayOutString UITYPE Error");
        return false;
    }
    if (std::optional<UIWndProperty> record = UIManager::CreateUIProperty(own.attribute("UIType").as_int())) {
        record->Load(own);
        SetImageID(record->ImageID);
        SetPosM(record->PosX, record->PosY);
    }
    for (const pugi::xml_node element : own.children("Property")) {
        const int type = element.attribute("UIType").as_int();
        if (type == ENUM_UITYPE_CLASS) {
            DebugView::LogError("LoadLayOutString Child UITYPE Error");
            return false;
        }
        std::optional<UIWndProperty> record = UIManager::CreateUIProperty(type);
        if (!record)
            continue;
        record->Load(element);
        if (RDWndBase* control = UIManager::CreateGUIWnd(*record, this))
            control->UpdataByProperty(*record);
    }
    return true;
}
