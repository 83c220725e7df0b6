// The worlds side by side, and after them the realm. One that has just opened is revealed first.
#include "core/TownMap.h"
#include "data/GameData.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Rows.h"
#include "engine/figures/Particles.h"
#include "engine/storage/PreferenceStore.h"
#include "modes/travel/TravelRules.h"
#include "net/messages/players.pb.h"
#include "net/records/Parameters.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "ui/OpenScreen.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

namespace {

// A map that is not visible counts as shut even without a lock, for the cards, the join button and
// the reveal alike.
bool IsOpenToPlayer(const ResourceMap& map) { return map.visible && !Utility::CheckLock(map); }
bool IsRealm(const ResourceMap& map) { return map.ContainsTag(Tag::REALM); }
// The mark is kept per world and not per map, so it holds even if another map becomes the way into
// that world.
std::string SeenKey(const ResourceMap& map) {
  return Utility::SFormat("Popup_QuickMove_World_CheckWorld_{0}", map.world);
}

// It is revealed once, when the player first sees that it is open.
bool OpensNow(const ResourceMap& map) {
  // Worlds entered through a lobby are not revealed; for the others the stored 1 ends it.
  return IsOpenToPlayer(map) && map.type != MapType::LOBBY && !Preferences().GetInt(SeenKey(map));
}

// The map by which each is entered
MapList GetWorldMaps() {
  const ResourceManager& tables = ResourceManager::Get();
  auto first = [&](MapType type, auto fits) {
    auto found = std::ranges::find_if(tables.GetMapsByType(type), fits);
    return found == tables.GetMapsByType(type).end() ? nullptr : *found;
  };
  MapList maps{ResourceMap::Get(MapIDs::LOBBY)};
  for (int world : tables.MapWorldIndexSet()) {
    // World 0 is left out because the lobby already stands at the front. It finds nothing and adds
    // a null, which is erased below like that of a world with no fitting map.
    auto isOfWorld = [world](const ResourceMap* map) { return world > 0 && map->world == world; };
    const ResourceMap* town = first(MapType::LOBBY, isOfWorld);
    maps.push_back(town ? town : first(MapType::MISSION_WITH_SCENE, isOfWorld));
  }
  maps.push_back(first(MapType::LOBBY, [](const ResourceMap* map) { return map->visible && IsRealm(*map); }));
  std::erase(maps, nullptr);
  return maps;
}

// The tall one that belongs to the town's own.
const Picture* ViewOf(const ResourceMap& map) {
  const std::string town(map.spriteBar.name);
  // Keeps the part from the first dash: "town-3" becomes "world-3". Without a dash min() turns
  // npos into the length, so the rest is empty and the name is just "world".
  const std::string tall = "world" + town.substr(std::min(town.find('-'), town.size()));
  return HasPicture(tall) ? FindPicture(tall) : map.spriteBar.Get();
}

// Collects the lowest and highest of the values it is given: 12 and 30 give 12 to 30. With none,
// min is still INT_MAX, so Min() caps it by max and gives 0 for the label.
struct Range {
  int min = INT_MAX, max = 0;
  void Widen(int value) { min = std::min(min, value), max = std::max(max, value); }
  int Min() const { return std::min(min, max); }
};

}  // namespace

// Refresh rebuilds the cards and takes one of two ways. If a world is newly open, all cards are
// lined up and untouchable while SetOpenWorld reveals it and then calls Refresh again, which may
// find the next one. Otherwise the last open world is selected: SelectWorld unfolds its card,
// scrolls to it and starts the routine that fills in the information. The index of a world is the
// same in resMaps and cards.
class Popup_QuickMove_World : public UIPopup {
  FIELDS(UIPopup, strip, worlds, goInformation, goFields, txtName, txtLevel, txtAdaptive, sliderConquered, btJoin)
  ACTIONS(OnJoin)
 public:
  void Refresh() override {
    resMaps = GetWorldMaps();
    if (resMaps.empty()) return Hide();
    cards.clear();
    opening = -1;
    int lastOpen = 0;
    worlds->Initialize(int(resMaps.size()), [&](int index, Node& card) {
      const ResourceMap& map = *At(resMaps, index);
      // Only the first newly open world is taken; further ones wait for the Refresh that follows
      // its reveal.
      if (OpensNow(map) && opening < 0) opening = index;
      if (IsOpenToPlayer(map) && !IsRealm(map)) lastOpen = index;
      ShowWorld(index, card);
    });
    // Done after the loop, because opening is not known until the last card has been looked at.
    for (Ref<Node>& card : cards) card->touchable = opening < 0;
    // Resets the choice, or OnWorld would take lastOpen for the world already shown and leave the
    // new cards folded.
    selectedWorld = -1;
    goInformation->SetActive(false);
    btJoin->node->SetActive(false);
    if (opening < 0) return OnWorld(lastOpen);
    LineUp();
    Run(SetOpenWorld(opening));
  }

  // When the phone is turned.
  void Resized() override {
    UIPopup::Resized();
    if (selectedWorld >= 0) {
      Unfold(selectedWorld);
    } else if (!cards.empty()) {
      // Before the first Refresh there are no cards, and LineUp divides by their number.
      LineUp();
    }
  }

