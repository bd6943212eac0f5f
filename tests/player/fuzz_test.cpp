/*
 * Feeds broken server lines to the game to see that it neither stops nor loses its place. Garbage
 * takes real lines and damages them at random; one test sends them through the socket in batches,
 * each closed by a numbered mark that must come back in order, and the other hands broken logins
 * straight to Handle. Both end with an intact line that must still take effect.
 */
#include <gmock/gmock.h>

#include <random>

#include "tests/player/link_test.h"

namespace {

// Lines as a broken server might send them: real ones with fields exchanged, cut, filled with odd texts.
class Garbage {
 public:
  // The list must not be empty, since Line takes a remainder by its size.
  explicit Garbage(std::vector<std::string> lines) : lines_(std::move(lines)) {}

  std::string Line() {
    std::string line = lines_[Below(lines_.size())];
    // Zero to three changes, so about one line in four stays whole and keeps real data coming in.
    for (size_t changes = Below(4); changes > 0; --changes) Change(line);
    std::erase(line, '\n');
    return line;
  }

 private:
  size_t Below(size_t end) { return random_() % end; }

  void Change(std::string& line) {
    static const std::string kOdd[] = {
        "",     "0", "-1",  "2147483647", "-2147483648",     "1e30",  "nan",      "[]",   "{}", "[[",
        "null", "2", "201", "20100",      "{\"i\":\"201\"}", "[1,2]", "\xff\xfe", "../x", "\"", "|||||"};
    // One past the end is allowed, so a change can also append, and an emptied line still has a
    // valid position.
    const size_t at = Below(line.size() + 1);
    const std::string& odd = kOdd[Below(std::size(kOdd))];
    switch (Below(5)) {
      case 0:
        line.erase(at, Below(20));
        break;
      case 1:
        line.insert(at, odd);
        break;
      case 2:
        line.insert(at, 1, static_cast<char>(Below(256)));
        break;
      case 3: {  // one field, or one value inside a record
        const size_t start = line.find_first_of("|:,[", at);
        if (start == line.npos) break;
        const size_t end = line.find_first_of("|:,]}", start + 1);
        // In a024|0|1 with at = 4 the separators are at 4 and 6, so the one character at 5 gives
        // way to the odd text; between two adjacent separators it is only inserted.
        line.replace(start + 1, end == line.npos ? end : end - start - 1, odd);
        break;
      }
      case 4:
        line = line.substr(0, at) + lines_[Below(lines_.size())];
        break;
    }
  }

  std::vector<std::string> lines_;
  // The seed is fixed and mt19937 gives the same numbers everywhere, so each run sends the same
  // lines.
  std::mt19937 random_{7};
};

}  // namespace

class FuzzTest : public LinkTest {
 protected:
  FuzzTest() { engine::SetLogLevel(engine::LogLevel::None); }

  static Lines RealLines() {
    const std::string region = RegionJson("202", 500000010);
    return {"a010|28713|0|zuan|130",
            "a010|0|0|gold|50",
            "a010|0|0|scene|3",
            "a011|0|0|3|5",
            R"(a014|0|0|{"T":"43","h":[1,2,3]})",
            R"(a019|0|0|{"t":500000000,"V":{"24":1,"30":5,"32002":1}})",
            "a020|28716|2|5600.5|5|120.5|2|20|7",
            "a021|0|" + MapJson("3", region),
            "a022|0|" + region.substr(region.find(':') + 1),
            R"(a023|0|201|{"i":"20100","l":2})",
            "a024|0|1|201|0|3|2",
            "a025|28709|1|2|custom_3|150.5|7",
            "a027|0|[1,2]",
            "a028|0|2|7385|900|2|201|0|1|0|202|0|0|1",
            "a029|0|2|1|60",
            "a02a|0|500000000",
            "a030|0|{}",
            "a036|0|5",
            "a03a|0|[]",
            "a03c|0|9|2000",
            "a050|0|[1,2]",
            "a054|0|[21,22]",
            "a055|0|[211]",
            R"(a056|0|0|{"V":{"7":3}})",
            "a060|0|" + MapJson("101"),
            "a06b|0|[1]",
            R"(a06c|0|{"r":1}|{"data":[{}]})",
            R"(a080|0|{"i":1,"r":0,"title":"t","content":"c","s":1,"t":5})",
            "a084|0|1|2|3",
            "a100|0|3"};
  }
};

TEST_F(FuzzTest, NothingThatAServerSaysStopsTheGame) {
  EnterGame();
  Lines real = RealLines();
  Garbage garbage(real);
  constexpr int kLines = 100000, kMarkEvery = 100;
  int sent = 0, marks = 0;
  std::vector<int> heard;
  while (sent < kLines) {
    std::string bytes;
    for (int i = 0; i < kMarkEvery; ++i, ++sent) {
      std::string line = garbage.Line();
      std::ranges::replace(line, '|', '\r');
      // A login that makes no sense ends the connection, and the connection's own events are no lines of a server.
      if (line.starts_with("a") && !line.starts_with("a002")) bytes += line + "\r\r\n";
    }
    // Lines are handled in order, so this mark shows that the whole batch before it has been dealt
    // with.
    bytes += "a999\r0\rmark\r" + std::to_string(marks++) + "\r\r\n";
    server.SendRaw(bytes);
    ASSERT_TRUE(Await([&] {
      for (const std::string& line : Heard("Msg_ServerData(a999,0000,mark"))
        heard.push_back(std::stoi(line.substr(line.rfind(',') + 1)));
      return static_cast<int>(heard.size()) >= marks;
    })) << "after "
        << sent;
    player.UpdateTime();
  }
  // Await made sure of at least this many entries; together with the size below, no mark is lost,
  // doubled or out of order.
  for (int i = 0; i < marks; ++i) ASSERT_EQ(heard[i], i);
  EXPECT_EQ(static_cast<int>(heard.size()), marks);
  server.Send("a010|0|0|gold|77");
  EXPECT_TRUE(Await([this] { return player.m_goldNum == 77; }));
  EXPECT_TRUE(link->Connected());
}

// Goes round the socket, where a broken login would end the connection. With a single source line,
// a join puts the login behind a piece of itself.
TEST_F(FuzzTest, NorDoesWhatItSaysAtLogin) {
  Garbage garbage({LoginLine()});
  for (int i = 0; i < 20000; ++i) Handle(garbage.Line());
  Heard();
  Handle(LoginLine({{9, "55"}}));
  EXPECT_EQ(Heard("Msg_Login").size(), 1u);
  EXPECT_EQ(player.m_diamondNum, 55);
}
