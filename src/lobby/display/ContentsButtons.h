#pragma once
// Buttons that the game tables add to the lobby, such as for events and passes: groups of item 97. They come and go
// with the conditions that stand there.
#include "core/EventBehaviour.h"
#include "data/HUDContentsButtonGroup.h"
#include "engine/elements/Image.h"
#include "ui/controls/AnimatedButton.h"

// Fills its grid with the buttons of a group, laid out as the group says.
class ContentsButtons : public EventBehaviour {
  FIELDS(EventBehaviour, group)
 public:
  std::string group;

  void Refresh() override;
};

class HUDContentsButton : public EventBehaviour {
  FIELDS(EventBehaviour, imgIcon, txtLabel)
 public:
  void Initialize(const HUDContentsButtonParam& param);

  // Features that have more to show override these.
  virtual void OnClick();
  virtual bool IsValid() const;

  void HandleEvent(const GameEvent& event) override;
  void Refresh() override;

 protected:
  const HUDContentsButtonParam* param = nullptr;  // null before Initialize

 private:
  Maybe<Image> imgIcon;
  Maybe<Label> txtLabel;
};
