// What the scripts set once for the interface as a whole.
#pragma once

#include <cstdint>

struct GuiTuning {
    static inline bool ItemCtrlTextAutoFit = false;
    static inline int TipMarginX = 1;
    static inline bool TipsDrawGrow = true;
    static inline bool TipCmpSameHeight = true;
    static inline bool CompareFuZhouTip = false;
    static inline bool ItemCtrlIsShowQuestionMark = true;
    static inline bool TreeFillRect = false;
    static inline bool SupportWindowMove = false; // windows can be dragged
    static inline int DragWindowAlpha = 150;      // of the other windows meanwhile, 0 to 255
    static inline bool ItemCtrlShowRefineLevel = true;
    static inline int ItemTipDelayTime = 300; // milliseconds
    static inline bool UseNewRockerPosCheck = false;
    static inline bool EditDrawPosAs2D = false;       // text boxes compute where their text stands
    static inline bool RichTextShowUnderline = false; // below what can be chosen in rich texts
};
