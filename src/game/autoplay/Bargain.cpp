#include "game/autoplay/Bargain.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Steps.h"
#include "net/messages/packet.pb.h"
#include "rules/Offers.h"
#include "server/LocalServers.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"

namespace {

// What a hunt brings meanwhile. By data id
auto& finds = *new std::map<int, int64_t>;

void NoteFind(Account& account, const Deed& deed) {
  const bool isMine = MyPlayer::Get() && account.Player().id() == MyPlayer::Get()->ID();
  if (!isMine || !Session::Get().servers) return;  // they may only just begin
  const int answered = TheServers().mishaps.answered;
  if (answered == 0 || answered == network::Packet::PackedUnitPackets) finds[deed.what] += deed.count;
}
const DeedListeners listeners{{Tag::ACH_GOT_ITEM, NoteFind}};

// Requests that buy, make or raise something, and were not refused
int Purchases() {
  using network::Packet;
  const Mishaps& mishaps = TheServers().mishaps;
  int all = 0;
  for (int type : {Packet::BuyCashItem, Packet::CreateItem, Packet::LevelUpItem, Packet::RepairItem}) {
    const auto heard = mishaps.heard.find(type);
    if (heard != mishaps.heard.end() && !mishaps.refused.contains(type)) all += heard->second;
  }
  return all;
}

// "300", "4K 300", "300 rubies", "have / need" and "need / have"
Lines AmountsIn(const std::string& price) {
  static const std::regex tag("<[^>]*>"), amount(R"(\d[\d,.]*([A-Z]( \d+[A-Z]?)*)?)");
  const std::string words = std::regex_replace(price, tag, "");
  return {std::sregex_token_iterator(words.begin(), words.end(), amount), {}};
}

bool Says(const std::string& text, int64_t amount) {
  return text == Utility::ToUnitString(amount) || text == Utility::ToMoneyNum(amount) || text == std::to_string(amount);
}

Lines WordsOfAll(const std::string& path) {
  Lines words;
  for (const Node* node : FindActive(path)) words.push_back(WordsOf(*node));
  return words;
}

// Where one is to be chosen, only that one comes.
Lines PromisedGoods() {
  const Lines picked = WordsOfAll("Popup_BuyItem/Line/Picked");
  Lines goods;
  for (Node* name : FindActive("Popup_BuyItem/Line/Name")) {
    Node* line = name;
    while (line->name != "Line") line = line->Parent();
    if (picked.empty() || line->Find("Picked")->IsActive()) goods.push_back(WordsOf(*name));
  }
  for (Node* item : FindActive("Popup_Alert/goItem"))
    goods.push_back(WordsOf(*item->Find("Name")) + " x" + WordsOf(*item->Find("Count")));
  return goods;
}

// "Silk x5" says 5 of silk, "Silk" one, and "Silk x1 ~ 4" up to four.
bool Promises(const std::string& line, const std::string& item, int64_t amount) {
  if (!line.starts_with(item)) return false;
  const std::string rest = line.substr(item.size());
  if (rest.find('~') != rest.npos || rest.find('%') != rest.npos) return true;
  return rest.empty() ? amount == 1 : rest.starts_with(" x") && Says(rest.substr(2), amount);
}

std::string WithoutCommas(std::string number) {
  std::erase(number, ',');
  return number;
}

Lines ValuesOf(const network::TItem& item) {
  Lines lines;
  Describe(item, "", lines);
  return lines;
}

}  // namespace

Bargain::Bargain(Node& button) : name(PathOf(button)) {
  Mishaps& mishaps = TheServers().mishaps;
  if (!mishaps.refusals.empty() || !mishaps.losses.empty()) return;
  const bool isAnswer = name.find("Popup_Alert/") != name.npos;
  Node* above = isAnswer && button.name == "YesBuy" ? FindActive("Popup_Alert")[0] : &button;
  const Label* amount = above->Find<Label>(isAnswer ? "Price" : "Amount");
  const Image* icon = amount ? amount->node->Parent()->Find<Image>(isAnswer ? "PriceType" : "Coin") : nullptr;
  if (icon && icon->node->IsActive()) {
    price = WordsOf(*amount->node);
    coin = icon->picture;
  }
  const Lines titles = WordsOfAll("Popup_BuyItem/Title");
  if (!titles.empty()) title = titles[0];
  if (isAnswer || !titles.empty()) goods = PromisedGoods();

  static const std::regex fromTo(R"(from (?:Lv\.)?([\d,]+) to (?:Lv\.)?([\d,]+))");
  std::smatch found;
  const std::string question = isAnswer ? WordsOf(*FindActive("Popup_Alert")[0]) : "";
  if (std::regex_search(question, found, fromTo)) growth = {WithoutCommas(found[1]), WithoutCommas(found[2])};
  if (!SaysAnything()) return;
  mishaps.refused.clear();
  finds.clear();
  purchases = Purchases();
  before = Belongings();
  if (growth.first.empty()) return;
  for (const network::TItem& item : MyAccount().Player().private_bag().items()) pieces[item.id()] = ValuesOf(item);
}

