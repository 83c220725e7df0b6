/*
 * Fills a panel with the facts about one map and attaches tooltips to its buttons. SetMapInfo
 * stores the address of the map and then runs four steps that read it, so the map must outlive its
 * stay in the panel, and the steps and OnTraining need SetMapInfo to have come first. The steps
 * set visibility both ways, so that nothing of the map shown before remains. Explain is the shared
 * way in which requirements, monsters and rewards get their tooltips.
 */
#include "modes/travel/Panel_MapDetails.h"

#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "items/ValueTexts.h"
#include "items/cells/Cell_Item.h"
#include "items/received/Received.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/travel/TravelRules.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/texts/GameTexts.h"

REGISTER(Panel_MapDetails)

void Panel_MapDetails::SetMapInfo(const ResourceMap& shown) {
  map = &shown;
  ShowHead();
  ShowLevels();
  ShowMonsters();
  SetMapTraining();
}

// Lifts each colour channel by 0.1 and caps it at 1, so 0.4 becomes 0.5 and 0.95 becomes 1. The
// grade text is requested without its own colour, since the lighter one is wrapped around it here.
static std::string GetLightGradeText(int grade) {
  constexpr float lighter = 0.1f;
  const Color own = GlobalData::Get().GetGradeColor(grade);
  const Color light{std::min(own.r + lighter, 1.0f), std::min(own.g + lighter, 1.0f), std::min(own.b + lighter, 1.0f),
                    1};
  return Utility::ColorText(Utility::ToGradeText(grade, WithoutColor), light);
}

void Panel_MapDetails::ShowHead() {
  imgBar->SetPicture(map->GetMainMap().spriteBar.Get());
  imgMap->SetPicture(map->minimapTexture.Get());
  const std::string name = map->name;
  const size_t bracket = name.rfind('(');
  // For a hard map the part from the last bracket on is replaced by the localized word: "Cave (X)"
  // becomes "Cave" and that word. A bracket at position 0 is left alone, as no name would remain
  // before it.
  if (map->ContainsTag(Tag::HARD) && bracket != std::string::npos && bracket > 0)
    txtName->SetText(std::string(Utility::Trim(name.substr(0, bracket))) + " " + L("Popup_QuickMove_MapName_Hard"));
  else
    txtName->SetText(name);

  std::string info = map->desc;
  if (map->requiredConquerPower > 0)
    info += "\n" + L("Popup_QuickMove_RequiredConquerPower", map->requiredConquerPower);
  if (map->conquerPetMinGrade > 0) {
    info += "\n" + L("Popup_QuickMove_ConquerPetMinGrade", GetLightGradeText(map->conquerPetMinGrade));
  }
  // The added lines start with a line break, so an empty description would leave a blank first
  // line without the trim.
  txtInfo->SetText(Utility::Trim(info));
}

// Only the highest kind of level counts for the experience, so only that has its number.
void Panel_MapDetails::ShowLevels() {
  const MyPlayer& me = *MyPlayer::Get();
  // The order matters: the loop below gives the number to the first row whose field level is set,
  // so the rows must run from the highest kind to the lowest.
  const struct {
    AnimatedButton& row;
    int field, own, kind;
    std::string title, help, color;
  } levels[] = {
      {*btRealmLevel, map->fieldRealmLevel, me.RealmLevel(), 3, "Popup_QuickMove_RealmLevel",
       "Popup_QuickMove_RealmLevel_Desc", GameData::Get().GetString("Hex_RealmLevel", "#ffa913")},
      {*btWorldLevel, map->fieldWorldLevel, me.WorldLevel(), 2, "Popup_QuickMove_WorldLevel",
       "Popup_QuickMove_WorldLevel_Desc", GameData::Get().GetString("Hex_WorldLevel", "#ffa913")},
      {*btLevel, map->fieldLevel, me.Level(), 1, "Popup_QuickMove_Level", "Popup_QuickMove_Level_Desc", "paperLit"}};
  bool isTold = false;
  for (auto& [row, field, own, kind, title, help, color] : levels) {
    row.node->SetActive(field > 0);
    // The field is tested before the exchange, so a kind that the map does not set leaves the turn
    // to the next. With realm 0, world 30 and level 200, the world row gets its number, while the
    // level row is visible without one and cannot be touched.
    const bool counts = field > 0 && !std::exchange(isTold, true);
    row.node->Find("Count")->SetActive(counts);
    row.node->touchable = counts;
    if (!counts) continue;
    ShowRequirement(row, Utility::SFormat("<color={0}>{1:#,##0}</color>", color, field), L(title),
                    L(help, Utility::SFormat("{0:##0}", GetLevelPercent(field, own, kind))));
  }

  const float force = me.stats.AdaptiveForce();
  const AdaptiveEffect effect = GetAdaptiveEffect(force, map->fieldAdaptiveForce);
  // A map without an adaptive force hides the row; its texts are filled in regardless.
  btAdaptive->node->SetActive(map->fieldAdaptiveForce > 0);
  ShowRequirement(*btAdaptive, std::to_string(map->fieldAdaptiveForce), L("Popup_QuickMove_Adaptive"),
                  L("Popup_QuickMove_Adaptive_Desc", Utility::SFormat("{0:##0}", effect.dealtPercent),
                    Utility::SFormat("{0:##0}", effect.takenPercent), Utility::SFormat("{0:0}", force)));

  const std::string power = Utility::ToUnitString(map->battlePower);
  // Here 0 counts as a value and is shown; a negative power hides the row.
  btPower->node->SetActive(map->battlePower >= 0);
  ShowRequirement(*btPower, power, L("Popup_QuickMove_RecommendPower"), power);
}

