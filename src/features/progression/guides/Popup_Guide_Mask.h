#pragma once
#include "engine/controls/Button.h"
#include "ui/UIPopup.h"

// Dims everything but one element. That is lifted above the mask and takes taps itself; in `punchMode` it is seen
// through a hole, and a tap there goes to `tapped`.
class Popup_Guide_Mask : public UIPopup {
  FIELDS(UIPopup, bt, rtMask, rtCursor)
 public:
  void Initialize(Node& target, Node* cursorTarget, bool punchMode, std::function<void()> tapped);
  void Hide() override;

  void Started() override;
  void Follow() override;
  void Destroyed() override;

 private:
  void PutBack();

  Ref<Button> bt;
  Ref<Node> rtMask, rtCursor;

  Ref<Node> target, cursorTarget;
  bool punchMode = false;
  struct {
    Layer layer;
    int order;
    bool isLifted;
  } before{};  // of a lifted target
};
