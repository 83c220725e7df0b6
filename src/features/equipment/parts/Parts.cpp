/*
 * Animates the parts that equipment screens are built from, and turns item options into rows of
 * text. GearStage shows the piece and plays hammer, flash and particles on it. BusyOverlay darkens
 * the screen, lifts the nodes being worked on above the dark, and holds the screen's blockHide
 * from Enter until End. The row functions fill formats from the game data, and OptionList splits
 * each resulting text at its tab.
 */
#include "features/equipment/parts/Parts.h"

#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "features/equipment/EquipmentRules.h"
#include "features/equipment/OptionRules.h"
#include "net/messages/items.pb.h"
#include "shell/items/ItemTexts.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/UIPopup.h"
#include "ui/texts/GameTexts.h"

// --- GearStage

REGISTER(GearStage)

void GearStage::Show(const ItemPtr& item) {
  cell->Refresh(item);
  // Without a row there is no grade to take a color from, so the light goes out and its color
  // stays as it was.
  imgLight->node->SetActive(cell->resItem);
  if (!cell->resItem) return;
  imgLight->color = GlobalData::Get().GetGradeColor(cell->resItem->grade);
}

Tween GearStage::Glow(float to, float seconds) {
  // Starts from the present value, so a glow that begins in the middle of another doesn't jump.
  // Red can stand for all three channels because they are set alike.
  return Animate(this, cell->imgIcon->dark.r, to, seconds,
                 [this](float now) { cell->imgIcon->dark = {now, now, now}; });
}

// The speed is the inverse of the duration: 2 seconds give 0.5. `seconds` must not be 0.
void GearStage::Hammer(float seconds) { hammer->Play("Work", 1 / seconds); }

// Sparks and hammer start at once; the returned routine covers only the flash.
Routine GearStage::Strike(float speed) {
  psUpgrade->Restart();
  hammer->Play("Blow", speed);
  return Flash(speed);
}

Routine GearStage::Flash(float speed) {
  // The shake isn't awaited, so it runs beside the glow, and for as long: 0.1 seconds by default,
  // 0.05 at a speed of 2.
  Shake(cell->imgIcon->node, iconColorFadeDuration / speed, iconShakeStrength, iconShakeVibrato, iconShakeRandomness)
      .SetEase(iconShakeEase);
  co_await Glow(1, iconColorFadeDuration / speed).SetEase(iconColorFadeEase);
  // Not awaited either: the routine ends while the icon is white, and whoever waits for it goes on
  // as the white fades.
  Glow(0, 0.1f / speed).SetEase(iconColorFadeEase);
}

void GearStage::Sparkle(bool hasWorked) { (hasWorked ? psUpgradeSuccess : psUpgradeFail)->Restart(); }

// --- BusyOverlay

REGISTER(BusyOverlay)

Tween BusyOverlay::Enter(std::vector<Ref<Node>> nodes, std::optional<float> seconds) {
  // Stays set until End clears it, so each Enter needs a Leave or a deactivation after it, or the
  // screen remains blocked.
  node->GetInParents<UIPopup>()->blockHide = true;
  lifted = std::move(nodes);
  for (auto& one : lifted) one->order = node->order + 5;  // within the screen, so that alerts still cover it
  goDimmed->SetActive(true);
  goDimmed->opacity = 0;
  return FadeTo(goDimmed.Get(), darkness, seconds.value_or(dimmingFadeDuration)).SetEase(dimmingFadeEase);
}

Routine BusyOverlay::Leave() {
  co_await FadeTo(goDimmed.Get(), 0, dimmingFadeDuration).SetEase(dimmingFadeEase);
  End();
}

void BusyOverlay::End() {
  // Leave and Deactivated both come here, possibly one after the other or without an Enter. The
  // active dimmer tells whether there is anything to undo, so a second call does nothing.
  if (!goDimmed || !IsBusy()) return;
  goDimmed->SetActive(false);
  // The nodes return to InheritedOrder, not to an order of their own that they had before Enter.
  // One of them may have been destroyed meanwhile, hence the test.
  for (auto& one : std::exchange(lifted, {})) {
    if (one) one->order = InheritedOrder;
  }
  UIPopup* screen = node->GetInParents<UIPopup>();
  if (!screen) return;
  // Cleared before the redraw, which catches up on changes that an ItemScreen held back while it
  // was set.
  screen->blockHide = false;
  screen->Redraw();
}

// --- OptionList

REGISTER(OptionList)

