#pragma once
#include <string_view>

#include "core/EventBehaviour.h"
#include "items/cells/IGoodsViewer.h"

// A page of Popup_Clan, which calls Initialize each time that it shows the page.
class ClanTab : public EventBehaviour {
 public:
  virtual void Initialize(IGoodsViewer& viewer) = 0;
  bool ListenEdgeEvents() const override { return false; }
  bool ListenWorldEvents() const override { return false; }
};

std::vector<int> GetGoodsOf(std::string_view uiName);
