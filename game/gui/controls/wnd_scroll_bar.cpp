#include "game/gui/controls/wnd_scroll_bar.h"

#include "game/gui/control_factory.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"

#include <algorithm>

namespace {

template <bool IsVertical>
RDWndBase* FromLayout(const UIWndProperty& record, RDWndBase* parent)
{
    return new RDWndScrollBarV(record.UIID, parent, record.ImageUp, record.ImageDown, record.ImageThumb, record.ImageID,
                               record.PosX, record.PosY, record.SizeX, record.AlignType, IsVertical);
}

} // namespace

GUI_CONTROL(ScrollBar){.layout = ENUM_UITYPE_VSCROLLBAR, .fromLayout = FromLayout<true>};
GUI_CONTROL(HorizontalScrollBar){.layout = ENUM_UITYPE_HSCROLLBAR, .fromLayout = FromLayout<false>};

RDWndScrollBarV::RDWndScrollBarV(std::string ID, RDWndBase* parent, bool vertical)
    : RDWndBase(std::move(ID), parent), m_bIsVert(vertical)
{
    UIType = vertical ? ENUM_UITYPE_VSCROLLBAR : ENUM_UITYPE_HSCROLLBAR;
}

RDWndScrollBarV::RDWndScrollBarV(std::string ID, RDWndBase* parent, int64_t upImage, int64_t downImage,
                                 int64_t thumbImage, int64_t, int x, int y, int length, uint32_t flags, bool vertical)
    : RDWndScrollBarV(std::move(ID), parent, vertical)
{
    SetFlagsM(flags);
    SetPosM(x, y);
    m_range = {0, 100};
    m_step = 1;
    m_length = m_iLength = length;
    m_images = {upImage, downImage, thumbImage};
    Build();
}

// ---- The buttons

void RDWndScrollBarV::Build()
{
    const GUIAtlasDataPool& atlas = GUIAtlasDataPool::Instance();
    const GUIAtlas* back = m_bIsVert ? atlas.Get(m_ibackImage) : nullptr;
    const auto make = [&](Part part, const char* ID, int along) {
        auto* button = new RDWndButton(ID, this, m_images[part], 0, 0, RD_INT_INF, RD_INT_INF);
        const int across = back ? (back->Width - button->GetSizeM().cx) / 2 : 0;
        m_bIsVert ? button->SetPosM(across, along) : button->SetPosM(along, across);
        m_button[part] = button;
        return button;
    };
    if (atlas.Has(m_images[Up]))
        make(Up, "upButton", 0)->SetEventM(mouse_lbUp, [this](EventDataD&) { Step(-m_step); });
    if (const GUIAtlas* down = atlas.Get(m_images[Down]))
        make(Down, "downButton", m_iLength - (m_bIsVert ? down->Height : down->Width))
            ->SetEventM(mouse_lbUp, [this](EventDataD&) { Step(m_step); });
    if (!m_button[Up] || !UIManager::IsTextureExist(m_images[Thumb]))
        return;
    if (back)
        m_length = m_iLength;
    RDWndButton* thumb = make(Thumb, "thumbButton", SizeAlong(Up));
    thumb->SetEventM(mouse_lbDown, [this](EventDataD& data) {
        m_lDownPos = m_bUseScreenPos ? GetPosInScreenM(data.pos.x, data.pos.y) : data.pos;
        m_lButtonDown = true;
    });
    thumb->SetEventM(mouse_lbUp, [this](EventDataD&) { m_lButtonDown = false; });
    thumb->SetEventM(mouse_move, [this](EventDataD& data) {
        if (m_lButtonDown)
            Drag(m_bUseScreenPos ? GetPosInScreenM(data.pos.x, data.pos.y) : data.pos);
    });
}

void RDWndScrollBarV::Remove(Part part)
{
    if (RDWndButton* button = m_button[part].Get())
        button->SafeDelete();
    m_button[part] = {};
}

void RDWndScrollBarV::Rebuild()
{
    for (const Part part : {Up, Down, Thumb})
        Remove(part);
    m_lButtonDown = false;
    Build();
    MoveThumb(false);
}

void RDWndScrollBarV::InitialDataM(int64_t upImage, int64_t downImage, int64_t thumbImage, int64_t backImage)
{
    m_images = {upImage, downImage, thumbImage};
    m_ibackImage = backImage;
    Rebuild();
}

RDWndScrollBarV::Images RDWndScrollBarV::GetImageDataM() const
{
    return {m_images[Up], m_images[Down], m_images[Thumb], m_ibackImage};
}

void RDWndScrollBarV::SetRotateWnd(bool on)
{
    if (m_bIsVert)
        return;
    m_bRotateWnd = on;
    Rebuild();
}

