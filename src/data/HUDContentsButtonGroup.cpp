/*
 * Reads which records give a button its notice, and picks the buttons that fit the chosen chain.
 * The targets are read while a button is being built from its table element, since they depend on
 * an attribute beside the value.
 */
#include "data/HUDContentsButtonGroup.h"

#include "data/TableElement.h"
#include "prefs/GamePrefs.h"

std::map<ResourceType, ConditionValue<int>> HUDContentsButtonParam::ReadNoticeTargets() {
  std::map<ResourceType, ConditionValue<int>> targets;
  const TableElement* element = TableElement::Current();
  // A button made outside of a table has no element, and so no targets.
  if (!element) return targets;
  constexpr FieldName name("NoticeTargetID");
  std::vector<const TXMLElement*> nodes;
  // The nodes come grouped by spelling here, which loses their order until the sort below.
  for (StringKey kind : {name.whole.one, name.whole.list, name.whole.equation}) {
    for (const TXMLElement& node : element->Children(kind)) nodes.push_back(&node);
  }
  std::ranges::sort(nodes);  // as they stand in the document: of several for a type the last one counts
  for (const TXMLElement* node : nodes) {
    // Stands for entries that give no Type.
    ResourceType type = ResourceType::ACHIEVEMENT;
    TableElement entry(*node);
    entry.NoteLevels();
    entry.Read("Type", type);
    const bool isEquation = node->NameKey() == name.whole.equation;
    targets[type] = isEquation ? ConditionValue<int>::FromEquation(*node) : ConditionValue<int>::FromLists({&node, 1});
    entry.Note(name.text, type == ResourceType::ITEM ? "ItemID" : "AchievementID", targets[type]);
  }
  return targets;
}

std::vector<const HUDContentsButtonParam*> HUDContentsButtonGroup::GetButtonParams() const {
  // The pointers lead into buttonParams, so they are good only as long as this group is.
  std::vector<const HUDContentsButtonParam*> shown;
  for (const HUDContentsButtonParam& button : buttonParams) {
    if (button.chainID == -1 || button.chainID == selectedChainID.Get()) shown.push_back(&button);
  }
  return shown;
}
