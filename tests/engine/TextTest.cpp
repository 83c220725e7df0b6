#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "engine/base/Log.h"
#include "engine/draw/NullRenderer.h"
#include "engine/frame/Time.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextPainter.h"
#include "engine/text/Utf8.h"

namespace {

std::string Letters(const MarkupText& markup, size_t first = 0, size_t end = SIZE_MAX) {
  std::string text;
  for (size_t i = first; i < std::min(end, markup.letters.size()); i++) AppendCodePoint(text, markup.letters[i].code);
  return text;
}

// Every run as "letters[what differs from plain text of size 36]".
std::string Runs(std::string_view text) {
  MarkupText markup;
  ReadMarkup(text, {}, markup);
  std::string all;
  for (size_t i = 0, letter = 0; i < markup.runs.size(); i++) {
    const TextRun& run = markup.runs[i];
    for (; letter < markup.letters.size() && markup.letters[letter].run == i; letter++) {
      AppendCodePoint(all, markup.letters[letter].code);
    }
    std::string looks;
    if (run.colored) looks += fmt::format(" #{:02X}{:02X}{:02X}", run.color.r, run.color.g, run.color.b);
    if (run.color.a != 255) looks += fmt::format(" alpha {:02X}", run.color.a);
    if (run.size != 36) looks += fmt::format(" {}", run.size);
    if (run.rise != 0) looks += fmt::format(" up {}", run.rise);
    for (int k = 0; k < 5; k++) looks += run.marks >> k & 1 ? std::string(" ") + "bius_"[k] : "";
    if (!looks.empty()) all += "[" + looks.substr(1) + "]";
  }
  return all;
}

TextLayout Layout(std::string_view text, Vec2 size, TextStyle style = {}) {
  TextLayout layout;
  layout.SetText(text);
  layout.SetStyle(style);
  layout.SetBox({0, 0, size.x, size.y});
  return layout;
}

float WidthOf(std::string_view text, TextStyle style = {}) {
  style.wrap = false;
  return Layout(text, {}, style).PreferredSize().x;
}

std::vector<std::string> Lines(TextLayout& layout) {
  std::vector<std::string> lines;
  for (const TextLine& line : layout.Lines()) {
    lines.push_back(Letters(layout.Markup(), line.first, line.end) + (line.cut ? "…" : ""));
  }
  return lines;
}

// A frame of one text, and what it left in the renderer.
const Frame& Draw(Renderer& renderer, TextLayout& text, const TextPaint& paint, Vec2 at, float scale) {
  renderer.BeginFrame({1080 * scale, 1920 * scale}, Matrix::Placed({}, 0, {scale, scale}));
  renderer.Begin(Matrix::Placed(at), 1);
  PaintText(text, paint, renderer);
  renderer.EndFrame();
  return renderer.LastFrame();
}

}  // namespace

TEST(Markup, TagsChangeTheirLetters) {
  const std::pair<const char*, const char*> cases[] = {
      {"plain", "plain"},
      {"a<color=#F00>b</color>c", "ab[#FF0000]c"},
      {"<COLOR=Red>a<Color=\"#10203040\">b</Color>c</COLOR>", "a[#FF0000]b[#102030 alpha 40]c[#FF0000]"},
      {"<size=30>a<size=+4>b</size></size><size=50%>c", "a[30]b[40]c[18]"},
      {"<size=72><voffset=-9>∞</voffset></size>", "∞[72 up -9]"},
      {"<b>a<i>b</b>c</i>d", "a[b]b[b i]c[i]d"},  // closed in any order
      {"<b><b>a</b>b</b>c", "ab[b]c"},
      {"<u>a</u><s>b</s><nobr>c</nobr>", "a[u]b[s]c[_]"},
      {"<alpha=#80>a</alpha>b", "a[alpha 80]b"},
      {"a<br>b<br/>c", "a\nb\nc"},
      {"a</b></color>b", "ab"},
      {"<color=>a<color=nothing>b<size=x>c", "abc"},  // a missing value costs the colour, not the text
      {"1 < 2 <3 <> <x> <size matters> <b", "1 < 2 <3 <> <x> <size matters> <b"},
      {"<<b></b>b><<b></b>", "<b><"},
      {"a<b></b>b", "ab"},
  };
  for (auto [text, runs] : cases) EXPECT_EQ(Runs(text), runs) << text;
}

