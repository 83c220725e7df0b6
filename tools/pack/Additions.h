#pragma once
// What features put into layouts that are not theirs, each in its own file:
//
//   <Additions>
//     <into layout="LobbyHud" node="Modes"> <Panel_Tower/> </into>
//     <into layout="Popup_LobbyMenu" before="MainMenu"> <RoundButton .../> </into>
//   </Additions>
//
// The children go to the end of the node of that name, or in front of the one named by `before`.
#include <list>
#include <pugixml.hpp>
#include <string>

class Additions {
 public:
  explicit Additions(const std::string& folder);

  std::string AddTo(const std::string& layout, const std::string& text);
  void ExpectAllAdded() const;  // throws for a layout that AddTo has not seen

 private:
  struct Addition {
    std::string file;
    pugi::xml_node into;
  };
  std::list<pugi::xml_document> documents;
  std::list<Addition> waiting;
};
