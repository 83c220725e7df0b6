#pragma once
#include "engine/elements/Image.h"
#include "engine/frame/Tween.h"

// What words and signs stand on. Files write their colours as they look by night ("paperLit", "nightText", "gold",
// "grade6" ...): on paper they turn into tones that can be read there, and so do the colours of tags in texts.
//
// A surface may have several looks. On the node of a control it shows the one that is named after the control's state:
// "off" while that does not react, "on" for a toggle that is on. Without an "off" it turns grey.
class Surface final : public Image, public StateHolder {
  FIELDS(Image, paper, words, look, looks, contents, glide, shifted)
 public:
  struct Look {
    std::string name;
    const Picture* picture = nullptr;
    bool paper = false;
    Color words = paperLit;
    Vec2 shift;  // of the contents
    int order = InheritedOrder;
    RECORD(name, picture, paper, words, shift, order)
  };
  static constexpr Color paperLit{1, 0xF6 / 255.0f, 0xE0 / 255.0f, 1};

  bool paper = false;
  Color words = paperLit;  // what "paperLit" becomes on it
  Maybe<Node> contents;    // moves with the look ...
  float glide = 0;         // ... in so many seconds

  // While no state asks for another.
  void SetLook(std::string_view name);
  void ShowState(std::string_view state) override;

  void Created() override { Refresh(); }
  // It wishes only its borders: what stands on it decides the size.
  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;

  // The colour as it is seen on this surface.
  Color Tone(Color night) const;
  Color WordsTone(Color night) const;  // which can be read in any case
  // Fits colours of tags to the ground.
  Color32 (*TagTone() const)(Color32);

 private:
  void Refresh();

  const Look* FindLook(std::string_view name) const;
  void ShiftContents(Vec2 to);

  std::string look, state;
  std::vector<Look> looks;
  Vec2 shifted;  // how far the contents are moved now
};