Bargain::Amounts Bargain::Belongings() {
  Amounts amounts;
  for (const network::TItem& item : MyAccount().Player().private_bag().items())
    amounts[item.data_id()] += GetItemCount(item);
  for (int currency : {ItemIDs::COIN, ItemIDs::RUBY, ItemIDs::CLAN_TOKEN}) amounts[currency] = Owned(currency);
  for (auto [id, amount] : finds) amounts[id] -= amount;
  return amounts;
}

int64_t Bargain::CoinsIn(const Amounts& amounts) const {
  int64_t sum = 0;
  for (auto [id, amount] : amounts) {
    const ResourceItem* row = ResourceItem::Get(id);
    if (row && row->sprite.Get() == coin) sum += amount;
  }
  return sum;
}

bool Bargain::IsSold() const { return coin && Taken() != 0; }

Lines Bargain::Broken() const {
  if (!SaysAnything() || !(IsSold() || Purchases() > purchases)) return {};
  Lines faults{coin ? JudgePrice() : "", goods.empty() ? "" : JudgeGoods()};
  if (!growth.first.empty() && !HasGrown())
    faults.push_back(fmt::format("{} says from {} to {}, and nothing has grown so", name, growth.first, growth.second));
  std::erase(faults, "");
  return faults;
}

std::string Bargain::JudgePrice() const {
  const int64_t had = CoinsIn(before), taken = Taken();
  Lines said = AmountsIn(price);
  auto own = std::ranges::find_if(said, [=](auto& one) { return Says(one, had); });
  if (said.size() > 1 && own != said.end()) said.erase(own);
  const bool isGain = price[0] == '+', isFree = said.empty() || said[0] == "0";
  if (taken == 0) return isGain || isFree ? "" : fmt::format("{} says {} and takes nothing", name, price);
  const bool isRight = std::ranges::any_of(said, [=](auto& one) { return Says(one, taken); });
  if (isRight || said.empty() || Says(said[0], had)) return "";  // it may say how many there are, not what is taken
  return fmt::format("{} says {} and takes {}", name, price, taken);
}

// What is kept as it is, such as a box, brings its goods later.
std::string Bargain::JudgeGoods() const {
  Amounts gains = Belongings();
  for (auto [id, amount] : before) gains[id] -= amount;
  std::erase_if(gains, [](auto& gain) { return gain.second <= 0 || !ResourceItem::Get(gain.first); });
  Lines unkept = goods, unsaid;
  for (auto [id, amount] : gains) {
    const ResourceItem& row = *ResourceItem::Get(id);
    if (row.name == title && IsKeptAsItIs(row)) return "";
    auto promises = [&, amount = amount](const std::string& line) { return Promises(line, row.name, amount); };
    if (std::erase_if(unkept, promises) == 0 && row.name != title)
      unsaid.push_back(fmt::format("{} x{}", row.name, amount));
  }
  std::erase_if(unkept, [](const std::string& line) { return line.find(" x0 ~") != line.npos; });
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::SYSTEM)) {
    if (row->parentID == ItemIDs::INVENTORY)  // more room, which nobody owns
      std::erase_if(unkept, [row](const std::string& line) { return line.starts_with(row->name); });
  }
  if (unkept.empty() && unsaid.empty()) return "";
  return fmt::format("{} says [{}], and brings [{}] instead", name, fmt::join(unkept, ", "), fmt::join(unsaid, ", "));
}

bool Bargain::HasGrown() const {
  for (const network::TItem& item : MyAccount().Player().private_bag().items()) {
    const auto old = pieces.find(item.id());
    if (old == pieces.end()) continue;
    const Lines now = ValuesOf(item);
    for (const std::string& value : old->second) {
      if (!value.ends_with(" " + growth.first)) continue;
      const std::string name = value.substr(0, value.size() - growth.first.size());
      if (std::ranges::count(now, name + growth.second) > 0) return true;
    }
  }
  return false;
}
