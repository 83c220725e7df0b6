#include "data/GameData.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "engine/controls/CustomToggle.h"
#include "features/weapons/WeaponPanels.h"
#include "items/ValueTexts.h"
#include "net/messages/items.pb.h"
#include "units/MyPlayerUnit.h"

REGISTER(Panel_WeaponDescs)

using Values = const ConditionValue<float>&;

static std::string Describe(const std::string& text, int level, float mul, Values p1, Values p2, Values p3, Values p4) {
  auto value = [&](Values values) { return ColorStatMul("{0:0.#}", values, level, mul); };
  return text.empty() ? text : L(text, level, value(p1), value(p2), value(p3), value(p4));
}

static std::string Describe(const DescGroup& group, int level) {
  return Describe(group.desc, level, 0, group.param1, group.param2, group.param3, group.param4);
}

static bool HasLastAwakening(const network::TItem& weapon) {
  const ResourceItem& row = *GetData(weapon);
  return row.ultimateShurikenOptionEnabled && CountAwakenings(weapon) >= 2 &&
         GetAwakenStage(weapon) == row.awakenMaxLevel.Count();
}

void Panel_WeaponDescs::Show(const ItemPtr& shown) {
  if (std::exchange(weapon, shown) != shown) toggleAwaken3Desc->SetIsOnWithoutNotify(HasLastAwakening(*weapon));
  SetDescs();
}

std::vector<Panel_WeaponDescs::Page> Panel_WeaponDescs::Pages() const {
  const ResourceItem& row = *GetData(*weapon);
  std::vector pages{Page::Default};
  if (!row.replaceDesc.empty()) pages.push_back(Page::Replace);
  if (!row.specialDescs.empty()) pages.push_back(Page::Special);
  if (!row.awakenDescs.empty()) pages.push_back(Page::Awaken);
  return pages;
}

void Panel_WeaponDescs::SetDescs() {
  constexpr const char* titles[] = {"Popup_WeaponInfo_DefaultDesc", "Popup_WeaponInfo_ReplaceDesc",
                                    "Popup_WeaponInfo_SpecialDesc", "Popup_WeaponInfo_AwakenDesc"};
  if (!weapon) return;
  const ResourceItem& row = *GetData(*weapon);
  const std::vector<Page> pages = Pages();
  const Page page = Utility::GetClamped(pages, selectedDescIdx);
  txtSelectedDesc->SetText(L(titles[int(page)]));
  btPrevDesc->node->SetActive(pages.size() > 1);
  btNextDesc->node->SetActive(pages.size() > 1);
  goAwaken3Desc->SetActive(page == Page::Default && !row.ultimateShurikenDesc.empty());
  goGymOption->SetActive(page == Page::Special && IsInGym());
  toggleGymOption->SetIsOnWithoutNotify(*MyPlayerUnit::ApplySpecialOptionInGym);
  tabAwakenDesc->node->SetActive(page == Page::Awaken);

  std::vector<std::string> lines;
  auto add = [&](const auto& groups) {
    for (const DescGroup& group : groups) lines.push_back(Describe(group, GetDisplayLevel(*weapon)));
  };
  if (page == Page::Default) toggleAwaken3Desc->IsOn() ? add(row.ultimateShurikenDescGroups) : add(row.descGroups);
  tableDefaultDesc->Initialize(lines,
                               [](const std::string& line, Node& cell) { cell.Find<Label>("Text")->SetText(line); });
  txtDesc->SetText(TextOf(page));
}

std::string Panel_WeaponDescs::TextOf(Page page) {
  const ResourceItem& row = *GetData(*weapon);
  const ResourceSkill* skill = ResourceSkill::Get(row.defaultSkillID);
  const int level = GetDisplayLevel(*weapon);
  const float mul = GameData::Get().GetBool("Popup_WeaponInfo_LegacyDesc", false) ? 1 : float(row.grade);
  const std::string note = skill && skill->maxPenetrationCnt == 1
                               ? " <color=#ED4B15>" + L("Popup_WeaponInfo_NotPenetaration") + "</color>"
                               : "";
  switch (page) {
    case Page::Default:
      return Describe(toggleAwaken3Desc->IsOn() ? row.ultimateShurikenDesc : row.desc, level, mul, row.skillParam1,
                      row.skillParam2, row.skillParam3, row.skillParam4) +
             note;
    case Page::Replace:
      return Describe(row.replaceDesc, level, mul, row.replaceSkillParam1, row.replaceSkillParam2,
                      row.replaceSkillParam3, row.replaceSkillParam4) +
             note;
    case Page::Special:
      return Describe(row.specialDescs[0], level);
    case Page::Awaken:
      std::vector<DescGroup> steps = row.awakenDescs;
      std::ranges::stable_sort(steps, {}, &DescGroup::level);
      const DescGroup* step = Utility::TryGet(steps, tabAwakenDesc->Selected());
      return step ? Describe(*step, level) : "";
  }
}

void Panel_WeaponDescs::OnTurn(int by) {
  const int count = int(Pages().size());
  selectedDescIdx = (selectedDescIdx + by + count) % count;
  SetDescs();
}

void Panel_WeaponDescs::OnGymOption() {
  *MyPlayerUnit::ApplySpecialOptionInGym = toggleGymOption->IsOn();
  if (MyPlayerUnit::Get()) MyPlayerUnit::Get()->RefreshReplaceSkillIDsFromEquipItems();
}
