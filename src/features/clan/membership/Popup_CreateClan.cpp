// Founds a clan or, for a member, changes it.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "data/BadWordFilter.h"
#include "data/GameData.h"
#include "engine/controls/TextInput.h"
#include "features/clan/Clan.h"
#include "features/clan/ClanCells.h"
#include "features/closet/Closet.h"
#include "net/StatusCode.h"
#include "net/messages/clans.pb.h"
#include "rules/ItemParams.h"
#include "shell/Ask.h"
#include "ui/popups/Popup_Input.h"

// On a CustomDropdown: the least that a clan asks for. Its last option stands for a number that is typed.
class MinimumSelector : public Component {
  FIELDS(Component, title, inUnits)
 public:
  // Without a value it begins with the first choice.
  void Initialize(std::vector<int64_t> choices, std::optional<int64_t> value, bool isUsable) {
    options = std::move(choices);
    std::vector<CustomDropdown::Option> entries;
    for (int64_t option : options) entries.push_back({TextOf(option, 2)});
    entries.push_back({L("Popup_CreateClan_Input")});
    List().SetOptions(std::move(entries));
    List().SetInteractable(isUsable);
    const int index = value ? int(std::ranges::find(options, *value) - options.begin()) : 0;
    List().SetSilently(index);
    if (value && index == std::ssize(options)) typed = *value, ShowTyped();
    List().onValueChanged.Set(this, [this](int chosen) {
      if (chosen == std::ssize(options)) AskForNumber();
    });
  }

  int64_t Value() const { return Utility::GetSafe(options, List().Value(), typed); }

 private:
  CustomDropdown& List() const { return *node->Get<CustomDropdown>(); }
  std::string TextOf(int64_t value, int limit) const {
    return inUnits ? Utility::ToUnitString(value, limit) : std::to_string(value);
  }
  void ShowTyped() { List().caption->SetText(TextOf(typed, 3)); }

  void AskForNumber() {
    auto submitted = [this](const std::string& text) {
      if (!Alive()) return;
      const auto number = Utility::TryParse<int64_t>(text);
      if (number && (inUnits || *number == Saturate<int>(double(*number)))) {
        typed = std::min(*number, options.empty() ? 0 : std::ranges::max(options));
        return ShowTyped();
      }
      GameManager::Get().ShowAlert(L("Popup_CreateClan_InputError"));
      if (typed < 0) List().SetSilently(0);
    };
    auto cancelled = [this] {
      if (Alive()) List().SetSilently(0);
    };
    if (typed >= 0) ShowTyped();
    GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L(title), "", submitted,
                                                            {.maxLength = 32, .onCancel = cancelled});
  }

  std::string title;
  bool inUnits = false;  // and of 64 bits

  std::vector<int64_t> options;
  int64_t typed = -1;  // nothing yet
};
REGISTER(MinimumSelector)

class Popup_CreateClan : public UIPopup {
  FIELDS(UIPopup, txtTitle, imgLogo, btLogo, inputName, inputDesc, selectorLanguage, selectorMinLevel, selectorMinPower,
         selectorJoinType, btCreate, btChange)
  ACTIONS(OnSelectLogo)
 public:
  void Started() override {
    const RecordPtr<network::TClan> mine = MyPlayer::Get()->TClan();
    const network::TClan& clan = mine ? *mine : network::TClan::default_instance();
    const bool decides = !mine || MyPlayer::Get()->IsClanMaster();
    txtTitle->SetText(mine ? L("Popup_CreateClan_EditMode") : L("Popup_CreateClan"));
    if (mine) emblemID = clan.emblem_id();
    inputName->SetSilently(clan.name());
    inputName->SetReadOnly(bool(mine));
    inputDesc->SetSilently(clan.desc());

    languages = FillLanguages(*selectorLanguage);
    auto language = std::ranges::find(languages, clan.language());
    selectorLanguage->SetSilently(language == languages.end() ? 0 : int(language - languages.begin()) + 1);
    selectorJoinType->SetSilently(clan.join_type());
    const std::vector<int>& levels = GameData::Get().GetIntArray("ClanMinLevelOptions");
    auto valueOf = [&](int64_t value) { return mine ? std::optional(value) : std::nullopt; };
    selectorMinLevel->Initialize({levels.begin(), levels.end()}, valueOf(clan.min_level()), decides);
    selectorMinPower->Initialize(GameData::Get().GetLongArray("ClanMinPowerOptions"), valueOf(clan.min_power()),
                                 decides);
    btLogo->SetInteractable(decides);
    selectorLanguage->SetInteractable(decides);
    selectorJoinType->SetInteractable(decides);

    btChange->node->SetActive(bool(mine));
    btCreate->node->SetActive(!mine);
    UIPopup::Started();
  }

