// Simple bodies that the sample's models are made of. In the game's space: x right, y up, z forward, in metres.
//
//     Solid pot;
//     pot.Tube({{{0, 0, 0}, 0.2f, Brown}, {{0, 0.3f, 0}, 0.3f, Brown}, {{0, 0.5f, 0}, 0.15f, Dark}});
//     pot.Ball({0, 0.6f, 0}, {0.1f, 0.1f, 0.1f}, Brass);
#pragma once

#include "engine/world/model_mesh.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <vector>

namespace sample {

// Of a tube, across its way.
struct Ring {
    Ring(glm::vec3 middle, float radius, glm::vec3 colour) : Ring(middle, glm::vec2(radius), colour) {}
    // Half its width and half its depth.
    Ring(glm::vec3 middle, glm::vec2 size, glm::vec3 colour) : middle(middle), size(size), colour(colour) {}

    glm::vec3 middle;
    glm::vec2 size;
    glm::vec3 colour; // 0 to 1
};

class Solid {
public:
    std::vector<engine::ModelVertex> vertices;
    std::vector<uint32_t> indices;

    // Closed at both ends. Four sides make a post with edges, many a round one.
    void Tube(const std::vector<Ring>& rings, int sides = 10);
    void Ball(glm::vec3 middle, glm::vec3 size, glm::vec3 colour, int sides = 10);
    // `top` scales the upper side, for roofs and plinths.
    void Block(glm::vec3 middle, glm::vec3 size, glm::vec3 colour, glm::vec2 top = {1, 1});
    // A flat piece, seen from both sides: a fan around the first point.
    void Leaf(const std::vector<glm::vec3>& edge, glm::vec3 colour, glm::vec3 tip);
    void Add(const Solid& other, const glm::mat4& place = glm::mat4(1));

    // Multiplies the colour of each vertex with what the function answers for it.
    template <class Function>
    void Tint(Function factor)
    {
        for (engine::ModelVertex& vertex : vertices)
            SetColour(vertex, ColourOf(vertex) * factor(vertex));
    }
    // Moves each vertex to where the function puts it, and smooths what they are the corners of.
    template <class Function>
    void Mould(Function place)
    {
        for (engine::ModelVertex& vertex : vertices)
            vertex.position = place(vertex.position);
        Smooth(0, 0);
    }
    static glm::vec3 ColourOf(const engine::ModelVertex& vertex);
    static void SetColour(engine::ModelVertex& vertex, glm::vec3 colour);

    bool IsEmpty() const { return indices.empty(); }

private:
    uint32_t AddVertex(glm::vec3 position, glm::vec3 colour);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    // Each vertex from `first` on gets the mean of the triangles around it.
    void Smooth(size_t first, size_t firstIndex);
};

// A place, turned about y by so many degrees.
glm::mat4 At(glm::vec3 position, float turn = 0, glm::vec3 scale = glm::vec3(1));

} // namespace sample
