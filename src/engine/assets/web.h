#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

// A request to a web address (http, https) or a local file ("/some/path", "file:///some/path"). Polled:
//   auto request = WebRequest::Get(url);
//   co_await request;
// It is done in a later frame than the one that sent it at the earliest, and ends even when nobody waits any more.
class WebRequest {
 public:
  using Headers = std::map<std::string, std::string>;

  static constexpr int64_t LongestBody = 256 << 20;       // bytes; a longer answer is none
  static inline std::chrono::seconds LongestSilence{20};  // without a byte of the answer

  static std::shared_ptr<WebRequest> Get(const std::string& url, const Headers& headers = {}, float timeout = 0,
                                         int64_t longest_body = LongestBody);

  bool Done() const { return done_; }
  int64_t Downloaded() const { return downloaded_; }  // bytes so far

  // Once done:
  bool Failed() const { return !reply_.error.empty(); }  // no whole answer, or a status from 400 on
  int Status() const { return reply_.status; }           // 200 for a local file, 0 without an answer
  const std::string& Error() const { return reply_.error; }
  const std::string& Body() const { return reply_.body; }

 private:
  friend class WebLoop;
  struct Reply {
    int status = 0;
    std::string error, body;
  };

  WebRequest() = default;

  Reply reply_;
  bool done_ = false;
  std::atomic<int64_t> downloaded_ = 0;
};

void StepWeb();  // for the frame loop: what has ended since the last frame becomes done

}  // namespace engine
