#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <mutex>

#include "../engine/TestTools.h"
#include "core/Cipher.h"
#include "core/Encoding.h"
#include "core/Random.h"
#include "data/Document.h"
#include "data/packs/AssetBundleManager.h"
#include "engine/draw/Atlas.h"
#include "engine/figures/Pool.h"
#include "engine/figures/Skeleton.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/object/Node.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "pack/Packs.h"
#include "server/Http.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LoginScene : public Component {
 public:
  std::string outcome;  // "" while it runs, then "ready" or what went wrong
  uint64_t asked = 0;   // bytes
  std::vector<float> progress;
  std::string items;  // the table
  std::function<void()> question = [] {};

  Routine Start(AssetBundleManager* packs) {
    try {
      co_await packs->FetchStatus();
      co_await packs->PrepareDownload();
      asked = packs->DownloadSize();
      question();
      co_await packs->DownloadAll([this](auto& now) { progress.push_back(now.progress); });
      co_await packs->LoadAll([](auto&) {});
      co_await ReadDocument("tables/Items.xml", &items);
      outcome = "ready";
    } catch (const std::exception& error) {
      outcome = error.what();
    }
  }
};

std::string AtlasWith(const std::string& picture) {
  AtlasBuilder atlas;
  atlas.Add({.name = picture, .size = {30, 20}}, Pixels(30, 20));
  std::vector<uint8_t> bytes = atlas.Build();
  return {bytes.begin(), bytes.end()};
}

std::string Noise(size_t size) {  // cannot be packed
  SeededRandom random(1);
  std::string bytes(size, 0);
  for (char& byte : bytes) byte = char(random.Next());
  return bytes;
}

struct Packs : testing::Test {
  Packs() {
    static TempFolder user;
    ChooseUserFolder("test", user.path);
    Preferences().DeleteAll();
    WriteTestFile(folder / "content/tables/Items.xml", "QVF+" + Utility::FastEncrypt("<Items/>", 0));
    WriteTestFile(folder / "content/kit/Window.xml", "<Node/>");
    WriteTestFile(folder / "content/art/bodies.atlas", AtlasWith("hero"));
    WriteTestFile(folder / "content/units/hero.xml", "<Node width=\"70\"/>");
    WriteTestFile(folder / "content/units/hero.bin", Noise(200000));
    WriteTestFile(folder / "content/art/bodies.xml", "<Bodies><Body name=\"hero\" scale=\"1\"/></Bodies>");
    Publish();
    SetContentFolder(folder / "packs/start");
  }
  ~Packs() override {
    SetContentPacks({});
    SetContentFolder("content");
    ForgetTemplates();
    RemoveAtlas("art/bodies.atlas");
  }

  void Publish() {
    MakePacks(folder / "content", "Start: kit/ # comes with it\nUnits: units/ art/bodies.", folder / "packs");
  }

  HttpReply Answer(const HttpRequest& request) {
    std::lock_guard lock(mutex);
    if (request.path.ends_with(".assetpack")) asked.push_back(fs::path(request.path).stem().string() + Range(request));
    HttpReply reply = FileReply(folder / "packs/server", request);
    if (request.path.ends_with("Units.assetpack")) change(reply);
    if (request.path.ends_with("Units.json")) changeList(reply);
    return reply;
  }
  static std::string Range(const HttpRequest& request) {
    auto range = request.headers.find("range");
    return range == request.headers.end() ? "" : " " + range->second;
  }

