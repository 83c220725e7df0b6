#include "shell/items/ItemScreens.h"

#include "ui/UIPopup.h"

void ShowPopup(const ResourceItem& item, ContentsPopupType type) {
  if (item.PopupName(type).empty()) return;
  PopupHost::Get().PlayClick();
  PopupHost::Get().ShowPopup(item.PopupName(type));
}
