/*
 * Opens the tooltip by screen name with the data ID after a colon, as in "Popup_ItemTooltip:12".
 */
#include "items/cells/Explain.h"

#include "net/messages/items.pb.h"
#include "ui/OpenScreen.h"

void ExplainItem(int dataID) { OpenScreen("Popup_ItemTooltip:" + std::to_string(dataID)); }
void ExplainItem(const ItemPtr& item) { ExplainItem(item->data_id()); }
void ExplainText(std::string_view title, std::string_view text) { PopupHost::Get().ShowToast(std::string(text)); }
