#include "game/data/language_texts.h"

MultiLanguageManager& MultiLanguageManager::Instance()
{
    return PoolInstance<MultiLanguageManager>();
}

const std::string& MultiLanguageManager::GetText(int number) const
{
    static const std::string none;
    const MultiLanguageData* row = Get(number);
    return row ? row->Text : none;
}

// A percent sign, at most one blank, and a letter of a conversion.
void MultiLanguageManager::OnItemLoadDone(MultiLanguageData& row)
{
    std::string text;
    int count = 0;
    for (size_t i = 0; i < row.Text.size(); ++i) {
        const size_t letter = i + 1 + (row.Text.compare(i, 2, "% ") == 0);
        if (row.Text[i] == '%' && letter < row.Text.size() &&
            std::string_view("dufscxog").find(row.Text[letter]) != std::string_view::npos) {
            text += fmt::format("{{{}}}", count++);
            i = letter;
        } else {
            text += row.Text[i];
        }
    }
    row.Text = std::move(text);
}
