/*
 * Clones the template of a title's item under a node and fills in the words, the item's title or
 * else its name.
 */
#include "ui/texts/Title.h"

#include "data/ResourceItem.h"

REGISTER(Title)

void Title::Initialize(const ResourceItem& title) { txtWords->SetText(title.title.empty() ? title.name : title.title); }

void Utility::SetTitleUI(int titleID, Node& traTitle, Vec2 pivot) {
  const ResourceItem* title = titleID > 0 ? ResourceItem::Get(titleID) : nullptr;
  const Node* look = title ? title->prefab.Get() : nullptr;
  // An item without a template hides the node too.
  traTitle.SetActive(look);
  if (!look) return;
  Node* copy = look->Clone(&traTitle);
  copy->SetPivot(pivot);
  copy->GetOrAdd<Title>()->Initialize(*title);
}