TEST(Markup, PlayersWordsStayAsTheyWereTyped) {
  for (std::string typed : {"<", "a<b>c</b> <color=red>x", "<<b></b>", "AV<AV", "漢<漢"}) {
    TextLayout escaped = Layout(EscapeTags(typed), {}), literal = Layout(typed, {}, {.literal = true});
    EXPECT_EQ(Letters(escaped.Markup()), typed);
    EXPECT_EQ(Letters(literal.Markup()), typed);
    EXPECT_EQ(escaped.PreferredSize(), literal.PreferredSize()) << typed;
    EXPECT_EQ(escaped.PreferredSize(60), literal.PreferredSize(60)) << typed;
  }
}

TEST(Markup, SurvivesAnything) {
  std::mt19937 random(7);
  const std::string_view pieces[] = {"<b>",         "</b>", "<color=", "#FFF>", "<size=99999999999999999999>",
                                     "<size=-inf>", "<",    ">",       "=",     "\"",
                                     "<sprite=",    "漢",   "\xE6",    "\xFF",  " ",
                                     "\n",          "a"};
  NullRenderer renderer;
  TextLayout layout;
  layout.SetStyle({.minSize = 10, .align = TextAlign::Justified, .overflow = TextOverflow::Ellipsis});
  layout.SetBox({0, 0, 200, 300});
  for (int round = 0; round < 300; round++) {
    std::string text;
    for (int i = 0; i < 40; i++) text += pieces[random() % std::size(pieces)];
    layout.SetText(text);
    Draw(renderer, layout, {}, {}, 1);
    layout.LetterAt({100, 100});
  }
  std::string deep;
  for (int i = 0; i < 20000; i++) deep += "<b><i><color=red><";
  for (int i = 0; i < 20000; i++) deep += "</u></b>";
  layout.SetText(deep);
  EXPECT_EQ(layout.LetterCount(), 20000u);
}

TEST(TextLayout, WrapsWhereTheScriptAllows) {
  struct Case {
    const char *text, *asWideAs;
    std::vector<std::string> lines;
  };
  const Case cases[] = {
      {"one two three", "one two", {"one two ", "three"}},
      {"one two  ", "one two", {"one two  "}},  // spaces never begin a line
      {"one two three four, five", "one two three four,", {"one two three ", "four, five"}},  // no word ends it alone,
      {"one two three", "one two ", {"one two ", "three"}},  // unless that made the last line the longer
      {"one\n\ntwo\n", "two", {"one\n", "\n", "two\n", ""}},
      {"abcdefgh", "abcd", {"abcd", "efgh"}},  // only when the word has no other chance
      {"a bcdefgh", "bcde", {"a ", "bcde", "fgh"}},
      {"low-level -5", "level", {"low-", "level ", "-5"}},
      {"한국어는 단어", "한국어는 단", {"한국어는 ", "단어"}},
      {"漢字仮名交", "漢字仮", {"漢字仮", "名交"}},
      {"漢字仮。交", "漢字仮", {"漢字", "仮。交"}},
      {"漢字「仮」", "漢字「", {"漢字", "「仮」"}},
      {"漢字チャ", "漢字チ", {"漢字", "チャ"}},
      {"Lv 3の漢字", "Lv 3の", {"Lv 3の", "漢字"}},
      {"one <nobr>two three</nobr>", "one two three", {"one two three"}},
      {"one <nobr>two three</nobr>", "two three", {"one ", "two three"}},
      {"on<color=red>e tw</color>o", "two", {"one ", "two"}},
  };
  for (auto& [text, asWideAs, lines] : cases) {
    TextLayout layout = Layout(text, {WidthOf(asWideAs), 500});
    EXPECT_EQ(Lines(layout), lines) << text;
  }
}

