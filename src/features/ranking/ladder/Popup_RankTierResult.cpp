// Announces a tier: won or lost in a match, the first of a season, or the last with what it pays.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/RankingIDs.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "engine/figures/Clips.h"
#include "features/ranking/ladder/LadderParts.h"
#include "items/RewardRules.h"
#include "items/cells/RewardRow.h"
#include "net/PushHandlers.h"
#include "net/Pushed.h"
#include "net/messages/rankings.pb.h"
#include "shell/Ask.h"

// Opened first and given its subject afterwards: each Initialize overload turns its own source
// into an ItemRank or a name, and most of them end in ShowFlag, which fills the name, picture,
// clips and sound and sets hasSubject. Started relies on that flag, so an Initialize that finds no
// tier makes the popup close itself. The two season results go through ShowSeason, which builds on
// ShowFlag, and the season's end then also asks for the player's place. Whichever way the popup
// closes, Hide hands control back to the caller's callback once.
class Popup_RankTierResult : public UIPopup {
  FIELDS(UIPopup, txtTierName, animTier, imgFlag, animFlag, txtPlacement, panelReward, rewards)
 public:
  void Initialize(const network::ShowRankTierChanged& change);
  void Initialize(const network::ShowRankHonorResult& end);
  void Initialize(int rankPoint, int season);
  void Initialize(const ItemRank* tier, bool isPromote, OwnedCall<> closed);
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;  // LEVEL[:false] of a tier, to try it

  void HandleEvent(const GameEvent& event) override;
  void Started() override;
  void Hide() override;

 private:
  void ShowFlag(const ItemRank& tier, bool isPromote);
  void ShowSeason(const ItemRank& tier, const std::string& words);
  void AskPlace(const std::string& tierName, int season);

  Ref<Label> txtTierName, txtPlacement;
  Ref<Clips> animTier, animFlag;
  Ref<Image> imgFlag;
  Ref<Node> panelReward;
  Ref<RewardRow> rewards;

  bool hasSubject = false;
  OwnedCall<> closed;
};
REGISTER(Popup_RankTierResult)

static Ref<Popup_RankTierResult> Open() { return GameManager::Get().ShowPopup<Popup_RankTierResult>(); }

static void ShowPushedTier(const network::ShowRankTierChanged& change) { Open()->Initialize(change); }

const PushHandlers pushes{ShowPushedTier};

// Tiers whose skinName begins with "Ume_" have clips of their own: "fx_ui_rank_tier_up" becomes
// "fx_ui_rank_tier_up_ume". Other tiers keep the plain clip name.
static std::string ClipFor(const ItemRank& tier, const std::string& clip) {
  return tier.skinName.starts_with("Ume_") ? clip + "_ume" : clip;
}

void ShowPlacement(int rankPoint, int season) { Open()->Initialize(rankPoint, season); }
void ShowTierChange(const ItemRank* tier, bool isPromote, OwnedCall<> closed) {
  Open()->Initialize(tier, isPromote, std::move(closed));
}

void Popup_RankTierResult::Initialize(const network::ShowRankTierChanged& change) {
  const ResourceItem* tier = ResourceItem::Get(change.new_tier_id());
  // Set even when the id is unknown, so the popup then stays open with an empty name. Unlike the
  // other overloads, this one leaves picture and clips as they are.
  hasSubject = true;
  txtTierName->SetText(tier ? std::string(tier->name) : "");
}

void Popup_RankTierResult::Initialize(const network::ShowRankHonorResult& end) {
  const ItemRank* tier = GetRank(end.rank_point());
  // Without a tier for these points hasSubject stays false, and Started closes the popup.
  if (!tier) return;
  ShowSeason(*tier, L("Popup_RankTierResult_End", end.season()));
  ItemList items = ToPointers(end.items());
  Utility::UpdateAddItems(items);
  panelReward->SetActive(!items.empty());
  std::vector<Reward> shown(items.begin(), items.end());
  // Replaces each reward's count text with the money format before the row is drawn.
  for (Reward& one : shown) one.countText = Utility::ToMoneyNum(GetItemCount(*one.item));
  rewards->Show(shown);
  // Comes after ShowSeason because the answer overwrites the tier name written there.
  AskPlace(tier->name, end.season());
}

