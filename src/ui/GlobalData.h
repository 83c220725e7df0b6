#pragma once
// What screens all over the game have in common.

class GlobalData {
 public:
  // How screens appear: fast, a little too far, and back. Both go from 0 to 1.
  static float Curve(float time);
};
