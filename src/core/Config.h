#pragma once
#include <string>
#include <string_view>

// Where this deployment has its servers, and what a test run wants to be different.
struct Config {
  // World servers as host:port: the one of players and the one of debug mode
  std::string serverHost = "127.0.0.1:24001", developmentServerHost = "127.0.0.1:24001";
  int packetKey = 0x5B;  // what every byte to and from the servers is combined with
  // The content servers, for packs and for the file that tells their state. Both end with "/".
  std::string updateUrlPrefix = "http://127.0.0.1:24080/", updateOriginUrlPrefix = "http://127.0.0.1:24080/";

  // What data files are stored with: see Cipher.h. 32 characters and one byte; without them files are plain text.
  std::string textKey;
  int fastTextKey = 0;

  std::string storePage = "https://veraveda.example/store";  // while the texts have none
  std::string storeTitle = "Veraveda";                       // under which players find the game there
  std::string rewardedAdUnit = "rewarded";                   // the game's place for adverts at their service
  std::string crashReportAddress;                            // of the service for them, with this game's public key

  // Empty (-1) when the game is to choose by itself
  std::string fixHost, fixEdgeHost;  // host:port
  std::string fixWebHost;            // what addresses that begin with "/" belong to
  std::string snsID, startMap, defaultLanguage;
  int chainID = -1;
  bool isForTests = false;  // `fixHost` and `chainID` count only then

  // Takes what an XML document sets: <Config><FixHost>10.0.0.5:24001</FixHost><ChainID>3</ChainID></Config>
  // False when something in it can't be read, which is logged.
  bool Read(std::string_view document);

  // From Config.xml of the content, from Debug.Build.xml there, which test builds bring, and then from the file that
  // the environment variable CONFIG names.
  static const Config& Get();
  static const Config& Init();                      // reads them again
  static void Override(std::string_view document);  // for a program that has its servers inside
};

// The servers of this deployment
namespace Constants {
const std::string& SERVER_HOST();  // of the world, as host:port
const std::string& UPDATE_URL_PREFIX();
const std::string& UPDATE_ORIGIN_URL_PREFIX();
}  // namespace Constants

namespace Utility {

// For developers; stays on from run to run. Other servers and assets are used, and there are tools for tests.
bool IsDebugMode();
void SetDebugMode(bool on);

constexpr const char* GetOS() { return "android"; }  // as the servers know the program, wherever it runs

}  // namespace Utility

// Digits and dots only. The local servers take programs with the same first two numbers: raise the second one whenever
// a screen, a table or a server needs a class, a field or a message that the program before has not.
namespace CurrentBundleVersion {
constexpr const char* version = "1.3.0";
int Fitting();  // 1.3.7 is 1003000, the oldest that fits
}  // namespace CurrentBundleVersion
