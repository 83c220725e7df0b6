#pragma once
#include "engine/elements/Label.h"

// Words that keep their size: what finds no room is cut off and ends with "...".
class TextTruncate : public Label {
  FIELDS(Label)
 public:
  TextTruncate() { overflow = TextOverflow::Visible; }

  void SetText(std::string_view to) override;
  void SetLiteralText(std::string_view to) override { SetText(to); }
  // As much of the last line as fits beside the dots, and these
  std::string StripLength(std::string_view input, int maxWidth);

  void Follow() override;

 private:
  static constexpr int dotsSize = 21;
  std::string whole;
  float fittedWidth = -1;
};
