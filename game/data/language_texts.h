// The texts that the game shows, by their number: their place in "MultiLanguages.xml". `TextEnum` names the numbers
// that the code uses. Values go into a text with common::FillText.
#pragma once

#include "game/util/tables/data_pools.h"

#include <string>

struct MultiLanguageData {
    std::string Text;
    RECORD_FIELDS(MultiLanguageData, {"", &Self::Text})
};

class MultiLanguageManager : public ListDataPool<MultiLanguageData> {
public:
    // Runs of texts, each from the number of its first: U8TEXT + 4 is the fourth of that run.
    enum TextEnum : int {
        GAMEAUTHOR = -1,
        NPERROR = 1,
        QUESTCANACCEPT = 18,
        QUESTCOMPLETE,
        QUESTTARGET,
        LOGINMSG = 20,
        LITTLEMAP = 23,
        NONET = 27,
        U8TEXT = 29,
        SPRINTF_TEXT = 421,
        MSGBOX_TEXT = 503,
        TextCount = 557
    };

    static MultiLanguageManager& Instance();
    // Empty for a number that no text has.
    const std::string& GetText(int number) const;

    std::string Path() const override { return "../Resource3D/Setting/MultiLanguages.xml"; }
    std::string DesName() const override { return "语言包"; }
    std::string ItemName() const override { return "Content/Text"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    // "%d" and the like become {0}, {1}, …
    void OnItemLoadDone(MultiLanguageData& row) override;
};

inline const std::string& LanguageText(int number)
{
    return MultiLanguageManager::Instance().GetText(number);
}
