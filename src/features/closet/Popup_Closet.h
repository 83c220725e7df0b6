/*
 * Declares the wardrobe popup, whose redraws all go through the page of the selected tab. Created
 * stores the popup in a static reference, through which the pages reach it to open further popups
 * and to show a story. The story panel lies inside the popup and is opened and closed without
 * touching the pages.
 */
#pragma once
// The wardrobe: the frame around its four pages, and the story that they tell.
#include "features/closet/ClosetParts.h"
#include "ui/OpenScreen.h"
#include "ui/lists/UITabBar_Old.h"

// NONE is the excluded end of the range against which the opening token is checked, so a new tab
// has to stand before it.
ENUM(ClosetTab, CHARACTER, TITLE, GEAR_SKIN, DAMAGE_SKIN, NONE)

class Popup_Closet : public UIPopup {
  FIELDS(UIPopup, tab, txtCount, btSkinCollectionStats, panelStory, imgStory, txtStoryCharacterName, txtStory)
  ACTIONS(Redraw, OnOpenStats, OnSkinCollectionStats, OnCloseStory)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_ACHIEVEMENT_UPDATED, MY_UNIT_CLOTHES_UPDATED, ROOM_PLAYER_UPDATED,
             EDGE_SERVER_LOGINED)
 public:
  using TabIndex = ClosetTab;

  static Popup_Closet* Get() { return instance.Get(); }  // null while it is closed

  void ShowStory(const ResourceItem& told, const Picture* picture);

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Created() override;
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  // Going back closes an open story first; only the next cancel reaches the popup itself.
  void OnCancel() override { panelStory->IsActiveSelf() ? OnCloseStory() : UIPopup::OnCancel(); }

 private:
  static inline Ref<Popup_Closet> instance;
  static constexpr const char* collectionLink = "Popup_CollectionStats:ACH_GOT_NEW_AVATAR";

  // The node of each tab has to carry a ClosetPage, as the result is dereferenced at once.
  ClosetPage& Page() { return *tab->Page().Get<ClosetPage>(); }
  void InitReroll();
  void OnOpenStats();
  void OnSkinCollectionStats() { OpenScreen(collectionLink); }
  void OnCloseStory() { panelStory->SetActive(false); }

  Ref<UITabBar_Old> tab;
  Ref<Label> txtCount, txtStoryCharacterName, txtStory;
  Ref<AnimatedButton> btSkinCollectionStats;
  Ref<Node> panelStory;
  Ref<Image> imgStory;
};
