// What stands in the sample's scenes, as models made by code.
#pragma once

#include "sample/content/model_file.h"

#include <string>
#include <vector>

namespace sample {

inline constexpr glm::vec3 kTimber{0.44f, 0.28f, 0.20f}, kPlaster{0.84f, 0.78f, 0.66f}, kTiles{0.42f, 0.47f, 0.48f},
    kBrass{0.83f, 0.64f, 0.30f}, kLit{1.0f, 0.80f, 0.46f}, kRock{0.52f, 0.52f, 0.50f};
inline constexpr int kSceneObject = 22;

// What one kind of thing looks like. It stands in the middle of its tiles; its front looks along +z.
struct Model {
    Solid solid, glowing, roof; // `roof` is covered with tiles
    glm::vec3 size{1};          // of what hides the player; 0 hides nobody
    std::vector<glm::vec3> flames = {};
    bool isGround = false; // one walks on it
    bool isLeafy = false;  // `solid` has leaves where it has uvs
};

std::string Bytes(const Model& model);
// Rows of round tiles over hollow ones, 2.4 metres of them, with what weather and moss did to them.
const std::string& RoofTiles();
// The shine around a lantern's flame; answers its node.
int AddFlame(ModelFile& file, int parent, glm::vec3 at);
// No two roofs of a street were laid by the same hands.
glm::vec3 RoofTint(int number);
// Walls with lit windows around them, and a roof: an upper floor, or a house too far away to see more.
void AddFloor(Model& model, glm::vec3 foot, glm::vec3 size, glm::vec2 overhang, float roofHeight, glm::vec3 tint,
              int fine);
Model House(int width, int depth, bool isSeenFromBehind = true);
// A paper lantern between two wooden rims.
void PutLantern(Model& model, glm::vec3 at, float size, int sides = 10);
// For pictures and glows: `right` and `up` are half of its size.
void AddQuad(Solid& to, glm::vec3 middle, glm::vec3 right, glm::vec3 up, glm::vec3 colour, float strength = 1);
Model Tree(int kind);
Model Reeds(int kind);
Model Lamp();
// A piece along x, with a roof of tiles that goes on in the next one.
Model Wall(int length);
// Two lanterns of stone that carry a roof; one walks below it, across x. Its feet stand where walls end.
Model Gate(int length);
Model Stone(int kind);
// Planks on beams, a rail on both long sides; along z.
Model Bridge(int width, int length);

} // namespace sample
