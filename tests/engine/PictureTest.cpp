/*
 * Tests how named pictures, atlases and picture files behave, without a screen. Most tests first
 * make a renderer that keeps the pixels of its textures, then add pictures by AddPicture or by
 * AtlasBuilder and LoadAtlas, look them up by name and read colours back. Names are shared between
 * tests, so each test uses names of its own. Pointers from FindPicture are held across replacing
 * and removing, because following such changes is part of what is tested.
 */
#include <SDL_image.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/NullRenderer.h"
#include "engine/draw/PictureTones.h"

namespace {

// Keeps textures, so that tests can look up what a picture shows.
class KeepingRenderer : public NullRenderer {
 public:
  // Layers lie below each other in one tall picture, with the height of a single layer kept beside
  // it. The id is the index plus one, shifted by 8 bits: the first texture gets 256, and the low
  // bits are free for a layer.
  TextureId MakeTexture(TextureKind, int width, int height, const void* pixels, int layers) override {
    Pixels made(width, height * layers);
    if (pixels) std::memcpy(made.data.data(), pixels, made.data.size() * sizeof(Color32));
    textures.push_back({std::move(made), height});
    return TextureId(textures.size()) << 8;
  }
  // Keeps the promise at once, so that a test can look at the pixels without waiting. An empty
  // result is passed on as null, for which MakeTexture copies nothing.
  TextureId PromiseTexture(std::function<Pixels()> promise) override {
    Pixels pixels = promise();
    return MakeTexture(TextureKind::Color, pixels.width, pixels.height, pixels.Empty() ? nullptr : pixels.data.data(),
                       1);
  }
  // Empties the slot but does not erase it, because ids are indices and later textures would move.
  // Tests recognise a freed texture by its empty pixels.
  void FreeTexture(TextureId texture) override { textures[StackOf(texture) - 1] = {}; }

  // `place` runs from 0 to 1 across the picture with y upwards, while rows run downwards, hence 1
  // - at.y. On layer 2 of a texture with layers 128 high, at.y = 0.75 leads to row 256 + 32 = 288.
  // At at.y = 0 the row would already belong to the next layer, so places must lie inside.
  const Color32& At(const Picture& picture, Vec2 place) const {
    const auto& [pixels, height] = textures[StackOf(picture.texture) - 1];
    Vec2 at = picture.uv.At(place);
    return pixels.Row(int(LayerOf(picture.texture)) * height + int((1 - at.y) * height))[int(at.x * pixels.width)];
  }

