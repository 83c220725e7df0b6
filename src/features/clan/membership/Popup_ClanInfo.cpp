// One clan, the own or another, fresh from the server, and what the player may do about it.
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/clan/ClanRules.h"
#include "net/messages/clans.pb.h"
#include "shell/Ask.h"
#include "shell/player/Stats.h"
#include "ui/lists/UITableView.h"

static bool IsMine(const network::TClan& clan) {
  return MyPlayer::Get()->TClan() && MyPlayer::Get()->TClan()->id() == clan.id();
}

static std::string GetJoinConditions(const network::TClan& clan) {
  std::string text =
      L("Popup_ClanInfo_JoinType", L(Utility::SFormat("Popup_ClanManage_JoinType_{0}", clan.join_type())));
  if (clan.min_level() > 1) text += "\n" + L("Popup_ClanInfo_MinLevel", clan.min_level());
  if (clan.min_power() > 0) text += "\n" + L("Popup_ClanInfo_MinPower", Utility::ToUnitString(clan.min_power()));
  return text;
}

class Popup_ClanMembers : public UIPopup {
  FIELDS(UIPopup, table)
 public:
  void Initialize(RecordPtr<network::TClan> clan) {
    Members members;
    for (const network::TPlayer& member : clan->players()) members.push_back(&member);
    std::ranges::stable_sort(members, std::greater(), [](auto* member) { return member->details().power(); });
    table->Initialize(this, int(members.size()), [clan, members](int row, Cell_Clan_Member& cell) {
      const network::TPlayer* member = At(members, row);
      cell.Initialize(member, IsMine(*clan), {.isDarkCell = member->clan().role() == ClanRole::MASTER});
    });
  }

 private:
  Ref<UITableView> table;
};
REGISTER(Popup_ClanMembers)

class Popup_ClanInfo : public UIPopup {
  FIELDS(UIPopup, cellClan, txtDesc, txtJoinCondition, cellClanMember, btMembers, btJoin, btLeave, btDestroy, btEdit)
  ACTIONS(OnMembers, OnJoin, OnLeave, OnClanDestroy)
  REDRAWS_ON(MY_CLAN_UPDATED)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    clanID = Utility::TryParse<int64_t>(Utility::GetSafe(tokens, 0)).value_or(0);
  }

  void Started() override {
    UIPopup::Started();
    if (clanID < 1) return Hide();
    SetContentActive(false);
    RequestClan();
  }

  void Refresh() override {
    if (!clan) return;
    cellClan->Initialize(*clan, 1);
    txtDesc->SetLiteralText(clan->desc());
    txtJoinCondition->SetText(GetJoinConditions(*clan));
    auto master = std::ranges::find(clan->players(), clan->master_player_id(), &network::TPlayer::id);
    cellClanMember->Initialize(master == clan->players().end() ? nullptr : &*master, IsMine(*clan));
    InitButtons();
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_CLAN_UPDATED && clan && IsMine(*clan)) RequestClan();
  }

 private:
  void RequestClan() {
    network::GetClan request;
    request.set_clan_id(clanID);
    auto worked = [this](const network::GetClan::Result& result) {
      if (!result.has_clan()) return Hide();
      clan = std::make_shared<const network::TClan>(result.clan());
      SetContentActive(true);
    };
    auto lost = [this] {
      if (!clan) Hide();
    };
    Load(this, request, worked, {.failed = [this] { Hide(); }, .lost = lost});
  }

  void InitButtons() {
    const MyPlayer& me = *MyPlayer::Get();
    const bool isMine = IsMine(*clan);
    const bool mayEdit = isMine && IsAllowed(*clan, me.ClanRole(), ClanSubMasterPermissionFlag::CHANGE_CLAN_DESC);
    btMembers->node->SetActive(!mayEdit);
    btEdit->node->SetActive(mayEdit);
    btLeave->node->SetActive(isMine && !me.IsClanMaster());
    btDestroy->node->SetActive(isMine && me.IsClanMaster());
    btJoin->node->SetActive(!isMine);
    btJoin->GetInteractor()
        .Update(CheckClanJoinable(*clan, me, Stats::Power()))
        .Update(Verdict{me.TClan() ? StatusCode::ALREADY_JOINED_CLAN : StatusCode::SUCCESS})
        .Apply();
  }

  void OnMembers() { GameManager::Get().ShowPopup<Popup_ClanMembers>()->Initialize(clan); }

  void OnJoin() {
    if (!Clan::CheckNotRestricted()) return;
    network::JoinClan request;
    request.set_id(clan->id());
    const bool onlyAsks = clan->join_type() > ClanJoinType::IMMEDIATE;
    ConfirmChange(L("AlertJoinClan"), request, onlyAsks);
  }

  void OnLeave() { ConfirmChange(L("AlertLeaveClan"), network::LeaveClan()); }
  void OnClanDestroy() { ConfirmChange(L("Popup_ClanManage_DestroyClan_Desc"), network::DestroyClan()); }

  // With `onlyAsks` the membership stays as it is for now.
  void ConfirmChange(const std::string& question, const auto& request, bool onlyAsks = false) {
    auto changed = [this, onlyAsks](auto&) {
      const bool isIn = MyPlayer::Get()->Public().clan_id() == clanID;  // it may let everybody in by now
      if (onlyAsks && !isIn) return void(GameManager::Get().ShowAlert(L("Popup_Clan_JoinRequest_Desc")));
      gameEvents.DispatchEvent(GameEventType::UPDATE_MY_CLAN);
      Hide();
    };
    Confirm(this, question, [=, this] { Ask(this, request, changed); });
  }

  Ref<Cell_Clan> cellClan;
  Ref<Label> txtDesc, txtJoinCondition;
  Ref<Cell_Clan_Member> cellClanMember;
  Ref<AnimatedButton> btMembers, btJoin, btLeave, btDestroy, btEdit;

  int64_t clanID = 0;
  RecordPtr<network::TClan> clan;
};
REGISTER(Popup_ClanInfo)