void Panel_MapDetails::ShowRequirement(AnimatedButton& row, std::string_view value, std::string title,
                                       std::string help) {
  row.node->Find<Label>("Count")->SetText(value);
  Explain(row, title, help);
}

void Panel_MapDetails::ShowMonsters() {
  std::vector<const ResourceUnit*> units;
  // The monster list is counted from 1. IDs without a unit give null and are erased before the
  // cells are built, since the callback below dereferences the units.
  for (int i = 1; i <= map->monsterID.Count(); i++) units.push_back(ResourceUnit::Get(map->monsterID.Get(i)));
  std::erase(units, nullptr);
  goFinds->SetActive(!units.empty());

  // Filled as a side effect while the monster cells are built, so the rewards list has to be
  // initialized after the monsters. It keeps the order of first appearance and holds an ID once,
  // even if several monsters drop it.
  std::vector<int> found;
  monsters->Initialize(units, [&](const ResourceUnit* const& unit, Node& cell) {
    std::string text;
    for (auto [id, amount] : GetMonsterRewards(*unit)) {
      const ResourceItem* item = ResourceItem::Get(id);
      // bountyID is a reward without an item of its own and is kept; other IDs that have no item
      // are skipped.
      if (id != bountyID && !item) continue;
      if (std::ranges::find(found, id) == found.end()) found.push_back(id);
      text += GetSpriteString(item, "coin") + " " + (item ? std::string(item->name) : L("Bounty")) + " : " +
              RangeText(amount.min, amount.max) + "\n";
    }
    cell.Find<Image>("Icon")->SetPicture(unit->sprite.Get());
    // The trim takes off the line break that follows the last reward.
    Explain(*cell.Get<AnimatedButton>(), unit->name, std::string(Utility::Trim(text)));
  });
  rewards->Initialize(found, [this](const int& id, Node& cell) {
    const ResourceItem* item = id == bountyID ? nullptr : ResourceItem::Get(id);
    cell.Find<Image>("Icon")->SetPicture(item ? GetIcon(*item) : spriteBounty);
    Explain(*cell.Get<AnimatedButton>(), item ? item->name : L("Bounty"), item ? item->desc : "");
  });
}

void Panel_MapDetails::Explain(AnimatedButton& button, std::string title, std::string text) {
  // The strings are captured by value, because the callers pass temporaries that are gone when the
  // button is pressed.
  button.SetOnClick(this, [title, text] { Popup_ItemTooltip::Show(title, text); });
}

void Panel_MapDetails::SetMapTraining() {
  constexpr float leastSeen = 0.063f;
  const ResourceAchievement* goal = ResourceAchievement::Get(map->conquerAchievementID);
  // Realm maps hide the section even if they have a goal.
  goTraining->SetActive(goal && !map->ContainsTag(Tag::REALM));
  if (!goal) return;
  const MyPlayer& me = *MyPlayer::Get();
  const bool isComplete = me.IsAchievementCompleted(goal->id), isTaken = me.IsAchievementGotReward(goal->id);
  const int all = goal->completeParam1;
  // Progress past the goal is capped: 12 of 10 reads "10 / 10".
  const int done = std::min(GoalProgress(*me.GetOrCreateAchievementByDataID(goal->id)), all);
  sliderTraining->Set(Utility::MinSliderValue(Ratio(float(done), all), leastSeen, leastSeen));
  sliderTraining->node->Find<Label>("Label")->SetText(Utility::SFormat("{0} / {1}", done, all));
  // A taken reward is tested first, so that it blanks the label instead of showing the text for a
  // completed goal.
  btTraining->node->Find<Label>("Label")->SetText(isTaken      ? ""
                                                  : isComplete ? L("Popup_QuickMove_Complete")
                                                               : L("Popup_QuickMove_Proceeding"));
  btTraining->node->Find("Icon")->SetActive(!isComplete);
  btTraining->node->Get<Surface>()->SetLook(isComplete ? "reward" : "plain");
  btTraining->SetBadges(isComplete);
  goRewardTaken->SetActive(isTaken);
}

// The same button has two uses: a completed conquest asks for its reward, an unfinished one opens
// the explanation of conquering for this map.
void Panel_MapDetails::OnTraining() {
  if (MyPlayer::Get()->IsAchievementCompleted(map->conquerAchievementID))
    RequestAchievementReward(this, map->conquerAchievementID);
  else
    GameManager::Get().ShowPopup("Popup_ConqueredInfo:" + std::to_string(map->id));
}
