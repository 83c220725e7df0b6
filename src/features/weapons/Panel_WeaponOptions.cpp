#include "data/ResourceItem.h"
#include "engine/figures/Particles.h"
#include "features/weapons/WeaponPanels.h"
#include "items/ValueTexts.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "ui/GlobalData.h"

REGISTER(Panel_WeaponOptions)

using Awaken = network::TItemShurikenOption;
using Ultimate = network::TItemUltimateShurikenOption;

static const Picture* IconOf(const WeaponOptionLine& line, bool isUltimate) {
  auto& all = GlobalData::Get().spriteStatsGroup;
  const Picture* ofAwakening[] = {all.spriteMultiShot, all.spriteMultiShotAngle, all.spritePenetrationCnt,
                                  all.spriteVelocity,  all.spritePrefabSize,     all.spriteMpCost,
                                  all.spriteStack};
  const Picture* ofUltimate[] = {all.spriteMultiShot,
                                 all.spritePenetrationCnt,
                                 all.spritePrefabSize,
                                 all.spriteMpCost,
                                 all.spriteDamage,
                                 all.spriteUltimateCriticalSkillProb,
                                 all.spriteUltimateCriticalSkillDamage,
                                 all.spriteUltimateSkillDamage,
                                 all.spriteUltimateSkillElementPoint};
  return isUltimate ? ofUltimate[line.index] : ofAwakening[line.index];
}

static std::string Describe(const WeaponOptionLine& line) {
  auto change = [](auto now, auto next) {
    return FormatArgument(now).ToText() + " " + NextText(FormatArgument(next).ToText());
  };
  const std::string key = std::string(line.key) + "_F";
  if (line.level >= line.max) return L(key, "<color=#A0FF3A>MAX</color>", line.value);
  return L(key, change(line.level, line.level + 1), change(line.value, line.nextValue));
}

void Panel_WeaponOptions::Show(const ItemPtr& shown, bool canChange) {
  weapon = shown;
  btOptionUpgrade->node->SetActive(canChange);
  btResetStats->node->SetActive(canChange);
  Draw();
}

std::vector<WeaponOptionLine> Panel_WeaponOptions::Lines() const {
  const ResourceItem& row = *GetData(*weapon);
  std::vector<WeaponOptionLine> lines;
  if (IsUltimate(*weapon)) {
    lines = GetOptionLines(weapon->option().ultimate_shuriken_option(), row);
  } else if (row.shurikenOptionEnabled) {
    lines = GetOptionLines(weapon->option().shuriken_option(), row);
  }
  std::erase_if(lines, [](const WeaponOptionLine& line) { return line.max < 1; });
  return lines;
}

int Panel_WeaponOptions::Points() const {
  auto& option = weapon->option();
  return IsUltimate(*weapon) ? option.ultimate_shuriken_option().option_point()
                             : option.shuriken_option().option_point();
}

void Panel_WeaponOptions::Draw() {
  const std::vector<WeaponOptionLine> lines = Lines();
  Selected() = std::clamp(Selected(), 0, std::max(int(lines.size()) - 1, 0));
  tableOptions->Initialize(int(lines.size()), [&](int index, Node& cell) {
    const WeaponOptionLine& line = At(lines, index);
    cell.Find("Selected")->SetActive(index == Selected());
    cell.Find<Image>("Icon")->SetPicture(IconOf(line, IsUltimate(*weapon)));
    cell.Find<Label>("Text")->SetText(Utility::SFormat("{0} / {1}", line.level, line.max));
    cell.Get<AnimatedButton>()->SetOnClick(this, [this, index] {
      Selected() = index;
      Draw();
    });
  });
  const WeaponOptionLine* line = Utility::TryGet(lines, Selected());
  txtOptionPoint->SetText(line ? std::to_string(Points()) : "-");
  txtOptionTitle->SetText(line ? L(line->key) : "-");
  txtOptionDesc->SetText(line ? Describe(*line) : "-");
  std::string price = !line ? "-" : line->level < line->max ? std::to_string(line->cost) : "MAX";
  btOptionUpgrade->node->Find<Label>("Amount")->SetText(price);
  btOptionUpgrade->SetInteractable(line && CanBuy(*line));
}

// The stored record changes only through the server, so nothing has to be undone when that refuses.
template <class Record>
void Panel_WeaponOptions::SetOptions(const Record& record) {
  constexpr bool isUltimate = std::same_as<Record, Ultimate>;
  if (IsInGym()) {
    network::TItem lent = *weapon;
    auto spend = [&](auto& points) {
      Utility::ClearOptionPoint(points);
      points.MergeFrom(record);
    };
    if constexpr (isUltimate) spend(*lent.mutable_option()->mutable_ultimate_shuriken_option());
    if constexpr (!isUltimate) spend(*lent.mutable_option()->mutable_shuriken_option());
    return TryInGym(lent);
  }
  network::SetShurikenOption request;
  request.set_item_data_id(weapon->data_id());
  if constexpr (isUltimate) *request.mutable_ultimate_option() = record;
  if constexpr (!isUltimate) *request.mutable_option() = record;
  const bool isSpent = record.option_point() < Points();  // or taken back, for rubies
  auto done = [this, isSpent](auto&) {
    ShowInField();
    UIPopup::PlayFX("ui_dagger_up");
    if (isSpent) Particles::RestartAll(*node);
  };
  Ask(this, request, done, {.notice = GameManager::Notice::CenterLabel});
}

void Panel_WeaponOptions::OnSpend() {
  const std::vector<WeaponOptionLine> lines = Lines();
  const WeaponOptionLine* line = Utility::TryGet(lines, Selected());
  if (!line || !CanBuy(*line)) return;
  auto raise = [&](auto copy) {
    RaiseOption(copy, *line);
    SetOptions(copy);
  };
  IsUltimate(*weapon) ? raise(Utility::Clone(weapon->option().ultimate_shuriken_option()))
                      : raise(Utility::Clone(weapon->option().shuriken_option()));
}

void Panel_WeaponOptions::OnResetStats() {
  const ResourceItem& row = *GetData(*weapon);
  auto reset = [&](auto unspent, int total, int price) {
    if (total == Points()) return;
    unspent.set_option_point(IsInGym() ? weapon->level() : total);
    auto alert = Confirm(this, L("Popup_WeaponInfo_ResetOptionsAlert"), [this, unspent] { SetOptions(unspent); });
    if (!IsInGym()) alert->SetCashBuyInfo(price);
  };
  if (IsUltimate(*weapon)) {
    reset(Ultimate(), Utility::GetOptionPointCostSum(weapon->option().ultimate_shuriken_option(), row),
          row.resetUltimateCashPrice);
  } else if (row.shurikenOptionEnabled) {
    reset(Awaken(), Utility::GetOptionPointSum(weapon->option().shuriken_option()), row.resetCashPrice);
  }
}
