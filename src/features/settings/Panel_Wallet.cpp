// The player's tokens, and the way between them and a wallet outside of the game.
#include "core/Config.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/text/Markup.h"
#include "engine/text/Utf8.h"
#include "features/settings/Addresses.h"
#include "net/messages/account.pb.h"
#include "platform/PlatformManager.h"
#include "platform/SignIn.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/OpenScreen.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/popups/Popup_Input.h"

namespace {

// The reason why the wallet is shut. Disabled and Guest can take the whole card away, while Level
// only replaces the trade part with a text.
enum class Gate { Open, Disabled, Guest, Level };

int MinLevel() { return GameData::Get().GetInt("SetEthAddressMinLevel", 0); }

// The first reason found wins, so a guest is told that the wallet is disabled if it is disabled
// for everyone. Debug mode passes by all checks.
Gate GateFor(const MyPlayer& me) {
  if (Utility::IsDebugMode()) return Gate::Open;
  const GameData& data = GameData::Get();
  if (!data.GetBool("Popup_Menu_Wallet_Android", false)) return Gate::Disabled;
  // In this country both switches must be on. With the general one on and this one off, the wallet
  // is disabled here and open to further checks elsewhere.
  if (PlatformManager::GetIPCountry() == "KR" && !data.GetBool("Popup_Menu_Wallet_Android_KR", false))
    return Gate::Disabled;
  if (StoredLoginType() == LoginType::GUEST) return Gate::Guest;
  // The level counts only until an address is registered. With a minimum of 30, a player of level
  // 20 gets Level without an address and Open with one.
  return me.Private().eth_address().empty() && me.Level() < MinLevel() ? Gate::Level : Gate::Open;
}

bool HasTokenRanking() {
  return std::ranges::any_of(ResourceManager::Get().GetItemsByType(ItemType::RANKING), [](const ResourceItem* board) {
    // A board counts if it is running now and belongs either to the selected chain or, with an ID
    // below 1, to no particular one.
    return board->rankingID == RankingIDs::ETH_TOKEN_LIQUIDITY_VOLUME && Utility::CheckStartUntilAt(*board) &&
           (board->chainID < 1 || board->chainID == selectedChainID.Get());
  });
}

void Deposit(const std::string& amount) {
  const std::string link = DepositDeeplink(amount, selectedChainID.Get());
  // An empty link means that the amount could not be turned into one, so the text from the input
  // needs no check before this.
  if (link.empty())
    GameManager::Get().ShowAlert(L("Popup_Menu_Wallet_DepositInputOnlyNumber"));
  else
    PlatformManager::OpenWallet(link);
}

}  // namespace

class Panel_Wallet : public EventBehaviour {
  FIELDS(EventBehaviour, goCard, txtBlocked, panelTrade, btnWalletRegister, btnWalletDeposit, btnWalletWithdraw,
         btnWalletRanking, txtWalletAddress, txtWalletAmount)
  ACTIONS(OnRegisterWallet, OnDeposit, OnWithdraw, OnRanking)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override {
    const MyPlayer* me = MyPlayer::Get();
    if (!me) return;
    const Gate gate = GateFor(*me);
    const bool isShut = gate == Gate::Disabled || gate == Gate::Guest;
    // The card vanishes only if it is shut and the switch asks for it. A player below the level
    // keeps the card and reads what is needed.
    goCard->SetActive(!isShut || !GameData::Get().GetBool("Popup_Menu_Wallet_HideWhenDisabled", false));
    txtBlocked->node->SetActive(gate != Gate::Open);
    // An open gate also falls through to the last text, which does no harm since the label is
    // hidden then.
    txtBlocked->SetText(gate == Gate::Guest   ? L("Popup_Menu_Wallet_Guest")
                        : gate == Gate::Level ? L("Popup_Menu_Wallet_Level", MinLevel())
                                              : L("Popup_Menu_Wallet_Disabled"));
    panelTrade->SetActive(gate == Gate::Open);

    const std::string& address = me->Private().eth_address();
    txtWalletAmount->SetLiteralText(Utility::ToMoneyNum(me->GetItemCount(ItemIDs::ROZUR)));
    if (!address.empty()) txtWalletAddress->SetLiteralText(ShortAddress(address));
    // Registering and trading exclude each other: the first is offered while there is no address,
    // the other two can be pressed once there is one.
    btnWalletRegister->node->SetActive(address.empty() && gate == Gate::Open);
    for (const auto& button : {btnWalletDeposit, btnWalletWithdraw}) button->SetInteractable(!address.empty());
    btnWalletRanking->node->SetActive(HasTokenRanking());
  }

 private:
  // The clipboard is read only after the first yes. The second question shows what was found, and
  // that same copy is sent, even if the clipboard changes in between.
  void OnRegisterWallet() {
    Confirm(this, L("Popup_Menu_Wallet_PasteAlert"), [this] {
      constexpr size_t longest = 256;  // a whole book may lie there, for which servers end the line
      // The cut counts code points rather than bytes, so it does not split a character.
      const std::string address(CutCodePoints(PlatformManager::GetClipboard(), 0, longest));
      // Tags are escaped for display only. Register gets the address as it was pasted.
      Confirm(this, L("Popup_Menu_Wallet_PasteAddressAlert", EscapeTags(address)),
              [this, address] { Register(address); });
    });
  }

  // Only a toast follows success. The buttons are left to Refresh, which runs when the player's
  // data changes.
  void Register(const std::string& address) {
    network::SetEthAddress request;
    request.set_address(address);
    Ask(this, request, [](auto&) { Utility::ToToast("Popup_Menu_Wallet_Registered"); });
  }

  void OnDeposit() {
    Confirm(this, L("Popup_Menu_Wallet_DepositAlert"), [this] {
      // Deposit is a free function, so the input popup can call it without the panel. At most
      // eight characters fit, as in 12345678.
      GameManager::Get().ShowPopup<Popup_Input>()->Initialize(this, L("Popup_Menu_Wallet_DepositInput"), "", Deposit,
                                                              {.maxLength = 8});
    });
  }

  void OnWithdraw() {
    // The request carries no amount, so none is asked for.
    Confirm(this, L("Popup_Menu_Wallet_WithdrawAlert"), [this] { Ask(this, network::WithdrawRozur()); });
  }

  void OnRanking() { OpenScreen("Popup_Ranking:" + std::to_string(RankingIDs::ETH_TOKEN_LIQUIDITY_VOLUME)); }

  Ref<Node> goCard, panelTrade;
  Ref<AnimatedButton> btnWalletRegister, btnWalletDeposit, btnWalletWithdraw, btnWalletRanking;
  Ref<Label> txtBlocked, txtWalletAddress, txtWalletAmount;
};
REGISTER(Panel_Wallet)
