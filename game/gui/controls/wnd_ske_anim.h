// A flat figure with bones in a window: it plays movements, changes its skin and tells the scripts what it does. Its
// files come from the resources: the figure (".json") and the text of its pages.
//
//     auto* crane = new RDWndSkeAnim("Crane", window, 200, 300, "figures/crane.json", "figures/crane.atlas", 1);
//     crane->SetAnimation(0, "fly", true);
#pragma once

#include "game/gui/wnd_base.h"

#include "engine/assets/asset.h"
#include "engine/ui/puppet.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

class RDWndSkeAnim : public RDWndBase {
public:
    RDWndSkeAnim(std::string ID, RDWndBase* parent, int x, int y, std::string dataFile, std::string atlasFile,
                 float scale, uint32_t flags = 0);
    ~RDWndSkeAnim() override;

    // ---- What it does. All of it waits until the figure is there; of two wishes to play the later one counts.

    void SetAnimation(int track, std::string name, bool loop);
    void AddAnimation(int track, std::string name, bool loop, int delay); // seconds
    void SetMix(std::string from, std::string to, int milliseconds);
    bool SetSkin(std::string name); // false for none
    void SetTimeScale(float speed) { m_TimeScale = speed; }
    float GetTimeScale() const { return m_TimeScale; }

    // ---- Script functions that are called with the animation's name, and the event's. 0 start, 2 end, 3 a round is
    // over, 5 event; other numbers are none.

    void SetEventCallBack(int kind, std::string function);

    // Kept for scripts.
    bool m_SlotsEnabled = false, m_BonesEnabled = true;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void HighDrawM() override;

private:
    struct Wish {
        int track = 0;
        std::string name; // empty is none
        bool loop = false;
        int delay = 0;
    };
    void OnResourceLoaded(std::string name, std::shared_ptr<engine::TextAsset> asset);
    void SetResource();
    void ApplyWishes();
    void Tell(const std::vector<engine::ui::Puppet::Notice>& notices);

    std::string m_DataFile, m_AtlasFile;
    float m_Scale;
    std::string m_Figure; // the data file's text
    bool m_isAwaited = false;

    Wish m_Play;
    std::vector<Wish> m_AddList;
    std::string m_FromAnimation, m_ToAnimation, m_SkinName;
    int m_Duration = 0; // of that mix
    float m_TimeScale = 1;
    std::array<std::string, 6> m_CallBacks;

    std::shared_ptr<engine::ui::Puppet> m_Puppet; // none until it can be shown
    std::vector<engine::Ref<engine::ui::PuppetImage>> m_Images;
    double m_LastStep = 0;
};
