#include "ui/texts/Title.h"

#include "data/ResourceItem.h"

REGISTER(Title)

void Title::Initialize(const ResourceItem& title) { txtWords->SetText(title.title.empty() ? title.name : title.title); }

bool Utility::SetTitleUI(int titleID, Node& traTitle, Vec2 pivot) {
  traTitle.DestroyChildren();
  const ResourceItem* title = ResourceItem::Get(titleID);
  const Node* look = title && title->type == ItemType::TITLE ? title->prefab.Get() : nullptr;
  traTitle.SetActive(look);
  if (!look) return false;
  Node* copy = look->Clone(&traTitle);
  copy->SetAnchor(pivot);
  copy->SetPivot(pivot);
  copy->GetOrAdd<Title>()->Initialize(*title);
  return true;
}