TEST(TextLayout, ABoxOfThePreferredSizeHoldsTheText) {
  for (const char* text :
       {"The Moon Tower opens at dusk", "달의 탑은 해 질 녘에 열립니다.", "a <size=54>b</size> c <b>AVAW</b>",
        "月之塔在黃昏時開放，請帶上燈籠", "0.1 0.12 0.123 0.1234 0.12345 0.123456"}) {
    for (float width : {TextLayout::unlimited, 300.0f}) {
      TextLayout layout = Layout(text, {}, {.minSize = 10, .overflow = TextOverflow::Ellipsis});
      Vec2 size = layout.PreferredSize(width);
      layout.SetBox({0, 0, size.x, size.y});
      EXPECT_FALSE(layout.IsCut()) << text;
      EXPECT_EQ(layout.FontSize(), 36) << text;
      EXPECT_LE(size.x, width + 0.1f);
      EXPECT_NEAR(std::remainder(size.y, layout.Lines()[0].above + layout.Lines()[0].below), 0, 0.01f);
    }
  }
  EXPECT_EQ(Layout("", {}).PreferredSize(), Vec2{});
}

TEST(TextLayout, CutsWhatDoesNotFit) {
  struct Case {
    const char *text, *asWideAs;
    float height;
    TextStyle style;
    std::vector<std::string> lines;
  };
  constexpr TextOverflow ellipsis = TextOverflow::Ellipsis;
  const Case cases[] = {
      {"Lampback", "Lamp…", 50, {.wrap = false, .overflow = ellipsis}, {"Lamp…"}},
      {"Lamp back", "Lamp …", 50, {.wrap = false, .overflow = ellipsis}, {"Lamp…"}},
      {"Lampback", "Lampback", 20, {.wrap = false, .overflow = ellipsis}, {"Lampback"}},
      {"one two three four five", "one two…", 100, {.overflow = ellipsis}, {"one two ", "three fo…"}},
      {"one two three four", "one two…", 500, {.maxLines = 1, .overflow = ellipsis}, {"one two…"}},
      {"one two three four five",
       "one two three four…",
       500,
       {.maxLines = 1, .align = TextAlign::Center, .overflow = ellipsis},
       {"one two three four…"}},
      {"one two three four", "one two", 50, {}, {"one two ", "three ", "four"}},
      {"long line\nb", "long…", 500, {.wrap = false, .overflow = ellipsis}, {"long…", "b"}},
  };
  for (auto& [text, asWideAs, height, style, lines] : cases) {
    TextLayout layout = Layout(text, {WidthOf(asWideAs), height}, style);
    EXPECT_EQ(Lines(layout), lines) << text;
    EXPECT_EQ(layout.IsCut(), lines.back().ends_with("…") || lines[0].ends_with("…")) << text;
  }
}

TEST(TextLayout, GoesDownInSizeBeforeItIsCut) {
  TextStyle style{.size = 42, .minSize = 28, .wrap = false, .overflow = TextOverflow::Ellipsis};
  const char* text = "Collect everything";
  float width = WidthOf(text, style);
  TextLayout layout = Layout(text, {width * 35.5f / 42, 60}, style);
  EXPECT_FLOAT_EQ(layout.FontSize(), 35);
  EXPECT_FALSE(layout.IsCut());
  layout.SetBox({0, 0, width / 2, 60});
  EXPECT_FLOAT_EQ(layout.FontSize(), 28);
  EXPECT_TRUE(layout.IsCut());
  layout.SetBox({0, 0, width, 60});
  EXPECT_FLOAT_EQ(layout.FontSize(), 42);

  style.wrap = true;  // no word is torn apart while a smaller size would keep it whole
  EXPECT_EQ(Layout("a Lampback", {WidthOf("Lampback", style) * 0.9f, 200}, style).Lines().size(), 2u);
}

TEST(TextLayout, PlacesLinesInTheBox) {
  float width = WidthOf("abc");
  struct Case {
    TextAlign align;
    TextAnchor anchor;
    Vec2 capitals;  // left end and middle of the first line's capitals
  };
  const Case cases[] = {
      {TextAlign::Left, TextAnchor::Middle, {10, 120}},
      {TextAlign::Center, TextAnchor::Middle, {10 + (500 - width) / 2, 120}},
      {TextAlign::Right, TextAnchor::Top, {510 - width, 220 - 0.7f * 36}},
      {TextAlign::Justified, TextAnchor::Bottom, {10, 20 + 0.7f * 36}},
  };
  for (auto& [align, anchor, capitals] : cases) {
    TextLayout layout = Layout("abc", {}, {.align = align, .anchor = anchor});
    layout.SetBox({10, 20, 500, 200});
    Rect caret = layout.Caret(0);
    EXPECT_NEAR(caret.x, capitals.x, 0.01f);
    EXPECT_NEAR(caret.Center().y, capitals.y, 0.01f);
  }
  TextLayout justified = Layout("one two three", {WidthOf("one two") + 30, 200}, {.align = TextAlign::Justified});
  EXPECT_NEAR(justified.Caret(4).x, WidthOf("one ") + 30, 0.1f);
}

