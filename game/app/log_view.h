// The last lines of the log, over everything on the screen. For those who work on the game. Main thread only.
#pragma once

#include "engine/core/behaviour.h"

#include <memory>

namespace engine::ui {
class Text;
}

class LogView : public engine::Behaviour {
public:
    static void Switch(); // on, and off again

    void OnWake() override;
    void OnLateFrame() override;

private:
    struct Lines;
    std::shared_ptr<Lines> m_lines;
    std::shared_ptr<void> m_subscription;
    engine::ui::Text* m_text = nullptr;
};
