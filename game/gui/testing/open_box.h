// The box in front of the player, as he reads and answers it.
#pragma once

#include "game/gui/controls/message_box.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"

#include <gtest/gtest.h>

#include <string>

struct OpenBox {
    static MessageBox* Find()
    {
        auto* const box = dynamic_cast<MessageBox*>(UIManager::The().GetDeskTopM()->FindChildM("MessageBox"));
        return box && box->IsLiveM() ? box : nullptr; // a closed one stays until the next pass
    }
    static std::string Text()
    {
        const MessageBox* const box = Find();
        return box ? box->GetTextM() : "";
    }
    // Unanswered.
    static void Close()
    {
        if (MessageBox* const box = Find())
            box->CloseM();
    }
    // What it says; nothing is open then.
    static std::string Read()
    {
        std::string text = Text();
        Close();
        return text;
    }
    static void Ok() { Press(&MessageBox::OK_OnLButtonUp); }
    static void Cancel() { Press(&MessageBox::Cancle_OnLButtonUp); }

private:
    static void Press(void (MessageBox::*button)())
    {
        MessageBox* const box = Find();
        ASSERT_TRUE(box) << "nobody has told or asked him anything";
        (box->*button)();
    }
};