TEST(TextLayout, FindsLettersUnderTheFinger) {
  TextLayout layout = Layout("ab cd\n漢字 and more words", {200, 300}, {.align = TextAlign::Center});
  for (size_t i = 0; i < layout.LetterCount(); i++) {
    Vec2 caret = layout.Caret(i).Center();
    EXPECT_EQ(layout.LetterAt(caret + Vec2{1, 0}), i);
  }
  EXPECT_EQ(layout.LetterAt({-100, 1000}), 0u);
  EXPECT_EQ(layout.LetterAt({1000, -100}), layout.LetterCount());
  EXPECT_EQ(Layout("", {200, 50}).Caret(0), Layout("a", {200, 50}).Caret(0));
}

TEST(TextLayout, LanguagesHaveTheirOwnForms) {
  TextLayout layout = Layout("直…", {});
  GlyphId korean = layout.Markup().letters[0].id;
  float dots = layout.PreferredSize().x;
  Fonts().SetLanguage("ChineseSimplified");
  EXPECT_NE(layout.Markup().letters[0].id, korean);
  EXPECT_GT(layout.PreferredSize().x, dots);  // their "…" is a full square
  Fonts().SetLanguage("English");
  EXPECT_EQ(layout.Markup().letters[0].id, korean);
}

TEST(TextLayout, LettersThatLeanOnEachOtherStandCloser) {
  auto closer = [](const char* pair) { return WidthOf({pair, 1}) + WidthOf(pair + 1) - WidthOf(pair); };
  EXPECT_GT(closer("AV"), 0.3);
  EXPECT_GT(closer("To"), 1);
  EXPECT_NEAR(closer("HH"), 0, 0.01);
  EXPECT_NEAR(closer("fi"), 0, 1);  // not drawn as one sign
}

