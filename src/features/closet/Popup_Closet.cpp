// The wardrobe: the frame around its four pages, and the story that they tell.
#include <fmt/format.h>

#include "core/ItemIDs.h"
#include "core/Parse.h"
#include "features/closet/ClosetParts.h"
#include "features/equipment/OptionRules.h"
#include "features/inventory/InventoryRules.h"
#include "features/progression/stats/PassiveStats.h"
#include "net/messages/items.pb.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"

class Popup_Closet : public UIPopup {
  FIELDS(UIPopup, tab, pages, txtCount, btSkinCollectionStats, panelStory, imgStory, txtStoryCharacterName, txtStory)
  ACTIONS(Redraw, OnOpenStats, OnSkinCollectionStats, OnCloseStory)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED, MY_UNIT_CLOTHES_UPDATED, ROOM_PLAYER_UPDATED,
             EDGE_SERVER_LOGINED)
 public:
  enum TabIndex { CHARACTER, TITLE, GEAR_SKIN, DAMAGE_SKIN, NONE };

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  void OnCancel() override { panelStory->IsActiveSelf() ? OnCloseStory() : UIPopup::OnCancel(); }

 private:
  static constexpr const char* collectionLink = "Popup_CollectionStats:ACH_GOT_NEW_AVATAR";

  ClosetPage& Page() { return *At(pages, tab->Selected())->Get<ClosetPage>(); }
  void InitReroll();
  void ShowStory(const ResourceItem& told, const Picture* picture);
  void OnOpenStats();
  void OnSkinCollectionStats() { OpenScreen(collectionLink); }
  void OnCloseStory() { panelStory->SetActive(false); }

  Ref<UITabBar_Old> tab;
  std::vector<Ref<Node>> pages;
  Ref<Label> txtCount, txtStoryCharacterName, txtStory;
  Ref<AnimatedButton> btSkinCollectionStats;
  Ref<Node> panelStory;
  Ref<Image> imgStory;
};
REGISTER(Popup_Closet)

void Popup_Closet::InitializeUsingToken(const std::vector<std::string>& tokens) {
  const int selected = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(NONE);
  if (selected >= CHARACTER && selected < NONE) tab->SetSelected(selected);
}

void Popup_Closet::Started() {
  for (const Ref<Node>& holder : pages) {
    ClosetPage& page = *holder->Get<ClosetPage>();
    page.closet = this;
    page.showStory = [this](const ResourceItem& told, const Picture* picture) { ShowStory(told, picture); };
  }
  UIPopup::Started();
  InitReroll();
}

void Popup_Closet::Refresh() {
  Page().Refresh();
  txtCount->SetText(Page().GetCountText());
  btSkinCollectionStats->node->SetActive(tab->Selected() == CHARACTER && HasScreen(collectionLink));
}

void Popup_Closet::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::EDGE_SERVER_LOGINED && tab->Selected() == GEAR_SKIN)
    MyPlayer::Get()->UpdateStats(nullptr);
}

void Popup_Closet::OnOpenStats() {
  if (const std::optional<ItemType> type = Page().GetStatsType())
    ShowPassiveStats(L(*type), *type, type == ItemType::TITLE ? std::optional(Tag::TITLE) : std::nullopt);
}

// A rolled option that still waits is decided first.
void Popup_Closet::InitReroll() {
  const ItemPtr skin = GetItemUnderReroll(ItemIDs::UTILITY_REROLL_SKIN_OPTION);
  const auto review = skin ? GetOptionReview(*skin) : std::nullopt;
  if (review && review->slot >= 0) ShowPopup(fmt::format("Popup_SkinSubOptionChange:{}:{}", skin->id(), review->slot));
}

void Popup_Closet::ShowStory(const ResourceItem& told, const Picture* picture) {
  txtStoryCharacterName->SetText(told.name);
  txtStory->SetText(told.desc);
  imgStory->SetPicture(picture);
  panelStory->SetActive(true);
}
