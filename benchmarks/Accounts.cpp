// For how long the servers stand still for one request that changes an account, until that is on the disk. By the clock
// on the wall, as most of it is waiting for the disk.
#include <chrono>

#include "Bench.h"
#include "core/Config.h"
#include "game/autoplay/Company.h"
#include "game/autoplay/Steps.h"
#include "net/Link.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/making.pb.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"

namespace {

// Of a veteran, beside the residents and so many more
template <class MakeRequest>
double Answer(int others, MakeRequest makeRequest) {
  constexpr int times = 200;
  Session game({.as = "beginner"});
  game.servers->options.syncs = true;
  game.StartServers();
  for (int i = 0; i < others; i++) AddPlayer(TheServers(), "Guest");
  Company veteran("Veteran", "veteran");
  const auto request = makeRequest(veteran);

  double milliseconds = 0;
  for (int i = 0; i < times; i++) {
    veteran.world.Send(request);
    Link::ExchangeAll();
    const auto start = std::chrono::steady_clock::now();
    TheServers().Turn();
    milliseconds += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    Pass(0.1);
  }
  Expect(!TheServers().mishaps.refused.contains(Utility::TypeOf(request)), "that it is granted");
  return milliseconds / times;
}

network::BuyCashItem BuyPotion(const Company&) {
  network::BuyCashItem request;
  request.set_item_id(50608);
  return request;
}

network::Login LoginOf(const Company& me) {
  network::Login request;
  request.set_sns_id(me.login);
  request.set_chain_id(1);
  request.set_client_version(CurrentBundleVersion::Fitting());
  return request;
}

BENCH(Purchase, "ms", 10) { return Answer(0, BuyPotion); }
BENCH(PurchaseAmongTwoHundredMore, "ms", 10) { return Answer(200, BuyPotion); }
BENCH(SignIn, "ms", 10) { return Answer(0, LoginOf); }
BENCH(SignInAmongTwoHundredMore, "ms", 10) { return Answer(200, LoginOf); }

}  // namespace
