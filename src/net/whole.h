#pragma once

// Whole numbers of the server in sums: one too large wraps around instead of being undefined.
constexpr int Plus(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) + static_cast<unsigned>(b)); }
constexpr int Minus(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) - static_cast<unsigned>(b)); }
constexpr int Times(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) * static_cast<unsigned>(b)); }

// Without the fraction; one too large becomes the largest there is.
int ToWhole(double value);
