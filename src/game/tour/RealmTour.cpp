/*
 * Plays the orb, seal and relic screens as a player would, by tapping named parts, and checks the
 * outcome against what the account owns. Three helpers send requests or fill cells directly, so
 * that a road or a sample can begin from a ready state. GetRingWithOrb feeds both samples and the
 * orb road, which put the id it returns into the link that they open. Within a road each tap acts
 * on the screen that the steps before it left open, so single steps cannot be moved.
 */
#include "engine/program/Program.h"
#include "game/tour/RealmSteps.h"
#include "game/tour/Tour.h"
#include "net/messages/items/using.pb.h"
#include "net/records/Parameters.h"
#include "server/model/Items.h"

using namespace RealmItems;

int64_t IdOfOwned(int dataID) { return RecordOf(MyAccount(), dataID).id(); }

// Gives the ring but not the orb, so it counts on the account holding a dimEmber beforehand. The
// id returned is the one sent as the target, that of the account's own ring.
int64_t GetRingWithOrb() {
  Give(ring, 1);
  network::UseCashItem request;
  request.set_item_id(IdOfOwned(dimEmber));
  request.set_target_item_id(IdOfOwned(ring));
  Ask(request);
  return request.target_item_id();
}

// The seal goes as the item and the node as its target, the same request that puts an orb into a
// ring. Nothing is checked here, so the caller has to look at the status.
int SetSeal(int sealID, int nodeID) {
  network::UseCashItem request;
  request.set_item_id(IdOfOwned(sealID));
  request.set_target_item_id(IdOfOwned(nodeID));
  return Ask(request).status();
}

void FillOrbCells() {
  // The index only counts the taps. The target stays Orb#1, so each tap takes whichever orb stands
  // first at that moment.
  for (int cell = 0; cell < 3; cell++) TapOn("TableMaterials/Orb#1");
}

SAMPLE(Popup_ManageOrb) { OpenLink("Popup_ManageOrb:" + std::to_string(GetRingWithOrb())); }
SAMPLE(Popup_RegisterOrb) { OpenLink("Popup_RegisterOrb:" + std::to_string(GetRingWithOrb()) + ":1"); }

ROAD(Orbs) {
  Give(chisel, 2);
  OpenLink("Popup_EquipmentInfo:" + std::to_string(GetRingWithOrb()));
  TapOn("Popup_EquipmentInfo/RegisterOrb");
  TapOn("Orbs/Orb#2");
  TakePicture("socket");
  TapOn("Popup_RegisterOrb/Register");
  TapOn("Popup_EquipmentInfo/OrbManagement");
  TakePicture("sockets");
  TapOn("Option#1/Btn_Extract");
  TakePicture("extract");
  TapOn("Popup_Alert/YesBuy");
  // The orb returns under another data id, cutDimEmber, so the check at the end of this road that
  // no dimEmber is left does not count it.
  Expect(Owned(cutDimEmber) == 1, "the orb to be back");
  TapOn("Option#2/Btn_Remove");
  TapOn("Popup_Alert/Yes");
  SeesNoMore("Btn_Remove");
  CloseScreens();
  // The link needs the id of the orb's own record, which the account has only after the
  // extraction.
  OpenLink("Popup_RegisterOrb:" + std::to_string(IdOfOwned(cutDimEmber)) + ":VIEW_ONLY");
  TakePicture("extracted-orb");
  CloseScreens();

  TapOn("Hud/~Bag");
  TapOn("GearTab");
  TapOn("OrbsTab");
  TapOn("Equipments/Merge");
  FillOrbCells();
  TapOn("RightArrow");
  TapOn("AutoSelect");
  TakePicture("orb-merge");
  TapOn("Popup_MergeOrb/Merge");
  TapOn("Popup_Alert/Yes");
  TakePicture("orb-merging", 0.9);
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(dimEmber) == 0, "the orbs to be used up");
}

ROAD(RealmTree) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Realm tree");
  TakePicture("tree");
  Expect(TheProgram().sounds.Music() == "BGM_RealmNode", "the music of the tree");
  // Middle comes last and is the only one pictured, so its pictures are taken after the two others
  // have been gone through.
  for (std::string name : {"Middle2", "Middle3", "Middle"}) {
    TapOn(name + "/Knot");
    TapOn("SealTable/Fitting#1");
    if (name == "Middle") TakePicture("node");
    TapOn("Btn_Node");
    if (name == "Middle") TakePicture("register");
    TapOn("Popup_Alert_Realm/YesBuy");
    if (name == "Middle") TakePicture("lit", 0.3);
    TapOn("Btn_Close");
  }
  // Reads the account's record and not the screen; zero would mean that no seal is registered.
  Expect(RegisteredSeal(RecordOf(MyAccount(), shellBough)) != 0, "a seal on the bough");
  TapOn("Effects");
  TakePicture("effects");
  TapOn("Popup_Alert_Realm/Close");
  TapOn("Popup_RealmNode/Guide");
  TakePicture("tree-guide");
  TapOn("Popup_Alert_Realm/Close");

  TapOn("MergeSeals");
  TapOn("SelectAll");
  TakePicture("seal-merge");
  TapOn("Popup_MergeSeal/Result");
  TakePicture("seal-chances");
  // Leaves the chances, so that the next tap reaches the merge screen beneath.
  PressBack();
  TapOn("Popup_MergeSeal/Merge");
  TapOn("Popup_Alert/YesBuy");
  TapOn("Popup_GotItems_Simple/OK");
  Expect(Owned(clayBlade) <= 3, "the seals to be used up");
}

ROAD(Relics) {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/Relics");
  TakePicture("relics");
  HoldOn("RelicCell~Bell/Upgrade", 1.5);
  TakePicture("relic-level", 0.1);
  // Counts on 600 dust at the start: 594 passes and 595 does not. More than 5 gone shows that the
  // one long hold tried repeatedly.
  Expect(Owned(dust) < 600 - 5, "several tries");
  TapOn("RelicCell~Vase/Awaken");
  TakePicture("relic-awakening", 1);
  Sees("RelicCell~Waking Vase");
  TapOn("SummonButton~Draw 10");
  Sees("Popup_GachaResult/Exit");
  TakePicture("relic-summon");
  TapOn("Popup_GachaResult/Exit");
  TapOn("Popup_Relic/Premium");
  TakePicture("relic-blessing");
  TapOn("Popup_DailyRewardsPackage_Promotion/Buy");
  TapOn("Desktop_Store/Yes");
  // The blessing may arrive some time after the store is answered, so this waits where an Expect
  // would look only once.
  WaitFor("the blessing", [] { return Owned(blessing) > 0; });
  CloseScreens();
  OpenLink("Popup_Relic");
  Sees("RelicCell~Chalice/~(+");
  Expect(IsSwitchedOff("Popup_Relic/Premium"), "no second blessing");
}
