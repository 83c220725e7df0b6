#pragma once
// What the screens of the weapons have in common: one request at a time, and one redraw a frame after pushes.
#include "data/WeaponGrowth.h"
#include "net/Client.h"
#include "shell/GameManager.h"
#include "shell/items/ItemRules.h"

class WeaponScreen : public UIPopup {
  FIELDS(UIPopup)
 public:
  using Notice = GameManager::Notice;

  // Does nothing while another one is out. `done` hears a success, even if the screen has closed meanwhile.
  template <class Request>
  void Ask(const Request& request, std::function<void(const typename Request::Result&)> done,
           RequestOptions options = {}, Notice notice = Notice::Alert);
  bool IsAsking() const { return isAsking; }

  // `yes` runs unless the screen has closed. With a price in rubies it is a purchase.
  void Confirm(const std::string& question, std::function<void()> yes, int cashPrice = -1);

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;

 protected:
  int64_t subjectID = 0;  // with which its link ends: the data id of a weapon, or the id of an owned item
  bool isStale = false;

 private:
  void SetAsking(bool on);

  bool isAsking = false;
};

template <class Request>
void WeaponScreen::Ask(const Request& request, std::function<void(const typename Request::Result&)> done,
                       RequestOptions options, Notice notice) {
  if (isAsking) return;
  SetAsking(true);
  options.failed = [this](int status) {
    SetAsking(false);
    clientHooks.showFailure(status);
  };
  auto reply = [this, done, notice](const typename Request::Result& result) {
    SetAsking(false);
    if (GameManager::Get().HandleCommonStatus(result, notice)) done(result);
  };
  SendPacket(request, reply, std::move(options));
}

// --- Weapons in hand. On the training ground they are copies, with which the player may try anything.

bool IsInGym();
ItemPtr GetWeapon(int dataID);  // never null: of level 0 when the player does not have it
bool IsOwned(const network::TItem& weapon);
ItemList GetEquippedWeapons();                // by slot
void TryInGym(const network::TItem& weapon);  // in place of the copy, also in its slot

void ShowInField(bool withStats = false);  // after a weapon or a slot has changed

bool IsWithSpawnedPet(const std::vector<int>& weaponIDs);
void TakeOffPets(const std::vector<int>& weaponIDs);

// --- Items under review

const ResourceItem* GetCandidate(const AddItemGroup* group);  // null for none
const ResourceItem* GetCandidate(const network::TItem& underReview);
void Reveal(const ResourceItem& weapon, OwnedCall<> closed = {});