std::vector<Node*> OptionList::Show(const OptionRows& rows) {
  node->SetActive(!rows.empty());
  const auto found = Utility::GetRecycleChildren(goLine.Get(), int(rows.size()));
  std::vector<Node*> lines(found.begin(), found.end());
  for (size_t i = 0; i < rows.size(); i++) {
    const std::string& text = rows[i].text;
    const size_t tab = text.find('\t');
    lines[i]->Find<Label>("Text")->SetText(text.substr(0, tab));
    // "Attack\t+5" becomes "Attack" and "+5". Without a tab, `tab` is npos: the substr above then
    // takes the whole text, and the value must be emptied because the line may be a recycled one.
    lines[i]->Find<Label>("Value")->SetText(tab == text.npos ? "" : text.substr(tab + 1));
    lines[i]->Find<Image>("Icon")->SetPicture(rows[i].icon);
    lines[i]->Find("Icon")->touchable = false;
    lines[i]->Find("Locked")->SetActive(rows[i].isLocked);
    // Shows the button that the row names and hides the other; an empty name matches neither.
    for (std::string_view button : {"InfoButton", "RegisterOrb"})
      lines[i]->Find(button)->SetActive(button == rows[i].button);
  }
  return lines;
}

// The fallback puts the first argument to the left of the tab and the second to the right, as
// OptionList expects.
std::string GetOptionFormat(std::string_view key) { return GameData::Get().GetString(key, "{0}\t{1}"); }

OptionRows ToRows(const OptionLines& lines, std::string_view formatKey) {
  OptionRows rows;
  for (const OptionData& line : lines) rows.push_back({line.ToString(GetOptionFormat(formatKey))});
  return rows;
}

OptionLines GetMainLines(const network::TItem& item) {
  OptionLines lines = ToMainOptionStats(item), ofPrefix = ToPrefixOptionStats(item);
  std::ranges::move(ofPrefix, std::back_inserter(lines));
  return lines;
}

OptionRows GetElementRows(const network::TItem& item) {
  OptionRows rows;
  for (const OptionData& line : ToElementOptionStats(item)) {
    std::string emblem = Utility::ElementStatToSpriteString(line.stat);
    // The format's {2} is left empty here and the emblem is {3}, so the game data has to place it
    // by that number.
    rows.push_back({ByFormat("SpecialElementOptionFormat", line.optionName, line.valueString, "", emblem)});
  }
  return rows;
}

OptionRows GetWeaponRows(const network::TItem& item) {
  const ResourceItem* weapon = GetWeaponOfSkill(item.option().weapon_replace_skill_data_id());
  // No rows means that OptionList::Show hides the whole list.
  if (!weapon) return {};
  return {{ByFormat("SpecialShurikenUpgradeOptionFormat", L("Popup_EquipmentInfo_SpecialOption_Weapon"), weapon->name,
                    GetSpriteString(weapon))}};
}

Tween Pop(Node* node, float scale, float seconds) {
  // Ends an earlier pop on the same node first, or the two would both drive its scale.
  FinishTweens(node);
  node->SetScale(scale);
  return ScaleTo(node, 1, seconds).From({scale, scale}).SetEase(Ease::InOutBack);
}

void Utility::RefreshTamaOptions(Node* cell, const ItemPtr& tama, bool withNextOption) {
  if (!tama) return;
  for (auto& [go, index, line] :
       GetRecycleChildren(cell, GetTamaLines(*tama, withNextOption), {.useTemplateCell = true})) {
    // Rounded down before formatting, so that the text never promises more than the real chance:
    // 12.349 shows as 12.34, where plain rounding gives 12.35.
    std::string chance = SFormat("{0:0.##}", RoundDown(line.chance, 2));
    // Levels count from 1 but sprites from 0, and the text shows the steps above the first: level
    // 1 has sprite 0 and no text, level 4 has sprite 3 and "+3".
    go->Find<Image>("Icon")->SetPicture(GlobalData::Get().GetTamaLevelGradeSprite(line.level - 1));
    go->Find<Label>("Text_Level")->SetText(line.level > 1 ? SFormat("+{0}", line.level - 1) : "");
    // Maybe allows for cells that have no label for the chance.
    Maybe<Label>(go->Find<Label>("Text_Prob"))->SetText(L("Popup_Inventory_Equipment_Tama_SmeltingProb", chance));
    go->Find<Label>("Text_OptionName")->SetText(line.name);
    go->Find<Label>("Text_Option")->SetText(line.text);
  }
}
