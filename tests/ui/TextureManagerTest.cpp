#include "ui/TextureManager.h"

#include <gmock/gmock.h>

#include "../engine/TestTools.h"
#include "engine/draw/Pixels.h"
#include "engine/files/Threads.h"
#include "server/Http.h"

using testing::ElementsAre;

namespace {

// Writes down what it shows.
class Frame : public PictureHolder {
 public:
  void SetPicture(const Picture* picture) override { shown.push_back(picture ? picture->name : "nothing"); }
  std::vector<std::string> shown;
};

}  // namespace

TEST(TextureManager, ShowsPicturesFromTheWeb) {
  TempFolder folder;
  ASSERT_TRUE(SavePng(Pixels(40, 20, {255, 0, 0, 255}), folder / "wide.png"));
  std::string png = ReadTestFile(folder / "wide.png"), huge = png;
  huge.replace(16, 4, "\x7F\xFF\xFF\xFF");  // says it is two thousand million pixels wide
  std::atomic<int> downloads = 0;
  HttpServer server([&](const HttpRequest& request) {
    downloads++;
    if (request.path == "/gone") return HttpReply{.status = 404, .body = png};
    return HttpReply{.body = request.path == "/huge" ? huge : request.path == "/text" ? "no picture" : png};
  });
  auto url = [&](const std::string& path) { return "http://127.0.0.1:" + std::to_string(server.Port()) + path; };
  TextureManager& manager = TextureManager::Get();
  const Picture* missing = AddPicture("missing", Pixels(1, 1));
  int answers = 0;
  auto load = [&](const std::string& address, Frame* frame, bool square = false) {
    manager.LoadImage(nullptr, address, frame, {.square = square}, nullptr, missing, [&](auto*) { answers++; });
  };
  auto answered = [&](int count) { return Eventually([&] { return RunPosted(), answers >= count; }); };

  auto *one = Scene()->Add("one")->Add<Frame>(), *two = Scene()->Add("two")->Add<Frame>(),
       *three = Scene()->Add("three")->Add<Frame>();
  load(url("/a"), one);
  load(url("/a"), two, true);
  load(url("/late"), three);
  load(url("/a"), three);  // so the late one is not shown any more
  EXPECT_TRUE(answered(3));
  EXPECT_THAT(one->shown, ElementsAre("nothing", "web " + url("/a")));
  EXPECT_THAT(two->shown, ElementsAre("nothing", "square " + url("/a")));
  EXPECT_EQ(FindPicture(two->shown[1])->size, Vec2(20, 20));
  EXPECT_EQ(three->shown.back(), "web " + url("/a"));
  EXPECT_TRUE(Eventually([&] { return downloads == 2; }));

  load(url("/a"), two);  // known by now
  EXPECT_EQ(answers, 4);
  for (const std::string& bad : {url("/huge"), url("/text"), url("/gone"), std::string()}) {
    int before = answers;
    load(bad, one);
    EXPECT_TRUE(answered(before + 1));
    EXPECT_EQ(one->shown.back(), "missing") << bad;
  }
  EXPECT_EQ(downloads, 5);
  AddPicture("photo-camera-ink", Pixels(1, 1));
  manager.LoadImage(nullptr, "images/a.png", one, {});  // no address
  EXPECT_EQ(one->shown.back(), "photo-camera-ink");
  manager.Clear();
  ResetScene();
  FreeDestroyed();
}

TEST(Pixels, ComeFromGifAndBmpToo) {
  std::vector<uint8_t> gif{'G', 'I', 'F', '8', '9', 'a', 1, 0, 1, 0, 0x80, 0, 0, 255, 0, 0, 0, 0,    0, '!', 0xF9, 4,
                           0,   0,   0,   0,   0,   ',', 0, 0, 0, 0, 1,    0, 1, 0,   0, 2, 2, 0x44, 1, 0,   ';'};
  std::vector<uint8_t> bmp{'B', 'M', 30, 0, 0, 0, 0, 0, 0, 0,  26, 0, 0, 0,   12,
                           0,   0,   0,  1, 0, 1, 0, 1, 0, 24, 0,  0, 0, 255, 0};
  for (auto& file : {gif, bmp}) EXPECT_EQ(DecodePicture(file).data, (std::vector<Color32>{{255, 0, 0, 255}}));
  gif[33] = bmp[19] = 0x7F;  // far too wide
  for (auto& file : {gif, bmp}) EXPECT_TRUE(DecodePicture(file).Empty());
}
