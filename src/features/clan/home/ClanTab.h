#pragma once
#include <vector>

#include "core/EventBehaviour.h"

class IGoodsViewer {
 public:
  virtual void RefreshGoods(std::vector<int> goodsIDs) = 0;  // none: the screen's usual ones

 protected:
  ~IGoodsViewer() = default;
};

// A page of Popup_Clan, which calls Initialize each time that it shows the page.
class ClanTab : public EventBehaviour {
 public:
  virtual void Initialize(IGoodsViewer& viewer) = 0;
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }
};

std::vector<int> GetGoodsOf(std::string_view uiName);
