// The altar of a world: its screen, the thing itself on a map, and its button on the display.
#include "core/Constants.h"
#include "core/TimeTexts.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "items/cells/RewardRow.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/LinkedMap.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "world/MapNavigator.h"

namespace {

float FillOf(const network::TMapStub& altar) { return Ratio(float(altar.score()), float(altar.required_score())); }

// "" from the start on
std::string TimeUntilStart(const network::TMapStub& altar) {
  const double left = altar.start_at() - edgeClock.Time();
  return left > 0 ? Utility::BeautyTimeHHMMSS(Saturate<int>(left), 2) : "";
}

// In the art of an altar
void ShowFill(Node& art, float fill) {
  for (const char* name : {"Gauge1", "Gauge2"})
    art.Find<Arc>(name)->share = 0.06f + 0.385f * std::clamp(fill, 0.0f, 1.0f);
  art.Find("vfx")->SetActive(fill >= 1);
}

}  // namespace

// The link "Popup_Fallen:MAP" shows an empty one.
class Popup_Fallen final : public UIPopup {
  FIELDS(UIPopup, trAltar, panelTimer, txtTimer, sliderProgress, txtProgress, rewards1, rewards2)
  ACTIONS(OnReward)
 public:
  void Initialize(const network::TMapStub& stub) { map = stub; }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    const ResourceMap* linked = GetLinkedMap(tokens);
    if (!linked) return;
    map.set_map_id(linked->id);
    map.set_required_score(linked->scoreThreshold);
  }

  void Started() override {
    if (const ResourceMap* row = ResourceMap::Get(map.map_id())) ShowMap(*row);
    panelTimer->SetActive(map.start_at() != 0);
    sliderProgress->node->SetActive(map.start_at() == 0);
    sliderProgress->Set(FillOf(map));
    txtProgress->SetText(Utility::SFormat("{0}/{1}", map.score(), map.required_score()));
    UIPopup::Started();
  }

  void LateUpdate() override {
    const std::string left = TimeUntilStart(map);
    txtTimer->SetText(left.empty() ? L("Popup_Fallen_Timer_Done") : L("Popup_Fallen_Timer_F", left));
  }

 private:
  void ShowMap(const ResourceMap& row) {
    if (const Node* art = row.uiPrefab.Get()) ShowFill(*art->Clone(trAltar.Get()), FillOf(map));
    std::vector<const AddItemGroup*> won, lost;
    for (const AddItemGroup& group : row.addItemGroups) {
      if (group.win) (*group.win ? won : lost).push_back(&group);
    }
    std::ranges::stable_sort(won, {}, &AddItemGroup::score);
    std::ranges::stable_sort(lost, {}, &AddItemGroup::score);
    rewards1->ShowKinds(won.empty() ? AddItems() : won.front()->addItems);
    rewards2->ShowKinds(lost.empty() ? AddItems() : lost.back()->addItems);
  }

  void OnReward(int row) {
    const std::string key = Utility::SFormat("Popup_Fallen_Reward{0}", row);
    Popup_ItemTooltip::Show(L(key), L(key + "_Desc"));
  }

  Ref<Node> trAltar, panelTimer;
  Ref<Label> txtTimer, txtProgress;
  Ref<Bar> sliderProgress;
  Ref<RewardRow> rewards1, rewards2;
  network::TMapStub map;
};
REGISTER(Popup_Fallen)

// Asks for an altar each minute, and at once when the server announces something of one. It pauses while there is no
// connection.
class AltarWatcher : public EventBehaviour {
 public:
  void HandleEvent(const GameEvent& event) override {
    const bool isNews = event.type == GameEventType::SHOW_CENTER_LABEL &&
                        event.args[0].Number() >= CenterLabelType::FALLEN_READY &&
                        event.args[0].Number() <= CenterLabelType::FALLEN_ENDED;
    if (isNews || event.type == GameEventType::MAP_LOADED) nextGetMapInfo = 0;
  }

