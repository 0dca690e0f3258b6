// A question that only a person can answer: two of eight small pictures, in a limited time. Another picture can be had.
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/gui_form_manager.h"
#include "game/net/net_module.h"
#include "game/net/picture_question.h"
#include "game/protocol/session_messages.h"
#include "game/stores/server_notices.h"

#include "engine/core/random.h"
#include "engine/gfx/picture.h"

#include <fmt/format.h>

#include <array>
#include <cstring>
#include <optional>

namespace {

constexpr int kScale = 2, kCellSide = PictureQuestion::kSide * kScale;

// The picture as it is shown, with some noise, and frames around the picked cells.
class RDBitImage : public RDWndImage {
public:
    using Picks = std::array<std::optional<int>, 2>;

    RDBitImage(const std::string& ID, RDWndBase* parent, int x, int y)
        : RDWndImage(ID, parent, 0, RDColor(0xffffffff), x, y, PictureQuestion::kColumns * kCellSide,
                     PictureQuestion::kCells / PictureQuestion::kColumns * kCellSide)
    {
        SetFitSize(true);
    }

    void Show(const std::optional<PictureQuestion::Picture>& picture)
    {
        m_picture = picture;
        m_noise.clear();
        constexpr int kNoise = 260;
        for (int i = 0; i < kNoise; ++i)
            m_noise.push_back({engine::Random::Int(0, PictureQuestion::kColumns * PictureQuestion::kSide - 1),
                               engine::Random::Int(0, 2 * PictureQuestion::kSide - 1)});
        SetSelect({});
    }

    void SetSelect(const Picks& picks)
    {
        const engine::Pixel kPaper{244, 234, 208, 255}, kInk{58, 44, 40, 255}, kMark{210, 120, 40, 255};
        const RDSize size = GetSizeM();
        engine::Picture shown({size.cx, size.cy}, kPaper);
        const auto dot = [&](int x, int y) {
            for (int i = 0; i < kScale * kScale; ++i)
                shown.At(x * kScale + i % kScale, y * kScale + i / kScale) = kInk;
        };
        for (int y = 0; m_picture && y < size.cy / kScale; ++y)
            for (int x = 0; x < size.cx / kScale; ++x)
                if (PictureQuestion::IsSet(*m_picture, x, y))
                    dot(x, y);
        for (const glm::ivec2 grain : m_noise)
            if (m_picture)
                dot(grain.x, grain.y);
        for (const std::optional<int>& pick : picks)
            for (int i = 0; pick && i < kCellSide; ++i)
                for (int line = 0; line < 3; ++line) {
                    const int left = *pick % PictureQuestion::kColumns * kCellSide;
                    const int top = *pick / PictureQuestion::kColumns * kCellSide;
                    shown.At(left + i, top + line) = shown.At(left + i, top + kCellSide - 1 - line) = kMark;
                    shown.At(left + line, top + i) = shown.At(left + kCellSide - 1 - line, top + i) = kMark;
                }
        SetDrawData(shown.EncodePng());
    }

private:
    std::optional<PictureQuestion::Picture> m_picture;
    std::vector<glm::ivec2> m_noise;
};

class QuestionWnd : public GameWindow {
public:
    explicit QuestionWnd(const std::string& ID) : GameWindow(ID)
    {
        Build();
        AddFlagsM(flg_wndBase_autoTop);
        SetMoveWithLBM();
        if (RDWndBase* place = FindChildM("BitImage")) {
            const RDPoint at = place->GetPosM();
            place->CloseM();
            m_picture = new RDBitImage("BitImage", this, at.x, at.y);
            SetLocalZOrder(*m_picture.Get(), 10);
            m_picture.Get()->SetOnLButtonClick([this](EventDataD& data) { Pick(data.pos); });
        }
        OnChildClick("Send", [this] { Send(); });
        if (RDWndBase* change = FindChildM("Change")) {
            m_change = change->GetTextM();
            change->SetOnLButtonClick([this](EventDataD&) { Change(); });
        }
        SetPosM(engine::Random::Int(100, 499), engine::Random::Int(50, 329));
    }

