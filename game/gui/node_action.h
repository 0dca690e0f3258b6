// One timed change of something that is drawn on top of a figure.
#pragma once

#include <cstdint>

struct NodeAction {
    enum Flag : int32_t { Scale = 1, Rotate = 2, Move = 4, Color = 8, Alpha = 16 };

    int32_t nFlag = 0; // what changes; nothing is a pause
    int32_t nTime = 0, nCurTime = 0;
    float nSrcScaleX = 0, nSrcScaleY = 0, nTarScaleX = 0, nTarScaleY = 0;
    int32_t nSrcAngle = 0, nTarAngle = 0;
    int32_t nSrcPosX = 0, nSrcPosY = 0, nTarPosX = 0, nTarPosY = 0;
    uint32_t nSrcColor = 0, nTarColor = 0;
    int32_t nSrcAlpha = 0, nTarAlpha = 0;

    bool IsStayAction() const { return nFlag == 0; }
    bool IsScaleAction() const { return nFlag & Scale; }
    bool IsRotateAction() const { return nFlag & Rotate; }
    bool IsTransAction() const { return nFlag & Move; }
    bool IsColorAction() const { return nFlag & Color; }
    bool IsAlphaAction() const { return nFlag & Alpha; }
};
