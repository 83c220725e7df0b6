#pragma once
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"

// Who speaks in the tutorial: the guide, whose lines stay while the player acts, and speakers, who wait for a tap.
class TutorialSpeech : public Component {
  FIELDS(Component, panelDialog, imgDialogIcon, txtDialogName, txtDialog, panelDialog2, imgDialog2Icon, txtDialog2Name,
         txtDialog2, goDialog2Arrow)
  ACTIONS(OnTap)
 public:
  static constexpr int thePlayer = 0;

  // Until the panel is there. Low: below what a window shows first.
  Routine ShowPanelNPCChat(std::string text, bool isLow = false);
  void UpdatePanelChat(std::string_view text);
  Routine ShowPanelPCChat(std::string key, int speakerID);  // until the player has closed it
  Routine HidePanelChat();
  void Clear();  // at once
  bool IsSpeaking() const { return panelDialog2->IsActiveSelf(); }

  void Resized() override { PlaceAdvice(); }

 private:
  void PlaceAdvice();
  void ShowSpeaker(int speakerID);
  void OnTap();

  Ref<Node> panelDialog, panelDialog2, goDialog2Arrow;
  Ref<Image> imgDialogIcon, imgDialog2Icon;
  Ref<Label> txtDialogName, txtDialog, txtDialog2Name, txtDialog2;
  bool isAdviceLow = false, canClose = false, forceCompleteText = false;
};
