#pragma once
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "net/messages/Names.h"
#include "ui/UIPopup.h"

struct ResourceItem;

ENUM(AlertType, OK, YES_NO, YES_BUY_NO, YES_SHOP_NO)

struct AlertOptions {
  int64_t price = -1;  // of a YES_BUY_NO, in coins
  int cashPrice = -1;  // in rubies, in place of that
  float timer = -1;    // after so many seconds, which the title counts down, the answer is NO
};

// The game's one dialog for messages, questions and purchases. All texts are finished ones.
//
//   game.ShowAlert(L("Popup_Clan_Joined"));
//   game.ShowAlert(this, AlertType::YES_NO, L("Popup_Clan_Leave"), [this](int answer) { if (answer == OK) Leave(); })
//       ->SetTitle(clan.name);
//   game.ShowAlert(this, AlertType::YES_BUY_NO, item.name, buy)->SetBuyInfo(item);
class Popup_Alert : public UIPopup {
  FIELDS(UIPopup, txtTitle, panelDesc, goDesc, goButtons, btOK, btYes, btYesBuy, btYesShop, btNo, txtBuy, btCurrency,
         imgPriceType, txtPrice, panelItems, goItem)
  ACTIONS(OnNo)
 public:
  using Type = AlertType;
  using Section = std::pair<std::string, std::string>;  // title, text

  static Ref<Popup_Alert> Show(Object* owner, Type type = Type::OK, std::string_view text = {}, Callback callback = {});
  // Opens the alert that looks as the file of this marker says: Popup_Alert::Show<Popup_Alert_Realm>()->SetTitle(...)
  template <class Marker>
  static Ref<Popup_Alert> Show(Type type = Type::OK) {
    return Open(Marker::file, nullptr, type, {}, {});
  }

  // `callback` hears OK or NO, once, even if its owner was destroyed meanwhile.
  void Initialize(Object* owner, Type type, std::string_view text, Callback callback, const AlertOptions& options = {});

  Popup_Alert& SetButtonType(Type type);
  Popup_Alert& ShowButtons(bool show);
  Popup_Alert& SetTitle(std::string_view title);
  Popup_Alert& SetDesc(std::string_view desc) { return SetDescriptions(std::vector{std::string(desc)}); }
  Popup_Alert& SetDescriptions(const std::vector<std::string>& texts);
  Popup_Alert& SetDescriptions(const std::vector<Section>& sections);
  Popup_Alert& SetDescScrollEnableLineCount(int lines);  // that each of them shows at once
  Popup_Alert& SetItems(std::vector<network::TItem> items);

  // Each of these makes it a YES_BUY_NO.
  Popup_Alert& SetBuyInfo(int64_t price);               // in coins
  Popup_Alert& SetCashBuyInfo(int64_t price);           // in rubies
  Popup_Alert& SetBuyInfo(const ResourceItem& wanted);  // at its own price, if it has one
  Popup_Alert& SetBuyInfoBundleCount(const ResourceItem& wanted, int64_t count = 1);
  Popup_Alert& SetBuyInfo(const ResourceItem& currency, int64_t price, std::string_view buyText = {});
  Popup_Alert& SetBuyInfo(int currencyItemID, int64_t price);
  Popup_Alert& SetPriceText(std::string_view text);
  Popup_Alert& SetBuyText(std::string_view text);

  Popup_Alert& SetCallback(Object* owner, Callback callback);  // in the place of the one given to Initialize
  // These come after `callback`.
  Popup_Alert& SetOkCallback(Object* owner, std::function<void()> callback);
  Popup_Alert& SetNoCallback(Object* owner, std::function<void()> callback);

  void Created() override;
  void OnOK() override { Answer(OK); }
  void OnNo() { Answer(NO); }
  void OnCancel() override { OnNo(); }

 private:
  static Ref<Popup_Alert> Open(std::string_view file, Object* owner, Type type, std::string_view text,
                               Callback callback);
  void ShowSections(const std::vector<Section>& sections, bool areWhole);
  void ShowPrice(const Picture* currency, int64_t price);
  void Answer(CallBackIndex answer);
  Routine CountDown(float seconds);

  template <class Call>
  struct Hearer {
    Keep owner;
    Call call;
  };
  Hearer<Callback> both;
  Hearer<std::function<void()>> only[2];  // by answer

  Ref<Label> txtTitle, txtPrice, txtBuy;
  Ref<Node> panelDesc, panelItems, goButtons;
  Ref<Node> goDesc, goItem;  // the first ones, from which all others are copied
  Ref<Button> btOK, btYes, btYesBuy, btYesShop, btNo, btCurrency;
  Ref<Image> imgPriceType;
};

// An alert on paper, for the guides of realms and seasons.
struct Popup_Alert_Realm {
  static constexpr std::string_view file = "Popup_Alert_Realm";
};
