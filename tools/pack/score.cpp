/*
 * Turns a sound recipe, a text with one instruction a line, into a Score of voices and timed
 * notes. The first word decides how a line is read; if it is no keyword it names the voice that
 * plays the rest. Tempo, voices and phrases hold from their line on, so they must stand above the
 * notes that use them. Each line of notes starts again at time 0, which lets lines sound together.
 * Bad lines don't stop the reading: their mistakes are collected and thrown together at the end.
 */
#include "tools/pack/score.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <sstream>

#include "engine/fields.h"

namespace pack {

namespace {

using engine::BadField;

constexpr float kLongest = 180;  // seconds
constexpr size_t kMostNotes = 20000;
constexpr float kLowestPitch = 10, kHighestPitch = 11000;

const std::map<std::string, Wave> kWaves = {{"sine", Wave::Sine},     {"triangle", Wave::Triangle},
                                            {"square", Wave::Square}, {"saw", Wave::Saw},
                                            {"noise", Wave::Noise},   {"string", Wave::String}};

// Ties a word of a voice line to the field it fills and to its upper limit; the lower one is 0 for
// all.
struct Setting {
  float Voice::*field;
  float most;
};
const std::map<std::string, Setting> kSettings = {
    {"attack", {&Voice::attack, 20}},        {"decay", {&Voice::decay, 20}},     {"release", {&Voice::release, 20}},
    {"sustain", {&Voice::sustain, 1}},       {"volume", {&Voice::volume, 10}},   {"low", {&Voice::low, kHighestPitch}},
    {"high", {&Voice::high, kHighestPitch}}, {"scatter", {&Voice::scatter, 20}},
};

float ToNumber(const std::string& text, float least, float most) {
  float number = 0;
  engine::field_text::Parse(number, text);
  // Written as a negation so that NaN, for which every comparison is false, is refused too.
  if (!(number >= least && number <= most)) throw BadField(fmt::format("'{}' is not from {} to {}", text, least, most));
  return number;
}

// "A4", "C#5", "Eb3" or a number of Hz.
float ToPitch(const std::string& text) {
  static constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G, above C
  if (text.empty() || text[0] < 'A' || text[0] > 'G') return ToNumber(text, kLowestPitch, kHighestPitch);
  int step = kSteps[text[0] - 'A'];
  // Where the octave digit stands: 1, or 2 after a sharp or flat.
  size_t octave = 1;
  if (text.size() > 1 && (text[1] == '#' || text[1] == 'b')) step += text[octave++] == '#' ? 1 : -1;
  // Equal temperament around A4, which is step 9 in octave 4. "C#5" has step 1: 440 * 2^(-8/12 + 5
  // - 4) is about 554 Hz. "Cb4" has step -1 and so comes out as B3.
  return 440 * std::exp2((step - 9) / 12.0f + ToNumber(text.substr(octave), 0, 9) - 4);
}

class ScoreReader {
 public:
  explicit ScoreReader(const engine::ContentFile& recipe) : recipe_(recipe) {}

  Score Read() {
    std::istringstream lines(recipe_.text);
    engine::Mistakes mistakes;
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
      ++number;
      // "#" begins a comment, but for the one in C#4.
      if (const size_t comment = line.starts_with('#') ? 0 : line.find(" #"); comment != std::string::npos)
        line.resize(comment);
      try {
        ReadLine(line);
      } catch (const std::invalid_argument& error) {
        mistakes.Add(recipe_.name, number, error.what());
      }
    }
    if (score_.notes.empty() && !mistakes.Any()) mistakes.Add(recipe_.name, std::max(number, 1), "no notes");
    mistakes.Throw();
    // Moves the result out, so a reader serves for one Read.
    return std::move(score_);
  }

 private:
  void ReadLine(const std::string& line) {
    std::string spaced;  // brackets are words of their own
    // "(C4 G4):4" is split into "(", "C4", "G4" and "):4"; the length stays with the closing
    // bracket, where ReadNote looks for it.
    for (char c : line) spaced += c == '(' ? "( " : c == ')' ? " )" : std::string(1, c);
    std::istringstream text(spaced);
    words_.clear();
    for (std::string word; text >> word;) words_.push_back(word);
    at_ = 0;
    if (words_.empty()) return;

    const std::string first = Next();
    if (first == "tempo") {
      // Seconds for one beat: tempo 120 gives 0.5, and "length 8" below it then means 4 seconds.
      // Lines above the first tempo count one second a beat.
      beat_ = 60 / ToNumber(Next(), 10, 400);
    } else if (first == "length") {
      score_.length = ToNumber(Next(), 0.01f, 1000) * beat_;
      if (score_.length > kLongest) throw BadField("longer than three minutes");
    } else if (first == "loop") {
      score_.loops = true;
    } else if (first == "echo") {
      score_.echo_after = ToNumber(Next(), 0.01f, 8) * beat_;
      score_.echo_strength = ToNumber(Next(), 0, 0.8f);
    } else if (first == "room") {
      score_.room = ToNumber(Next(), 0.1f, 10);
      score_.room_strength = ToNumber(Next(), 0, 2);
    } else if (first == "voice") {
      ReadVoice();
    } else if (first == "phrase") {
      const std::string& name = Next();
      // Kept as plain words; mistakes in them show only on a line that plays the phrase.
      phrases_[name] = {words_.begin() + 2, words_.end()};
      at_ = words_.size();
    } else {
      ReadNotes(first);
    }
    // Every branch leaves at_ behind the last word it used, so whatever remains is an error, like
    // the 3 in "tempo 120 3".
    if (at_ < words_.size()) throw BadField("'" + words_[at_] + "' is too much");
  }