 private:
  // All of one width, while one of them opens.
  void LineUp() {
    constexpr float least = 200;
    const Row& row = *worlds->node->Get<Row>();
    // One gap is added since n cards have only n - 1 gaps. With 1000 between the paddings, a gap
    // of 20 and 4 cards it is 1020 / 4 - 20 = 235 each, and 4 * 235 + 3 * 20 = 1000. Below 200 the
    // cards stop shrinking and the row outgrows the view.
    const float room = worlds->node->Parent()->Width() - row.padding.left - row.padding.right + row.gap;
    for (Ref<Node>& card : cards) card->SetWidth(std::max(room / float(cards.size()) - row.gap, least));
  }

  void ShowWorld(int index, Node& card) {
    const ResourceMap& map = *At(resMaps, index);
    // A world about to be revealed is drawn shut, so that the reveal has a lock and a grey picture
    // to take away.
    const bool isShut = !IsOpenToPlayer(map) || OpensNow(map);
    cards.push_back(&card);
    card.Find<Image>("Scene")->SetPicture(ViewOf(map));
    card.Find<Label>("Name")->SetText(map.GetMainMap().worldName);
    card.Find("Picture")->grey = isShut;
    card.Find("Lock")->SetActive(isShut);
    card.Find("Outline")->SetActive(false);
    card.Get<AnimatedButton>()->SetOnClick(this, [this, index] { OnWorld(index); });
  }

  Routine SetOpenWorld(int index) {
    Ref<Node> card = At(cards, index), picture = card->Find("Picture");
    co_await Seconds(0.6);
    // Has to be stored before the Refresh below, which would otherwise find the same world newly
    // open and reveal it again without end.
    Preferences().SetInt(SeenKey(*At(resMaps, index)), 1);
    PlayFX("world_open");
    card->Find("Lock")->SetActive(false);
    card->Find<Particles>("Sparks")->Restart();
    Ref<Node> flash = card->Find("Flash");
    // The flash rises in 0.11 and fades in 0.89 seconds, so it ends together with the picture's
    // one second from grey to colour.
    FadeTo(flash.Get(), 0.83f, 0.11f).Then([flash] { FadeTo(flash.Get(), 0, 0.89f); });
    co_await Animate(this, 1, 0, 1, [picture](float grey) { picture->grey = grey; });
    Refresh();
    // Refresh selects the last open world, or none if another reveal begins; the revealed one is
    // chosen here if it is not that.
    if (index != selectedWorld) SelectWorld(index);
  }

  void OnWorld(int index) {
    const ResourceMap& map = *At(resMaps, index);
    // Taps are ignored during a reveal. A realm may be tapped again although it is selected,
    // because its tap opens a popup that may have been closed since.
    if (opening < 0 && (index != selectedWorld || IsRealm(map))) SelectWorld(index);
  }

  void SelectWorld(int index) {
    const ResourceMap& map = *At(resMaps, index);
    selectedWorld = index;
    goInformation->SetActive(!IsRealm(map));
    btJoin->node->SetActive(!IsRealm(map) && IsOpenToPlayer(map));
    Unfold(index);
    // Stops the routine of the world chosen before, which may still be waiting and would write its
    // text over the new one.
    information.Stop();
    if (IsRealm(map)) return void(OpenScreen("Popup_JoinRealm:" + std::to_string(map.id)));
    information = Run(ShowWorldInfo(&map));
  }

  // In the middle, with whole neighbours: those are narrower where there is less room.
  void Unfold(int index) {
    constexpr float unfolded = 388, widest = 260;
    const Row& row = *worlds->node->Get<Row>();
    const float view = worlds->node->Parent()->Width();
    // Half of what the open card, two gaps and the paddings leave. With a gap of 20 and paddings
    // of 10, a view of 800 gives (800 - 388 - 40 - 20) / 2 = 176, and one of 1000 gives 276, cut
    // to 260.
    const float folded = std::min((view - unfolded - 2 * row.gap - row.padding.left - row.padding.right) / 2, widest);
    for (Ref<Node>& card : cards) {
      // A realm is outlined but does not unfold, and stays touchable.
      const bool isIt = card == At(cards, index) && !IsRealm(*At(resMaps, index));
      card->touchable = opening < 0 && !isIt;
      Node& outline = *card->Find("Outline");
      StopTweens(&outline);
      outline.SetActive(card == At(cards, index));
      outline.opacity = 1;
      if (isIt) FadeTo(&outline, 0.5f, 0.9f).SetEase(Ease::InOutSine).BackAndForth();
      FinishTweens(card.Get());
      Animate(card->Get<AnimatedButton>(), card->WantedSize().x, isIt ? unfolded : folded, isIt ? 0.44f : 0.22f,
              [card](float width) {
                if (card) card->SetWidth(width);
              })
          .SetEase(isIt ? Ease::OutBack : Ease::OutExpo);
    }
    const float step = folded + row.gap;
    // Reckoned from the final widths, as the cards are still moving. With 6 cards, a folded width
    // of 176, a gap of 20, paddings of 10 and a view of 800, hidden is 10 + 980 + 388 + 10 - 800 =
    // 588. Card 3 has before at 10 + 588 + 194 - 400 = 392, so it scrolls to about 0.67; card 0
    // comes out negative and is clamped to 0.
    const float hidden = row.padding.left + step * float(cards.size() - 1) + unfolded + row.padding.right - view;
    const float before = row.padding.left + step * float(index) + unfolded / 2 - view / 2;
    const float wanted = std::clamp(Ratio(before, hidden), 0.0f, 1.0f), now = strip->Position().x;
    constexpr float speed = 750;
    Animate(this, now, wanted, std::abs(wanted - now) * std::max(hidden, 0.0f) / speed, [view = strip](float x) {
      if (view) view->SetHorizontalPosition(x);
    }).SetEase(Ease::OutCubic);
  }

