#pragma once
// A screen about one item. Its link has the item's id, and it redraws once a frame when the player has changed, but not
// while `blockHide` is set. It closes when the item is gone.
#include "core/NumberTexts.h"
#include "net/Client.h"
#include "shell/GameManager.h"
#include "shell/items/ItemRules.h"
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"

// How a request has ended, for a routine that waits for it.
struct Outcome {
  bool isKnown = false;
  bool isAccepted = false;  // neither refused nor lost
  bool hasWorked = false;   // and no roll has failed
};

class ItemScreen : public UIPopup {
  FIELDS(UIPopup)
 public:
  ItemPtr titem;
  const ResourceItem* resItem = nullptr;

  bool Hold(ItemPtr item);  // false, and it holds none, for an item without a row or options
  void Reread();            // the player's latest record of this very piece

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Started() override;
  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;

 protected:
  bool needsItem = true;
  bool followsPlayer = true;  // false for what is only looked at

 private:
  bool isStale = false;
};

void AskFirst(Component* owner, const std::string& question, std::function<void()> yes);
void ShowHelp(std::string_view title, const std::vector<std::string>& tabs, const std::vector<std::string>& pages);

// Sends a request that changes equipment, and tells the player when it fails. `done` hears how it ended, once, if the
// screen is still there.
template <class Request>
void Change(UIPopup* screen, const Request& request, std::function<void(Outcome)> done, RequestOptions options = {}) {
  auto reply = [=](const typename Request::Result& result) {
    Outcome outcome{.isKnown = true, .isAccepted = GameManager::Get().HandleCommonStatus(result)};
    outcome.hasWorked = outcome.isAccepted;
    if constexpr (requires { result.prob_failed(); }) outcome.hasWorked &= !result.prob_failed();
    if (outcome.hasWorked) RenewField();
    if (screen->Alive()) done(outcome);
  };
  options.failed = [=](int status) {
    clientHooks.showFailure(status);
    if (screen->Alive()) done({.isKnown = true});
  };
  screen->SendPacket(request, reply, std::move(options));
}

// The same for routines:  auto outcome = Change(screen, request);  co_await Known(outcome);
template <class Request>
std::shared_ptr<const Outcome> Change(UIPopup* screen, const Request& request) {
  auto outcome = std::make_shared<Outcome>();
  Change(screen, request, [outcome](Outcome known) { *outcome = known; });
  return outcome;
}
inline Until Known(std::shared_ptr<const Outcome> outcome) {
  return {[outcome] { return outcome->isKnown; }};
}

std::shared_ptr<const Outcome> RequestLevelUp(UIPopup* screen, const network::TItem& item, int boosters = 0);
void RequestExtension(UIPopup* screen, const network::TItem& item, std::function<void(Outcome)> done);
void RequestWear(UIPopup* screen, const network::TItem& item, bool isPutOn, std::function<void()> done);
// Of each material its data id and how many.
void RequestRepair(UIPopup* screen, const network::TItem& item, const std::vector<std::pair<int, int>>& materials);
