#pragma once
#include <vector>

// A screen with a bar of goods, in which its pages may show their own.
class IGoodsViewer {
 public:
  virtual void RefreshGoods() = 0;  // the screen's usual ones
  virtual void RefreshGoods(std::vector<int> goodsIDs) = 0;

 protected:
  ~IGoodsViewer() = default;
};
