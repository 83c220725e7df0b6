// The profile of a player: how that one looks, what is worn and carried, ranks, honour and a few words.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/RoomMode.h"
#include "data/AddStats.h"
#include "data/BadWordFilter.h"
#include "data/ItemDisplay.h"
#include "data/ResourceItem.h"
#include "data/ResourceUnit.h"
#include "engine/figures/Particles.h"
#include "engine/text/Markup.h"
#include "features/equipment/Equipment.h"
#include "features/social/players/MenuRules.h"
#include "items/cells/Cell_Card.h"
#include "items/cells/Cell_Equipment.h"
#include "items/cells/Cell_Pet.h"
#include "items/cells/Cell_Player.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/social.pb.h"
#include "rules/Ladder.h"
#include "rules/WeaponGrowth.h"
#include "shell/Ask.h"
#include "shell/player/CombatPets.h"
#include "shell/player/MyPlayer.h"
#include "ui/GlobalData.h"
#include "ui/GlobalSprites.h"
#include "ui/Nodes.h"
#include "ui/OpenScreen.h"
#include "ui/popups/Popup_Input.h"
#include "ui/texts/GameTexts.h"
#include "ui/texts/Title.h"
#include "units/body/UnitFigure.h"
#include "world/GameContainer.h"

using network::TItem;

// Null for an empty slot.
static ItemPtr ItemAt(const google::protobuf::RepeatedPtrField<TItem>& items, int index) {
  bool isThere = index < items.size() && GetData(items[index]);
  return isThere ? std::make_shared<const TItem>(items[index]) : nullptr;
}

static void ShowEquipment(Node& slot, const ItemPtr& item) {
  Cell_Equipment& cell = *slot.GetInChildren<Cell_Equipment>();
  cell.Refresh(item);
  cell.bt->SetOnClick(&cell, [item] {
    if (item) ShowEquipmentInfo(item, EquipmentMode::VIEW_ONLY_WITH_OPTIONS);
  });
}

static std::string RankText(int rank) { return rank < 1 ? "-" : L("Rank_F", rank); }

// --- What the player has attacked with in the last ranked duel

class RankHonorPetSet : public Component {
  FIELDS(Component, imgCellBackground, goContent, cellPet, txtName, txtLevel)
 public:
  void Refresh(const TItem& pet, bool hasOther) {
    const ResourceItem* kind = GetData(pet);
    imgCellBackground->SetPicture(GlobalSprites::Get().GetPetGradeSpriteCell(kind ? kind->grade : 1, hasOther));
    goContent->SetActive(pet.id() > 0 && kind);
    if (!goContent->IsActiveSelf()) return;
    cellPet->Refresh(pet);
    txtName->SetText(kind->name);
    txtLevel->SetText(hasOther ? "" : Utility::SFormat("Lv.{0}", pet.level()));
  }

 private:
  Ref<Image> imgCellBackground;
  Ref<Node> goContent;
  Ref<Cell_Pet> cellPet;
  Ref<Label> txtName, txtLevel;
};
REGISTER(RankHonorPetSet)

class Panel_RankHonorPreset : public Component {
  FIELDS(Component, goCharacter, goWeapon, goEquipment, rankHonorSupportPet, rankHonorCombatPet)
 public:
  void SetRankHonor(const network::TPlayerRankHonorPresetDetail& preset) {
    node->SetActive(true);
    for (int i = 0; Node * slot : Utility::GetRecycleChildren(goCharacter.Get(), teamSize)) {
      ItemPtr avatar = ItemAt(preset.avatar_items(), i++);
      slot->Find<Image>("Icon")->SetPicture(avatar ? GetData(*avatar)->sprite.Get() : nullptr);
    }
    for (int i = 0; Node * slot : Utility::GetRecycleChildren(goWeapon.Get(), teamSize * weaponsOfEach)) {
      auto [group, index] = std::div(i++, weaponsOfEach);
      ItemPtr weapon = group < preset.weapons_size() ? ItemAt(preset.weapons(group).weapon_items(), index) : nullptr;
      slot->GetInChildren<Cell_Card>()
          ->Refresh(weapon, {})
          .RefreshCountText(weapon ? std::to_string(GetItemCount(*weapon)) : "");
    }
    for (int i = 0; Node * slot : Utility::GetRecycleChildren(goEquipment.Get(), teamSize)) {
      const ItemPtr piece = ItemAt(preset.clothes_items(), i++);
      ShowEquipment(*slot, piece && piece->id() > 0 ? piece : nullptr);
    }
    const bool hasCombatPets = AreCombatPetsAvailable();
    rankHonorSupportPet->Refresh(preset.pet_item(), hasCombatPets || preset.combat_pet_item().id() > 0);
    rankHonorCombatPet->Refresh(preset.combat_pet_item(), preset.pet_item().id() > 0);
    rankHonorCombatPet->node->SetActive(hasCombatPets);
  }

