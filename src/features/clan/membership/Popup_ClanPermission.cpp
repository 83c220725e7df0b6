// What a role may do. The master decides it for the deputy.
#include "core/Collections.h"
#include "core/Parse.h"
#include "engine/controls/CustomToggle.h"
#include "net/messages/clans.pb.h"
#include "rules/Clans.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

static void Lock(CustomToggle& permission, bool on) {
  permission.SetInteractable(!on);
  permission.node->Parent()->Find("Circle")->SetActive(on);
}

class Popup_ClanPermission : public UIPopup {
  FIELDS(UIPopup, txtTitle, switchAdminPrivileges, switches, objNoPermission)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    role = Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(ClanRole::NORMAL);
  }

  void Started() override {
    UIPopup::Started();
    const RecordPtr<network::TClan> clan = MyPlayer::Get()->TClan();
    const bool isOfMaster = role == ClanRole::MASTER;
    if (!clan || (!isOfMaster && role != ClanRole::SUB_MASTER)) return Hide();
    oldPermission = clan->sub_master_permission();
    isAdmin = !isOfMaster && clan->master_player_id() == MyPlayer::Get()->ID();
    const std::string name = isOfMaster ? L("ClanRole_Master") : L("ClanRole_SubMaster");
    txtTitle->SetText(isAdmin ? L("Popup_ClanPermissionEdit", name) : L("Popup_ClanPermission", name));
    switchAdminPrivileges->node->Parent()->SetActive(isOfMaster);
    Lock(*switchAdminPrivileges, true);
    bool showsAny = false;
    for (size_t i = 0; i < switches.size(); i++) {
      const bool isAllowed = IsAllowed(*clan, role, 1 << i);
      Node& row = *switches[i]->node->Parent();
      switches[i]->SetIsOnWithoutNotify(isAllowed);
      Lock(*switches[i], !isAdmin);
      row.SetActive(isAdmin || isAllowed);
      showsAny |= row.IsActiveSelf();
    }
    objNoPermission->SetActive(!showsAny);
  }

  void OnOK() override {
    int permission = oldPermission;
    for (size_t i = 0; i < switches.size() && isAdmin; i++) {
      permission = switches[i]->IsOn() ? permission | 1 << i : permission & ~(1 << i);
    }
    if (permission == oldPermission) return UIPopup::OnOK();
    network::EditClanRolePermission request;
    request.set_role(ClanRole::SUB_MASTER);
    request.set_permission(permission);
    Ask(this, request, [this, permission](auto&) {
      if (const auto& clan = MyPlayer::Get()->TClan()) {
        auto changed = std::make_shared<network::TClan>(*clan);
        changed->set_sub_master_permission(permission);
        MyPlayer::Get()->SetTClan(changed);
      }
      UIPopup::OnOK();
    });
  }

 private:
  Ref<Label> txtTitle;
  Ref<Node> objNoPermission;
  Ref<CustomToggle> switchAdminPrivileges;
  std::vector<Ref<CustomToggle>> switches;  // of the bits of ClanSubMasterPermissionFlag, the lowest first

  int role = ClanRole::NORMAL, oldPermission = 0;
  bool isAdmin = false;
};
REGISTER(Popup_ClanPermission)
