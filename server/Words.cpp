#include "server/Words.h"

#include <map>

#include "core/Cipher.h"
#include "core/Config.h"
#include "core/Localization.h"
#include "data/Localizer.h"
#include "engine/files/Content.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"

namespace {

// By language. They are read when they are first needed, and anew at each start.
std::map<std::string, Localizer> texts;

Localizer Read(const std::string& language) {
  auto read = FindContent("texts/Strings.xml");
  std::optional<std::string> stored = read ? read() : std::nullopt;
  if (stored) stored = Utility::DecodeText(std::move(*stored), Config::Get());
  return stored ? Localizer(std::move(*stored), language) : Localizer();
}

std::string LanguageOf(Account* account) {
  return account && !account->Record().language().empty() ? account->Record().language() : "English";
}

const std::string* Find(Account* account, const std::string& key) {
  constexpr size_t mostLanguages = 32;  // clients may name any
  if (texts.size() > mostLanguages) texts.clear();
  const std::string language = LanguageOf(account);
  if (!texts.contains(language)) texts.emplace(language, Read(language));
  const std::string* own = texts[language].TryGetPlain(key + "_" + language);
  return own ? own : texts[language].TryGetPlain(key);
}

const OnServersStart onServersStart{[](LocalServers&) { texts.clear(); }};

}  // namespace

std::string WordsFor(Account* account, const std::string& key) {
  const std::string* text = Find(account, key);
  return text ? *text : key;
}

std::string WordsFor(Account* account, const Verdict& refusal) {
  const std::vector<FormatArgument> numbers(refusal.numbers.begin(), refusal.numbers.end());
  if (const std::string* why = Find(account, refusal.textKey)) return Utility::SFormat(*why, numbers);
  // Finished words name a row of the tables, whose names the program has in its own language only.
  if (!refusal.textKey.empty() && LanguageOf(account) == GetLanguage()) return refusal.textKey;
  const std::string* text = Find(account, std::to_string(refusal.status));
  return text ? *text : WordsFor(account, "Refusal_Other");
}