TEST(Fonts, AMissingFileLeavesBoxes) {
  static int errors = 0;
  LogListener before = SetLogListener([](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
  Fonts().SetFiles("no/such/font.ttc", "");
  TextLayout layout = Layout("abc", {});
  EXPECT_EQ(layout.Markup().letters[0].id, missingGlyph);
  EXPECT_GT(layout.PreferredSize().x, 0);
  EXPECT_EQ(errors, 1);
  std::string some = InstalledFonts().at(0);
  Fonts().SetFallbacks({"no/fallback.ttf", some});
  EXPECT_NE(layout.Markup().letters[0].id, missingGlyph);
  Fonts().SetFallbacks({});
  Fonts().SetFiles("", "");
  SetLogListener(before);
}

TEST(PaintText, EveryTexelIsOnePixel) {
  NullRenderer renderer;
  TextLayout layout = Layout("Sharp <b>words</b> 漢字 <size=50>48", {700, 100}, {.align = TextAlign::Center});
  for (float scale : {1.0f, 0.5f, 1.37f}) {
    Draw(renderer, layout, {.outline = 4}, {}, scale);
    const Frame& frame = Draw(renderer, layout, {.outline = 4}, {33.3f, 71.7f}, scale);
    ASSERT_EQ(frame.vertices.size(), 4u * 3 * 14);
    for (size_t i = 0; i < frame.vertices.size(); i += 4) {
      const PlacedVertex &low = frame.vertices[i], &high = frame.vertices[i + 2];
      EXPECT_NEAR(low.at.x, std::round(low.at.x), 0.01f);
      EXPECT_NEAR(low.at.y, std::round(low.at.y), 0.01f);
      EXPECT_NEAR(high.at.x - low.at.x, (high.uv.x - low.uv.x) * GlyphAtlas::pageSize, 0.01f);
      EXPECT_NEAR(high.at.y - low.at.y, (high.uv.y - low.uv.y) * GlyphAtlas::pageSize, 0.01f);
    }
  }
}

TEST(PaintText, ShowsOnlyWhatItShould) {
  NullRenderer renderer;
  TextLayout layout = Layout("<color=#F00>a</color>bc def", {400, 100});
  auto quads = [&](const TextPaint& paint) { return Draw(renderer, layout, paint, {}, 1).vertices.size() / 4; };
  EXPECT_EQ(quads({}), 6u);
  EXPECT_EQ(quads({.visibleLetters = 0}), 0u);
  EXPECT_EQ(quads({.visibleLetters = 5}), 4u);  // the space has no picture

  const Frame& outlined = Draw(renderer, layout, {.outline = 2}, {}, 1);  // shadow, outline, letters
  ASSERT_EQ(outlined.vertices.size(), 4u * 3 * 6);
  EXPECT_EQ(outlined.vertices[0].at, outlined.vertices[4 * 2 * 6].at - (Vec2{0, 5}));

  Color32 tint = Draw(renderer, layout, {.color = {0, 1, 0, 0.5f}}, {}, 1).vertices[0].color;
  EXPECT_EQ(tint, (Color32{128, 0, 0, 128}));  // premultiplied: the tag's colour, faded with the rest

  layout.SetStyle({.anchor = TextAnchor::Bottom, .overflow = TextOverflow::Clip});
  layout.SetBox({20, 30, 30, 20});
  for (const PlacedVertex& vertex : Draw(renderer, layout, {}, {}, 1).vertices) {
    EXPECT_TRUE(vertex.at.x >= 20 && vertex.at.x <= 50 && vertex.at.y >= 30 && vertex.at.y <= 50);
  }
}

TEST(PaintText, PicturesStandBetweenTheWords) {
  NullRenderer renderer;
  for (std::string name : {"coin", "sprite_2", "arrows_0"}) AddPicture(name, Pixels(30, 20), 1);
  const std::pair<const char*, const char*> cases[] = {
      {"a<sprite=\"Goods\" name=\"coin\">b", "coin"},
      {"a<sprite name=coin>b", "coin"},
      {"a<Sprite index=2>b", "sprite_2"},
      {"a<sprite=\"arrows\" index=0>b", "arrows_0"},
  };
  for (auto [text, name] : cases) {
    TextLayout layout = Layout(text, {400, 100});
    EXPECT_THAT(layout.Markup().pictures, testing::ElementsAre(FindPicture(name))) << text;
    float width = layout.Caret(2).x - layout.Caret(1).x;
    EXPECT_NEAR(width, 1.5f * 1.2f * 36, 0.01f);
    const Frame& frame = Draw(renderer, layout, {}, {}, 1);
    EXPECT_EQ(frame.vertices.size(), 12u);
    EXPECT_TRUE(std::ranges::any_of(frame.vertices, [&](auto& v) { return v.at.x == layout.Caret(1).x; })) << text;
  }
}

TEST(GlyphAtlas, NeverPaintsOverWhatAFrameHasDrawn) {
  struct Recorder : NullRenderer {
    struct Part {
      TextureId texture;
      Rect at;
    };
    std::vector<Part> parts;
    void UpdateTexture(TextureId texture, int x, int y, int width, int height, const void*) override {
      parts.push_back({texture, Rect{float(x), float(y), float(width), float(height)}});
    }
  } renderer;
  GlyphAtlas atlas(1);
  size_t pages = 0;
  char32_t code = U'一';
  for (int frame = 0; frame < 6; frame++) {
    SampleClock();
    atlas.BeginText();
    renderer.parts.clear();
    for (int i = 0; i < 60; i++) atlas.Find(GlyphStyle(120, 0), Fonts().Letter(code++, false).id);
    for (size_t a = 0; a < renderer.parts.size(); a++) {
      for (size_t b = 0; b < a; b++) {
        bool sameTexture = renderer.parts[a].texture == renderer.parts[b].texture;
        EXPECT_FALSE(sameTexture && renderer.parts[a].at.Overlaps(renderer.parts[b].at));
      }
    }
    if (frame == 2) pages = atlas.PageCount();
  }
  EXPECT_EQ(atlas.PageCount(), pages) << "old pages are not used again";
  const Glyph first = atlas.Find(GlyphStyle(120, 0), Fonts().Letter(U'一', false).id);
  EXPECT_GT(first.area.width, 0);
}
