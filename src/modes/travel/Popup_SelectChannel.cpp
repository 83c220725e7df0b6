// The rooms of a map: "Popup_SelectChannel:MAP"
#include "data/MapType.h"
#include "engine/elements/Surface.h"
#include "modes/LinkedMap.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "ui/lists/UITableView.h"
#include "world/Room.h"

class Popup_SelectChannel : public UIPopup {
  FIELDS(UIPopup, txtSubMap, imgSubMap, table)
  ACTIONS(OnQuickMove)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override { resMap = GetLinkedMap(tokens); }

  void Started() override {
    if (!resMap) {
      GameManager::Get().ShowAlert(L("UpdateRequired"));
      return Hide();
    }
    txtSubMap->SetText(resMap->name);
    imgSubMap->SetPicture(resMap->spriteBar.Get());
    network::GetRooms request;
    request.set_map_id(resMap->id);
    auto show = [this](const network::GetRooms::Result& result) {
      ShowRooms({result.rooms().begin(), result.rooms().end()});
    };
    Load(this, request, show, {.failed = [this] { OnCancel(); }, .server = EdgeClient::Get()});
  }

 private:
  // On hunting fields a room of one's own stands first.
  void ShowRooms(std::vector<network::TRoomStub> rooms) {
    const int solo = resMap->IsHuntable() && !resMap->ContainsTag(Tag::BOSS);
    const int64_t mine = playState.map == resMap && Room::Get() ? Room::Get()->TRoom().id() : 0;
    const bool isAlone = mine != 0 && std::ranges::find(rooms, mine, &network::TRoomStub::id) == rooms.end();
    auto fill = [=](int row, Node& cell) {
      const network::TRoomStub* room = row < solo ? nullptr : &At(rooms, row - solo);
      const bool isSelected = room ? room->id() == mine : isAlone;
      cell.Get<Surface>()->SetLook(isSelected ? "on" : "rest");
      cell.Find("Selected")->SetActive(isSelected);
      cell.Find("Single")->SetActive(!room);
      cell.Find("Shared")->SetActive(room);
      std::string name = room ? L("Popup_Channels_Channel", row - solo + 1) : L("Popup_Channels_SinglePlay");
      if (room && !room->name().empty()) name += " (" + room->name() + ")";
      cell.Find<Label>("Name")->SetLiteralText(name);
      cell.Find<Label>("Online")->SetText(room ? Utility::SFormat("{0}/{1}", room->players(), room->max_players()) +
                                                     (room->players() < room->max_players() ? "" : " (MAX)")
                                               : "-/-");
    };
    constexpr float mostRows = 4.5f;
    const float shown = std::clamp(float(int(rooms.size()) + solo), 1.0f, mostRows);
    table->node->SetHeight((float(table->rowHeight) + table->gap.y) * shown - table->gap.y);
    table->Initialize(this, int(rooms.size()) + solo, fill, [=, this](int row) {
      if (row >= solo) return Join(At(rooms, row - solo).id());
      QuickMove::CreateRoom(*resMap, {.isCheckPower = true, .name = "SINGLE"});
    });
  }

  void Join(std::optional<int64_t> id) {
    QuickMove::JoinRoom(*resMap, {.id = id, .isForce = resMap->type == MapType::LOBBY, .isCheckPower = true});
  }
  void OnQuickMove() { Join({}); }

  Ref<Label> txtSubMap;
  Ref<Image> imgSubMap;
  Ref<UITableView> table;
  const ResourceMap* resMap = nullptr;
};
REGISTER(Popup_SelectChannel)