  // Comes up as after a start of the program, and returns how it ended.
  std::string Start() {
    std::lock_guard(mutex), asked.clear();
    manager.emplace(folder / "device", Url(), Url());
    return RunScene();
  }
  std::string RunScene(std::function<void()> question = [] {}) {
    scene = Node::New("Login", Scene())->Add<LoginScene>();
    scene->question = std::move(question);
    scene->Run(scene->Start(&*manager));
    EXPECT_TRUE(Eventually([&] { return RunPosted(), RunFrame(), !scene->outcome.empty(); }));
    return scene->outcome;
  }
  // The scene ends in the middle of Units.
  void LeaveWhileTheyCome() {
    change = [](HttpReply& reply) { reply.bytesPerSecond = 100000; };
    manager.emplace(folder / "device", Url(), Url());
    scene = Node::New("Login", Scene())->Add<LoginScene>();
    scene->Run(scene->Start(&*manager));
    EXPECT_TRUE(
        Eventually([&] { return RunPosted(), RunFrame(), scene->progress.size() && scene->progress.back() > 0.4f; }));
    ResetScene();
  }
  void PublishHero(int width) {
    WriteTestFile(folder / "content/units/hero.xml", "<Node width=\"" + std::to_string(width) + "\"/>");
    Publish();
  }
  fs::path OnServer() {
    for (auto& entry : fs::recursive_directory_iterator(folder / "packs/server")) {
      if (entry.path().filename() == "Units.assetpack") return entry.path();
    }
    return {};
  }
  auto FilesOnDevice() { return std::distance(fs::directory_iterator(folder / "device"), {}); }
  std::string Url() { return "http://127.0.0.1:" + std::to_string(server.Port()) + "/"; }

  TempFolder folder;
  std::mutex mutex;
  std::vector<std::string> asked;  // packs that were downloaded since the start, with the range
  std::function<void(HttpReply&)> change = [](HttpReply&) {}, changeList = change;  // of Units
  HttpServer server{[this](const HttpRequest& request) { return Answer(request); }};
  std::optional<AssetBundleManager> manager;
  Ref<LoginScene> scene;
};

}  // namespace

TEST_F(Packs, BringWhatWasPackedAndThenOnlyWhatChanged) {
  EXPECT_EQ(ReadContent("tables/Items.xml"), std::nullopt);
  EXPECT_NE(ReadContent("kit/Window.xml"), std::nullopt);

  EXPECT_EQ(Start(), "ready");
  EXPECT_THAT(asked, ElementsAre("Commons", "Units", "Maps"));
  EXPECT_GT(scene->asked, 200000u);
  EXPECT_TRUE(std::ranges::is_sorted(scene->progress));
  EXPECT_EQ(scene->progress.back(), 1);
  EXPECT_GT(manager->Version(), 0);
  EXPECT_EQ(scene->items, "<Items/>");
  EXPECT_EQ(FindTemplate("hero")->Width(), 70);
  EXPECT_EQ(FindPicture("hero")->size, (Vec2{30, 20}));
  EXPECT_TRUE(ReadContent("units/hero.bin") == Noise(200000));

  const PreferenceStore onDisk(UserFolder() / "preferences.json");  // where the game finds it that ends now
  EXPECT_NE(onDisk.GetText(std::string(AssetBundleRef::hashKey) + "Maps"), "");
  WriteTestFile(folder / "packs/server/banners/event.png", "");
  Publish();
  EXPECT_TRUE(fs::exists(folder / "packs/server/banners/event.png")) << "each start would draw it again";
  EXPECT_EQ(Start(), "ready");
  EXPECT_THAT(asked, IsEmpty());
  EXPECT_EQ(scene->asked, 0u);
  const float unit = FindSkeleton("hero")->unit;
  Node *away = TakePooled("hero", Always()), *idle = TakePooled("hero", Always());
  GiveBack(idle);

  WriteTestFile(folder / "content/units/hero.xml", "<Node width=\"80\"/>");
  WriteTestFile(folder / "content/art/bodies.atlas", AtlasWith("heroine"));
  WriteTestFile(folder / "content/art/bodies.xml",
                "<Bodies><Body name=\"hero\" scale=\"2\"/><Body name=\"heroine\"/></Bodies>");
  Publish();
  EXPECT_EQ(RunScene(), "ready") << "the login scene once more, in the same run";
  EXPECT_THAT(asked, ElementsAre("Units"));
  EXPECT_EQ(FindTemplate("hero")->Width(), 80);
  EXPECT_TRUE(HasPicture("heroine"));
  EXPECT_FALSE(HasPicture("hero"));
  EXPECT_TRUE(FindSkeleton("heroine"));
  EXPECT_NE(FindSkeleton("hero")->unit, unit);
  GiveBack(away);
  for (int i = 0; i < 2; i++) EXPECT_EQ(TakePooled("hero", Scene())->Width(), 80) << "figures of the old packs";

  manager->Clear();
  EXPECT_EQ(ReadContent("tables/Items.xml"), std::nullopt);
  EXPECT_FALSE(HasPicture("heroine"));
  EXPECT_EQ(RunScene(), "ready");
  EXPECT_THAT(asked, ElementsAre("Units", "Commons", "Units", "Maps"));
}

