#include "game/windows/settings/hot_key_set.h"

#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/ui_manager.h"
#include "game/session/game_status.h"
#include "game/settings/hot_key_manager.h"
#include "game/stores/chat_data.h"

#include "engine/core/input.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

void Say(std::string_view text)
{
    ChatDataMgr::Instance().AddSystemInfo(text);
}

// Only the game's own functions change their keys.
bool MayChange(const HotKeySettingInfo& record)
{
    const HotKeyInfo* const function = HotKeyManager::Instance().GetHotKeyByName(record.Name);
    return function && function->HandleInfo.Type == HotKeyType::HotKeyNormal;
}

void AlignCentred(RDWndBase& cell, bool on)
{
    on ? cell.AddFlagsM(flg_dlgEdit_textInCenter) : cell.RemoveFlagsM(flg_dlgEdit_textInCenter);
}

} // namespace

HotKeySet::HotKeySet(RDWndBase* layer) : GameWindow("HotKeySet", layer)
{
    Build();
    m_HotKeySettingInfoList = m_HotKeySettingInfoListBak = HotKeyConfigDataPool::Instance().Copies();
    if (RDWndBase* const back = GetChildM("GUI_2"))
        back->SetCanRevMsg(false);
    OnChildUp("OK", [this] {
        Use("已经保存快捷键配置");
        m_LastVirtualKey = 0;
    });
    OnChildUp("Cancel", [this] {
        m_HotKeySettingInfoList = m_HotKeySettingInfoListBak;
        Use("已经恢复至上次保存的快捷键配置");
    });
    OnChildUp("Reset", [this] {
        for (HotKeySettingInfo& record : m_HotKeySettingInfoList)
            record.HotKeyStr = record.DefHotKeyStr;
        Use("已经恢复默认的快捷键配置！");
    });
    if (auto* const bar = Part<RDWndScrollBarV>("ScrollBar")) {
        bar->SetRangeM(0, std::max(LastTop(), 1));
        bar->SetStep(1);
        bar->SetOnScroll([this](EventDataD& data) {
            m_HotKeyTopIdx = int(data.lParam);
            UpdataHotKeyInfo();
        });
    }
    PrepareCells();
    UpdataHotKeyInfo();
}

void HotKeySet::PrepareCells()
{
    for (int i = 0; i < kCells; ++i) {
        if (auto* const name = Part<RDWndEdit>(fmt::format("HotKeyNameBK{}", i))) {
            name->SetEnableM(false);
            name->SetEditImageOffset(0, 3);
            AlignCentred(*name, true);
        }
        auto* const key = Part<RDWndEdit>(fmt::format("HotKeyStrBK{}", i));
        if (!key)
            continue;
        key->SetUseOnCharM(true);
        key->SetEditImageOffset(-5, 3);
        AlignCentred(*key, true);
        key->SetOnKeyDown([this](EventDataD& data) { OnKeyDown(*data.sender, int(data.lParam)); });
        key->SetOnActive([](EventDataD& data) {
            AlignCentred(*data.sender, data.lParam == 0);
            if (data.lParam != 0)
                static_cast<RDWndEdit*>(data.sender)->SetPosToBegin();
        });
    }
}

void HotKeySet::UpdataHotKeyInfo()
{
    for (int i = 0; i < kCells; ++i) {
        const size_t index = size_t(m_HotKeyTopIdx * 2 + i);
        const bool isThere = index < m_HotKeySettingInfoList.size();
        if (auto* const name = Part<RDWndEdit>(fmt::format("HotKeyNameBK{}", i)))
            name->SetCurString(isThere ? m_HotKeySettingInfoList[index].Name : "");
        if (auto* const key = Part<RDWndEdit>(fmt::format("HotKeyStrBK{}", i))) {
            key->SetCurString(isThere ? m_HotKeySettingInfoList[index].HotKeyStr : "");
            key->SetWndParam(uint32_t(index));
        }
    }
}

// ---- Keys

void HotKeySet::OnKeyDown(RDWndBase& cell, int key)
{
    namespace Key = engine::Key;
    const size_t record = cell.GetWndParam();
    if (key == Key::Backspace)
        return OnHotKeyString(record, "");
    if (const std::string name = HotKeyManager::FunctionKeyName(key); !name.empty())
        return OnHotKeyString(record, name);
    if (key == m_LastVirtualKey)
        return;
    m_LastVirtualKey = key;
    const std::string name = HotKeyManager::KeyName(key);
    const char* const prefix = HotKeyManager::IsControlHeld() ? "CTRL + " : HotKeyManager::IsAltHeld() ? "ALT + " : "";
    if (!name.empty())
        OnHotKeyString(record, prefix + name);
}

void HotKeySet::OnHotKeyString(size_t record, const std::string& text)
{
    if (record >= m_HotKeySettingInfoList.size() || m_HotKeySettingInfoList[record].HotKeyStr == text)
        return;
    HotKeySettingInfo& own = m_HotKeySettingInfoList[record];
    const auto losesKey = [&](const HotKeySettingInfo& one) {
        return &one == &own ? text.empty() : !text.empty() && one.HotKeyStr == text;
    };
    if (std::ranges::any_of(m_HotKeySettingInfoList,
                            [&](const HotKeySettingInfo& one) { return losesKey(one) && !MayChange(one); }))
        return Say("此快捷键不能修改！");
    for (HotKeySettingInfo& one : m_HotKeySettingInfoList)
        if (losesKey(one))
            one.HotKeyStr.clear();
    own.HotKeyStr = text;
    UpdataHotKeyInfo();
}

void HotKeySet::Use(std::string_view notice)
{
    m_HotKeySettingInfoListBak = m_HotKeySettingInfoList;
    HotKeyConfigDataPool::Instance().SaveHotKeySettingInfo(m_HotKeySettingInfoList);
    HotKeyManager::Instance().SetHotkeyByList(m_HotKeySettingInfoList);
    UpdataHotKeyInfo();
    Say(notice);
}

// ---- Scrolling

int HotKeySet::LastTop() const
{
    return std::max((int(m_HotKeySettingInfoList.size()) + 1) / 2 - HOTKEYNUM_PERPAGE, 0);
}

bool HotKeySet::MouseWheelM(uint32_t flags, RDPoint, int)
{
    const int top = std::clamp(m_HotKeyTopIdx + (int32_t(flags) < 0 ? 1 : -1), 0, LastTop());
    if (top == m_HotKeyTopIdx)
        return false;
    m_HotKeyTopIdx = top;
    if (auto* const bar = Part<RDWndScrollBarV>("ScrollBar"))
        bar->SetCurPosNoEvent(top);
    UpdataHotKeyInfo();
    return false;
}

void HotKeySet::OnDestroy()
{
    GameStatus::Instance().m_IsEditHotKey = false;
    UIManager::The().m_TabEnble = true;
    GameWindow::OnDestroy();
}
