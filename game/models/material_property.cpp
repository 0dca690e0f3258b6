#include "game/models/material_property.h"

#include "game/util/math_util.h"
#include "game/util/values/data_serialize_util.h"

engine::AnimationCurve MaterialProperty::Curve() const
{
    return DataSerializeUtil::FromString(valueText, engine::AnimationCurve());
}

engine::Gradient MaterialProperty::Colours() const
{
    return DataSerializeUtil::FromString(valueText, engine::Gradient());
}

glm::vec4 MaterialProperty::Evaluate(float part) const
{
    if (m_Type != int32_t(eValueType::Color))
        return {MathUtil::CurveEvaluate(Curve(), part), 0, 0, 0};
    const engine::Color colour = Colours().Evaluate(part);
    return {colour.r, colour.g, colour.b, colour.a};
}

std::string MaterialProperty::ToString() const
{
    return fmt::format("{},{},({})", m_Name, m_Type, valueText);
}

int MaterialProperty::FromString(std::string_view text)
{
    const std::vector<std::string> items = DataSerializeUtil::Split(text);
    int32_t type = 0;
    if (items.size() < 3 || !TypeOf<int32_t>().fromText(items[1], &type))
        return 0;
    m_Name = items[0];
    m_Type = type;
    valueText = items[2];
    return 3;
}
