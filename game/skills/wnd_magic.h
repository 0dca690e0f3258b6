// An effect in a window: it plays on a stage of its own, and the window shows what the camera there sees.
#pragma once

#include "game/gui/controls/wnd_stage.h"
#include "game/gui/wnd_base.h"
#include "game/skills/magic.h"

#include <optional>

class RDWndMagic : public RDWndBase {
public:
    // The effect is the window's image id: of a configuration, or the model's own.
    RDWndMagic(std::string ID, RDWndBase* parent, uint32_t effectId, int x, int y, int width, int height);
    ~RDWndMagic() override;

    // They hold from the next pass on.
    void SetLoop(bool loop) { m_Loop = loop; } // once its model is there
    void SetScale(float x, float y) { m_Scale = {x, y, m_Scale.z}; }
    void SetRoatation(float x, float y, float z) { m_Rotation = {x, y, z}; }
    virtual void SetSpeed(float speed) { m_Speed = speed; }
    void SetGray(bool gray) { m_IsGray = gray; }
    bool GetGray() const { return m_IsGray; }

    Magic* MagicObj() const { return m_Magic.Get(); }

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void HighDrawM() override;

    virtual void OnModelPrepared();
    virtual void OnEnd() {} // in each pass after it

    int m_RenderTextureScale = 2; // pixels for each of the window's

private:
    void MakeMagic();
    void ShowGray();

    int64_t m_MagicId = 0; // the one that is shown
    MagicRef m_Magic;
    WndStage m_Stage;
    glm::vec3 m_Scale{1}, m_Rotation{0, 180, 0};
    float m_Speed = 1;
    bool m_IsGray = false, m_DrawnGray = false;
    std::optional<bool> m_Loop;
};
