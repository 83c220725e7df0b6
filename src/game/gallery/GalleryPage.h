#pragma once
#include "engine/object/Event.h"
#include "engine/object/Node.h"

// A page of the gallery, which shows every part of the kit: content/screens/gallery/.
class GalleryPage : public Component {
  FIELDS(Component)
  ACTIONS(Open, Close, Say, Tell, Renew, Count, Roll)

  void Open(std::string_view page);
  void Close();
  void Say(std::string_view words);   // in a toast
  void Tell(std::string_view label);  // letter by letter
  void Renew(std::string_view list);
  void Count(std::string_view button);  // one more on its badge
  void Roll();                          // other values for all bars and numbers
};
