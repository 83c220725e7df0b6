#pragma once
#include <string>
#include <vector>

#include "engine/controls/Button.h"
#include "engine/controls/Contents.h"

// Shows the chosen option; a click opens the list of all, above everything else.
class CustomDropdown : public ValueControl<int> {
  FIELDS(ValueControl<int>, options, caption, captionPicture, list, row)
 public:
  struct Option {
    std::string text;
    const Picture* picture = nullptr;
    std::string value;  // what the code calls it: <options value="LEVEL" text="By level"/>
    RECORD(text, picture, value)
  };

  Maybe<TextHolder> caption;
  Maybe<PictureHolder> captionPicture;
  Ref<Node> list;  // shown while it is open
  // In the list; copied for each option. Its elements "Label" and "Icon" show the option, "Chosen" marks the value.
  Ref<Button> row;

  const std::vector<Option>& Options() const { return options; }
  // What the chosen option is called
  template <NamedEnum E>
  E Chosen() const {
    const std::string& name = At(options, value).value;
    if (const auto chosen = ParseEnum<E>(name)) return *chosen;
    ThrowMissing("option \"" + name + "\" of " + node->name);
  }
  // Keeps the chosen index as long as there is such an option, and raises nothing.
  void SetOptions(std::vector<Option> options);
  void SetOptions(const std::vector<std::string>& texts);

  bool IsOpen() const { return bool(cover); }
  void Open();
  void Close();

  void Created() override;
  void Deactivated() override { Close(); }
  void OnClick(const Touch& touch) override;

 protected:
  int Fitting(int wanted) const override;
  void Refresh() override;
  void Submit() override {
    if (IsInteractable()) Open();
  }

 private:
  void FillList();

  std::vector<Option> options;
  Ref<Node> cover;   // catches presses beside the list
  float raised = 0;  // the list, when it was last opened
};
