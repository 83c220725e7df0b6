// Tells the operators about a player.
#include "data/Localizer.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/controls/TextInput.h"
#include "features/social/players/Players.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"

class Popup_Report : public UIPopup {
  FIELDS(UIPopup, dropdown, input)
  ACTIONS(OnSubmit)
 public:
  void Initialize(int64_t id) {
    playerID = id;
    std::vector<CustomDropdown::Option> reasons(Localizer::Get().GetRawList("PlayerReportReason").size());
    for (int i = 1; auto& reason : reasons) reason.text = L(Utility::SFormat("PlayerReportReason_{0}", i++));
    dropdown->SetOptions(std::move(reasons));
  }

 private:
  void OnSubmit() {
    auto request = About<network::ReportPlayer>(playerID);
    request.set_reason(dropdown->Value() + 1);
    request.set_memo(input->Value());
    Ask(this, request, [this](auto&) { Hide(); });
  }

  Ref<CustomDropdown> dropdown;
  Ref<TextInput> input;
  int64_t playerID = 0;
};
REGISTER(Popup_Report)

void ShowReport(int64_t playerID) { GameManager::Get().ShowPopup<Popup_Report>()->Initialize(playerID); }