void RDWndScrollBarV::SetNoUpDownBtn()
{
    Remove(Up);
    Remove(Down);
    m_length = m_iLength;
    MoveThumb(false);
}

void RDWndScrollBarV::SetThumbBtnOneState()
{
    if (RDWndButton* thumb = m_button[Thumb].Get())
        thumb->SetOneState();
}

// ---- Size

int RDWndScrollBarV::SizeAlong(Part part) const
{
    const RDWndButton* button = m_button[part].Get();
    if (!button)
        return 0;
    return m_bIsVert || m_bRotateWnd ? button->GetSizeM().cy : button->GetSizeM().cx;
}

void RDWndScrollBarV::SetHeight(int length)
{
    m_length = m_iLength = length;
    if (RDWndButton* down = m_button[Down].Get()) {
        const int along = length - SizeAlong(Down);
        m_bIsVert ? down->SetPosM(down->GetPosM().x, along) : down->SetPosM(along, down->GetPosM().y);
    }
    MoveThumb(false);
}

void RDWndScrollBarV::SetSizeM(int width, int height)
{
    SetHeight(width);
    RDWndBase::SetSizeM(width, height);
}

RDSize RDWndScrollBarV::GetSizeM() const
{
    const RDWndButton* measure = m_button[Up] ? m_button[Up].Get() : m_button[Thumb].Get();
    if (!measure)
        return {};
    const RDSize size = measure->GetSizeM();
    return m_bIsVert ? RDSize{size.cx, m_length} : RDSize{m_length, m_bRotateWnd ? size.cx : size.cy};
}

// ---- Position

void RDWndScrollBarV::SetRangeM(int min, int max)
{
    m_range = {min, max};
    m_curPos = std::max(m_curPos, min);
}

void RDWndScrollBarV::SetCurPos(int pos)
{
    m_curPos = std::max(std::min(pos, m_range.max), m_range.min);
    MoveThumb(true);
}

void RDWndScrollBarV::SetCurPosNoEvent(int pos)
{
    m_curPos = std::max(std::min(pos, m_range.max), m_range.min);
    MoveThumb(false);
}

void RDWndScrollBarV::Step(int step)
{
    SetCurPos(m_curPos + step);
}

void RDWndScrollBarV::MoveThumb(bool tells)
{
    RDWndButton* thumb = m_button[Thumb].Get();
    if (!thumb)
        return;
    int along = SizeAlong(Up);
    if (m_range.max != m_range.min)
        along = int(float(m_curPos - m_range.min) / float(m_range.max - m_range.min) * float(Track()) + float(along));
    const RDPoint place = m_bIsVert ? RDPoint{thumb->GetPosM().x, along} : RDPoint{along, thumb->GetPosM().y};
    // A horizontal thumb that was moved by hand stands a little further on.
    thumb->SetPosM(place.x + (tells && !m_bIsVert ? 2 : 0), place.y);
    if (std::exchange(m_oldPos, m_curPos) != m_curPos && tells)
        RaiseEventM(scroll_change, {this, m_curPos, place});
}

// By as much as the pointer moved since the press.
void RDWndScrollBarV::Drag(RDPoint point)
{
    const RDWndButton* thumb = m_button[Thumb].Get();
    const int track = Track();
    if (!thumb || track <= 0) // it has no way to go
        return;
    const int way = Along(point) + Along(thumb->GetPosM()) - SizeAlong(Up) - Along(m_lDownPos);
    SetCurPos(int(float(way) * float(m_range.max - m_range.min) / float(track) + float(m_range.min)));
}

// ---- Layouts

UIWndProperty RDWndScrollBarV::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = UIType;
    record.ImageID = m_ibackImage;
    record.SizeX = m_bIsVert ? 20 : m_iLength;
    record.SizeY = m_bIsVert ? m_iLength : 20;
    record.ImageUp = m_images[Up];
    record.ImageDown = m_images[Down];
    record.ImageThumb = m_images[Thumb];
    record.Vertical = m_bIsVert;
    record.Step = uint32_t(m_step);
    record.PosInWndY = m_curPos;
    record.WndParam[0] = m_EventParam;
    return record;
}

void RDWndScrollBarV::UpdataByProperty(const UIWndProperty& record)
{
    const bool isWhole = record.ImageUp && record.ImageDown && record.ImageThumb && record.ImageID;
    const std::array<int64_t, PartCount> images{record.ImageUp, record.ImageDown, record.ImageThumb};
    if (!isWhole || (images == m_images && record.ImageID == m_ibackImage && record.SizeX == m_iLength))
        return;
    m_length = m_iLength = record.SizeX;
    InitialDataM(record.ImageUp, record.ImageDown, record.ImageThumb, record.ImageID);
}
