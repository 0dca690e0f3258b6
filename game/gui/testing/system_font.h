// The font that texts of windows are measured with where no content is.
#pragma once

#include "game/index/font_config.h"

inline void KnowSystemFont()
{
    FontInfo font;
    font.FontUseName = "system";
    font.FontWidth = 20;
    font.FontHeight = 24;
    if (!FontCfgDataPool::Instance().Has("system"))
        FontCfgDataPool::Instance().Add("system", font);
}
