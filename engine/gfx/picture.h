// Pixels in memory, and the file forms they come in. Safe on any thread.
#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Pixel {
    uint8_t r = 0, g = 0, b = 0, a = 0;
    friend bool operator==(Pixel, Pixel) = default;
};

class Picture {
public:
    // No side may be longer; anything larger is refused when it is read.
    static constexpr int kMaxSide = 16384;

    Picture() = default;
    explicit Picture(glm::ivec2 size, Pixel fill = {});

    // PNG or JPEG, seen by the first bytes. None with a text that says what is wrong.
    static std::optional<Picture> Decode(std::string_view bytes, std::string& error);

    glm::ivec2 Size() const { return m_size; }
    bool IsEmpty() const { return m_pixels.empty(); }

    // Rows go from the top down.
    const Pixel& At(int x, int y) const { return m_pixels[size_t(y) * size_t(m_size.x) + size_t(x)]; }
    Pixel& At(int x, int y) { return m_pixels[size_t(y) * size_t(m_size.x) + size_t(x)]; }
    const Pixel* Row(int y) const { return m_pixels.data() + size_t(y) * size_t(m_size.x); }
    Pixel* Row(int y) { return m_pixels.data() + size_t(y) * size_t(m_size.x); }

    std::string EncodePng() const;
    bool SavePng(const std::string& path) const;

    // Part of all pixels, 0 to 1, of which some channel differs by more than `tolerance`. 1 when the sizes differ.
    double Difference(const Picture& other, int tolerance = 8) const;

    // Half as wide and high, each pixel the mean of four.
    Picture Half() const;

private:
    glm::ivec2 m_size{0};
    std::vector<Pixel> m_pixels;
};

} // namespace engine
