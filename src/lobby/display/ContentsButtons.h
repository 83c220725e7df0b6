#pragma once
// Buttons that the game tables add to the lobby, such as for events and passes: groups of item 97. They come and go
// with the conditions that stand there.
#include "core/EventBehaviour.h"
#include "data/HUDContentsButtonGroup.h"
#include "engine/elements/Image.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/texts/TextTimer.h"

// Fills its grid with the buttons of a group, laid out as the group says.
class ContentsButtons : public Component {
  FIELDS(Component, group)
 public:
  std::string group;

  void Started() override { InitContentsButtons(); }

 private:
  void InitContentsButtons();
};

class HUDContentsButton : public EventBehaviour {
  FIELDS(EventBehaviour, imgIcon, txtLabel, timer)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED, MY_ACHIEVEMENT_UPDATED, MAP_LOADED)
 public:
  void Initialize(const HUDContentsButtonParam& param);
  void SetName(std::string_view name) { txtLabel->SetText(name); }

  // Features that have more to show override these.
  virtual void Initialize() {}  // when it has its `param`
  virtual void OnClick();
  virtual void OnClickDisabled() {}
  virtual bool IsValid() const;

  void Refresh() override;
  void LateUpdate() override;

 protected:
  const HUDContentsButtonParam* param = nullptr;  // null before Initialize
  Ref<AnimatedButton> button;
  Maybe<Image> imgIcon;
  Maybe<Label> txtLabel;
  Maybe<TextTimer> timer;  // for those that count down
};
