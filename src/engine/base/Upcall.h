#pragma once
// What a folder asks of those above it, which it may not include: it owns the call, and the one above fills it in.
//
//   inline Upcall<void(const network::TBuff& buff)> showBuffTooltip;                     // below
//   const bool isFilled = showBuffTooltip.Fill([](auto& buff) { Explain(buff); });       // above, in any .cpp file
//
// One that nobody has filled does nothing and says 0, false or "", unless it has another answer from the start.
// `git grep "Upcall<"` lists them all.
#include <functional>
#include <type_traits>
#include <utility>

template <class Signature>
class Upcall;

template <class Result, class... Arguments>
class Upcall<Result(Arguments...)> {
 public:
  Upcall() = default;
  template <class Call>
    requires std::is_invocable_r_v<Result, Call&, Arguments...>
  Upcall(Call call) : call(std::move(call)) {}

  bool Fill(std::function<Result(Arguments...)> with) { return call = std::move(with), true; }

  Result operator()(Arguments... arguments) const {
    return call ? call(std::forward<Arguments>(arguments)...) : Result();
  }

 private:
  std::function<Result(Arguments...)> call;
};
