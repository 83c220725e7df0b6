#pragma once

// May a line end between these two neighbours? Spaced scripts break behind spaces, Chinese and Japanese between
// characters, but no closing mark begins a line and no opening one ends it.
bool MayBreakBetween(char32_t before, char32_t after);

inline bool IsBreakingSpace(char32_t code) { return code == ' ' || code == 0x3000 || code == '\t' || code == '\n'; }
