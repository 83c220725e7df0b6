#pragma once
// Reads how close pairs of letters stand from an OpenType font's GPOS table, which FreeType leaves to others.
#include <cstdint>
#include <span>
#include <vector>

// For `glyphs` a, b, c ...: font units to add between a and a, a and b, a and c ..., b and a ...
// A damaged table gives zeros.
std::vector<int16_t> ReadKerning(std::span<const uint8_t> gpos, std::span<const uint16_t> glyphs);
