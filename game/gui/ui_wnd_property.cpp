#include "game/gui/ui_wnd_property.h"

#include "game/base/debug.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <pugixml.hpp>

#include <variant>

namespace {

using Record = UIWndProperty;

constexpr uint32_t Kinds(std::initializer_list<int> types)
{
    uint32_t kinds = 0;
    for (int type : types)
        kinds |= 1u << type;
    return kinds;
}
constexpr uint32_t kScrollBars = Kinds({ENUM_UITYPE_HSCROLLBAR, ENUM_UITYPE_VSCROLLBAR});
constexpr uint32_t kAll = ~0u;

struct LayoutAttribute {
    const char* name;
    uint32_t kinds;
    std::variant<int32_t Record::*, uint32_t Record::*, int64_t Record::*, std::string Record::*, RDColor Record::*>
        field;
};

const LayoutAttribute kAttributes[] = {
    {"ImageID", kAll, &Record::ImageID},
    {"PosX", kAll, &Record::PosX},
    {"PosY", kAll, &Record::PosY},
    {"SizeX", ~kScrollBars, &Record::SizeX},
    {"SizeY", ~kScrollBars, &Record::SizeY},
    {"UIType", kAll, &Record::UIType},
    {"UIID", kAll, &Record::UIID},
    {"UIHint", kAll, &Record::UIHint},
    {"AlignType", kAll, &Record::AlignType},
    {"InitScrpt",
     Kinds({ENUM_UITYPE_COMBOBOX, ENUM_UITYPE_LIST, ENUM_UITYPE_RADIO, ENUM_UITYPE_STATIC, ENUM_UITYPE_TREECONTROL,
            ENUM_UITYPE_ITEMCTRL}),
     &Record::InitScript},
    {"Title",
     Kinds({ENUM_UITYPE_IMAGE, ENUM_UITYPE_BUTTON, ENUM_UITYPE_CHECKBOX, ENUM_UITYPE_EDIT, ENUM_UITYPE_RICHEIDT}),
     &Record::Title},
    {"RGBA", Kinds({ENUM_UITYPE_BUTTON, ENUM_UITYPE_EDIT}), &Record::TextColor},
    {"RGBA", Kinds({ENUM_UITYPE_IMAGE}), &Record::ImageColor},
    {"OnLButtonClick", Kinds({ENUM_UITYPE_BUTTON}), &Record::LButtonClickScript},
    {"Length", Kinds({ENUM_UITYPE_COMBOBOX}), &Record::Length},
    {"ButtonType", Kinds({ENUM_UITYPE_COMBOBOX}), &Record::ButtonType},
    {"Length", kScrollBars, &Record::SizeX},
    {"ImageUp", kScrollBars, &Record::ImageUp},
    {"ImageDown", kScrollBars, &Record::ImageDown},
    {"ImageThumb", kScrollBars, &Record::ImageThumb},
    {"PosInWndX", kScrollBars, &Record::PosInWndX},
    {"PosInWndY", kScrollBars, &Record::PosInWndY},
};

void Read(const pugi::xml_attribute& attribute, int32_t& value)
{
    value = Utility::Atoi(attribute.value());
}

void Read(const pugi::xml_attribute& attribute, int64_t& value)
{
    value = NumberOr(attribute.value(), int64_t(0));
}

void Read(const pugi::xml_attribute& attribute, uint32_t& value)
{
    value = NumberOr(attribute.value(), uint32_t(0));
}

void Read(const pugi::xml_attribute& attribute, std::string& value)
{
    value = attribute.value();
}

// "255|0|0|255". Another number of parts changes nothing.
void Read(const pugi::xml_attribute& attribute, RDColor& value)
{
    if (!attribute) {
        value = Record::DefaultTextColor();
        return;
    }
    Utility::Texts parts;
    Utility::SplitStringBy(attribute.value(), parts, '|');
    if (parts.size() == 4)
        value.SetRGBA(Utility::Atoi(parts[0]), Utility::Atoi(parts[1]), Utility::Atoi(parts[2]),
                      Utility::Atoi(parts[3]));
}

} // namespace

UIWndProperty::UIWndProperty(int type) : UIType(type)
{
    switch (type) {
    case ENUM_UITYPE_CHECKBOX:
    case ENUM_UITYPE_RICHEIDT:
        WndParam[0] = 1;
        break;
    case ENUM_UITYPE_WND:
        WndParam[3] = WndParam[5] = WndParam[6] = 1;
        break;
    case ENUM_UITYPE_COMBOBOX:
    case ENUM_UITYPE_STATIC:
        SizeX = 60;
        SizeY = 20;
        break;
    case ENUM_UITYPE_HSCROLLBAR:
    case ENUM_UITYPE_VSCROLLBAR:
        ImageID = 1900100120;
        SizeX = 60;
        SizeY = 20;
        Vertical = type == ENUM_UITYPE_VSCROLLBAR;
        break;
    default:
        break;
    }
}

void UIWndProperty::Load(const pugi::xml_node& element)
{
    const uint32_t kind = UIType >= 0 && UIType < 32 ? 1u << UIType : 0;
    for (const LayoutAttribute& attribute : kAttributes)
        if (attribute.kinds & kind)
            std::visit([&](auto field) { Read(element.attribute(attribute.name), this->*field); }, attribute.field);
}
