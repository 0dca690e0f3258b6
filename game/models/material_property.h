// A value of a material that changes over the time of an effect, from 0 to 1. A record, so it has XML and binary forms.
#pragma once

#include "game/util/values/record.h"

#include <glm/vec4.hpp>

#include <string>
#include <string_view>

enum class eValueType : int32_t { Float, Color };

struct MaterialProperty {
    std::string m_Name;    // of the shader's value
    int32_t m_Type = 0;    // eValueType
    std::string valueText; // a curve for Float, a gradient for Color; an empty one is 0 all the time

    engine::AnimationCurve Curve() const;
    engine::Gradient Colours() const;
    // A number stands in x. Who asks in each frame keeps the curve or gradient instead.
    glm::vec4 Evaluate(float part) const;

    std::string ToString() const; // "name,type,(value)"
    // Answers how many items it took, 0 for a text that is no property.
    int FromString(std::string_view text);

    RECORD_FIELDS(MaterialProperty, {"Name", &Self::m_Name}, {"Type", &Self::m_Type}, {"Value", &Self::valueText})
};
