#include "game/windows/forge/grades.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"

#include <fmt/format.h>

#include <algorithm>

int MaterialGrades::Find(std::string_view name) const
{
    for (int grade = 0; grade < 4; ++grade)
        if (LanguageText(names + grade) == name)
            return grade;
    return -1;
}

bool MaterialGrades::Suffices(std::string_view name, int level) const
{
    const int needed = std::min((level - 1) / 3, 3);
    if (Find(name) >= needed)
        return true;
    MessageBox::Tell(
        fmt::format("{}{}{}{}。", LanguageText(tooLow), level, LanguageText(tooLow + 1), LanguageText(names + needed)));
    return false;
}
