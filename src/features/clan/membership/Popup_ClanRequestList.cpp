// The clans that the player has asked to join, and that have not answered yet.
#include "core/TimeTexts.h"
#include "features/clan/ClanCells.h"
#include "net/messages/clans.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"

class Popup_ClanRequestList : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Started() override {
    UIPopup::Started();
    SetContentActive(false);
    Load(this, network::GetClanJoinRequests(), [this](auto& result) { SetTable(result); },
         {.failed = [this] { Hide(); }});
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_UPDATED && MyPlayer::Get()->Public().clan_id() != 0) OnCancel();
  }

 private:
  void SetTable(const auto& result) {
    if (result.created_at_size() < result.clans_size()) return Hide();
    SetContentActive(true);
    table->Initialize(this, result.clans(), [this, result](int row, Node& cell) {
      const int waited = Saturate<int>(worldClock.ServerTime() - result.created_at(row));
      cell.GetInChildren<Cell_Clan>()->Initialize(result.clans(row), 2);
      cell.Find<Label>("Time")->SetText(L("Popup_ClanRequestList_RequestAt", Utility::BeautyTimeHHMMSS(waited, 1)));
      cell.Find<AnimatedButton>("RequestCancel")->SetOnClick(this, [this, id = result.clans(row).id()] {
        Withdraw(id);
      });
    });
  }

  void Withdraw(int64_t clanID) {
    network::DeleteClanJoinRequests request;
    request.set_clan_id(clanID);
    auto withdrawn = [this](auto& result) { SetTable(result); };
    Ask(this, request, withdrawn);
  }

  Ref<UITableView> table;
};
REGISTER(Popup_ClanRequestList)
