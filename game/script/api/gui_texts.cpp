// GUI and UI: text boxes and rich texts.
#include "game/data/chat_faces.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/script/api/window_arguments.h"

#include "common/encoding.h"

#include <fmt/format.h>

namespace {

// ---- Text boxes

// Passwords leave a box only to a script that owns it and has said so.
std::string TextOf(const RDWndEdit& edit)
{
    const bool isOpen = !edit.GetIsPassWord() || edit.GetWndProperty("edit_get_origin_pw_text") == "1";
    if (isOpen && !RDWndEdit::IsAccountPassword(edit))
        return edit.GetTextM();
    return std::string(common::Utf16Length(edit.GetTextM()), '*');
}

const GuiMembers s_edits = {
    Member("EditCreate",
           [](Root0 parent, TextOrNil ID, int x, int y, int width, int height) {
               return ID.data() ? (new RDWndEdit(std::string(ID), parent.window, x, y, width, height))->GetGUIID() : 0;
           }),
    GuiAndUi<&RDWndBase::SetTextM, RDWndEdit>("EditSetTextM"),
    {Member("EditGetTextM", [](Wnd<RDWndEdit> edit) { return TextOf(*edit); }),
     Member("EditGetTextM", [](Cur<RDWndEdit> edit) { return Return(TextOf(*edit)); })},
    GuiAndUi<&RDWndEdit::SetInt>("EditSetInt"),
    GuiAndUi<&RDWndEdit::GetInt>("EditGetInt"),
    GuiAndUi<&RDWndEdit::SetBNumber>("EditSetBNumber"),
    GuiAndUi<&RDWndEdit::GetBNumber>("EditGetBNumber"),
    GuiAndUi<&RDWndEdit::SetIsPassWord>("EditSetIsPassWord"),
    Gui<&RDWndEdit::GetIsPassWord>("EditGetIsPassWord"),
    Gui<&RDWndEdit::SetShowPassWord>("EditSetShowPassword"),
    Gui<&RDWndEdit::GetShowPassWord>("EditGetShowPassword"),
    GuiAndUi<&RDWndEdit::SetMaxCharNum>("EditSetMaxCharNum"),
    GuiAndUi<&RDWndEdit::GetMaxCharNum>("EditGetMaxCharNum"),
    GuiAndUi<&RDWndEdit::SetCanEdit>("EditSetCanEdit"),
    Gui<&RDWndEdit::GetCanEdit>("EditGetCanEdit").Else(true),
    GuiAndUi<&RDWndEdit::SetIsMultipleLine>("EditSetMultiLineEdit"),
    Gui<&RDWndEdit::GetIsMultipleLine>("EditGetMultiLineEdit"),
    Gui<&RDWndEdit::SetLimitStringSize>("EditSetLimitStringSize"),
    Gui<&RDWndEdit::SetRememberStrNum>("EditSetRememberStrNum"),
    Gui<&RDWndEdit::GetRememberStrNum>("EditGetRememberStrNum"),
    Gui<&RDWndEdit::SetEditImageOffset>("EditSetEditImageOffset"),
    Gui<&RDWndBase::SetUseTextGrow, RDWndEdit>("EditSetUseTextGrow"),
    Gui<&RDWndBase::GetUseTextGrow, RDWndEdit>("EditGetUseTextGrow"),
    Gui<&RDWndBase::SetTextGrowColor, RDWndEdit>("EditSetTextGrowColor"),
    Gui<&RDWndEdit::SetCurSorPos>("EditSetCurSorPos"),
    Gui<&RDWndEdit::SetOffSet>("EditSetOffSet"),
    Gui<&RDWndEdit::SetInputTotalLine>("EditSetTotalLine"),
    Gui<&RDWndEdit::GetInputTotalLine>("EditGetTotalLine"),
    Gui<&RDWndEdit::GetCurPosX>("EditGetCurPosX"),
    Gui<&RDWndEdit::GetCurPosY>("EditGetCurPosY"),
    Gui<&RDWndEdit::SetIsCurrency>("EditSetIsCurrency"),
    Gui<&RDWndEdit::GetIsCurrency>("EditGetIsCurrency"),
    Gui<&RDWndEdit::SetMaxNumber>("EditSetMaxNumber"),
    Gui<&RDWndEdit::GetMaxNumber>("EditGetMaxNumber"),
    Gui<&RDWndEdit::SetScrollText>("EditSetScrollText"),
    Member("EditSetFontCenter",
           [](Wnd<RDWndEdit> edit) { edit->AddFlagsM(flg_dlgEdit_textInMid | flg_dlgEdit_textInCenter); }),
};

const UiMembers s_currentEdits = {
    Ui<&RDWndBase::SetTextColorM, RDWndEdit>("Lua_EditSetTextColor"),
    Ui<&RDWndStatic::SetText>("Lua_StaticSetText"),
};

// ---- Rich texts

std::string PressedText(const RDWndRichEdit& edit)
{
    const RichEditRenderItem* piece = edit.GetSelectClickItem();
    return piece && piece->GetCurSelect() ? piece->GetStr() : "";
}

// From the first of them to the one before the last, out of 255.
void SetAlpha(RDWndRichEdit& edit, int from, int to, uint16_t alpha)
{
    for (int i = std::max(from, 0); i < std::min(to, edit.GetTextItemCount()); ++i) {
        RDColor colour = edit.GetTextItemColor(i);
        colour.SetColor(colour.GetColor().r, colour.GetColor().g, colour.GetColor().b, float(alpha) / 255);
        edit.SetTextItemColor(i, colour);
    }
}

void SetTotalLine(RDWndRichEdit& edit, int lines)
{
    edit.SetInputTotalLineNum(lines);
    edit.SetMaxLineNum(lines + 1);
}

void RegisterFaces(Wnd<RDWndRichEdit> edit)
{
    edit->RegisterControlString("FACE");
    for (const auto& [key, face] : ChatFaceData::Instance().Data())
        edit->RegisterChatFaceID(face->ImageID);
}

// From 0 on: kind, whether it can be chosen, what it shows, and its place.
bool ReturnPieces(Wnd<RDWndRichEdit> edit)
{
    LuaTable pieces = LuaTable::New(edit->GetTextItemCount());
    int index = 0;
    for (const auto& piece : edit->GetRenderItemList()) {
        LuaTable row = LuaTable::New(7);
        row.Set(1, piece->GetType());
        row.Set(2, piece->GetBSelect());
        if (piece->GetType() == RICHEDIT_ITEMTYPE_TEXT)
            row.Set(3, piece->GetStr());
        else if (piece->GetType() == RICHEDIT_ITEMTYPE_BUTTON)
            row.Set(3, fmt::format("{}_{}", static_cast<const ButtonItem&>(*piece).m_ImageID, piece->GetStr()));
        else if (piece->GetType() == RICHEDIT_ITEMTYPE_IMAGE)
            row.Set(3, static_cast<const ImageItem&>(*piece).ImageID);
        else
            row.Set(3, piece->GetID());
        row.Set(4, piece->GetPosX());
        row.Set(5, piece->GetPosY());
        row.Set(6, piece->GetWidth());
        row.Set(7, piece->GetHeight());
        pieces.Set(index++, row);
    }
    return Return(pieces);
}

// The texts as they were added.
bool ReturnTexts(Wnd<RDWndRichEdit> edit)
{
    LuaTable texts = LuaTable::New();
    int count = 0;
    for (const RichEditParam& param : edit->GetRawItemList())
        if (const auto* text = std::get_if<std::string>(&param))
            texts.Set(++count, LuaTable::Of(0, *text));
    return Return(texts);
}

const GuiMembers s_richEdits = {
    Member("RichEditCreate",
           [](Root0 parent, TextOrNil ID, int x, int y, int width, int height) {
               return ID.data() ? (new RDWndRichEdit(std::string(ID), parent.window, x, y, width, height))->GetGUIID()
                                : 0;
           }),
    Gui<&RDWndRichEdit::SetEditEnable>("RichEditSetEditEnable"),
    Gui<&RDWndRichEdit::GetEditEnable>("RichEditGetEditEnable"),
    GuiAndUi<&RDWndRichEdit::Clear>("RichEditClear"),
    {Member("RichEditAppendString", [](Wnd<RDWndRichEdit> edit, std::string_view text) { edit->AppendString(text); }),
     Member("RichEditAppendString",
            [](Cur<RDWndRichEdit> edit, std::string_view text) {
                edit->AppendString(text);
                return true;
            })},
    GuiAndUi<&RDWndBase::GetTextM, RDWndRichEdit>("RichEditGetAllString"),
    {Member("RichEditGetSelectClickString", [](Wnd<RDWndRichEdit> edit) { return PressedText(*edit); }),
     Member("RichEditGetSelectClickString",
            [](Cur<RDWndRichEdit> edit) {
                const RichEditRenderItem* piece = edit->GetSelectClickItem();
                return piece && piece->GetCurSelect() && Return(PressedText(*edit));
            })},
    GuiAndUi<&RDWndBase::SetFontIDM, RDWndRichEdit>("RichEditSetCurFont"),
    GuiAndUi<&RDWndRichEdit::SetContentRect>("RichEditSetContentRect"),
    GuiAndUi<&RDWndRichEdit::GetTextItemCount>("RichEditGetTextItemCount"),
    GuiAndUi<&RDWndRichEdit::SetDefaultTextColor>("RichEditSetDefaultTextColor"),
    Member("RichEditSetTotalLine",
           [](Wnd<RDWndRichEdit> edit, int lines) {
               if (lines >= 2)
                   SetTotalLine(*edit, lines);
           }),
    Member("RichEditSetLastTotalLine",
           [](Wnd<RDWndRichEdit> edit, int lines) {
               if (lines >= 2)
                   edit->SetMaxLineNum(lines);
           }),
    Gui<&RDWndRichEdit::GetMaxLineNum>("RichEditGetTotalLine"),
    Gui<&RDWndRichEdit::RegisterControlString>("RichEditRegisterControlString"),
    Gui<&RDWndRichEdit::UnRegisterControlString>("RichEditUnRegisterControlString"),
    Member("RichEditRegisterFace", RegisterFaces),
    Gui<&RDWndRichEdit::GetTopPos>("RichEditGetTopPos"),
    Gui<&RDWndRichEdit::SetTopPos>("RichEditSetTopPos"),
    Gui<&RDWndRichEdit::GetCurPosX>("RichEditGetCurPosX"),
    Gui<&RDWndRichEdit::GetCurPosY>("RichEditGetCurPosY"),
    Member("RichEditSetMultiBackImage",
           [](Wnd<RDWndRichEdit> edit, uint32_t leftUp, uint32_t rightUp, uint32_t leftDown, uint32_t rightDown,
              uint32_t mid, uint32_t up, uint32_t down, uint32_t left, uint32_t right) {
               edit->SetMultiBackImage(leftUp, rightUp, leftDown, rightDown, mid, up, down, left, right);
           }),
    Gui<&RDWndRichEdit::SetOffSet>("RichEditSetOffSet"),
    Gui<&RDWndRichEdit::SetTextLeftBorder>("RichEditSetTextLeftBorder"),
    Member("RichEditPlayBubbleAnim",
           [](Wnd<RDWndRichEdit> edit, bool on, TextOrNil file) {
               if (file.data())
                   edit->PlayBubbleAnim(on, file);
           }),
    Gui<&RDWndRichEdit::SetCenterFormat>("RichEditSetCenterFormat"),
    Gui<&RDWndRichEdit::MoveContentLeft>("RichEditMoveContentLeft"),
    Gui<&RDWndRichEdit::EnableInvalidateData>("RichEditEnableInvalidateData"),
    Gui<&RDWndRichEdit::IsEnableInvalidateData>("RichEditIsEnableInvalidateData"),
    Gui<&RDWndRichEdit::SetLinkColor>("RichEditSetLinkColor"),
    Member("RichEditGetRenderItemList", ReturnPieces),
    Member("RichEditGetRawItemList", ReturnTexts),
    Member("RichEditSetTextItemAlpha",
           [](Wnd<RDWndRichEdit> edit, int from, int to, uint16_t alpha) { SetAlpha(*edit, from, to, alpha); }),
};

// The number of lines is looked at before there need be a window.
bool SetCurrentTotalLine(int lines)
{
    auto* edit = lines < 1 ? nullptr : dynamic_cast<RDWndRichEdit*>(CurrentWindow());
    if (edit)
        SetTotalLine(*edit, lines);
    return edit;
}

const UiMembers s_currentRichEdits = {
    Ui<&RDWndRichEdit::SetEditEnable>("Lua_RichEditSetEnable"),
    Member("Lua_RichEditSetTotalLine", SetCurrentTotalLine),
    Member("Lua_RichEditSetTextItemAlpha",
           [](Cur<RDWndRichEdit> edit, int from, int to, uint16_t alpha) {
               SetAlpha(*edit, from, to, alpha);
               return true;
           }),
};

} // namespace