TEST_F(Packs, AFailedDownloadLeavesTheOldPackAndTheNextStartRepairsIt) {
  EXPECT_EQ(Start(), "ready");
  auto damage = [](HttpReply& reply) {
    reply.body = ReadTestFile(reply.file);
    reply.file.clear();
    reply.body[1000]++;
  };
  auto fillDisk = [](rlim_t most) {  // no file may become longer
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = std::min(most, limit.rlim_max);
    setrlimit(RLIMIT_FSIZE, &limit);
  };
  struct Case {
    std::string problem;
    std::function<void(HttpReply&)> change;
    std::string repair;  // what the next start asks for
  };
  const Case cases[] = {
      {"Data", [&](HttpReply&) { fillDisk(150000); }, "Units bytes=150000-"},
      {"Connection", [](HttpReply& reply) { reply.cutAfter = 100000; }, "Units bytes=100000-"},
      {"Protocol", [](HttpReply& reply) { reply = {.status = 404}; }, "Units"},
      {"Failed to download Units", damage, "Units"},
  };
  for (int width = 100; const Case& one : cases) {
    auto device = ReadTestFile(folder / "device/Units.assetpack");
    WriteTestFile(folder / "content/units/hero.xml", "<Node width=\"" + std::to_string(++width) + "\"/>");
    Publish();
    change = one.change;
    EXPECT_THAT(Start(), HasSubstr(one.problem));
    EXPECT_TRUE(ReadTestFile(folder / "device/Units.assetpack") == device) << one.problem;

    fillDisk(RLIM_INFINITY);
    change = [](HttpReply& reply) { reply.bytesPerSecond = 1'000'000; };
    EXPECT_EQ(Start(), "ready") << one.problem;
    EXPECT_THAT(asked, ElementsAre(one.repair));
    EXPECT_TRUE(std::ranges::any_of(scene->progress, [](float done) { return done > 0 && done < 1; }))
        << "of what is missing";
    EXPECT_EQ(FindTemplate("hero")->Width(), width);
  }
  EXPECT_EQ(FilesOnDevice(), 3) << "something is left over";
}

TEST_F(Packs, WhatHasComeIsNotLoadedAgain) {
  EXPECT_EQ(Start(), "ready");
  PublishHero(80);
  change = [](HttpReply& reply) { reply.cutAfter = 100000; };
  EXPECT_THAT(Start(), HasSubstr("Connection"));
  change = [](HttpReply&) {};
  const std::string pack = ReadTestFile(OnServer());
  const fs::path whole = folder / ("device/Units.assetpack." + Utility::MD5FromFile(OnServer()));

  WriteTestFile(whole.native() + ".part", pack);  // it broke off after its last byte
  EXPECT_EQ(Start(), "ready");
  EXPECT_THAT(asked, ElementsAre("Units bytes=" + std::to_string(pack.size()) + "-"));
  EXPECT_EQ(scene->asked, 0u);
  EXPECT_EQ(FindTemplate("hero")->Width(), 80);

  PublishHero(90);
  fs::copy(OnServer(), folder / ("device/Units.assetpack." + Utility::MD5FromFile(OnServer())));
  EXPECT_EQ(Start(), "ready") << "the game ended before it was checked";
  EXPECT_THAT(asked, IsEmpty());
  EXPECT_EQ(FindTemplate("hero")->Width(), 90);
}

TEST_F(Packs, NewContentMayComeWhileThePlayerIsAsked) {
  EXPECT_EQ(Start(), "ready");
  PublishHero(80);
  EXPECT_THAT(RunScene([this] { PublishHero(90); }), HasSubstr("Failed to download Units"));
  EXPECT_EQ(RunScene(), "ready");
  EXPECT_THAT(asked, ElementsAre("Commons", "Units", "Maps", "Units", "Units"));
  EXPECT_EQ(FindTemplate("hero")->Width(), 90);
}