 private:
  Ref<Node> goCharacter, goWeapon, goEquipment;  // the first ones, from which the others are copied
  Ref<RankHonorPetSet> rankHonorSupportPet, rankHonorCombatPet;
};
REGISTER(Panel_RankHonorPreset)

// --- The profile

class Popup_PlayerInfo : public UIPopup {
  FIELDS(UIPopup, imgCountry, imgAvatar, txtName, txtLevel, txtStatus, rectTitle, txtIntroduction, imgPencils,
         btAddFriend, btIntroduction, txtRankHonorRanking, txtRankPoint, imgRankIcon, txtPowerRank, txtPower,
         txtClanRank, txtClanName, imgClanIcon, txtHonor, btHonorUp, btHonorDown, txtAvatarName, petRenderer, fxSpawn,
         btCloset, figure, goEquipmentSlot, txtEquipmentType, panelEquipments, panelDecks, goDeckSlot, panelRankHonor,
         panelStats, statCell, btOpen, btClose, rectFooter)
  ACTIONS(OnDisplayEquipments, OnDisplayAccessories, OnPetChange, OnCloset, OnStatsOpen, OnGiveHonor, OnReport,
          OnAddFriend, OnChangeIntroduction, OnClanInfo, OnChangeEmblem)
 public:
  void Created() override {
    UIPopup::Created();
    SetContentActive(false);
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    Initialize(Utility::TryParse<int64_t>(At(tokens, 0)).value_or(-1));
  }

