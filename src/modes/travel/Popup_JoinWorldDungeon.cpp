// Opens a world for the rest of the week, and enters a map of it: "Popup_JoinWorldDungeon:MAP", or ":MAP:FLAG" to come
// in at the player's flag.
#include "core/NumberTexts.h"
#include "core/TimeTexts.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "modes/LinkedMap.h"
#include "modes/travel/TravelRules.h"
#include "net/messages/items/using.pb.h"
#include "rules/Entry.h"
#include "rules/Maps.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/MapLocks.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

// Draws the price of a world and, on joining, pays it and travels. The token sets resMap, Refresh
// draws from it, and the price and the count held come from the first map of its world, whichever
// map is to be entered. OnJoin goes straight to Enter when the world is open, else Enter waits for
// the reply to the payment. Enter then logs in to the edge server before it joins the room.
class Popup_JoinWorldDungeon : public UIPopup {
  FIELDS(UIPopup, imgScene, lines, txtMapName, txtLeftTime, btJoin, imgRequireTicketIcons, txtRequireTicketCount,
         txtTicketCount)
  ACTIONS(OnJoin)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    resMap = GetLinkedMap(tokens);
    // The second token is optional: with "MAP" alone this stays false and the player arrives by
    // the plain way.
    isGoFlag = Utility::GetSafe(tokens, 1) == "FLAG";
  }

  void Refresh() override {
    // Must come first, as Origin() and the counts below dereference resMap.
    if (!resMap) return Hide();
    imgScene->SetPicture(resMap->spriteBar.Get());
    txtMapName->SetText(resMap->name);
    lines->Initialize(Localizer::Get().GetList("Popup_JoinWorldDungeon_Desc"),
                      [](const std::string& line, Label& label) { label.SetText(line); });
    RefreshTicketCount();
    // Both the first map of the world and the map itself have to admit the player. In an open
    // world the ticket test is 0 needed, so it passes for any count; the last condition blocks the
    // button while a request is under way.
    btJoin->GetInteractor()
        .Update(MayEnter(*MyPlayer::Get(), Origin()))
        .Update(MayEnter(*MyPlayer::Get(), *resMap))
        .Update(HeldTickets() >= RequestCount(), "Popup_JoinWorldDungeon_NoTicket_Toast")
        .Update(!IsAsking(this))
        .Apply();
  }

  void RefreshTicketCount() {
    const ResourceItem* ticket = ResourceItem::Get(Origin().ticket);
    const int held = HeldTickets(), needed = RequestCount();
    txtLeftTime->SetText(Utility::BeautyTimeDDHHMM(GetEntryLeftTime(worldClock.ServerDateTime()) / 60));
    for (Ref<Image>& icon : imgRequireTicketIcons) icon->SetPicture(ticket ? ticket->sprite.Get() : nullptr);
    txtRequireTicketCount->SetText(Utility::ToMoneyNum(needed));
    txtTicketCount->SetText(Utility::ToMoneyNum(held) + "/" + Utility::ToMoneyNum(needed));
  }

 private:
  const ResourceMap& Origin() const { return GetFirstMapOfWorld(*resMap); }
  int HeldTickets() const { return MyPlayer::Get()->GetOrCreateItem(Origin().ticket)->count(); }
  // The price is worked out anew from the server's time at each call, so OnJoin does not rely on
  // the number that was drawn.
  int RequestCount() const {
    return IsWorldClosed(*resMap) ? GetRequireTicketCount(Origin(), worldClock.ServerDateTime()) : 0;
  }

  // A world that is open already costs nothing: the way there may have failed before.
  void OnJoin() {
    if (!IsWorldClosed(*resMap)) return Enter();
    const ItemPtr& tickets = MyPlayer::Get()->GetItemByDataID(resMap->ticket);
    if (!tickets || tickets->count() < RequestCount()) {
      GameManager::Get().ShowAlert(L("Popup_JoinWorldDungeon_NoTicket_Alert"));
      return Redraw();
    }
    network::UseCashItem request;
    request.set_item_id(tickets->id());
    request.set_cnt(RequestCount());
    request.set_param1(Origin().id);
    Ask(this, request, [this](auto&) { Enter(); }, {.withLoading = false});
  }

  // The edge server learns of the opening from a new login.
  void Enter() {
    auto loggedIn = [this](bool hasWorked) {
      // The popup may have been closed while the login ran, and resMap is read through it.
      if (!hasWorked || !Alive()) return;
      if (!isGoFlag) return QuickMove::JoinRoom(*resMap);
      QuickMove::JoinRoom(*resMap, {.spawner = "[FLAG]", .isForce = resMap->type == MapType::LOBBY});
    };
    Connections::Get().LoginEdgeServer({this, loggedIn}, {.showLoading = true});
  }

  Ref<Image> imgScene;
  Ref<GameObjectGenerator> lines;
  Ref<Label> txtMapName, txtLeftTime, txtRequireTicketCount, txtTicketCount;
  Ref<AnimatedButton> btJoin;
  std::vector<Ref<Image>> imgRequireTicketIcons;

  const ResourceMap* resMap = nullptr;
  bool isGoFlag = false;
};
REGISTER(Popup_JoinWorldDungeon)
