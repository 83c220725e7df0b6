#pragma once
// What a button or an open question promises, held beside what has become of the account once it was answered: the
// price, the goods, and from what to what something grows.
//
//   const Bargain bargain(button);
//   ...                               // the player taps it, and the answer comes
//   for (std::string& fault : bargain.Broken()) ...
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/object/Node.h"

struct Picture;

class Bargain {
 public:
  explicit Bargain(Node& button);

  bool SaysAnything() const { return !price.empty() || !goods.empty() || !growth.first.empty(); }
  bool IsSold() const;  // something was paid for
  std::vector<std::string> Broken() const;

 private:
  using Amounts = std::map<int, int64_t>;         // by data id
  static Amounts Belongings();                    // but for what a hunt has brought since it began
  int64_t CoinsIn(const Amounts& amounts) const;  // of the kind that the price shows
  int64_t Taken() const { return CoinsIn(before) - CoinsIn(Belongings()); }
  std::string JudgePrice() const;  // "" when it was kept
  std::string JudgeGoods() const;
  bool HasGrown() const;

  std::string name, price;
  const Picture* coin = nullptr;
  std::string title;               // of the question
  std::vector<std::string> goods;  // "Silk x5"
  std::pair<std::string, std::string> growth;
  Amounts before;
  std::map<int64_t, std::vector<std::string>> pieces;  // each value of what grows, by its id
  int purchases = 0;
};
