#include "game/gui/controls/wnd_ske_anim.h"

#include "common/letter_case.h"
#include "game/base/debug.h"
#include "game/gui/wnd_ref.h"
#include "game/lua/lua_manager.h"
#include "game/resources/resource_manager.h"

#include "engine/core/clock.h"

using engine::TextAsset;
using engine::Texture;
using engine::ui::Puppet;

RDWndSkeAnim::RDWndSkeAnim(std::string ID, RDWndBase* parent, int x, int y, std::string dataFile, std::string atlasFile,
                           float scale, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_DataFile(common::SmallLetters(dataFile)),
      m_AtlasFile(common::SmallLetters(atlasFile)), m_Scale(scale)
{
    SetPosM(x, y);
    if (!m_DataFile.ends_with(".json")) {
        CDebug::Log("骨骼动画文件格式不支持：{0}", m_DataFile);
        return;
    }
    m_isAwaited = true;
    ResourceManager::Instance().LoadAssetAsync<TextAsset, std::string>(m_DataFile, m_DataFile,
                                                                       {this, &RDWndSkeAnim::OnResourceLoaded});
}

RDWndSkeAnim::~RDWndSkeAnim()
{
    OnDestroy();
}

void RDWndSkeAnim::OnCreate()
{
    SetResource();
}

void RDWndSkeAnim::OnDestroy()
{
    if (std::exchange(m_isAwaited, false))
        ResourceManager::Instance().UnLoadAsset<TextAsset>(m_DataFile, {this, &RDWndSkeAnim::OnResourceLoaded});
    m_Puppet = nullptr;
    RDWndBase::OnDestroy();
}

void RDWndSkeAnim::OnResourceLoaded(std::string, std::shared_ptr<TextAsset> asset)
{
    m_isAwaited = false;
    if (!asset)
        return;
    m_Figure = asset->text;
    ResourceManager::Instance().Destroy(asset);
    SetResource();
}

// When both the figure's file and the window's objects are there.
void RDWndSkeAnim::SetResource()
{
    if (m_Figure.empty() || !ComponentTransform || m_Puppet)
        return;
    ResourceManager& resources = ResourceManager::Instance();
    const std::shared_ptr<TextAsset> atlas = resources.LoadAsset<TextAsset>(std::string_view(m_AtlasFile));
    const std::string pages = atlas ? atlas->text : std::string();
    resources.Destroy(atlas);
    std::string why;
    const auto data = engine::ui::PuppetData::FromText(m_Figure, pages, why);
    if (!data)
        return CDebug::LogError("the figure {0} can't be shown: {1}", m_DataFile, why);
    m_Puppet = std::make_shared<Puppet>(data);
    const std::string folder = m_AtlasFile.substr(0, m_AtlasFile.rfind('/') + 1);
    int page = 0;
    for (const std::string& name : engine::ui::PuppetData::PageNames(pages)) {
        engine::ui::Box* const box = CreateChildObject("Page" + std::to_string(page), ComponentTransform);
        box->SetScale(glm::vec2(m_Scale));
        auto* const image = box->Owner().Add<engine::ui::PuppetImage>();
        image->isPointerTarget = false;
        image->Show(m_Puppet, page++,
                    resources.LoadAsset<Texture>(std::string_view(folder + common::SmallLetters(name))));
        m_Images.emplace_back(image);
    }
    m_LastStep = engine::Clock::GameTime();
}

// ---- Wishes

void RDWndSkeAnim::SetAnimation(int track, std::string name, bool loop)
{
    m_Play = {track, std::move(name), loop, 0};
}

void RDWndSkeAnim::AddAnimation(int track, std::string name, bool loop, int delay)
{
    m_AddList.push_back({track, std::move(name), loop, delay});
}

void RDWndSkeAnim::SetMix(std::string from, std::string to, int milliseconds)
{
    m_FromAnimation = std::move(from);
    m_ToAnimation = std::move(to);
    m_Duration = milliseconds;
}

bool RDWndSkeAnim::SetSkin(std::string name)
{
    if (name.empty())
        return false;
    m_SkinName = std::move(name);
    return true;
}

void RDWndSkeAnim::SetEventCallBack(int kind, std::string function)
{
    if (kind == 0 || kind == 2 || kind == 3 || kind == 5)
        m_CallBacks[size_t(kind)] = std::move(function);
}

void RDWndSkeAnim::ApplyWishes()
{
    // A mix counts for what begins now.
    if (!m_FromAnimation.empty() && !m_ToAnimation.empty())
        m_Puppet->SetMix(std::exchange(m_FromAnimation, {}), std::exchange(m_ToAnimation, {}),
                         float(m_Duration) / 1000);
    if (const Wish wish = std::exchange(m_Play, {}); !wish.name.empty())
        m_Puppet->Play(wish.track, wish.name, wish.loop);
    for (const Wish& wish : std::exchange(m_AddList, {}))
        m_Puppet->Queue(wish.track, wish.name, wish.loop, float(wish.delay));
    m_Puppet->speed = m_TimeScale;
    if (const std::string skin = std::exchange(m_SkinName, {}); !skin.empty())
        m_Puppet->SetSkin(skin);
}

void RDWndSkeAnim::HighDrawM()
{
    if (m_Puppet) {
        ApplyWishes();
        const double now = engine::Clock::GameTime();
        const auto notices = m_Puppet->Step(float(now - std::exchange(m_LastStep, now)));
        for (const auto& image : m_Images)
            if (image)
                image->MeshChanged();
        RDWndBase::HighDrawM();
        return Tell(notices);
    }
    RDWndBase::HighDrawM();
}

// Scripts may close the window meanwhile.
void RDWndSkeAnim::Tell(const std::vector<Puppet::Notice>& notices)
{
    constexpr size_t kNumbers[] = {0, 2, 3, 5}; // by Notice::Kind
    const WndRef self(this);
    for (const Puppet::Notice& notice : notices) {
        if (!self)
            return;
        const std::string function = m_CallBacks[kNumbers[notice.kind]];
        if (function.empty())
            continue;
        if (notice.kind == Puppet::Notice::Event)
            LuaManager::CallFunction(function, notice.animation, notice.event);
        else
            LuaManager::CallFunction(function, notice.animation);
    }
}
