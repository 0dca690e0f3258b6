// What a player told everybody through the loudspeaker, for some seconds. Its layout says which of its two kinds it is:
// in lines of gold with a horn beside them, or in a rich text.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/text_part.h"
#include "game/stores/chat_data.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SpeakerWindow : public GameWindow, private ChatView {
public:
    static constexpr size_t kLines = 4;
    SpeakerWindow(const std::string& ID, RDWndBase* parent);

    const std::vector<std::string>& GetLines() const { return m_SpeakerString; }
    void UpDatedataM() override;

    // Without codes; links to items leave their names.
    static std::string PlainText(std::string_view text);

protected:
    void OnCreate() override;

private:
    bool AddContent(const ChatRecordPtr& record, bool isNew) override;
    void ShowLines(const std::string& text);
    void ShowRichText(const ChatRecord& record);
    void PlaceLines();

    bool m_hasLines = true;
    int m_TextStartYPos = 0, m_TextWidth = 300;
    uint32_t m_ShowTick = 0;                    // how long, in milliseconds
    std::optional<uint32_t> m_ReciveMsgNtfTick; // since when
    std::vector<std::string> m_SpeakerString;
    std::array<TextPart, kLines> m_parts;
};
