#include "game/overhead/scene_player_stall_title.h"

#include "common/text.h"
#include "game/gui/mouse_manager.h"
#include "game/index/font_config.h"
#include "game/lua/game_base_bridge.h"

#include <algorithm>

ScenePlayerStallTitle::ScenePlayerStallTitle()
{
    const GameBaseBridge::StallTitle wanted = GameBaseBridge::OnPlayerStallTitleInit();
    const GameBaseBridge::StallTitle::Look* const looks[StateCount] = {&wanted.normal, &wanted.highlighted,
                                                                       &wanted.cared};
    m_Font = wanted.font;
    m_Padding = wanted.padding;
    m_BackOffset = {wanted.xOffset, wanted.yOffset};
    m_Text.SetCurFont(m_Font);
    for (size_t i = 0; i < m_states.size(); ++i) {
        State& state = m_states[i];
        state.colour = ColorUtility::GetColor(looks[i]->colour);
        state.back.SetOffset(m_BackOffset.x, m_BackOffset.y);
        const auto parts = common::Split(looks[i]->images, ',');
        state.isAround = parts.size() > 1;
        std::array<int64_t, 9> ids{};
        for (size_t part = 0; part < std::min(parts.size(), ids.size()); ++part)
            ids[part] = common::WholeNumber<int64_t>(parts[part]).value_or(0);
        if (state.isAround)
            state.back.SetAroundImage(ids);
        else
            state.back.SetImageID(ids[0]);
        Add(state.back);
    }
    Add(m_Text);
}

void ScenePlayerStallTitle::SetStallName(uint64_t player, std::string_view name)
{
    m_PlayerGUID = player;
    if (name == m_Text.GetText())
        return;
    m_Text.SetText(name);
    if (const FontInfo* const font = FontCfgDataPool::Instance().Get(m_Font))
        m_NameSize = {font->GetStrWidth(name) + 2 * m_Padding, font->GetHeight() + 2 * m_Padding};
    for (State& state : m_states)
        if (state.isAround)
            state.back.SetSize(m_NameSize.cx, m_NameSize.cy);
}

void ScenePlayerStallTitle::Draw()
{
    const int shown = m_HighLight ? HighLight : IsTakenCareOf(m_PlayerGUID) ? Care : Normal;
    for (int i = 0; i < StateCount; ++i)
        m_states[size_t(i)].back.SetVisibleM(i == shown);
    m_Text.SetColor(m_states[size_t(shown)].colour);
    m_BackSize = m_states[size_t(shown)].back.GetSize();
}

int ScenePlayerStallTitle::GetStallHeight() const
{
    return std::max({m_NameSize.cy, m_states[Care].back.GetSize().cy, m_states[Normal].back.GetSize().cy});
}

bool ScenePlayerStallTitle::IsPosIn() const
{
    const RDPoint middle = Position() + Offset() + m_BackOffset, half{m_BackSize.cx / 2, m_BackSize.cy / 2};
    const RDRect area(middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y);
    return area.PtInRect(MouseManager::Instance().GetMousePos());
}
