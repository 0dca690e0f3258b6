#include "game/stores/prompts.h"

#include "game/data/quest_tables.h"
#include "game/gui/controls/message_box.h"
#include "game/stores/chat_data.h"
#include "game/stores/line_colours.h"

void Prompts::Show(uint32_t code, std::string_view text)
{
    if (const PromptDB* prompt = PromptDBMgr::Instance().Get(code))
        Show(PromptKind(prompt->Type), text.empty() ? prompt->Content : std::string(text));
}

void Prompts::Show(PromptKind kind, const std::string& text)
{
    switch (kind) {
    case PromptKind::ChatLine:
        return ChatDataMgr::Instance().AddSystemInfo(text);
    case PromptKind::ChannelLine: {
        const LineColours colours = LineColours::OfNoChannel();
        return ChatDataMgr::Instance().AddSystemInfo(text, colours.text, colours.fill);
    }
    case PromptKind::SystemMessage:
        return AddSysMsg(text);
    case PromptKind::Question:
    case PromptKind::Notice:
        return MessageBox::Show(text, kind == PromptKind::Question ? MESSAGE_STYLE_OKCANCEL : MESSAGE_STYLE_OK);
    }
}