  Routine ShowWorldInfo(const ResourceMap* map) {
    StopTweens(goInformation.Get());
    goInformation->SetScale({1, 0});
    // The text changes while the panel is flat, and the wait is as long as the other cards take to
    // fold.
    co_await Seconds(0.22f);
    txtName->SetText(map->name);
    goFields->SetActive(!map->isLobby);
    ShowFields(map->world);
    ScaleTo(goInformation.Get(), 1, 0.44f).From({1, 0}).SetEase(Ease::OutQuint);
  }

  void ShowFields(int world) {
    Range levels, worldLevels, forces;
    double done = 0, all = 0;
    for (const ResourceMap* map : ResourceManager::Get().GetMapsByType(MapType::DUNGEON)) {
      if (map->world != world) continue;
      const ResourceAchievement* conquest = ResourceAchievement::Get(map->conquerAchievementID);
      if (conquest) {
        done += GoalProgress(*MyPlayer::Get()->GetOrCreateAchievementByDataID(conquest->id));
        all += conquest->completeParam1;
      }
      // Main maps count towards the conquest above but not towards the levels, so this has to stay
      // below that sum.
      if (map->ContainsTag(Tag::MAIN)) continue;
      levels.Widen(map->fieldLevel);
      worldLevels.Widen(map->fieldWorldLevel);
      forces.Widen(map->fieldAdaptiveForce);
    }
    // One field with a world level above 0 is enough to show world levels instead of field levels.
    const bool asksWorldLevel = worldLevels.max > 0;
    const Range shown = asksWorldLevel ? worldLevels : levels;
    const std::string color = asksWorldLevel ? GameData::Get().GetString("Hex_WorldLevel", "#ffa913") : "#FFFFFF";
    auto has = [](const char* key) { return Localizer::Get().TryGetString(key) != nullptr; };
    // The text with a range is used if the language table has it, else the one that takes only the
    // lower bound.
    txtLevel->SetText(has("Popup_QuickMove_World_FieldLevel_F")
                          ? L("Popup_QuickMove_World_FieldLevel_F", color, shown.Min(), shown.max)
                          : L("Popup_QuickMove_World_FieldLevel", shown.Min()));
    txtAdaptive->SetText(has("Popup_QuickMove_World_FieldAdaptive_F")
                             ? L("Popup_QuickMove_World_FieldAdaptive_F", forces.Min(), forces.max)
                             : L("Popup_QuickMove_World_FieldAdaptive", forces.Min()));
    // Weighted by the size of the goals: 100 of 100 and 60 of 300 give 160 / 400, or 40%. A world
    // without goals shows as full, which also avoids dividing by zero.
    const float share = all > 0 ? float(done / all) : 1;
    sliderConquered->Set(share);
    sliderConquered->node->Find<Label>("Label")->SetText(Utility::SFormat("{0:##0}%", share * 100));
  }

  // A world without a town is entered where the player left it.
  void OnJoin() {
    const ResourceMap* map = At(resMaps, selectedWorld);
    if (map->type != MapType::LOBBY && map->world > 0 &&
        GameData::Get().GetBool("Popup_QuickMove_World_MapSave", false)) {
      const int64_t id =
          Preferences().GetInt(Utility::SFormat("Popup_QuickMove_LastDungeonMapID_World_{0}", map->world));
      const ResourceMap* last = ResourceMap::Get(Saturate<int>(id));
      // A stored id may belong to no map or to one that is locked by now; then the world's own map
      // is entered.
      if (last && !Utility::CheckLock(*last)) map = last;
    }
    if (!OpensWorldFirst(*map)) QuickMove::JoinRoom(*map, {.isForce = map->type == MapType::LOBBY});
  }

  Ref<ScrollRectEx> strip;
  Ref<GameObjectGenerator> worlds;
  Ref<Node> goInformation, goFields;
  Ref<Label> txtName, txtLevel, txtAdaptive;
  Ref<Bar> sliderConquered;
  Ref<AnimatedButton> btJoin;

  MapList resMaps;
  std::vector<Ref<Node>> cards;
  // -1 stands for no world selected and for no reveal under way.
  int selectedWorld = -1, opening = -1;
  RoutineHandle information;
};
REGISTER(Popup_QuickMove_World)
