// The altar of a world: its screen, the thing itself on a map, and its button on the display.
#include "core/Constants.h"
#include "core/TimeTexts.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "engine/elements/Bar.h"
#include "engine/elements/Label.h"
#include "engine/elements/Plain.h"
#include "engine/figures/Curve.h"
#include "items/cells/RewardRow.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "modes/LinkedMap.h"
#include "net/Client.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "world/MapNavigator.h"

static float FillOf(const network::TMapStub& altar) {
  return Ratio(float(altar.score()), float(altar.required_score()));
}

// "" from the start on
static std::string TimeUntilStart(const network::TMapStub& altar) {
  const double left = altar.start_at() - edgeClock.ServerTime();
  return left > 0 ? Utility::BeautyTimeHHMMSS(Saturate<int>(left), 2) : "";
}

// In the art of an altar, which need not have all of it
static void ShowFill(Node& art, float fill) {
  for (const char* name : {"Gauge1", "Gauge2"}) {
    if (Arc* gauge = art.Find<Arc>(name)) gauge->share = 0.06f + 0.385f * std::clamp(fill, 0.0f, 1.0f);
  }
  if (Node* effect = art.Find("vfx")) effect->SetActive(fill >= 1);
}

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

// Both watchers ask by themselves: the player need not hear of a loss.
static void AskForAltars(Object* owner, const network::GetMapInfo& request, PacketCallback reply) {
  WorldClient::Get().SendPacket(owner, request, std::move(reply), {.failed = [](int) {}, .checkPopupDestroyed = true});
}

static bool IsAltarNews(const GameEvent& event) {
  const int64_t kind = event.type == GameEventType::SHOW_CENTER_LABEL ? event.args[0].Number() : 0;
  return kind == CenterLabelType::FALLEN_START || kind == CenterLabelType::FALLEN_ENDED;
}

constexpr double period = 60;  // seconds between two questions

// On a map of the altar's world. It fills with the score, and is the way to its map while that is open.
class FallenMapObject final : public EventBehaviour {
  FIELDS(EventBehaviour, mapID, goArt, goPortal, mapNavigatorPopup, mapNavigatorPortal)
 public:
  void Started() override {
    EventBehaviour::Started();
    HandleActive(false);
    SetGauge(0);
    GetMapInfo();
  }

  void HandleEvent(const GameEvent& event) override {
    if (IsEnabled() && IsAltarNews(event)) GetMapInfo();
  }

  void Update() override {
    if (!WorldClient::Get().IsConnected()) return SetEnabled(false);
    if (!map) return;
    const ResourceMap* row = ResourceMap::Get(map->map_id());
    if (edgeClock.ServerTime() - map->start_at() > (row ? row->timer : 0)) HandleActive(false);
    if (edgeClock.ServerTime() > nextGetMapInfo) {
      nextGetMapInfo = edgeClock.ServerTime() + period;
      GetMapInfo();
    }
    SetGauge(FillOf(*map));
  }

  void GetMapInfo() {
    network::GetMapInfo request;
    request.add_map_ids(mapID);
    AskForAltars(this, request, [this](const network::GetMapInfo::Result& result) {
      if (!GameManager::Get().HandleCommonStatus(result)) return;
      for (const network::TMapStub& stub : result.maps()) {
        map = stub;
        HandleActive(stub.start_at() != 0 && edgeClock.ServerTime() >= stub.start_at());
        nextGetMapInfo = edgeClock.ServerTime() + period;
      }
    });
  }

  void HandleActive(bool active) {
    goPortal->SetActive(active);
    mapNavigatorPortal->node->SetActive(active);
    mapNavigatorPopup->node->SetActive(!active);
    mapNavigatorPopup->onPopup.Clear();
    if (active) {
      mapNavigatorPortal->mapID = map->map_id();
      return;
    }
    mapNavigatorPopup->popupName = "Popup_Fallen";
    mapNavigatorPopup->onPopup.Set(this, [this] {
      Ref<Popup_Fallen> screen = GameManager::Get().GetPopup<Popup_Fallen>();
      if (screen && map) screen->Initialize(*map);
    });
  }

  void SetGauge(float ratio) { ShowFill(*goArt, ratio); }

 private:
  int mapID = 0;
  Ref<Node> goArt, goPortal;
  Ref<MapNavigator> mapNavigatorPopup, mapNavigatorPortal;
  std::optional<network::TMapStub> map;
  double nextGetMapInfo = 0;
};
REGISTER(FallenMapObject)

// On the display: the altar of the world in which the player is
class Panel_Fallen final : public EventBehaviour {
  FIELDS(EventBehaviour, content, bt, img, txtTimer, f_tintDuration, f_tintCurve)
 public:
  void Started() override {
    EventBehaviour::Started();
    img->share = 0;
    color = img->color;
  }

  void HandleEvent(const GameEvent& event) override {
    if (IsEnabled() && (IsAltarNews(event) || event.type == GameEventType::MAP_LOADED)) GetMapInfo();
  }

  void Update() override {
    if (!WorldClient::Get().IsConnected()) return SetEnabled(false);
    txtTimer->SetText(map ? TimeUntilStart(*map) : "");
    if (nextGetMapInfo > 0 && edgeClock.ServerTime() > nextGetMapInfo) GetMapInfo();
  }

  void GetMapInfo() {
    if (!playState.map) return;
    if (playState.map->ContainsTag(Tag::REALM)) {
      content->SetActive(false);
      return SetEnabled(false);
    }
    nextGetMapInfo = edgeClock.ServerTime() + period;
    network::GetMapInfo request;
    for (const ResourceMap* one : ResourceManager::Get().GetMapsByType(MapType::FALLEN)) {
      if (one->world == playState.map->world) request.add_map_ids(one->id);
    }
    AskForAltars(this, request, [this](const network::GetMapInfo::Result& result) {
      if (!IsActive() || !GameManager::Get().HandleCommonStatus(result)) return;
      if (result.maps_size() > 0) Show(result.maps(0));
    });
  }

  // The ring flashes up once.
  void StartTint() {
    tint.Stop();
    tint = Animate(this, 0, 1, f_tintDuration,
                   [this](float share) { img->color = Lerp(color, Color(), Clamp01(f_tintCurve.At(share))); })
               .SetEase(Ease::Linear)
               .Then([this] { img->color = color; });
  }

 private:
  void Show(const network::TMapStub& altar) {
    map = altar;
    bt->SetOnClick(this, [this] { GameManager::Get().ShowPopup<Popup_Fallen>()->Initialize(*map); });
    content->SetActive(true);
    const float fill = std::min(FillOf(altar), 1.0f);
    if (fill >= 1 && fill > img->share) StartTint();
    Animate(img.Get(), img->share, fill, 0.3f, [ring = img](float share) { ring->share = share; });
  }

  Ref<Node> content;
  Ref<AnimatedButton> bt;
  Ref<Arc> img;
  Ref<Label> txtTimer;
  float f_tintDuration = 1;  // seconds
  Curve<float> f_tintCurve{0, 1};

  std::optional<network::TMapStub> map;
  double nextGetMapInfo = 0;  // 0: not yet
  Color color;                // of the ring
  Tween tint;
};
REGISTER(Panel_Fallen)
