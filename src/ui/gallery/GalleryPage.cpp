/*
 * Instantiates gallery pages and toasts beside its own node, types out labels and closes itself.
 */
#include "ui/gallery/GalleryPage.h"

#include "engine/elements/Entrance.h"
#include "engine/elements/Label.h"
#include "engine/template/Template.h"

REGISTER(GalleryPage)

void GalleryPage::Open(std::string_view page) { Instantiate(page, node->Parent())->name = page; }

void GalleryPage::Close() {
  // The node must live until Leave is through, so only then is it destroyed.
  Leave(node).Then([node = Ref(node)] { node->Destroy(); });
}

void GalleryPage::Tell(std::string_view label) { node->Find<Label>(label)->TypeOut(30); }

void GalleryPage::Say(std::string_view words) {
  Instantiate("Toast", node->Parent())->Find<Label>("Label")->SetText(words);
}
