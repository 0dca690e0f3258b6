#include "game/app/log_view.h"

#include "common/encoding.h"

#include "engine/core/game_object.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

#include <fmt/ranges.h>

#include <deque>
#include <mutex>
#include <string>

using engine::GameObject;

namespace {

constexpr const char* kName = "LogView";
constexpr size_t kMost = 24, kLongest = 160; // lines, bytes of each

} // namespace

// Any thread writes.
struct LogView::Lines {
    std::mutex lock;
    std::deque<std::string> texts;
    bool hasNews = false;

    void Add(std::string_view text)
    {
        const std::lock_guard guard(lock);
        texts.emplace_back(common::Utf8Prefix(text.substr(0, text.find('\n')), kLongest));
        if (texts.size() > kMost)
            texts.pop_front();
        hasNews = true;
    }
};

void LogView::Switch()
{
    if (GameObject* const shown = engine::World::The().Find(kName))
        return shown->Destroy();
    GameObject* const object = GameObject::Create(kName);
    object->KeepAcrossScenes();
    object->Add<LogView>();
}

void LogView::OnWake()
{
    engine::ui::Box& screen = engine::ui::Create("Screen");
    screen.Owner().SetParent(&Owner());
    screen.Owner().Add<engine::ui::Canvas>();
    engine::ui::Box& box = engine::ui::Create("Lines", &screen);
    box.SetPosition({8, -8});
    box.SetSize({1200, 700});
    m_text = box.Owner().Add<engine::ui::Text>();
    m_text->SetFontSize(16);
    m_text->isPointerTarget = false;
    box.Owner().Add<engine::ui::Outline>();
    m_lines = std::make_shared<Lines>();
    m_subscription = engine::Log::Subscribe([lines = m_lines](const engine::LogLine& line) { lines->Add(line.text); });
}

void LogView::OnLateFrame()
{
    const std::lock_guard guard(m_lines->lock);
    if (std::exchange(m_lines->hasNews, false))
        m_text->SetString(fmt::format("{}", fmt::join(m_lines->texts, "\n")));
}
