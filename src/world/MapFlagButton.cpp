#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "engine/controls/Button.h"
#include "engine/object/Node.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"

// On a button: it plants the player's one flag where the unit stands, as a place to travel back to.
class MapFlagButton : public Component {
  FIELDS(Component)
 public:
  // Asks first
  void OnSetFlag() {
    const MyPlayerUnit* unit = MyPlayerUnit::Get();
    ItemPtr flag = MyPlayer::Get() ? MyPlayer::Get()->GetItemByDataID(ItemIDs::MAP_FLAG) : nullptr;
    if (!flag || !unit || !playState.map) return;
    const ItemUse use{.param1 = playState.map->id, .param2 = int(unit->position.x), .param3 = int(unit->position.y)};
    std::string question = L("Popup_GoFlag_Warning");
    if (FlagMap(*flag) > 0) question += "\n" + L("Popup_GoFlag_Current", ResourceMap::GetName(FlagMap(*flag)));
    auto done = [] { GameManager::Get().ShowToast(L("Popup_GoFlag_New"), 2); };
    Confirm(this, question, [=, this] { UseCashItem(this, flag->id(), use, done, {.skipRefreshEdge = true}); });
  }

  void Created() override {
    node->Get<Button>()->onClick.Add(this, [this] { OnSetFlag(); });
  }
};
REGISTER(MapFlagButton)
