#include "game/overhead/scene_talk.h"

#include "common/json.h"
#include "game/base/debug.h"

#include <type_traits>

SceneTalk::SceneTalk()
{
    Add(m_TalkBot);
    Add(m_TalkTop);
    Add(m_TalkMid);
}

void SceneTalk::DrawPiece(SceneImage& piece, int offx, int offy, int64_t image)
{
    piece.SetImageID(image);
    piece.SetOffset(offx, offy);
    piece.SetPivot(0, 1);
}

void SceneTalk::DrawMid(int offx, int offy, int w, int h, int64_t image)
{
    DrawPiece(m_TalkMid, offx, offy, image);
    m_TalkMid.SetSize(w, h);
}

void SceneTalk::DrawFace(size_t id, int64_t image, int offx, int offy)
{
    while (m_TalkFace.size() <= id)
        Add(*m_TalkFace.emplace_back(std::make_unique<SceneImage>()));
    SceneImage& face = *m_TalkFace[id];
    DrawPiece(face, offx, offy, image);
    face.SetScale(0.6f, 0.6f);
    face.SetVisibleM(true);
}

void SceneTalk::DrawText(size_t id, std::string_view text, const RDColor& color, int offx, int offy,
                         std::string_view fontName)
{
    while (m_TalkText.size() <= id)
        Add(*m_TalkText.emplace_back(std::make_unique<SceneText>()));
    SceneText& line = *m_TalkText[id];
    if (!fontName.empty())
        line.SetCurFont(fontName);
    line.SetText(text);
    line.SetColor(color);
    line.SetOffset(offx, offy);
    line.SetPivot(0, 1);
}

void SceneTalk::ClearDraw()
{
    for (const auto& face : m_TalkFace)
        face->SetVisibleM(false);
    for (const auto& line : m_TalkText)
        line->SetText({});
}

std::vector<std::string_view> SceneTalk::Texts() const
{
    std::vector<std::string_view> texts;
    for (const auto& line : m_TalkText)
        if (!line->GetText().empty())
            texts.push_back(line->GetText());
    return texts;
}

bool RoleTalkBubbleConfig::setConfig(std::string_view cnf)
{
    has_config = false;
    const nlohmann::json read = nlohmann::json::parse(cnf, nullptr, false);
    if (read.is_discarded() && !cnf.empty())
        CDebug::LogError("the style of talk bubbles is no JSON: {}", cnf);
    if (!read.is_object())
        return false;
    const auto take = [&]<class T>(const char* key, T& field) {
        const auto found = read.find(key);
        if (found == read.end())
            return;
        if constexpr (std::is_same_v<T, std::string>) {
            if (found->is_string())
                field = found->template get<std::string>();
        } else if (found->is_number_integer()) {
            field = T(found->template get<int64_t>());
        }
    };
#define TAKE(field) take(#field, config_data.field)
    TAKE(bubble_show_duration);
    TAKE(bubble_max_height);
    TAKE(bubble_offset_x);
    TAKE(bubble_offset_y);
    TAKE(bubble_top_image);
    TAKE(bubble_middle_image);
    TAKE(bubble_bottom_image);
    TAKE(padding_left);
    TAKE(padding_top);
    TAKE(padding_right);
    TAKE(padding_bottom);
    TAKE(font_name);
    TAKE(line_spacing);
#undef TAKE
    return has_config = true;
}
