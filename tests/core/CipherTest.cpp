#include "core/Cipher.h"

#include <gtest/gtest.h>

#include <sstream>

#include "core/Config.h"

using namespace Utility;

namespace {

const std::string key = "0123456789abcdefghijklmnopqrstuv";

}  // namespace

TEST(Cipher, GivesTextsBack) {
  for (std::string text : {std::string(), std::string("<Items/> 표창"), std::string(100000, 'x')}) {
    EXPECT_EQ(Decrypt(Encrypt(text, key), key), text);
    EXPECT_EQ(FastDecrypt("QVF+" + FastEncrypt(text, 0xA5), 4, 0xA5), text);
  }
  EXPECT_NE(Encrypt("same", key), Encrypt("same", key));
}

// Made with the openssl command and by hand: files from other tools can be read.
TEST(Cipher, KeepsToTheForm) {
  EXPECT_EQ(Decrypt("AAECAwQFBgcICQoLDA0OD98LX8PXAqdbc2OQ382SCTU=", key), "Hello, packs!");
  EXPECT_EQ(FastDecrypt("IoCpEpeTk40LchIWlHQMXlpFl14u", 0, 0x5A), "Hello, packs!");
}

TEST(Cipher, DamageIsNoText) {
  std::string stored = Encrypt("Hello", key), fast = FastEncrypt("Hello", 7);
  for (size_t length = 0; length < stored.size(); length++)
    EXPECT_THROW(Decrypt(stored.substr(0, length), key), std::exception) << length;
  for (size_t length = 0; length < fast.size(); length++)
    EXPECT_THROW(FastDecrypt(fast.substr(0, length), 0, 7), std::exception) << length;
  EXPECT_THROW(Decrypt(stored, "short"), std::exception);
  EXPECT_THROW(FastDecrypt(fast, 0, 8), std::exception);
}

TEST(Cipher, DataFilesMayHaveAnyForm) {
  Config config;
  config.Read("<Config><TextKey>" + key + "</TextKey><FastTextKey>90</FastTextKey></Config>");
  const std::string marked = "\uFEFF<a>\uFEFF</a>";
  EXPECT_EQ(DecodeText(marked, config), "<a></a>");
  EXPECT_EQ(DecodeText("QV+" + Encrypt(marked, key), config), "<a></a>");
  EXPECT_EQ(DecodeText("QVF+" + FastEncrypt(marked, 90), config), marked);
  EXPECT_EQ(DecodeText("QV is no mark", config), "QV is no mark");
  EXPECT_THROW(DecodeText("QVF+damaged", config), std::exception);
  EXPECT_THROW(DecodeText("QV+" + Encrypt(marked, key), Config()), std::exception);
}

TEST(Cipher, StreamsHaveAMark) {
  auto decrypt = [](const std::string& bytes, bool onlyEncrypt) {
    std::stringstream input(bytes), output;
    StreamDecrypt(input, output, 0xFF, onlyEncrypt);
    return output.str();
  };
  const std::string bytes("ab\0c", 4);
  std::stringstream input(bytes), stored;
  StreamEncrypt(input, stored, 0x1FF);
  EXPECT_EQ(stored.str().substr(0, 5), "GAME\x9e");
  EXPECT_EQ(decrypt(stored.str(), true), bytes);
  EXPECT_EQ(decrypt("GA", false), "GA");
  EXPECT_EQ(decrypt("no mark", true), "");
}