  void Refresh() override {
    const ResourceItem* emblem = ResourceItem::Get(emblemID);
    imgLogo->SetPicture(emblem ? emblem->sprite.Get() : nullptr);
    const ResourceItem* terms = ResourceItem::Get(ItemIDs::CLAN_CONST);
    btCreate->node->Find<Label>("Amount")->SetText(Utility::ToMoneyNum(terms ? FoundingPrice(*terms) : 0));
  }

  void OnOK() override {
    const std::string name(Utility::Trim(inputName->Value())), desc(Utility::Trim(inputDesc->Value()));
    if (name.empty()) return void(GameManager::Get().ShowAlert(L("Popup_CreateClan_InputError")));
    if (BadWordFilter::ContainsBadWord(name + "\n" + desc)) return AlertStatus(StatusCode::NAME_CONTAINS_BAD_CHARACTER);
    btChange->node->IsActiveSelf() ? Change() : Create(name, desc);  // as it was opened, whatever clan has come or gone
  }

 private:
  void OnSelectLogo() {
    ShowEmblemChooser(ItemType::CLAN_EMBLEM, emblemID, {this, [this](int chosen) {
                                                          emblemID = chosen;
                                                          Redraw();
                                                        }});
  }

  std::string Language() const { return Utility::GetSafe(languages, selectorLanguage->Value() - 1, noLanguage); }

  void Create(const std::string& name, const std::string& desc) {
    network::CreateClan request;
    request.set_name(name);
    request.set_desc(desc);
    request.set_join_type(selectorJoinType->Value());
    request.set_clan_logo_id(emblemID);
    request.set_min_level(std::max(int(selectorMinLevel->Value()), 1));
    request.set_min_power(std::max<int64_t>(selectorMinPower->Value(), 0));
    request.set_language(Language());
    auto founded = [this](auto&) {
      Hide();
      gameEvents.DispatchEvent(GameEventType::UPDATE_MY_CLAN);
    };
    Ask(this, request, founded);
  }

  void Change() {
    if (MyPlayer::Get()->IsClanMaster()) {
      Clan::EditClan({inputDesc->Value(), emblemID, int(selectorMinLevel->Value()), selectorMinPower->Value(),
                      Language(), selectorJoinType->Value()});
    } else if (Clan::May(ClanSubMasterPermissionFlag::CHANGE_CLAN_DESC)) {
      Clan::ChangeDesc(inputDesc->Value());
    }
    Hide();
  }

  static inline const std::string noLanguage = "ChannelLanguage_None";

  Ref<Label> txtTitle;
  Ref<Image> imgLogo;
  Ref<AnimatedButton> btLogo, btCreate, btChange;
  Ref<TextInput> inputName, inputDesc;
  Ref<CustomDropdown> selectorLanguage, selectorJoinType;
  Ref<MinimumSelector> selectorMinLevel, selectorMinPower;

  int emblemID = ItemIDs::CLAN_EMBLEM_1;
  std::vector<std::string> languages;
};
REGISTER(Popup_CreateClan)