void Popup_RankTierResult::Initialize(int rankPoint, int season) {
  const ItemRank* tier = GetRank(rankPoint);
  if (!tier) return;
  ShowSeason(*tier, L("Popup_RankTierResult_Placement", season));
  // ShowSeason has just written the bare name; this must follow it to add the points, as in "Gold
  // (1500)" for 1500 points.
  txtTierName->SetText(Utility::SFormat("{0} ({1})", tier->name, rankPoint));
}

void Popup_RankTierResult::Initialize(const ItemRank* tier, bool isPromote, OwnedCall<> whenClosed) {
  // Stored before the tier is tested, so a null tier still leads to the callback: Started hides
  // the popup, and Hide calls it. A caller that waits for the callback would otherwise never go
  // on.
  closed = std::move(whenClosed);
  if (tier) ShowFlag(*tier, isPromote);
}

void Popup_RankTierResult::InitializeUsingToken(const std::vector<std::string>& tokens) {
  const ResourceItem* ladder = DuelLadder::Season().row;
  if (!ladder) return;
  // "3:false" shows a demotion to level 3. A missing or unreadable level counts as 0, and any
  // second token other than "false", or none, means a promotion.
  const int level = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0);
  auto tier = std::ranges::find(ladder->ranks, level, &ItemRank::level);
  if (tier != ladder->ranks.end()) ShowFlag(*tier, Utility::GetSafe(tokens, 1) != "false");
}

// The lobby hands over the push for which it has opened this.
void Popup_RankTierResult::HandleEvent(const GameEvent& event) {
  auto result = Pushed<network::ShowRankHonorResult>(event);
  // A subject that is already there wins; a later push doesn't replace it.
  if (result && !hasSubject) Initialize(*result);
}

void Popup_RankTierResult::Started() { hasSubject ? UIPopup::Started() : Hide(); }

void Popup_RankTierResult::Hide() {
  // The callback is taken out of the member first, so a second Hide finds an empty one and the
  // caller is told once. It runs after the base has hidden the popup, from a local that doesn't
  // depend on the member any more.
  const OwnedCall<> call = std::exchange(closed, {});
  UIPopup::Hide();
  call();
}

void Popup_RankTierResult::ShowFlag(const ItemRank& tier, bool isPromote) {
  hasSubject = true;
  txtTierName->SetText(tier.name);
  imgFlag->SetPicture(tier.sprite.Get());
  // The clip for a demotion has no variant by skin, so it doesn't go through ClipFor.
  animTier->Play(isPromote ? ClipFor(tier, "fx_ui_rank_tier_up") : "fx_ui_rank_tier_down");
  PlayFX(isPromote ? "ui_tier_promote" : "ui_tier_demote");
  // Set before the first Play so that no end is missed: a promotion plays "show" and passes into
  // "idle", a demotion starts in "idle".
  animFlag->ended.Set(this, [this](const std::string&) { animFlag->Play("idle"); });
  animFlag->Play(isPromote ? "show" : "idle");
}

void Popup_RankTierResult::ShowSeason(const ItemRank& tier, const std::string& words) {
  ShowFlag(tier, true);
  // ShowFlag has started the promotion clip; this one takes its place, so the order matters. The
  // promotion's sound and flag stay.
  animTier->Play(ClipFor(tier, "fx_ui_rank_tier_result"));
  txtPlacement->SetText(words);
}

// In the season that has ended: the next one may run already.
void Popup_RankTierResult::AskPlace(const std::string& tierName, int season) {
  network::GetRankings request;
  request.set_type(RankingIDs::RANK_HONOR);
  // The day field carries the season's number for this board.
  request.set_day(season);
  auto worked = [this, tierName](const network::GetRankings::Result& result) {
    // A place of 0 or less means there is none to show, and the bare name stays. The name is
    // captured by value because the answer comes after AskPlace has returned.
    if (result.my_rank() > 0) txtTierName->SetText(tierName + " (" + L("Rank_F", result.my_rank()) + ")");
  };
  Load(this, request, worked, {.withLoading = false});
}
