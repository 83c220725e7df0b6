#include "world/MapObjects.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "world/GameContainer.h"

REGISTER(MapObject)

MapObject* MapObject::Find(std::string_view key) {
  std::vector<MapObject*> all = Scene()->AllInChildren<MapObject>();
  auto found = std::ranges::find(all, key, &MapObject::key);
  return found == all.end() ? nullptr : *found;
}

// Shows something only where this kind of game is played.
class OnlyOnMapType : public Component {
  FIELDS(Component, mapType, target)
 public:
  void Created() override {
    const ResourceMap* map = GameContainer::Get() ? GameContainer::Get()->resMap : nullptr;
    if (map && map->type == mapType) target->SetActive(true);
  }

 private:
  MapType mapType = MapType::NONE;
  Ref<Node> target;
};
REGISTER(OnlyOnMapType)