  void Update() override {
    if (edgeClock.Time() >= nextGetMapInfo && WorldClient::Get().IsConnected()) GetMapInfo();
  }

 protected:
  virtual int MapID() const = 0;  // 0 for none
  virtual void HandleMap() = 0;

  std::optional<network::TMapStub> map;

 private:
  void GetMapInfo() {
    nextGetMapInfo = edgeClock.Time() + 60;
    if (MapID() == 0) return;
    network::GetMapInfo request;
    request.add_map_ids(MapID());
    auto reply = [this](const network::GetMapInfo::Result& result) {
      if (!GameManager::Get().HandleCommonStatus(result) || result.maps().empty()) return;
      map = result.maps(0);
      HandleMap();
    };
    // Not by Load: the player has not asked for it, and need not hear of a loss.
    WorldClient::Get().SendPacket(this, request, reply, {.failed = [](int) {}, .checkDestroyed = true});
  }

  double nextGetMapInfo = 0;
};

class FallenMapObject final : public AltarWatcher {
  FIELDS(AltarWatcher, mapID, goArt, goPortal, mapNavigatorPopup, mapNavigatorPortal)
 public:
  void Started() override {
    AltarWatcher::Started();
    mapNavigatorPortal->mapID = mapID;
    mapNavigatorPopup->popupName = "Popup_Fallen:" + std::to_string(mapID);
    mapNavigatorPopup->onPopup.Set(this, [this] {
      Ref<Popup_Fallen> screen = GameManager::Get().GetPopup<Popup_Fallen>();
      if (screen && map) screen->Initialize(*map);
    });
    ShowFill(*goArt, 0);
  }

  void Update() override {
    AltarWatcher::Update();
    const ResourceMap* row = ResourceMap::Get(mapID);
    const double since = map && map->start_at() != 0 ? edgeClock.Time() - map->start_at() : -1;
    HandleActive(row && since >= 0 && since <= row->timer);
  }

 private:
  int MapID() const override { return mapID; }
  void HandleMap() override { ShowFill(*goArt, FillOf(*map)); }

  void HandleActive(bool isOpen) {
    goPortal->SetActive(isOpen);
    mapNavigatorPortal->node->SetActive(isOpen);
    mapNavigatorPopup->node->SetActive(!isOpen);
  }

  int mapID = 0;
  Ref<Node> goArt, goPortal;
  Ref<MapNavigator> mapNavigatorPopup, mapNavigatorPortal;
};
REGISTER(FallenMapObject)

class Panel_Fallen final : public AltarWatcher {
  FIELDS(AltarWatcher, content, img, txtTimer)
  ACTIONS(OnOpen)
 public:
  void Update() override {
    AltarWatcher::Update();
    if (map) txtTimer->SetText(TimeUntilStart(*map));
  }

 private:
  // That of the world in which the player is
  int MapID() const override {
    if (!playState.map || playState.map->ContainsTag(Tag::REALM) || playState.map->type == MapType::FALLEN) return 0;
    auto& maps = ResourceManager::Get().GetMapsByType(MapType::FALLEN);
    auto found = std::ranges::find(maps, playState.map->world, &ResourceMap::world);
    return found == maps.end() ? 0 : int((*found)->id);
  }

  void HandleMap() override {
    const float fill = std::min(FillOf(*map), 1.0f);
    content->SetActive(true);
    if (fill >= 1 && fill > img->share) Punch(content.Get(), {0.4f, 0.4f}, 1);
    Animate(img.Get(), img->share, fill, 0.3f, [ring = img](float share) { ring->share = share; });
  }

  void OnOpen() { GameManager::Get().ShowPopup<Popup_Fallen>()->Initialize(*map); }

  Ref<Node> content;
  Ref<Arc> img;
  Ref<Label> txtTimer;
};
REGISTER(Panel_Fallen)
