#pragma once
// A line between two players: its words in a bubble, and when that was.
#include "engine/elements/Label.h"

struct ChatMessage;

class Cell_Speech : public Component {
  FIELDS(Component, txtBody, txtCreatedAt)
 public:
  void Show(const ChatMessage& line);

 private:
  Ref<Label> txtBody, txtCreatedAt;
};

// Of a text with tags, in a hidden label that has the font and the width of the rows.
float MeasureText(Label& txtForCalc, std::string_view text);
