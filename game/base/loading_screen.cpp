#include "game/base/loading_screen.h"

void LoadingScreen::SetInfo(std::string_view text)
{
    s_info = text;
    if (shown.info)
        shown.info(text);
}

void LoadingScreen::SetPercent(float part)
{
    s_percent = part;
    if (shown.percent)
        shown.percent(part);
}

void LoadingScreen::SetErrorText(std::string_view text)
{
    s_error = text;
    if (shown.errorText)
        shown.errorText(text);
}

void LoadingScreen::Update()
{
    if (shown.update)
        shown.update();
}
