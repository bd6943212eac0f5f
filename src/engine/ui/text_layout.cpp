/*
 * Breaks a string into lines and into runs of one look, with widths from a table instead of a
 * font. ReadGlyphs takes out the tags and notes for each glyph its width, its look and whether a
 * line may begin there. LayOut counts the lines, may then allow fewer breaks or a narrower width
 * for a better shape, adds the runs line by line and aligns them last. Runs are views into the
 * layout's own words, so these must be complete before the first run is made.
 */
#include "engine/ui/text_layout.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <stdexcept>

#include "engine/utf8.h"

namespace engine {

namespace {

constexpr int kFewLines = 3;        // a speech; the lines of a letter are filled
constexpr float kBaseline = 0.98f;  // of the size, below the top of the line
float LineHeight(float size) { return size * 6 / 5; }

// Thousandths of the size for " " to "~" in the sans face that the Chinese glyphs come with.
constexpr short kLatin[] = {224, 323, 474, 555, 555, 921, 680, 278, 338, 338, 467, 555, 278, 347, 278, 392,
                            555, 555, 555, 555, 555, 555, 555, 555, 555, 555, 278, 278, 555, 555, 555, 474,
                            946, 608, 657, 638, 688, 589, 552, 689, 728, 293, 535, 646, 543, 812, 723, 742,
                            633, 742, 635, 596, 599, 721, 575, 878, 573, 531, 603, 338, 392, 338, 555, 559,
                            606, 563, 618, 510, 620, 554, 325, 564, 607, 275, 275, 552, 284, 926, 610, 606,
                            620, 620, 388, 468, 377, 607, 521, 802, 498, 521, 475, 338, 270, 338, 555};

float WidthOf(char32_t c) {
  if (c >= ' ' && c <= '~') return kLatin[c - ' '] / 1000.0f;
  // Control characters, a line feed among them, take no room.
  if (c < ' ') return 0;
  // Outside the table widths are estimates: 0.555 of the size below 0x2010, apart from three
  // characters that count as full width like those above.
  return c < 0x2010 && c != 0xb7 && c != 0xd7 && c != 0xf7 ? 0.555f : 1.0f;
}

bool IsWide(char32_t c) { return c >= 0x2010; }
bool In(std::u32string_view set, char32_t c) { return set.find(c) != std::u32string_view::npos; }
bool EndsOnly(char32_t c) { return In(U"，。！？、；：）》」』】”’…％", c); }  // never begins a line
bool EndsPhrase(char32_t c) { return In(U" ，。！？、；：", c); }
bool BeginsOnly(char32_t c) { return In(U"（《「『【“‘￥", c); }  // never ends one

// Narrow letters part only after a space, wide ones nearly anywhere. No line begins with a space
// through this; it stays at the end of the line before, where AddLine drops it.
bool MayBreak(char32_t before, char32_t after) {
  if (after == ' ') return false;
  if (before == ' ') return true;
  return (IsWide(before) || IsWide(after)) && !EndsOnly(after) && !BeginsOnly(before);
}

std::optional<Color> ColorNamed(std::string_view text) {
  struct Named {
    std::string_view name;
    Color color;
  };
  static const Named kNamed[] = {{"red", {1, 0, 0}},        {"green", {0, 0.5f, 0}},     {"blue", {0, 0, 1}},
                                 {"yellow", {1, 1, 0}},     {"white", {1, 1, 1}},        {"black", {0, 0, 0}},
                                 {"orange", {1, 0.65f, 0}}, {"grey", {0.5f, 0.5f, 0.5f}}};
  // Names go first, since Parse throws on what it can't read. A failure here makes the tag
  // ordinary text.
  for (const Named& named : kNamed)
    if (named.name == text) return named.color;
  try {
    return Color::Parse(text);
  } catch (const std::invalid_argument&) {
    return std::nullopt;
  }
}

struct Look {
  float size;
  Color color;
  bool bold;
  bool operator==(const Look&) const = default;
};

// Looks as the tags open and close them.
class Looks {
 public:
  // The first entry is the style itself. Close never removes it, so Now has something to return.
  explicit Looks(const TextStyle& style) : open_{{"", {style.size, style.color, style.bold}}} {}
  const Look& Now() const { return open_.back().look; }

