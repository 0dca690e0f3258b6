// What stands on a map while it is being made: objects under objects, by name, with the templates that they come from.
// Records, so Layout() reads and writes their XML.
#pragma once

#include "game/util/values/record.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <string>
#include <vector>

struct MapObjPrefabInfo {
    std::string m_Path; // of the template
    float m_Radius = 0;

    RECORD_FIELDS(MapObjPrefabInfo, {"path", &Self::m_Path}, {"radius", &Self::m_Radius, field_rules::kStrict})
};

struct MapObjLightMapInfo {
    bool m_IsStatic = false;
    int32_t m_LightMapIndex = 0;
    glm::vec4 m_LightMapOffset{0}; // scale, then offset

    RECORD_FIELDS(MapObjLightMapInfo, {"static", &Self::m_IsStatic, field_rules::kStrict},
                  {"lightMapIndex", &Self::m_LightMapIndex, field_rules::kStrict},
                  {"lightMapOffset", &Self::m_LightMapOffset})
};

struct MapObjInfo {
    std::string m_Name;
    int32_t m_ParentIndex = 0; // in the list
    glm::vec3 m_Position{0};
    glm::quat m_Rotation{1, 0, 0, 0};
    glm::vec3 m_LocalScale{1};
    std::vector<MapObjPrefabInfo> m_Prefab;     // none or one
    std::vector<MapObjLightMapInfo> m_LightMap; // likewise

    bool HasPrefab() const { return !m_Prefab.empty() && !m_Prefab[0].m_Path.empty(); }

    RECORD_FIELDS(MapObjInfo, {"name", &Self::m_Name}, {"parentIndex", &Self::m_ParentIndex, field_rules::kStrict},
                  {"position", &Self::m_Position}, {"rotation", &Self::m_Rotation}, {"localScale", &Self::m_LocalScale},
                  {"prefab", &Self::m_Prefab}, {"lightMap", &Self::m_LightMap})
};

struct MapLoadData {
    static constexpr const char* DYNAMIC_OBJECTS_ROOT = "DynamicObjects";

    bool m_DynamicLoad = false;
    float m_AppearDistance = 0, m_DisappearDistance = 0;
    std::vector<MapObjInfo> m_ObjInfos;

    RECORD_FIELDS(MapLoadData, {"dynamicLoad", &Self::m_DynamicLoad, field_rules::kStrict},
                  {"appearDistance", &Self::m_AppearDistance, field_rules::kStrict},
                  {"disappearDistance", &Self::m_DisappearDistance, field_rules::kStrict},
                  {"objInfo", &Self::m_ObjInfos})
};
