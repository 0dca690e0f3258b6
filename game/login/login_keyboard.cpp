#include "game/login/login_keyboard.h"

#include "game/gui/controls/keyboard_button.h"
#include "game/gui/controls/wnd_edit.h"

#include <algorithm>
#include <numeric>
#include <random>

namespace {

constexpr int kDigits = 10;
constexpr std::string_view kSmall = "0123456789abcdefghijklmnopqrstuvwxyz-",
                           kLarge = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ-";

struct Colours {
    uint32_t argb[RDWndButton::kStatusCount]; // normal, under the pointer, pressed, disabled
};
constexpr Colours kOfLetters{{0xFFC8C85B, 0xFFFFFF6E, 0xFF969621, 0xFF646464}};
constexpr Colours kOfDigits{{0xFF166496, 0xFF3E96DC, 0xFF0C3C64, 0xFF646464}};

void Colour(RDWndButton& key, const Colours& colours)
{
    for (int status = 0; status < RDWndButton::kStatusCount; ++status)
        key.SetStatusColor(status, colours.argb[status]);
}

std::string KeyName(int key)
{
    return "Key" + std::to_string(key);
}

} // namespace

LoginKeyboard::LoginKeyboard(const std::string& ID, RDWndBase& parent, RDWndBase& edit)
    : LoginWindow(ID, &parent), m_edit(&edit)
{
    OpenScript("LoginKeyboard");
    CalSize();
    SetIsESCClose(false);
    SetPosM(646, 534);
    SortData();
    for (int key = 0; key < CHARACTER_COUNT; ++key)
        PrepareKey(key);
    OnChildClick(KeyName(CHARACTER_COUNT), [this] {
        m_isUpper = !m_isUpper;
        ShowCharacters();
    });
    if (auto* const shift = Part<RDWndButton>(KeyName(CHARACTER_COUNT)))
        Colour(*shift, kOfLetters);
    ShowCharacters();
}

void LoginKeyboard::SortData()
{
    std::iota(m_pInterData.begin(), m_pInterData.end(), char(0));
    std::random_device random;
    std::shuffle(m_pInterData.begin(), m_pInterData.begin() + kDigits, random);
    std::shuffle(m_pInterData.begin() + kDigits, m_pInterData.end(), random);
}

// The layout's key gives its place and picture to one that can be typed with.
void LoginKeyboard::PrepareKey(int key)
{
    RDWndBase* const place = GetChildM(KeyName(key));
    if (!place)
        return;
    const RDPoint at = place->GetPosM();
    const RDSize size = place->GetSizeM();
    const int64_t image = place->GetImageID();
    auto* const button =
        new KeyboardButton(KeyName(key), this, image, at.x, at.y, size.cx, size.cy); // closes the other
    Colour(*button, key < kDigits ? kOfDigits : kOfLetters);
    button->SetOnPress([this, key](EventDataD&) { OnClickKeyCharacter(key); });
}

char LoginKeyboard::GetCharacter(int key) const
{
    return (m_isUpper ? kLarge : kSmall)[size_t(m_pInterData[size_t(key)])];
}

void LoginKeyboard::ShowCharacters()
{
    for (int key = 0; key < CHARACTER_COUNT; ++key)
        SetChildText(KeyName(key), std::string(1, GetCharacter(key)));
    SetChildText(KeyName(CHARACTER_COUNT), m_isUpper ? "小写" : "大写");
}

void LoginKeyboard::OnClickKeyCharacter(int key)
{
    if (auto* const edit = dynamic_cast<RDWndEdit*>(m_edit.Get())) {
        edit->SetActiveM(true);
        edit->Append(char32_t(GetCharacter(key)));
    }
}