  void Started() override {
    UIPopup::Started();
    if (playerID == 0) Initialize(MyPlayer::Get()->ID());  // its bare link
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::FRIEND_LIST_CHANGED) ShowAddFriend();  // also after a refusal
  }

  // Once more, to show what has changed
  void Initialize(int64_t id) {
    playerID = id;
    rectFooter->SetActive(!IsMe());
    btCloset->node->SetActive(IsMe());
    ShowAddFriend();
    equipmentsDisplayType = EquipmentsDisplayType::NONE;
    panelEquipments->SetActive(false);

    Load(this, About<network::GetPlayerInfo>(id), [this](auto& result) { Show(result.player()); },
         {.failed = [this] { Hide(); }});
    if (!player) RequestPreset();
  }

 private:
  enum class EquipmentsDisplayType { NONE, EQUIPMENTS, ACCESSORIES };
  static constexpr int statsAtFirst = 6;

  bool IsMe() const { return playerID == MyPlayer::Get()->ID(); }
  void ShowAddFriend() {
    const Relation relation = Relation::With(playerID);
    btAddFriend->node->SetActive(!relation.isFriend && !relation.isFollowing);
  }

  void Show(const network::TPlayer& shown) {
    SetContentActive(true);
    const bool isFirst = !player;
    player = std::make_shared<const network::TPlayer>(shown);
    if (isFirst) {
      for (auto* called : {&shown.public_().combat_pets(), &shown.public_().support_pets()}) {
        std::ranges::copy_if(*called, std::back_inserter(pets), [](const TItem& pet) { return pet.id() >= 1; });
      }
      petSelected = size_t(Utility::RandomRange(0, int(pets.size())));
      ShowPet();
    }
    RequestStats();
    ShowInformation();
    ShowRanks();
    ShowWeapons();
  }

  void ShowInformation() {
    const network::TPlayerPublic& known = player->public_();
    imgCountry->SetPicture(GetFlag(known.country()));
    txtName->SetText(GetGradedName(known) + "<b></b>");  // a name is never the key of a text
    txtLevel->SetText(Utility::GetPlayerLevelText(known));
    txtStatus->SetText(Utility::GetPlayerOnlineText(known, "#96F90E"));
    rectTitle->DestroyChildren();
    Utility::SetTitleUI(known.title_data_id(), *rectTitle, {0, 0.5f});

    const ResourceUnit* unit = ResourceUnit::Get(known.avatar().data_id());
    imgAvatar->SetPicture(GetAvatarIcon(known));
    txtAvatarName->SetText(unit ? unit->name : "");
    figure->Show(*player);

    txtHonor->SetLiteralText((known.honor() >= 1 ? "+" : "") + std::to_string(known.honor()));
    for (auto& vote : {btHonorUp, btHonorDown}) vote->SetInteractable(!IsMe());

    txtIntroduction->SetLiteralText(player->details().introduction());
    btIntroduction->node->touchable = IsMe();
    for (auto& pencil : imgPencils) pencil->SetActive(IsMe());
  }

  void ShowRanks() {
    const network::TPlayerDetails& details = player->details();
    txtPower->SetText(Utility::ToUnitString(details.power()));
    txtPowerRank->SetText(RankText(details.power_rank()));

    bool isRanked = details.rank_point_rank() >= 1;
    const ItemRank* rank = isRanked ? GetRank(details.rank_point()) : nullptr;
    txtRankHonorRanking->SetText(RankText(details.rank_point_rank()));
    txtRankPoint->SetText(isRanked ? L("Popup_PlayerInfo_RankHonorPoint", details.rank_point()) : "");
    imgRankIcon->SetPicture(rank ? rank->sprite.Get() : nullptr);

    const network::TPlayerPublic& known = player->public_();
    const ResourceItem* emblem = known.clan_emblem_id() >= 1 ? ResourceItem::Get(known.clan_emblem_id()) : nullptr;
    txtClanRank->SetText(RankText(details.clan_rank()));
    txtClanName->SetLiteralText(known.clan_name());
    imgClanIcon->SetPicture(known.clan_name().empty() ? nullptr
                            : emblem                  ? emblem->sprite.Get()
                                                      : GlobalData::Get().spriteClanEmblemUnknown);
  }

  void ShowWeapons() {
    auto& weapons = player->details().weapons();
    panelDecks->SetActive(!weapons.empty());
    for (int i = 0; Node * slot : Utility::GetRecycleChildren(goDeckSlot.Get(), weaponSlotCount)) {
      slot->Get<Cell_Card>()->Refresh(ItemAt(weapons, i++), {});
    }
  }

  // --- Equipment and pets

  void Display(EquipmentsDisplayType type, const char* title) {
    equipmentsDisplayType = type == equipmentsDisplayType ? EquipmentsDisplayType::NONE : type;
    panelEquipments->SetActive(equipmentsDisplayType != EquipmentsDisplayType::NONE);
    txtEquipmentType->SetText(L(title));
    ShowEquipments();
  }

  void ShowEquipments() {
    using namespace EquipSlot;
    const std::vector<int> slots = equipmentsDisplayType == EquipmentsDisplayType::EQUIPMENTS
                                       ? std::vector{BODY, WRIST_GUARD, BOOTS, CIRCLET}
                                       : std::vector{CAPE, PENDANT, RING, GEAR, TALISMAN, BRACELET};
    const std::vector<const TItem*> worn = SortClothesEquipmentsForUI(player->clothes());
    for (size_t i = 0; Node * slot : Utility::GetRecycleChildren(goEquipmentSlot.Get(), int(slots.size()))) {
      const TItem* item = Utility::GetSafe(worn, slots[i++]);
      ShowEquipment(*slot, item && GetData(*item) ? std::make_shared<const TItem>(*item) : nullptr);
    }
  }

  const MovableUnit* UnitHere() const {
    return GameContainer::Get() ? GameContainer::Get()->GetUnitByPlayerID(playerID) : nullptr;
  }

  void ShowPet() { petRenderer->Initialize(Utility::TryGet(pets, int64_t(petSelected))); }

  void OnPetChange() {
    if (pets.size() < 2) return;
    fxSpawn->Restart();
    petSelected = (petSelected + 1) % pets.size();
    ShowPet();
  }

  // --- Stats, of those who are on this map

  void RequestStats() {
    panelStats->SetActive(false);
    const MovableUnit* unit = UnitHere();
    if (!unit) return;
    network::GetStats request;
    request.set_unit_id(unit->TUnit().id());
    auto worked = [this](const network::GetStats::Result& result) {
      ShowStats(Stats({result.stats().data(), size_t(result.stats_size())}));
    };
    Load(this, request, worked, {.withLoading = false, .server = EdgeClient::Get()});
  }

  void OnDisplayEquipments() { Display(EquipmentsDisplayType::EQUIPMENTS, "Popup_PlayerInfo_Equipment"); }
  void OnDisplayAccessories() { Display(EquipmentsDisplayType::ACCESSORIES, "Popup_PlayerInfo_Accessories"); }

  void ShowStats(const Stats& stats) {
    std::vector<const StatGroup*> groups;
    if (const ResourceItem* sheet = ResourceItem::Get(ItemIDs::STAT_INFO)) {
      for (const StatGroup& group : sheet->statGroup) {
        if (group.visible && group.isShowPlayerInfo) groups.push_back(&group);
      }
    }
    std::ranges::stable_sort(groups, {}, &StatGroup::order);
    moreStats.clear();
    for (size_t i = 0; Node * line : Utility::GetRecycleChildren(statCell.Get(), int(groups.size()))) {
      const StatGroup& group = *groups[i];
      line->Find<Label>("Stat")->SetText(GetName(group));
      line->Find<Label>("Value")->SetLiteralText(group.GetValueString(GetTotalValue(group, stats), 2) +
                                                 (group.isPercent ? "%" : ""));
      if (i++ >= statsAtFirst) moreStats.push_back(line);
    }
    OnStatsOpen(false);
    PlayClick();  // as when the player folds them
    panelStats->SetActive(true);
  }

  void OnStatsOpen(bool open) {
    for (auto& line : moreStats) line->SetActive(open);
    btOpen->node->SetActive(!open);
    btClose->node->SetActive(open);
  }

  void RequestPreset() {
    auto request = About<network::GetMatches>(playerID);
    request.set_mode(RoomMode::RANK_HONOR);
    request.set_latest_away_match(true);
    auto reply = [this](const network::GetMatches::Result& result) {
      if (!result.matches().empty()) panelRankHonor->SetRankHonor(result.matches(0).away_preset_detail());
    };
    // The profile's own request tells of a player who is gone.
    Load(this, request, reply, {.withLoading = false, .notice = GameManager::Notice::None});
  }

  // --- What can be done

  void OnGiveHonor(bool increase) {
    auto request = About<network::GiveHonor>(playerID);
    request.set_increase(increase);
    auto vote = [this, request] { Ask(this, request, [this](auto&) { Initialize(playerID); }); };
    if (increase) return vote();
    Confirm(this, L("Popup_PlayerInfo_DownHonor", EscapeTags(player->public_().name())), vote);
  }

  void OnReport() { ShowReport(playerID); }

  void OnAddFriend() {
    btAddFriend->node->SetActive(false);
    FriendManager::Get().AddFriend(playerID);
  }

  void OnChangeIntroduction() {
    constexpr int mostLetters = 40;
    if (!IsMe()) return;
    auto written = [this](const std::string& text) {
      if (BadWordFilter::ContainsBadWord(text)) return AlertStatus(StatusCode::NAME_CONTAINS_BAD_CHARACTER);
      network::ChangeIntroduction request;
      request.set_text(text);
      auto reply = [this](const network::Packet&) { Initialize(playerID); };  // it says nothing else
      auto lost = [](int status) { clientHooks.showFailure(status); };
      SendPacket(request, reply, {.failed = lost, .checkPopupDestroyed = true});
    };
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L("Popup_PlayerInfo_ChangeIntroduction"),
                                                            player->details().introduction(), written,
                                                            {.maxLength = mostLetters});
  }

  void OnClanInfo() {
    if (player->public_().clan_name().empty()) return;
    while (Ref<UIPopup> open = GameManager::Get().GetPopup("Popup_ClanInfo")) open->Hide();
    OpenScreen(Utility::SFormat("Popup_ClanInfo:{0}", player->public_().clan_id()));
  }

  void OnChangeEmblem() {
    if (IsMe()) OpenScreen(Utility::SFormat("Popup_SetEmblem:EMBLEM:{0}", MyPlayer::Get()->Public().emblem_data_id()));
  }

  void OnCloset() {
    if (!IsMe()) return;
    if (Ref<UIPopup> closet = OpenScreen("Popup_Closet")) closet->onHide.Add(this, [this] { Initialize(playerID); });
  }

  Ref<Image> imgCountry, imgAvatar, imgRankIcon, imgClanIcon;
  Ref<Label> txtName, txtLevel, txtStatus, txtIntroduction, txtRankHonorRanking, txtRankPoint, txtPowerRank, txtPower,
      txtClanRank, txtClanName, txtHonor, txtAvatarName, txtEquipmentType;
  Ref<AnimatedButton> btAddFriend, btIntroduction, btHonorUp, btHonorDown, btCloset, btOpen, btClose;
  Ref<Node> rectTitle, rectFooter, panelEquipments, panelDecks, panelStats;
  Ref<Node> goEquipmentSlot, goDeckSlot, statCell;  // the first ones, from which the others are copied
  std::vector<Ref<Node>> imgPencils;
  Ref<UnitFigure> figure;
  Ref<UIPetRenderer> petRenderer;
  Ref<Particles> fxSpawn;
  Ref<Panel_RankHonorPreset> panelRankHonor;

  int64_t playerID = 0;
  PlayerPtr player;  // null until it has come
  std::vector<TItem> pets;
  size_t petSelected = 0;
  EquipmentsDisplayType equipmentsDisplayType = EquipmentsDisplayType::NONE;
  std::vector<Ref<Node>> moreStats;  // the lines that are folded away
};
REGISTER(Popup_PlayerInfo)

void ShowPlayerInfo(int64_t playerID) { GameManager::Get().ShowPopup<Popup_PlayerInfo>()->Initialize(playerID); }