  std::vector<std::pair<Pixels, int>> textures;
};

// Every pixel says where it lies in which picture.
Pixels Numbered(int width, int height, uint8_t number) {
  Pixels pixels(width, height);
  // Red is the column, green the row from the top: pixel 7 of a picture 5 wide becomes {2, 1,
  // number, 255}. Sizes must stay within 256 for this to be unique.
  for (int i = 0; i < width * height; i++) pixels.data[i] = {uint8_t(i % width), uint8_t(i / width), number, 255};
  return pixels;
}

TEST(Pictures, TonesInANameMeanTheOutlinedFormAndFollowIt) {
  KeepingRenderer renderer;
  EXPECT_FALSE(HasPicture("kettle:green"));
  AddPicture("kettle", Pixels(4, 4));
  const Picture* outlined = AddPicture("kettle-ink", Pixels(8, 8));
  // The tones after the colon lead to the texture of kettle-ink, not to that of kettle. The
  // pointer is used again below, after that texture has been replaced.
  const Picture* toned = FindPicture("kettle:#FF0000 #0000FF");
  EXPECT_EQ(toned->texture, outlined->texture);
  EXPECT_EQ(TonesOf(*toned), (Tones{{1, 0, 0}, {0, 0, 1}}));
  EXPECT_EQ(TonesOf(*outlined), Tones());
  EXPECT_FALSE(HasPicture("kettle:nonsense"));

  AddPicture("kettle-ink", Pixels(16, 16));  // as after a download
  EXPECT_EQ(toned->texture, outlined->texture);
  RemovePicture("kettle-ink");
  RemovePicture("kettle");
  // The name is still read through the old pointer, so the picture object must outlive its
  // removal.
  EXPECT_FALSE(HasPicture(toned->name));
}

TEST(Atlas, KeepsEveryPictureAndWhatBelongsToIt) {
  KeepingRenderer renderer;
  AtlasBuilder builder;
  for (int i = 0; i < 60; i++) {
    Picture picture{.name = "atlas" + std::to_string(i), .size = {float(i + 1), 5}, .pivot = {0.25f, 2}};
    if (i == 7) picture.stretch = {1, 2, 3, 4};
    // The pixels have another size than the picture claims: number 7 has 10 by 12 pixels but a
    // size of 8 by 5. As 53 and 60 share no factor, all 60 heights differ, which gives the packing
    // uneven work.
    builder.Add(picture, Numbered(i * 37 % 50 + 1, i * 53 % 60 + 1, uint8_t(i)), i == 7 ? "atlas3" : "");
  }
  std::vector<uint8_t> file = builder.Build(128);
  ASSERT_TRUE(LoadAtlas(file, "test"));
  EXPECT_GT(renderer.textures.size(), 1u) << "the test needs several pages";

  for (int i = 0; i < 60; i++) {
    int width = i * 37 % 50 + 1, height = i * 53 % 60 + 1;
    ASSERT_TRUE(HasPicture("atlas" + std::to_string(i)));
    const Picture& picture = *FindPicture("atlas" + std::to_string(i));
    EXPECT_EQ(picture.size, (Vec2{float(i + 1), 5}));
    EXPECT_EQ(picture.pivot, (Vec2{0.25f, 2}));
    // In the corner pixels, and 2 pixels beyond them: what a smaller copy mixes in.
    for (Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
      Color32 expected{uint8_t(corner.x * (width - 1)), uint8_t((1 - corner.y) * (height - 1)), uint8_t(i), 255};
      // 0.5 is the middle of the corner pixel, -1.5 the middle of the second pixel outside of it.
      // Both must have the same colour, so the page needs a border of two repeated pixels around
      // each picture.
      for (float inset : {0.5f, -1.5f}) {
        Vec2 edge{inset / width, inset / height};
        EXPECT_EQ(renderer.At(picture, {Lerp(edge.x, 1 - edge.x, corner.x), Lerp(edge.y, 1 - edge.y, corner.y)}),
                  expected)
            << i;
      }
    }
  }
  EXPECT_EQ(FindPicture("atlas7")->stretch, (Borders{1, 2, 3, 4}));
  // The builder was given only the name of the light; after loading it is a pointer to that very
  // picture.
  EXPECT_EQ(FindPicture("atlas7")->light, FindPicture("atlas3"));
  EXPECT_EQ(FindPicture("atlas8")->light, nullptr);
}

TEST(Atlas, RefusesWhatCannotBeBuilt) {
  struct Case {
    const char* problem;
    std::vector<std::pair<std::string, Pixels>> pictures;
    std::string light;
  };
  // 126 pixels would fit a page of 128, but not with two border pixels on either side: 126 + 4 =
  // 130.
  const Case cases[] = {{"large is too large", {{"large", Pixels(126, 10)}}, ""},
                        {"two pictures are called twin", {{"twin", Pixels(1, 1)}, {"twin", Pixels(2, 2)}}, ""},
                        {"glow, the light of lamp, is missing", {{"lamp", Pixels(1, 1)}}, "glow"}};
  for (const Case& c : cases) {
    AtlasBuilder builder;
    // Add stands outside of the expectation and has to accept all of this. Only Build throws, and
    // its message must match exactly.
    for (const auto& [name, pixels] : c.pictures) builder.Add({.name = name}, pixels, c.light);
    EXPECT_THAT([&] { builder.Build(128); }, testing::ThrowsMessage<std::runtime_error>(c.problem));
  }
}

TEST(Atlas, DamagedFilesChangeNothing) {
  KeepingRenderer renderer;
  AtlasBuilder builder;
  builder.Add({.name = "damaged", .size = {3, 3}}, Numbered(3, 3, 1));
  builder.Add({.name = "damagedToo", .size = {4, 4}}, Numbered(9, 9, 2), "damaged");
  const std::vector<uint8_t> file = builder.Build();
  for (size_t length = 0; length < file.size(); length++) {
    EXPECT_FALSE(LoadAtlas(std::span(file).first(length), "cut off")) << length;
  }
  // Loading is all or nothing: even a file that lacks just its last byte leaves neither a name nor
  // a texture behind.
  EXPECT_FALSE(HasPicture("damaged"));
  EXPECT_TRUE(renderer.textures.empty());
  // Some changes do no harm, such as those in a name; none may lead outside of the file or the pages.
  for (size_t i = 0; i < file.size(); i++) {
    // Flips the lowest bit, the highest bit or all bits, so that numbers in the file change by a
    // little or by a lot.
    for (uint8_t change : {0x01, 0x80, 0xFF}) {
      std::vector<uint8_t> damaged = file;
      damaged[i] ^= change;
      LoadAtlas(damaged, "damaged");
    }
  }
  EXPECT_FALSE(LoadAtlas("no/such/file"));
}

TEST(Atlas, GivesWayToANewerOne) {
  KeepingRenderer renderer;
  auto load = [](std::vector<std::string> names) {
    AtlasBuilder builder;
    for (auto& name : names) builder.Add({.name = name}, Numbered(3, 3, 1));
    // Each call loads under the same atlas name, which is what makes the second atlas replace the
    // first.
    return LoadAtlas(builder.Build(), "newer");
  };
  ASSERT_TRUE(load({"stays", "goes"}));
  const Picture *stays = FindPicture("stays"), *goes = FindPicture("goes");
  ASSERT_TRUE(load({"stays"}));
  EXPECT_TRUE(renderer.textures[0].first.Empty()) << "the old texture stays";
  EXPECT_EQ(renderer.At(*stays, {0.1f, 0.9f}), (Color32{0, 0, 1, 255}));
  // A picture that the newer atlas lacks is emptied, not destroyed, so pointers to it can still be
  // read.
  EXPECT_EQ(goes->texture, emptyTexture);
  EXPECT_FALSE(HasPicture("goes"));
  RemoveAtlas("newer");
  EXPECT_FALSE(HasPicture("stays"));
  EXPECT_TRUE(renderer.textures[1].first.Empty());
}

TEST(Picture, FollowsWhatIsKnownByItsName) {
  KeepingRenderer renderer;
  static int warnings;
  // Static, so that the listener can count without a capture, and therefore reset here in case the
  // test runs repeatedly.
  warnings = 0;
  LogListener before =
      SetLogListener([](LogLevel, const std::string& line) { warnings += line.find("avatar") != line.npos; });
  // An unknown name gives a placeholder instead of null. Asking twice gives the same object and
  // only one warning, and adding the picture later fills in that object.
  const Picture* picture = FindPicture("avatar");
  EXPECT_EQ(picture->texture, missingTexture);
  EXPECT_EQ(FindPicture("avatar"), picture);
  EXPECT_EQ(warnings, 1);
  EXPECT_FALSE(HasPicture("avatar"));

  EXPECT_EQ(AddPicture("avatar", Numbered(6, 4, 9), 2), picture);
  EXPECT_TRUE(HasPicture("avatar"));
  // Two pixels make one unit here, so 6 by 4 pixels become 3 by 2.
  EXPECT_EQ(picture->size, (Vec2{3, 2}));
  EXPECT_EQ(renderer.At(*picture, {0.99f, 0.99f}), (Color32{5, 0, 9, 255}));
  AddPicture("avatar", Numbered(8, 8, 9));
  EXPECT_TRUE(renderer.textures[0].first.Empty()) << "the old texture stays";

  RemovePicture("avatar");
  EXPECT_TRUE(renderer.textures[1].first.Empty());
  EXPECT_EQ(picture->texture, emptyTexture);
  EXPECT_FALSE(HasPicture("avatar"));
  EXPECT_EQ(FindPicture(""), nullptr);
  SetLogListener(before);
}

// What `save` writes to the path that it gets.
template <class Save>
std::vector<uint8_t> Saved(Save&& save) {
  // The process id keeps test programs that run side by side from writing to the same file.
  std::string path = testing::TempDir() + "pixels" + std::to_string(getpid());
  EXPECT_TRUE(save(path));
  std::ifstream stream(path, std::ios::binary);
  std::vector<uint8_t> file{std::istreambuf_iterator<char>(stream), {}};
  std::filesystem::remove(path);
  return file;
}

TEST(Pixels, FilesGiveBackWhatWasSaved) {
  Pixels pixels(3, 2, {10, 20, 30, 40});
  pixels.Row(1)[2] = {255, 0, 7, 255};
  pixels.Row(0)[0] = {0, 0, 0, 0};
  std::vector<uint8_t> file = Saved([&](auto& path) { return SavePng(pixels, path); });
  Pixels read = DecodePicture(file);
  EXPECT_EQ(read.width, 3);
  EXPECT_EQ(read.data, pixels.data);

  // The signature and header chunk of a PNG take 33 bytes, so none of these pieces holds a
  // complete header.
  for (size_t length = 0; length < 30; length++) EXPECT_TRUE(DecodePicture(std::span(file).first(length)).Empty());
  auto large = Saved([](auto& path) { return SavePng(Pixels(4097, 1), path); });
  EXPECT_TRUE(DecodePicture(large).Empty()) << "larger than textures may be";
  const std::string disguised =
      "\xFF\xD8\xFF\xC0\x01\x01\x08\x01\x01\x01\x01<svg width='6000' height='6000'><rect width='9' height='9'/></svg>";
  // The SVG inside states 6000 by 6000, more than the width of 4097 refused above, so the bytes
  // before it must not get it accepted. No byte is zero, so the string has its full length.
  EXPECT_TRUE(DecodePicture({reinterpret_cast<const uint8_t*>(disguised.data()), disguised.size()}).Empty());

  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 20, 10, 32, SDL_PIXELFORMAT_RGBA32);
  // JPEG does not keep exact colours, so only the size is compared. IMG_SaveJPG returns 0 on
  // success.
  Pixels photo = DecodePicture(Saved([&](auto& path) { return IMG_SaveJPG(surface, path.c_str(), 90) == 0; }));
  SDL_FreeSurface(surface);
  EXPECT_EQ(photo.width, 20);
  EXPECT_EQ(photo.height, 10);

  EXPECT_FALSE(SavePng(pixels, "/no/such/folder/pixels.png"));
}

}  // namespace
