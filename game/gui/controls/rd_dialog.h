// A window with a title on its picture and, if wanted, a button that closes it: what forms call a dialog.
#pragma once

#include "game/gui/controls/wnd_image.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_ref.h"

#include <string>

class RDDialog : public RDWndImage {
public:
    RDDialog(std::string ID, RDWndBase* parent);

    void SetHasCloseButton(bool on);
    // In the middle of the screen, unless it keeps a place of its own.
    void SetCenter();
    void SetSavePos() { m_SavePos = true; }
    // Closes when the player goes too far from that person.
    void SetRelatedNpc(std::string keyName) { m_NpcKeyName = std::move(keyName); }

    void SetSizeM(int width, int height) override;
    void UpDatedataM() override;

protected:
    void OnCreate() override;
    void LowDrawM() override;

private:
    bool IsNpcNear() const;
    void PlaceCloseButton();

    TextPart m_title;
    WndRef m_pCloseButton;
    std::string m_NpcKeyName;
    bool m_SavePos = false;
};
