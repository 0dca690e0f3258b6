#include "game/gui/controls/rd_dialog.h"

#include "game/data/creature_tables.h"
#include "game/gui/app_delegate.h"
#include "game/gui/control_factory.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

namespace {

constexpr FormRow<RDDialog> kDialogRows[] = {
    {"close", [](RDDialog& d, FormValue v) { Switch(v, [&](bool on) { d.SetHasCloseButton(on); }); }},
    {"color", [](RDDialog& d, FormValue v) { d.SetImageColor(FormColor(v)); }},
    {"image", [](RDDialog& d,
                 FormValue v) { v.find(',') == v.npos ? d.SetImageID(ConvertUtil::ToInt64(v)) : d.SetAroundImage(v); }},
    {"center", // with the size that its picture gave it
     [](RDDialog& d, FormValue v) {
         if (CTRL_DEFINE::FORMVAL_TRUE(v))
             d.SetCenter();
     }},
    {"npc", [](RDDialog& d, FormValue v) { d.SetRelatedNpc(v); }},
    {"savepos",
     [](RDDialog& d, FormValue v) {
         if (CTRL_DEFINE::FORMVAL_TRUE(v))
             d.SetSavePos();
     }},
    {"title", [](RDDialog& d, FormValue v) { d.SetTextM(v); }},
    {"title_color", [](RDDialog& d, FormValue v) { d.SetTextColorM(FormColor(v)); }},
    {"magic",
     [](RDDialog& d, FormValue v) {
         if (Utility::Atoi(v) == 1 && d.GetSizeM().cx > 0 && d.GetSizeM().cy > 0)
             d.SetMagicUI(1);
     }},
};

} // namespace

GUI_CONTROL(Dialog){
    .form = CtrlDialog,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        auto* dialog = new RDDialog(ID, parent);
        dialog->SetMoveWithLBM();
        dialog->SetIsESCClose(true);
        dialog->SetFlagsM(flg_wndBase_autoTop);
        return dialog;
    },
    .update =
        [](RDWndBase& window, const FormValues& values) {
            if (auto* dialog = dynamic_cast<RDDialog*>(&window))
                dialog->SetFitSize(CTRL_DEFINE::FORMVAL_TRUE(FindFormValue(values, "fitsize")));
            ApplyForm(window, values, kDialogRows);
        },
};

RDDialog::RDDialog(std::string ID, RDWndBase* parent)
    : RDWndImage(std::move(ID), parent, 0, RDColor(0xffffffff), 0, 0, 0, 0)
{
    m_CheckTexturZoneType = 0;
    SetTextColorM(0xffdabe82);
}

// ---- Close button

void RDDialog::SetHasCloseButton(bool on)
{
    constexpr int64_t kPicture = 1906300005;
    RDWndBase* button = m_pCloseButton.Get();
    if (on == (button && button->IsLiveM()))
        return;
    if (!on)
        return button->CloseM();
    m_pCloseButton = button = new RDWndButton(GetIDM() + "_close", this, kPicture, 0, 0, RD_INT_INF, RD_INT_INF);
    button->SetOnPress([this](EventDataD&) { CloseM(); });
    PlaceCloseButton();
}

void RDDialog::PlaceCloseButton()
{
    if (RDWndBase* button = m_pCloseButton.Get())
        button->SetPosM(GetSizeM().cx - 32, 5);
}

void RDDialog::SetSizeM(int width, int height)
{
    RDWndImage::SetSizeM(width, height);
    PlaceCloseButton();
}

void RDDialog::SetCenter()
{
    if (m_SavePos)
        return;
    const glm::ivec2 screen(AppDelegate::GetVisibleSize());
    SetPosM((screen.x - GetSizeM().cx) / 2, (screen.y - GetSizeM().cy) / 2);
}

// ---- The person it belongs to

bool RDDialog::IsNpcNear() const
{
    const NpcDB* npc = NpcDBMgr::Instance().GetByKeyName(m_NpcKeyName);
    return npc && (!RDWndDialog::CheckNpcInTalkDistance || RDWndDialog::CheckNpcInTalkDistance(npc->Id));
}

void RDDialog::UpDatedataM()
{
    if (!m_NpcKeyName.empty() && IsLiveM() && !IsNpcNear()) {
        m_NpcKeyName.clear();
        CloseM();
    }
    RDWndImage::UpDatedataM();
}

// ---- Title

void RDDialog::OnCreate()
{
    RDWndImage::OnCreate();
    m_title.Create("Title", *ComponentTransform);
}

void RDDialog::LowDrawM()
{
    constexpr int kTop = 13;
    RDWndImage::LowDrawM();
    m_title.SetText(GetTextM());
    if (GetTextM().empty())
        return;
    SetFontIDM("SIMLI18");
    m_title.TakeLook(*this);
    m_title.SetColour(GetWndTextColor());
    const int width = m_title.Font() ? m_title.Width() : m_title.Text().TextWidth();
    m_title.Place((GetSizeM().cx - width) / 2, kTop);
}