  // True when `tag`, which stands between < and >, is one of ours.
  bool Take(std::string_view tag) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    const size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals);
    std::string_view value = equals == std::string_view::npos ? "" : tag.substr(equals + 1);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    // A copy, so a tag refused further down leaves the open looks untouched.
    Look look = Now();
    if (name == "b" && value.empty()) {
      look.bold = true;
    } else if (name == "size") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), look.size);
      // The whole value must be a number, so "20px" is refused; the negated test turns away NaN as
      // well as 0 and less.
      if (error != std::errc() || end != value.data() + value.size() || !(look.size > 0)) return false;
    } else if (const auto color = name == "color" ? ColorNamed(value) : std::nullopt) {
      // The tag's alpha is multiplied by that of the style, so coloured words fade along with the
      // rest: 1 in text at 0.5 gives 0.5.
      look.color = {color->r, color->g, color->b, color->a * open_.front().look.color.a};
    } else {
      return false;
    }
    // The name is a view into the text being read, which must outlive this list.
    open_.push_back({name, look});
    return true;
  }

 private:
  struct Open {
    std::string_view name;
    Look look;
  };
  bool Close(std::string_view name) {
    // Only the innermost tag can be closed. In "<b><size=20>x</b>" the end is swallowed, but the
    // letters stay bold.
    if (open_.size() > 1 && open_.back().name == name) {
      open_.pop_back();
      return true;
    }
    return name == "color" || name == "size" || name == "b";  // a stray end changes nothing
  }
  std::vector<Open> open_;
};

struct Glyph {
  size_t at;  // in the words
  char32_t character;
  float width;
  size_t look;
  bool begins;  // a line may begin with it
};

struct Glyphs {
  std::vector<Glyph> list;
  std::vector<Look> looks;
};

Glyphs ReadGlyphs(std::string& words, std::string_view text, const TextStyle& style) {
  Glyphs glyphs;
  Looks looks(style);
  glyphs.looks.push_back(looks.Now());
  for (size_t at = 0; at < text.size();) {
    if (style.tags && text[at] == '<') {
      const size_t end = text.find('>', at);
      // A tag that isn't ours falls through, and its "<" is shown like any other character.
      if (end != std::string_view::npos && looks.Take(text.substr(at + 1, end - at - 1))) {
        if (glyphs.looks.back() != looks.Now()) glyphs.looks.push_back(looks.Now());
        at = end + 1;
        continue;
      }
    }
    const size_t from = at;
    const char32_t character = NextCharacter(text, at);
    // Dropped, so that "\r\n" breaks the line once.
    if (character == '\r') continue;
    const bool begins = !glyphs.list.empty() && MayBreak(glyphs.list.back().character, character);
    // The position counts bytes in the words, not in the text, as the two drift apart with each
    // tag.
    glyphs.list.push_back(
        {words.size(), character, WidthOf(character) * looks.Now().size, glyphs.looks.size() - 1, begins});
    words += text.substr(from, at - from);
  }
  return glyphs;
}

// The glyph behind the last one that fits, from `first` on.
size_t LineEnd(const std::vector<Glyph>& glyphs, size_t first, float width) {
  float x = 0;
  size_t last_chance = first;
  for (size_t i = first; i < glyphs.size(); ++i) {
    if (glyphs[i].character == '\n') return i;
    if (i > first && glyphs[i].begins) last_chance = i;
    x += glyphs[i].width;
    // Goes back to the last place where a line may begin, or cuts a piece that is too long by
    // itself. With glyphs 10 wide and a width of 40, "ab cd" overflows at "d" and the next line
    // begins at "c". Requiring i > first puts at least one glyph on a line, without which the
    // callers would loop forever; spaces may hang over.
    if (x > width + 0.01f && i > first && glyphs[i].character != ' ') return last_chance > first ? last_chance : i;
  }
  return glyphs.size();
}

size_t NextLine(const std::vector<Glyph>& glyphs, size_t end) {
  // Skips a single line feed, so two in a row leave an empty line between them, while one at the
  // very end adds none.
  return end < glyphs.size() && glyphs[end].character == '\n' ? end + 1 : end;
}

int CountLines(const std::vector<Glyph>& glyphs, float width) {
  int lines = 0;
  for (size_t first = 0; first < glyphs.size(); ++lines) first = NextLine(glyphs, LineEnd(glyphs, first, width));
  return lines;
}

// The width of the longest piece that can't be broken.
float LongestPiece(const std::vector<Glyph>& glyphs) {
  float longest = 0, piece = 0;
  for (const Glyph& glyph : glyphs) {
    if (glyph.begins || glyph.character == '\n') piece = 0;
    if (glyph.character != ' ') longest = std::max(longest, piece += glyph.width);
  }
  return longest;
}

// Lets lines begin only after a punctuation mark, which leaves Chinese words whole, unless that takes more lines.
void KeepPhrases(std::vector<Glyph>& glyphs, float width) {
  std::vector<Glyph> phrases = glyphs;
  for (size_t i = 1; i < phrases.size(); ++i) phrases[i].begins &= EndsPhrase(phrases[i - 1].character);
  // A phrase wider than the line would be cut in the middle of a word, so then the finer breaks
  // stay.
  if (LongestPiece(phrases) <= width && CountLines(phrases, width) == CountLines(glyphs, width))
    glyphs = std::move(phrases);
}

