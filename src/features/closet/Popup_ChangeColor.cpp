#include "data/Localizer.h"
#include "features/closet/Closet.h"
#include "shell/GameManager.h"
#include "ui/Nodes.h"
#include "ui/controls/AnimatedButton.h"

class Popup_ChangeColor : public UIPopup {
  FIELDS(UIPopup, txtTitle, txtPreview, goColor, txtOK)
 public:
  void Initialize(std::string_view title, std::function<bool(Color)> accepts, std::string_view okText) {
    txtTitle->SetText(title);
    txtOK->SetText(L(okText));
    callback = std::move(accepts);
  }

  void Refresh() override {
    if (colors.empty()) return Hide();
    txtPreview->color = At(colors, selected);
    for (int i = 0; Node * cell : Utility::GetRecycleChildren(goColor.Get(), int(colors.size()))) {
      cell->Find<Image>("Swatch")->color = At(colors, i);
      cell->Find("Selected")->SetActive(i == selected);
      cell->Get<AnimatedButton>()->SetOnClick(this, [this, i] {
        selected = i;
        Refresh();
      });
      i++;
    }
  }

  void OnOK() override {
    if (!callback || callback(At(colors, selected))) UIPopup::OnOK();
  }

 private:
  Ref<Label> txtTitle, txtPreview, txtOK;
  Ref<Node> goColor;

  std::function<bool(Color)> callback;
  std::vector<Color> colors = Localizer::Get().GetColorList("NameColor");
  int selected = 0;
};
REGISTER(Popup_ChangeColor)

void ShowColorPicker(std::string_view title, std::function<bool(Color)> accepts, std::string_view okText) {
  GameManager::Get().ShowPopup<Popup_ChangeColor>()->Initialize(title, std::move(accepts), okText);
}