TEST_F(Packs, NoListNamesAPlaceOutsideTheirFolder) {
  changeList = [](HttpReply& reply) { reply = {.body = R"({"md5": "/../../stolen", "size": 9})"}; };
  EXPECT_THAT(Start(), HasSubstr("Failed to download Units"));
  EXPECT_THAT(asked, ElementsAre("Commons"));
}

TEST_F(Packs, WhatNobodyWantsAnyMoreIsRemoved) {
  EXPECT_EQ(Start(), "ready");
  PublishHero(80);
  change = [](HttpReply& reply) { reply.cutAfter = 100000; };
  EXPECT_THAT(Start(), HasSubstr("Connection"));
  EXPECT_GT(FilesOnDevice(), 3);
  PublishHero(70);
  EXPECT_EQ(Start(), "ready");
  EXPECT_EQ(FilesOnDevice(), 3);
}

TEST_F(Packs, WhatCannotBeRemovedIsInNobodysWay) {
  fs::create_directories(folder / "device/Units.assetpack.old/not empty");  // as good as a disk that can't be written
  EXPECT_EQ(Start(), "ready");
}

TEST_F(Packs, ADownloadEndsWhenThePlayerSaysNo) {
  LeaveWhileTheyCome();
  manager->StopDownloads();
  EXPECT_TRUE(Eventually([] { return RunPosted(), !HasWebRequests(); }));
  EXPECT_EQ(FilesOnDevice(), 1) << "Commons";
}

TEST_F(Packs, ADamagedPackIsBroughtAgain) {
  EXPECT_EQ(Start(), "ready");
  fs::resize_file(folder / "device/Units.assetpack", 5000);
  EXPECT_THAT(Start(), HasSubstr("Failed to load Units"));
  EXPECT_EQ(Start(), "ready");
  fs::remove(folder / "device/Maps.assetpack");
  EXPECT_EQ(Start(), "ready");
  EXPECT_THAT(asked, ElementsAre("Maps"));
}

TEST_F(Packs, DamageThatShowsLateIsMendedAtTheNextSignIn) {
  EXPECT_EQ(Start(), "ready");
  std::string pack = ReadTestFile(folder / "device/Units.assetpack");
  pack[pack.size() - 1000] ^= 1;  // in the noise, which is stored as it is
  WriteTestFile(folder / "device/Units.assetpack", pack);
  EXPECT_EQ(Start(), "ready");
  EXPECT_EQ(ReadContent("units/hero.bin"), std::nullopt);
  RunPosted();
  EXPECT_EQ(RunScene(), "ready");
  EXPECT_THAT(asked, ElementsAre("Units"));
  EXPECT_EQ(ReadContent("units/hero.bin"), Noise(200000));
}

TEST_F(Packs, ADownloadGoesOnWhileTheSceneStartsAnew) {
  LeaveWhileTheyCome();
  EXPECT_EQ(RunScene(), "ready");
  EXPECT_THAT(asked, ElementsAre("Commons", "Units", "Maps"));
}

TEST_F(Packs, AnOutageCostsNothingOfWhatHasCome) {
  LeaveWhileTheyCome();
  changeList = [](HttpReply& reply) { reply = {.status = 503}; };
  EXPECT_EQ(RunScene(), "ready");
  EXPECT_THAT(asked, ElementsAre("Commons", "Units", "Maps"));
}

TEST_F(Packs, ADeviceWithoutRoomForTheirFolderIsTriedAgain) {
  WriteTestFile(folder / "device", "in its place");
  EXPECT_THAT(Start(), HasSubstr("Data"));
  fs::remove(folder / "device");
  EXPECT_EQ(RunScene(), "ready");
}

TEST_F(Packs, WithoutAServerNothingIsDownloaded) {
  manager.emplace(folder / "device", "http://127.0.0.1:1/", "http://127.0.0.1:1/");
  EXPECT_THAT(RunScene(), HasSubstr("Failed to download Commons"));
}