    void Ask(const protocol::CaptchaReq& question)
    {
        m_seed = question.seed;
        m_timeOut = question.timeout;
        m_start = TimerManager::Instance().g_curTime;
        m_picks = {};
        m_next = 0;
        if (RDBitImage* picture = m_picture.Get())
            picture->Show(PictureQuestion::Unpack(
                m_seed, {reinterpret_cast<const char*>(question.value.data()), question.value.size()}));
        SetChildText("Change", m_change); // the time of the one before may be over
        AllowSending();
    }

    void UpDatedataM() override
    {
        if (RDWndBase* time = FindChildM("TimeOutEdit")) {
            const int left = Left();
            std::string text = IsOver() ? Text(5) : fmt::format("{}{} {}", Text(3), left, Text(4));
            if (time->GetTextM() != text)
                time->SetTextM(std::move(text));
            if (RDWndBase* change = FindChildM("Change"); change && IsOver())
                change->SetTextM(MultiLanguageManager::Instance().GetText(MultiLanguageManager::U8TEXT + 1));
        }
        GameWindow::UpDatedataM();
    }

private:
    static const std::string& Text(int number)
    {
        return MultiLanguageManager::Instance().GetText(MultiLanguageManager::SPRINTF_TEXT + number);
    }
    int Left() const { return m_timeOut - int((TimerManager::Instance().g_curTime - m_start) / 1000); }
    bool IsOver() const { return Left() < 0; }
    bool IsAnswered() const { return m_picks[0] && m_picks[1]; }

    void AllowSending() { EnableChild("Send", IsAnswered()); }

    // The two picks take turns.
    void Pick(RDPoint point)
    {
        const RDSize size = m_picture.Get()->GetSizeM();
        if (point.x < 0 || point.y < 0 || point.x >= size.cx || point.y >= size.cy)
            return;
        const int cell = point.y / kCellSide * PictureQuestion::kColumns + point.x / kCellSide;
        if (m_picks[m_next] != cell) {
            const int offset = PictureQuestion::OffsetOf(m_seed);
            m_picks[m_next] = cell;
            m_points[m_next] = {point.x / kScale + offset, point.y / kScale + offset};
            m_next = 1 - m_next;
        }
        m_picture.Get()->SetSelect(m_picks);
        AllowSending();
    }

    void Send()
    {
        if (!IsAnswered())
            return;
        if (!IsOver()) {
            protocol::CaptchaAck answer;
            answer.check1 = uint8_t(*m_picks[0]);
            answer.check2 = uint8_t(*m_picks[1]);
            answer.value1.assign(1, 1);
            for (const RDPoint& point : m_points)
                for (const int32_t value : {point.x, point.y}) {
                    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
                    answer.value1.insert(answer.value1.end(), bytes, bytes + sizeof value);
                }
            answer.size1 = uint16_t(answer.value1.size());
            Modules::Net()->Send(answer);
        }
        CloseM();
    }

    void Change()
    {
        constexpr uint8_t kAnother = 255;
        if (IsOver())
            return CloseM();
        protocol::CaptchaAck request;
        request.check1 = request.check2 = kAnother;
        Modules::Net()->Send(request);
    }

    RefTo<RDBitImage> m_picture;
    std::string m_change; // what its button says while there is time
    uint16_t m_seed = 0;
    int m_timeOut = 0; // seconds
    uint32_t m_start = 0;
    RDBitImage::Picks m_picks;
    std::array<RDPoint, 2> m_points;
    size_t m_next = 0;
};

const bool s_knowsQuestionWnd =
    GUIFormManager::Know<QuestionWnd>() && ServerNotices::AskPicture.Fill([](const protocol::CaptchaReq& question) {
        GUIFormManager& windows = GUIFormManager::Instance();
        windows.ShowClass<QuestionWnd>();
        if (auto* window = windows.GetClass<QuestionWnd>())
            window->Ask(question);
    });

} // namespace
