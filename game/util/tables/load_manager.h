// What the loading screen says: step, progress, warning, errors, and whether the game may be entered. The loaders fill
// it; the screen draws it. Main thread only.
#pragma once

#include <string>
#include <string_view>

class LoadManager {
public:
    static LoadManager& Instance();

    // Set when a configuration file failed. From then on step and progress stand still and the game isn't entered.
    bool ForbiddenEnter = false;

    // Whether the screen is up; set by it.
    bool HasScreen = false;

    // 0 to 1.
    void SetPercent(float percent);
    void SetText(std::string_view text);
    // Names what is being loaded.
    void SetInfo(std::string_view what);
    void SetWarningText(std::string_view text);
    // Adds to the errors shown, writes the log and warns. Before there is a screen only the last one is kept.
    void SetErrorText(std::string_view text);

    float Percent() const { return m_Percent; }
    const std::string& Text() const { return m_Text; }
    const std::string& WarningText() const { return m_Warning; }
    const std::string& ErrorText() const { return m_Error; }

private:
    float m_Percent = 0;
    std::string m_Text = "正在玩命加载必要的配置，此过程不消耗流量";
    std::string m_Warning;
    std::string m_Error;
};
