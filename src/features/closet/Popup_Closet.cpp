/*
 * Runs the wardrobe screen as a frame that holds no item data of its own. The selected tab
 * supplies the page, and the list, the count text and the type for the stats screen are all asked
 * of that page. A token given on opening may choose the tab. Once the screen has started, a skin
 * option roll that still waits for its decision is brought up on top.
 */
#include "features/closet/Popup_Closet.h"

#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "features/equipment/OptionRules.h"
#include "features/inventory/InventoryRules.h"
#include "features/progression/stats/PassiveStats.h"
#include "net/messages/items.pb.h"

REGISTER(Popup_Closet)

void Popup_Closet::InitializeUsingToken(const std::vector<std::string>& tokens) {
  // A missing or unreadable token becomes -1, which fails the range check below, so the tab bar
  // keeps its own selection.
  const auto selected = TabIndex(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(-1));
  if (selected >= TabIndex::CHARACTER && selected < TabIndex::NONE) tab->SetSelected(selected);
}

void Popup_Closet::Created() {
  UIPopup::Created();
  instance = this;
}

void Popup_Closet::Started() {
  UIPopup::Started();
  InitReroll();
}

void Popup_Closet::Refresh() {
  Page().Refresh();
  // Read after the page's Refresh, because the character page builds the data behind this text
  // there.
  txtCount->SetText(Page().GetCountText());
  btSkinCollectionStats->node->SetActive(tab->Value<TabIndex>() == TabIndex::CHARACTER);
}

void Popup_Closet::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::EDGE_SERVER_LOGINED && tab->Value<TabIndex>() == TabIndex::GEAR_SKIN)
    MyPlayer::Get()->UpdateStats(nullptr);
}

void Popup_Closet::OnOpenStats() {
  if (const std::optional<ItemType> type = Page().GetStatsType())
    ShowPassiveStats(L(*type), *type, type == ItemType::TITLE ? std::optional(Tag::TITLE) : std::nullopt);
}

// A rolled option that still waits is decided first.
void Popup_Closet::InitReroll() {
  if (GameManager::Get().GetPopup("Popup_SkinSubOptionChange")) return;
  const ItemPtr skin = GetItemUnderReroll(ItemIDs::UTILITY_REROLL_SKIN_OPTION);
  const auto review = skin ? GetOptionReview(*skin) : std::nullopt;
  // A review with a slot below 0 names no sub-option, so no popup is opened for it.
  if (review && review->slot >= 0) ShowPopup(fmt::format("Popup_SkinSubOptionChange:{}:{}", skin->id(), review->slot));
}

void Popup_Closet::ShowStory(const ResourceItem& told, const Picture* picture) {
  txtStoryCharacterName->SetText(told.name);
  txtStory->SetText(told.desc);
  imgStory->SetPicture(picture);
  panelStory->SetActive(true);
}
