// How the lobby's chat shows. That takes over what has changed when this closes.
#include "engine/controls/CustomToggle.h"
#include "engine/controls/Slider.h"
#include "features/social/chat/ChatRules.h"
#include "ui/UIPopup.h"

class Popup_LobbyChat_Menu : public UIPopup {
  FIELDS(UIPopup, sliderOpacity, sliderSize, toggleClanInfo, toggleRankInfo, toggleSystemMessage)
 public:
  void Created() override {
    UIPopup::Created();
    sliderOpacity->SetSilently(ChatOptions::opacity.Get());
    sliderSize->SetSilently(ChatOptions::size.Get());
    Bind(*toggleClanInfo, &ChatOptions::clanInfo);
    Bind(*toggleRankInfo, &ChatOptions::rankInfo);
    Bind(*toggleSystemMessage, &ChatOptions::systemMessage);
  }

  void Hide() override {
    ChatOptions::opacity.Set(sliderOpacity->Value());
    ChatOptions::size.Set(sliderSize->Value());
    UIPopup::Hide();
  }

 private:
  void Bind(CustomToggle& toggle, GamePrefs<bool>* option) {
    toggle.SetIsOnWithoutNotify(option->Get());
    toggle.onValueChanged.Set(this, [option](bool on) { option->Set(on); });
  }

  Ref<Slider> sliderOpacity, sliderSize;
  Ref<CustomToggle> toggleClanInfo, toggleRankInfo, toggleSystemMessage;
};
REGISTER(Popup_LobbyChat_Menu)
