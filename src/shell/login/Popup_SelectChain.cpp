#include "shell/login/Popup_SelectChain.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "data/GameData.h"
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "net/messages/account.pb.h"
#include "shell/Ask.h"
#include "shell/scenes/Connections.h"

REGISTER(Popup_SelectChain)

int CountOfChains() { return int(GameData::Get().GetIntArray("ChainState").size()); }

network::GetPlayerName CharactersOf(const std::string& account) {
  network::GetPlayerName request;
  for (int chain = 1; chain <= CountOfChains(); chain++) {
    request.add_chain_ids(chain);
    request.add_sns_ids(account);
  }
  return request;
}

void Popup_SelectChain::Started() {
  const std::string& account = Connections::Get().GetSNSID();
  if (account.empty()) return UIPopup::Started();
  SetContentActive(false);
  AskNames(account);
}

void Popup_SelectChain::AskNames(const std::string& account) {
  auto show = [this] {
    UIPopup::Started();
    SetContentActive(true);
  };
  auto take = [=, this](const network::GetPlayerName::Result& result) {
    names.assign(result.names().begin(), result.names().end());
    show();
  };
  Ask(this, CharactersOf(account), take, {.failed = show, .tellsLoss = true});
}

void Popup_SelectChain::Refresh() {
  tableChains->Initialize(this, CountOfChains(), [this](int row, Node& cell) { ShowChain(row + 1, cell); });
}

void Popup_SelectChain::ShowChain(int chain, Node& cell) {
  size_t index = size_t(chain - 1);
  std::string mine = index < names.size() ? names[index] : "";
  cell.Get<Surface>()->SetLook(chain == selectedChainID.Get() ? "on" : "rest");
  cell.Find("New")->SetActive(chain == GameData::Get().GetInt("NewChainID", 0));
  cell.Find<Label>("Title")->SetText(L(fmt::format("CHAIN_{}", chain)));
  mine.empty() ? cell.Find<Label>("Text")->SetText("Popup_SelectChain_Empty")
               : cell.Find<Label>("Text")->SetLiteralText(mine);
  cell.Get<Button>()->SetOnClick(this, [this, chain] {
    selectedChainID.Set(chain);
    Hide();
  });
}
