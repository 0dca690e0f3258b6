#include "game/skills/wnd_magic.h"

#include "game/skills/magic_manager.h"
#include "game/util/layer_util.h"

RDWndMagic::RDWndMagic(std::string ID, RDWndBase* parent, uint32_t effectId, int x, int y, int width, int height)
    : RDWndBase(std::move(ID), parent, 0)
{
    SetImageID(effectId);
    SetPosM(x, y);
    SetSizeM(width, height);
}

RDWndMagic::~RDWndMagic()
{
    OnDestroy();
}

void RDWndMagic::OnCreate()
{
    m_Stage.Build(*CreateChildObject("Effect", ComponentTransform), GetIDM());
    m_Stage.Camera()->layers = uint32_t(LayerUtil::LayerToMask(eLayer::Effects));
}

void RDWndMagic::OnDestroy()
{
    if (MagicManager* const magices = Managers::Magic())
        magices->DestroyMagic(std::exchange(m_Magic, {}).Get());
    m_Stage.Clear();
    RDWndBase::OnDestroy();
}

void RDWndMagic::MakeMagic()
{
    MagicManager& magices = *Managers::Magic();
    magices.DestroyMagic(m_Magic.Get());
    m_MagicId = GetImageID();
    const MagicCfg* const cfg = MagicCfgMgr::Instance().Get(int32_t(m_MagicId));
    Magic* const magic = cfg ? magices.CreateAvatarMagic(cfg, 0, m_Stage.Root(), m_Stage.Middle())
                             : magices.CreateMagic(std::to_string(m_MagicId), 0, m_Stage.Root(), m_Stage.Middle());
    m_Magic = magic;
    if (!magic)
        return;
    magic->IsUI = true;
    magic->SetLayer(int(eLayer::Effects));
    magic->AddEvent(MODELOBJ_PREPARED, [window = WndRef(this)](const IArg&) {
        if (auto* const live = dynamic_cast<RDWndMagic*>(window.Get()))
            live->OnModelPrepared();
        return false;
    });
}

void RDWndMagic::OnModelPrepared()
{
    if (m_Magic && m_Loop)
        m_Magic->Loop = *std::exchange(m_Loop, std::nullopt);
}

void RDWndMagic::HighDrawM()
{
    if (m_Stage) {
        if (m_Stage.Film(GetSizeM(), m_RenderTextureScale)) {
            m_Stage.Camera()->SetEnabled(true);
            m_Stage.Image()->SetEnabled(true);
        }
        if (GetImageID() != m_MagicId)
            MakeMagic();
        m_Stage.Root()->SetActive(ComponentTransform->Owner().IsActiveInTree());
        if (Magic* const magic = m_Magic.Get()) {
            if (magic->localScale() != m_Scale)
                magic->SetLocalScale(m_Scale);
            magic->SetRotation(m_Rotation);
            if (magic->Speed != m_Speed) {
                magic->Speed = m_Speed;
                magic->UpdateScaleSpeed();
            }
        } else if (m_Magic.Id()) {
            OnEnd();
        }
        if (m_IsGray != m_DrawnGray)
            ShowGray();
    }
    RDWndBase::HighDrawM();
}

void RDWndMagic::ShowGray()
{
    m_DrawnGray = m_IsGray;
    static std::shared_ptr<engine::Material> s_gray;
    if (!s_gray) {
        s_gray = engine::Material::Create("UI/RenderTexture2");
        s_gray->Set("_IsGray", 1);
    }
    m_Stage.Image()->SetMaterial(m_IsGray ? s_gray : nullptr);
}
