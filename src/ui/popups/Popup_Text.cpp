/*
 * Shows a title with one text, or with several to choose from by tabs. Both ways end in ShowPage,
 * which fits the scroll area to the text.
 */
#include "ui/popups/Popup_Text.h"

#include "core/Collections.h"
#include "data/Localizer.h"

REGISTER(Popup_Text)

void Popup_Text::Created() {
  UIPopup::Created();
  tab->node->SetActive(false);
}

void Popup_Text::Initialize(const std::string& key) {
  Localizer& localizer = Localizer::Get();
  Initialize(L(key), localizer.GetList(key + "_Tab"), localizer.GetList(key + "_Text"));
}

void Popup_Text::Initialize(std::string_view title, std::string_view text) {
  txtTitle->SetText(title);
  ShowPage(text);
}

void Popup_Text::Initialize(std::string_view title, const std::vector<std::string>& tabTexts,
                            std::vector<std::string> texts) {
  txtTitle->SetText(title);
  tab->node->SetActive(true);
  tab->AllocateTabs(int(tabTexts.size()));
  for (size_t i = 0; const auto& button : tab->AnimatedButtons()) button->label->SetText(tabTexts[i++]);
  // The handler takes the texts with it, as it needs them at later tab changes.
  tab->onChanged.Set(this, [this, texts = std::move(texts)] { ShowPage(Utility::GetSafe(texts, tab->Selected())); });
  tab->Reset();
}

void Popup_Text::ShowPage(std::string_view text) {
  constexpr float most = 900;
  txtContent->SetText(text);
  // The height is that of the new text: one of 400 gets a view of 400, one of 1200 stops at 900.
  scroll->node->SetHeight(std::min(txtContent->node->Height(), most));
  scroll->SetVerticalPosition(1);
}
