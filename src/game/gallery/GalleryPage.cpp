/*
 * Tries out parts of the kit on a gallery page: its actions find nodes by name or type and change
 * them, while new pages and toasts go beside the page, under its parent.
 */
#include "game/gallery/GalleryPage.h"

#include "engine/elements/Badge.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Entrance.h"
#include "engine/elements/RollingNumber.h"
#include "engine/template/Template.h"

REGISTER(GalleryPage)

void GalleryPage::Open(std::string_view page) { Instantiate(page, node->Parent()); }

void GalleryPage::Close() {
  Leave(node).Then([node = Ref(node)] { node->Destroy(); });
}

void GalleryPage::Tell(std::string_view label) { node->Find<Label>(label)->TypeOut(30); }

void GalleryPage::Renew(std::string_view list) {
  Node* old = node->Find(list);
  // The copy has to be made while the old list is still there.
  old->Clone();
  old->Destroy();
}

void GalleryPage::Count(std::string_view button) {
  auto* badge = node->Find(button)->GetInChildren<Badge>();
  // Counts up to 12, then goes to -1 and from there to 0.
  badge->SetCount(badge->Count() < 12 ? badge->Count() + 1 : -1);
}

void GalleryPage::Roll() {
  // A bar at 0.8 goes to 0.35 and then to 0.95.
  for (Bar* bar : node->AllInChildren<Bar>()) bar->Set(bar->Value() > 0.5f ? bar->Value() - 0.45f : 0.95f);
  for (auto* number : node->AllInChildren<RollingNumber>()) number->SetNumber(number->Number() * 0.9);
}

void GalleryPage::Say(std::string_view words) {
  Instantiate("Toast", node->Parent())->Find<Label>("Label")->SetText(words);
}
