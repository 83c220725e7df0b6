#include "features/ranking/ladder/LadderParts.h"

#include "core/ServerMoment.h"
#include "core/TimeTexts.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "items/Price.h"
#include "items/cells/Cell_Item.h"
#include "modes/join/JoinRules.h"
#include "net/messages/players.pb.h"
#include "shell/GameManager.h"
#include "shell/player/CombatPets.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/GlobalData.h"
#include "units/body/UIPetRenderer.h"
#include "units/body/UnitFigure.h"

using network::TItem;

// --- Points

REGISTER(TierGauge)

void TierGauge::SetRankPoint(int point) {
  bool isLast = false;
  const ItemRank* tier = GetRank(point, &isLast);
  if (!tier) return Clear();
  imgTier->SetPicture(point > 0 ? tier->sprite.Get() : nullptr);
  ShowWithin(*tier, isLast, float(point));
}

void TierGauge::ShowTier(const ItemRank& tier) { imgTier->SetPicture(tier.sprite.Get()); }

void TierGauge::Clear() {
  imgTier->SetPicture(nullptr);
  sliderPoint->Jump(0);
  txtPoint->SetText("");
}

Tween TierGauge::Count(int from, int to) {
  bool isLast = false;
  const ItemRank* tier = GetRank(from, &isLast);
  return Animate(this, float(from), float(to), IsOtherTier(from, to) ? 2 : 1, [this, tier, isLast](float point) {
    if (tier) ShowWithin(*tier, isLast, point);
  });
}

void TierGauge::ShowWithin(const ItemRank& tier, bool isLast, float point) {
  const float span = float(tier.maxScore) - float(tier.minScore);
  sliderPoint->Jump(isLast ? 1 : Clamp01(Ratio(point - float(tier.minScore), span)));
  txtPoint->SetText(Utility::SFormat(isLast ? "{0:0}" : "{0:0}/{1}", point, int64_t(tier.maxScore) + 1));
}

// --- Teams

static const TItem& ItemAt(const google::protobuf::RepeatedPtrField<TItem>& items, int index) {
  return index < items.size() ? items[index] : TItem::default_instance();
}

static bool IsThere(const TItem& item) { return item.id() > 0 && GetData(item); }

REGISTER(TeamStands)

void TeamStands::Show(const TeamItems& team) {
  for (int i = 0; i < teamSize; i++) {
    Node& stand = *node->Find("Stand" + std::to_string(i));
    const TItem& character = ItemAt(team.avatar_items(), i);
    const bool isSeen = stand.GetInChildren<UnitFigure>()->Show(IsThere(character) ? GetData(character) : nullptr);
    stand.Find("Nobody")->SetActive(showsMissing && !isSeen);
  }
  node->Find<UIPetRenderer>("SupportPet")->Initialize(&team.pet_item());
  node->Find<UIPetRenderer>("CombatPet")->Initialize(&team.combat_pet_item());
}

REGISTER(TeamSlots)

void TeamSlots::Show(const TeamItems& team, Component* owner, std::function<void(std::string)> edit) {
  auto show = [&](Node& slot, const TItem& item, std::string editor) {
    Cell_Item& cell = *slot.GetInChildren<Cell_Item>();
    IsThere(item) ? cell.Refresh(item) : cell.Refresh(nullptr);
    cell.ShowNew(false);
    slot.Find("Add")->SetActive(edit && !IsThere(item));
    if (edit) cell.bt->SetOnClick(owner, [edit, editor] { edit(editor); });
    cell.node->touchable = edit || cell.showTooltip;
  };
  for (int i = 0; i < teamSize; i++) {
    Node& row = *node->Find("Member" + std::to_string(i));
    auto& weapons =
        i < team.weapons_size() ? team.weapons(i) : network::TPlayerRankHonorPresetDetailWeapons::default_instance();
    show(*row.Find("Character"), ItemAt(team.avatar_items(), i), "Popup_RankHonor_Character");
    show(*row.Find("Gear"), ItemAt(team.clothes_items(), i), "Popup_RankHonor_Equipment");
    for (int k = 0; k < weaponsOfEach; k++) {
      show(*row.Find("Weapon" + std::to_string(k)), ItemAt(weapons.weapon_items(), k),
           "Popup_RankHonor_Weapon:" + std::to_string(i));
    }
  }
  show(*node->Find("SupportPet"), team.pet_item(), "Popup_RankHonor_Pet:0");
  show(*node->Find("CombatPet"), team.combat_pet_item(), "Popup_RankHonor_Pet:1");
  node->Find("CombatPet")->Parent()->SetActive(AreCombatPetsAvailable());
}

// --- What a match costs

void ShowTickets(Image& icon, Label& count) {
  const ResourceItem* ticket = Ladder::Ticket();
  icon.SetPicture(ticket ? GetIcon(*ticket) : nullptr);
  count.SetText(ticket ? Utility::SFormat("{0}/{1}", GetTicketCount(ticket->id), ticket->maxCount) : "");
}

void ShowSearchPrice(Node& holder) {
  DrawPrice(holder, GlobalData::Get().spriteRuby, std::to_string(Ladder::SearchPrice()));
}

void ShowSearchCooldown(TextTimeLeft& timeLeft, Component* owner, std::function<void()> over) {
  const ServerMoment at = Ladder::SearchCooldownAt();
  timeLeft.node->SetActive(bool(at));
  timeLeft.SetEndAction(owner, at.IsAhead() ? std::move(over) : [] {});
  timeLeft.SetTargetTimeAt(at);
}

// The name of the season of tiers, and how long it lasts
class SeasonFlag : public Component {
  FIELDS(Component, txtTitle, txtTimer)
 public:
  void Started() override {
    const ResourceItem* season = ResourceManager::Get().ResLastSeason(GameManager::Get().scene->startAt);
    txtTitle->SetText(season ? std::string(season->name) : "");
    if (season && season->untilAt) end = {worldClock, *season->untilAt};
  }

  void LateUpdate() override {
    constexpr int oneDay = 86'400;
    const int left = Saturate<int>(end.Left());
    txtTimer->SetText(left < 0 ? "" : Utility::BeautyTimeHHMMSS(left, left < oneDay ? 2 : 1));
  }

 private:
  Ref<Label> txtTitle, txtTimer;
  ServerMoment end;
};
REGISTER(SeasonFlag)
