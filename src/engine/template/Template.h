#pragma once
// Whatever is placed (screens, cells, unit bodies, effects, maps) is described by a file: a tree of nodes with
// components.
//
//   <Popup_Clan use="kit/Window" title="Popup_Clan">      the root tag is the class
//     <Row gap="16" height="120">                         a capitalised tag is a node: its file, else its class
//       <Button name="Ranking" icon="trophy" onClick="OnRank" Countdown.period="3"/>
//     </Row>                                              Countdown is one more component on that node
//     <rewards amount="3"/>                               a small-letter tag is an entry of a list, a record, a curve
//     <at path="Header/Title" color="gold"/>              changes a node of the file that `use` names
//   </Popup_Clan>
//
// A frame for the classes below one base class has the root tag <Derived>, which stands for the class of the file that
// uses it: so the frame can set the fields and name the actions of the base.
//
// The children of a `use` go into its node marked slot="true". References are paths inside the file, from its root or
// from any element that it names; those that the file does not set are bound to the element that their field is named
// after. A file is read once and then cloned.
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Node.h"

// A copy of what the file describes, as the last child of `parent`. A missing or broken file is logged and gives a
// placeholder, so the caller always gets a node.
Node* Instantiate(std::string_view name, Node* parent, bool active = true);
template <class T>
T* Instantiate(std::string_view name, Node* parent, bool active = true) {
  return Instantiate(name, parent, active)->GetOrAdd<T>();
}

// The description itself, for reading only; nullptr when there is no such file.
Node* FindTemplate(std::string_view name);
bool HasTemplate(std::string_view name);  // without reading it

// Elements that a file should have and has not, names with two candidates, unknown tags and attributes: "file:line:
// what".
std::vector<std::string> TemplateProblems(std::string_view name);

// The next use reads the files anew.
void ForgetTemplates();
