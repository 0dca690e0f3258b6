// Windows out of layouts: the window's own picture and place, and a flat list of controls in it.
#include "game/base/debug.h"
#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"
#include "game/lua/lua_gui_manager.h"

#include <pugixml.hpp>

UIWndProperty RDWndBase::GetUIWndProperty() const
{
    constexpr int kUnsized = 100;
    UIWndProperty record(ENUM_UITYPE_WND);
    record.PosX = m_Position.x;
    record.PosY = m_Position.y;
    record.ImageID = GetImageID();
    record.UIID = m_ID;
    record.SizeX = m_UISize.cx ? m_UISize.cx : kUnsized;
    record.SizeY = m_UISize.cy ? m_UISize.cy : kUnsized;
    if (m_rare && !m_rare->hint.empty())
        record.UIHint = m_rare->hint.front();
    return record;
}

void RDWndBase::UpdataByProperty(const UIWndProperty& record)
{
    if (record.ImageID != 0) {
        SetPosM(record.PosX, record.PosY);
        SetImageID(record.ImageID);
    }
    if (!record.UIHint.empty() || !GetHintString().empty())
        SetHint(record.UIHint);
}

bool RDWndBase::LoadLayOut(std::string_view name)
{
    const std::string text = LuaGUIManager::Instance().GetLayOut(name);
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    if (!result) {
        DebugView::LogError(fmt::format("LoadLayOut Error: {}: {}", name,
                                        text.empty() ? "no such layout" //
                                                     : result.description()));
        return false;
    }
    return LoadControls(document.child("Root"), "LoadLayOut");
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
    return LoadControls(document.child("Root"), "LoadLayOutString");
}

// Controls made before an element that can't be read stay.
bool RDWndBase::LoadControls(const pugi::xml_node& root, const char* who)
{
    const pugi::xml_node own = root.child("ClassProperty");
    if (!own)
        return true;
    const int ownType = own.attribute("UIType").as_int();
    if (ownType == ENUM_UITYPE_CLASS) {
        DebugView::LogError(fmt::format("{} UITYPE Error", who));
        return false;
    }
    if (std::optional<UIWndProperty> record = UIManager::CreateUIProperty(ownType)) {
        record->Load(own);
        SetImageID(record->ImageID);
        SetPosM(record->PosX, record->PosY);
    }
    for (const pugi::xml_node element : own.children("Property")) {
        const int type = element.attribute("UIType").as_int();
        if (type == ENUM_UITYPE_CLASS) {
            DebugView::LogError(fmt::format("{} Child UITYPE Error", who));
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
