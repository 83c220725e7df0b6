#pragma once
// What players do, counted for the game's makers. Both are used through PlatformManager. On a desktop they write to
// reports/analytics.log and reports/attribution.log in the player's folder.
#include <cstdint>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// Counts events. A phone's form hands them to the library of an analytics service.
class Analytics {
 public:
  using Value = std::variant<int64_t, double, std::string>;
  using Values = std::vector<std::pair<std::string, Value>>;

  virtual ~Analytics() = default;
  virtual void Log(const std::string& event, const Values& values) = 0;
  virtual void SetUser(const std::string& id) = 0;
};

struct Order {  // of one piece, bought in the game
  std::string transactionID, itemID, itemName, currency;
  double price = 0, total = 0;
};

// Tells which advertisement brought players and what these do. A phone's form uses the library of such a service.
class Attribution {
 public:
  using Values = std::vector<std::pair<std::string, std::string>>;

  virtual ~Attribution() = default;
  virtual void Log(const std::string& event, const Values& values) = 0;
  virtual void LogOrder(const Order& order) = 0;
  virtual void SetUser(const std::string& id, const std::string& name) = 0;
};
