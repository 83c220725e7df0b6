#include "core/Localization.h"
#include "data/GameData.h"
#include "engine/controls/Button.h"
#include "platform/PlatformManager.h"
#include "prefs/GamePrefs.h"
#include "shell/GameManager.h"
#include "ui/UIPopup.h"

namespace {

constexpr int deviceLanguage = -1;
GamePrefs<int> selected("Popup_Language_Selected", deviceLanguage, {.autoSave = true});

}  // namespace

// Lets the player choose another language than the device's. It speaks after the next start.
class Popup_Language : public UIPopup {
  FIELDS(UIPopup, cellTemplate)
 public:
  void Started() override {
    UIPopup::Started();
    cellTemplate->SetActive(false);
    AddCell(L("Popup_Language_Content_System"), deviceLanguage);
    for (int language : GameData::Get().GetIntArray("Popup_Language_Supported")) {
      AddCell(L(NameOf(SystemLanguage(language))), language);
    }
  }

  // A SystemLanguage, or -1 for the device's
  void SetLanguage(int language) {
    auto apply = [language](int answer) {
      if (answer != OK) return;
      selected.Set(language);
      PlatformManager::ClearLanguage();
      GameManager::Get().AppQuit();
    };
    GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Popup_Language_Alert_WillEndGame"), apply);
  }

 private:
  void AddCell(std::string_view text, int language) {
    Node* cell = cellTemplate->Clone();
    cell->Find<Label>("Label")->SetText(text);
    auto* button = cell->Get<Button>();
    button->SetInteractable(selected.Get() != language);
    button->SetOnClick(this, [this, language] { SetLanguage(language); });
  }

  Ref<Node> cellTemplate;
};
REGISTER(Popup_Language)
