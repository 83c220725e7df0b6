#pragma once
#include "engine/elements/OnItsSide.h"
#include "items/received/Received.h"

struct ReceivedItem {
  ItemPtr item;  // has a row in the tables
  bool isBonus = false;
};
using ReceivedItems = std::vector<ReceivedItem>;

// What the three screens behind ShowReceived have in common.
class ReceivedScreen : public UIPopup {
  FIELDS(UIPopup)
 public:
  void Initialize(ReceivedItems items, ReceivedOptions options);
  void Resized() override;

 protected:
  virtual void Present() = 0;
  virtual void Arrange() {}  // what is shown, also anew when the phone was turned

  ReceivedItems items;  // of the list there may be none
  ReceivedOptions options;

 private:
  bool wasOnItsSide = LiesOnItsSide();
};
