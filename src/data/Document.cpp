#include "data/Document.h"

#include <stdexcept>

#include "engine/files/Content.h"

Routine ReadDocument(std::string name, std::string* text) {
  struct Reading {
    bool isOver = false;
    std::optional<std::string> text;
  };
  auto reading = std::make_shared<Reading>();
  ReadContentInBackground(nullptr, name,
                          [reading](std::optional<std::string> read) { *reading = {true, std::move(read)}; });
  co_await Until{[reading] { return reading->isOver; }};
  if (!reading->text) throw std::runtime_error(name + " is missing");
  *text = std::move(*reading->text);
}