// The least width that takes no more lines: they get about the same length, and none has a single word left over.
float EvenWidth(const std::vector<Glyph>& glyphs, float width) {
  const int lines = CountLines(glyphs, width);
  float least = LongestPiece(glyphs), even = width;
  // A piece that fills the width already leaves nothing to narrow.
  if (least >= width) return width;
  // Halves the range while `even` keeps to the line count. Between 100 and 228 the seven steps
  // leave a gap of 1.
  for (int step = 0; step < 7; ++step) {
    const float between = (least + even) / 2;
    (CountLines(glyphs, between) > lines ? least : even) = between;
  }
  return even;
}

// Adds the runs of one line, the first at x 0, and returns how far they reach.
float AddLine(TextLayout& to, const Glyphs& glyphs, size_t first, size_t end, float baseline) {
  while (end > first && glyphs.list[end - 1].character == ' ') --end;
  float x = 0;
  for (size_t i = first; i < end;) {
    const size_t look = glyphs.list[i].look, from = i;
    float width = 0;
    for (; i < end && glyphs.list[i].look == look; ++i) width += glyphs.list[i].width;
    const size_t begin = glyphs.list[from].at;
    // Tags and carriage returns never entered the words, so a run's bytes lie together up to the
    // next glyph.
    const size_t stop = i < glyphs.list.size() ? glyphs.list[i].at : to.words.size();
    const auto& [size, color, bold] = glyphs.looks[look];
    to.runs.push_back(
        {std::string_view(to.words).substr(begin, stop - begin), {x, baseline}, width, size, color, bold});
    x += width;
  }
  return x;
}

float LineSize(const Glyphs& glyphs, size_t first, size_t end, float fallback) {
  float size = 0;
  for (size_t i = first; i < end; ++i) size = std::max(size, glyphs.looks[glyphs.list[i].look].size);
  // A line without glyphs still gets a height, from the size of the style.
  return size > 0 ? size : fallback;
}

}  // namespace

void LayOut(TextLayout& to, std::string_view text, const TextStyle& style, float width, float align) {
  to.words.clear();
  to.runs.clear();
  to.size = Vec2(0);
  to.lines = 0;
  Glyphs glyphs = ReadGlyphs(to.words, text, style);
  struct Line {
    size_t first_run;
    float width;
  };
  std::vector<Line> lines;
  // Without a limit this is 1 even if line feeds make more lines, so such text keeps its breaks as
  // they are.
  const int count = width < kNoLimit ? CountLines(glyphs.list, width) : 1;
  const bool centred = align == 0.5f && count > 1;
  if (centred || (count > 1 && count <= kFewLines)) KeepPhrases(glyphs.list, width);
  // Only the breaking uses the narrower width; the lines are still centred in the full one.
  const float longest = centred ? EvenWidth(glyphs.list, width) : width;
  size_t first = 0;
  // Runs once even for empty text, which thus has one line's height and a valid lines.front()
  // below.
  do {
    const size_t end = LineEnd(glyphs.list, first, longest);
    const float size = LineSize(glyphs, first, end, style.size);
    lines.push_back({to.runs.size(), 0});
    // As y points up, baselines go down from 0: at size 30 the first is at -29.4 and the second, a
    // line height of 36 lower, at -65.4.
    lines.back().width = AddLine(to, glyphs, first, end, -to.size.y - kBaseline * size);
    to.size = {std::max(to.size.x, lines.back().width), to.size.y + LineHeight(size)};
    first = NextLine(glyphs.list, end);
  } while (first < glyphs.list.size());
  to.lines = static_cast<int>(lines.size());
  const float room = width < kNoLimit ? width : to.size.x;
  to.start = {(room - lines.front().width) * align, 0};
  for (size_t i = 0; i < lines.size(); ++i) {
    const size_t end = i + 1 < lines.size() ? lines[i + 1].first_run : to.runs.size();
    // Done last because without a limit the room is the longest line, known only now. A line of
    // 200 in 300 moves by 50 at alignment 0.5.
    for (size_t run = lines[i].first_run; run < end; ++run) to.runs[run].at.x += (room - lines[i].width) * align;
  }
}

// Reads no tags and breaks no lines: a "<b>" counts with its three characters.
float TextWidth(std::string_view text, float size) {
  float width = 0;
  for (size_t at = 0; at < text.size();) width += WidthOf(NextCharacter(text, at)) * size;
  return width;
}

}  // namespace engine
