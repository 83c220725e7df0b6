/*
 * Opens a page over the game and passes one choice, from a button or the back key, to the function
 * that the opener puts into chosen. While that is set, Update claims the keyboard and the back key
 * works.
 */
#include "platform/desktop/ServicePage.h"

#include "engine/elements/Entrance.h"
#include "engine/elements/Label.h"
#include "engine/input/ScreenChange.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"

REGISTER(ServicePage)

ServicePage* ServicePage::Open(std::string_view file) {
  ServicePage* page = Instantiate<ServicePage>(file, AlwaysCanvas());
  page->node->name = file;
  ScreenHasOpened();
  return page;
}

void ServicePage::SetText(std::string_view label, std::string_view text) {
  node->Find<Label>(label)->SetLiteralText(text);
}

void ServicePage::Choose(int choice) {
  Leave(node).Then([node = Ref(node)] { node->Destroy(); });
  // Emptied before the call, so a second tap while the page leaves tells nothing.
  if (auto tell = std::exchange(chosen, {})) tell(choice);
}

void ServicePage::Update() {
  const Component* typedInto = KeyboardOwner();
  const bool isOnPage = typedInto && typedInto->node->IsBelow(node);
  if (chosen && !isOnPage) GiveKeyboard(this);
}

void ServicePage::OnKey(Key key, bool shift, bool control) {
  if (key == Key::Back && chosen) Choose(0);
}