  const std::string& Next() {
    if (at_ == words_.size()) throw BadField("the line ends too early");
    return words_[at_++];
  }

  void ReadVoice() {
    Voice voice;
    voice.name = Next();
    const auto wave = kWaves.find(Next());
    if (wave == kWaves.end()) throw BadField("'" + words_[at_ - 1] + "' is no wave");
    voice.wave = wave->second;
    while (at_ < words_.size()) {
      const std::string name = Next();
      if (const auto setting = kSettings.find(name); setting != kSettings.end()) {
        voice.*setting->second.field = ToNumber(Next(), 0, setting->second.most);
      } else if (name == "partial") {
        const float ratio = ToNumber(Next(), 0.1f, 30);
        voice.partials.push_back({ratio, ToNumber(Next(), 0, 10)});
      } else if (name == "band") {
        voice.bands.push_back(ToNumber(Next(), kLowestPitch, kHighestPitch / 2));
      } else if (name == "vibrato") {
        voice.vibrato = ToNumber(Next(), 0, 50);
        voice.depth = ToNumber(Next(), 0, 1);
      } else {
        throw BadField("a voice has no '" + name + "'");
      }
    }
    // Reached only if the whole line was right. After a bad voice line, the notes that name this
    // voice may complain as well.
    score_.voices.push_back(std::move(voice));
  }

  // "at 4 x2 C4 E4:2 - (C4 G4):4"
  void ReadNotes(const std::string& name) {
    // Searched from the back, so a voice defined again counts from there on, while earlier notes
    // keep the index of the old one.
    const auto voice =
        std::find_if(score_.voices.rbegin(), score_.voices.rend(), [&](const Voice& one) { return one.name == name; });
    if (voice == score_.voices.rend()) throw BadField("no voice is called '" + name + "'");
    // The distance to rend turns the reverse iterator into an index: the last of three voices is 3
    // - 1 = 2.
    voice_ = static_cast<int>(score_.voices.rend() - voice) - 1;
    now_ = 0;
    int times = 1;
    // "at" and "x" may come in either order; the first other word begins the notes.
    for (; at_ < words_.size(); ++at_) {
      const std::string& word = words_[at_];
      if (word == "at" && at_ + 1 < words_.size()) {
        now_ = ToNumber(words_[++at_], 0, 1000) * beat_;
      } else if (word.starts_with('x')) {
        times = static_cast<int>(ToNumber(word.substr(1), 1, 10000));
      } else {
        break;
      }
    }
    const size_t first = at_;
    if (first == words_.size()) throw BadField("no notes");
    SpellOutPhrases();
    for (; times > 0; --times) {
      // Goes back to the first note but leaves now_ alone, so each repeat follows on from the one
      // before.
      at_ = first;
      while (at_ < words_.size()) ReadNote();
    }
  }

  // "=Dm" stands for the notes of the phrase "Dm".
  void SpellOutPhrases() {
    // Words before at_ are kept, so the index of the first note stays valid. Words from a phrase
    // are not looked at again: a "=" inside a phrase is not spelled out.
    std::vector<std::string> notes(words_.begin(), words_.begin() + static_cast<ptrdiff_t>(at_));
    for (size_t i = at_; i < words_.size(); ++i) {
      if (!words_[i].starts_with('=')) {
        notes.push_back(words_[i]);
        continue;
      }
      const auto phrase = phrases_.find(words_[i].substr(1));
      if (phrase == phrases_.end()) throw BadField("no phrase is called '" + words_[i].substr(1) + "'");
      notes.insert(notes.end(), phrase->second.begin(), phrase->second.end());
    }
    words_ = std::move(notes);
  }

  void ReadNote() {
    std::vector<std::string> pitches;
    std::string word = Next();
    if (word == "(") {
      while (!(word = Next()).starts_with(')')) pitches.push_back(word);
    }
    // The strength is cut off before the length is read, so it must come last: "E4:2*0.5" is E4
    // for two beats at half strength.
    const size_t star = word.find('*');
    const float strength = star == std::string::npos ? 1 : ToNumber(word.substr(star + 1), 0, 2);
    word = word.substr(0, star);
    const size_t colon = word.find(':');
    const float length = colon == std::string::npos ? beat_ : ToNumber(word.substr(colon + 1), 0.001f, 1000) * beat_;
    if (pitches.empty()) pitches.push_back(word.substr(0, colon));
    for (const std::string& pitch : pitches)
      if (pitch != "-") AddNote(pitch, length, strength);
    // Once for each word: the notes of a chord share their start, and a rest "-" only moves the
    // time on.
    now_ += length;
    if (now_ > kLongest) throw BadField("longer than three minutes");
  }

  void AddNote(const std::string& pitch, float length, float strength) {
    const size_t glide = pitch.find('>');
    const float from = ToPitch(pitch.substr(0, glide));
    // "C4>C5" glides from about 262 to 523 Hz; without ">" both ends are the same.
    const float to = glide == std::string::npos ? from : ToPitch(pitch.substr(glide + 1));
    if (score_.notes.size() == kMostNotes) throw BadField("too many notes");
    score_.notes.push_back({voice_, now_, length, from, to, strength});
  }

  const engine::ContentFile& recipe_;
  Score score_;
  std::map<std::string, std::vector<std::string>> phrases_;
  float beat_ = 1;  // seconds
  std::vector<std::string> words_;
  size_t at_ = 0;
  int voice_ = 0;
  float now_ = 0;
};

}  // namespace

Score ReadScore(const engine::ContentFile& recipe) { return ScoreReader(recipe).Read(); }

}  // namespace pack
