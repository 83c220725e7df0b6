#pragma once
#include "data/ResourceDialog.h"
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "engine/input/TouchHandler.h"
#include "ui/UIPopup.h"

// What both kinds of conversation show: somebody's portrait, name and words. The frame is Conversation.xml.
class ConversationScreen : public UIPopup, public TouchHandler {
  FIELDS(UIPopup, goMask, goShade, goTalk, goSpeech, goSpeaker, goPortrait, imgIcon, goPlate, txtName, txtChat, goNext)
 public:
  void Created() override;
  void OnMayDrag(const Touch& touch) override;

 protected:
  void SetSpeakerName(std::string_view name);
  void SetPortrait(const Picture* portrait);
  void Place(DialogAlign side, DialogPosition position);
  void StandBeside(const Node& explained);
  Routine WaitForTouch();  // for one that comes from now on

  Ref<Node> goMask, goShade;  // behind the words: what takes taps, and what dims
  Ref<Node> goTalk;           // the speech and what a screen puts beside it
  Ref<Node> goSpeech;
  Ref<Label> txtChat;

 private:
  Ref<Node> goSpeaker, goPortrait, goPlate;
  Ref<Node> goNext;  // over the words, while a tap on them goes on
  Ref<Image> imgIcon;
  Ref<Label> txtName;
  float widest = 0;  // of what is said, as the layout has it
  bool wasTouched = false;
};
