/*
 * Fetches web addresses and local files on one worker thread. Get puts a transfer into sent_ and
 * wakes the worker, which runs it through libcurl or reads the file, and then puts it into ended_;
 * StepWeb moves the reply into the request and marks it done. Both queues are shared under the
 * lock. Reply and done flag of a request change only in Publish, so the thread that calls StepWeb
 * reads them without a lock, while the byte count is atomic because the worker raises it during
 * the transfer.
 */
#include "engine/assets/web.h"

#include <curl/curl.h>

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/outside.h"

namespace engine {

namespace {

constexpr long kLeastSpeed = 500;  // bytes a second; less for a while is as good as silence

// Our own machine is reached directly, whatever proxy the environment names.
bool IsLocal(const std::string& url) {
  const size_t host = url.find("://") + 3;
  return url.compare(host, 4, "127.") == 0 || url.compare(host, 9, "localhost") == 0 ||
         url.compare(host, 5, "[::1]") == 0;
}

}  // namespace

// Moves the bytes on a thread of its own, so that they flow while a frame takes long or the frame loop waits for them.
class WebLoop {
 public:
  static WebLoop& Instance() {
    static WebLoop loop;
    // Lets StepWeb do nothing until the first request, instead of starting curl and a thread.
    started_ = true;
    return loop;
  }
  static bool Started() { return started_; }

  std::shared_ptr<WebRequest> Send(const std::string& url, const WebRequest::Headers& headers, float timeout,
                                   int64_t longest_body) {
    auto transfer = std::make_unique<Transfer>();
    transfer->request.reset(new WebRequest);
    transfer->url = url;
    for (const auto& [name, value] : headers)
      transfer->headers = curl_slist_append(transfer->headers, (name + ": " + value).c_str());
    transfer->timeout = timeout;
    transfer->longest_body = longest_body;
    auto request = transfer->request;
    // Comes before the queueing, as the worker could otherwise report the arrival first.
    Outside::Expect();
    {
      std::lock_guard hold(lock_);
      sent_.push_back(std::move(transfer));
    }
    // Without it the worker could sleep in its poll for up to a second before it sees the
    // transfer.
    curl_multi_wakeup(multi_);
    return request;
  }

  void Publish() {
    std::vector<std::unique_ptr<Transfer>> ended;
    {
      std::lock_guard hold(lock_);
      // One swap holds the worker up only for a moment. The transfers are freed at the end of this
      // call, on the calling thread, which curl allows since EndTransfer has detached their
      // handles.
      ended.swap(ended_);
    }
    for (const auto& transfer : ended) {
      transfer->request->reply_ = std::move(transfer->reply);
      transfer->request->done_ = true;
    }
  }

 private:
  // Kept behind a unique_ptr so that it never moves: curl holds pointers to it and to `reason`
  // while the transfer runs.
  struct Transfer {
    std::shared_ptr<WebRequest> request;
    std::string url;
    float timeout = 0;
    int64_t longest_body = 0;
    curl_slist* headers = nullptr;
    CURL* handle = nullptr;
    char reason[CURL_ERROR_SIZE] = "";
    WebRequest::Reply reply;

    ~Transfer() {
      curl_easy_cleanup(handle);
      curl_slist_free_all(headers);
    }
  };

  WebLoop() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    thread_ = std::jthread([this](const std::stop_token& stop) { Run(stop); });
  }

  ~WebLoop() {
    thread_.request_stop();
    curl_multi_wakeup(multi_);
    thread_.join();
    // Only after the join, as the worker uses these handles until then. curl wants them detached
    // before they and then the multi handle are cleaned up. Requests still under way never become
    // done.
    for (const auto& transfer : running_) curl_multi_remove_handle(multi_, transfer->handle);
    running_.clear();
    curl_multi_cleanup(multi_);
  }

  void Run(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
      BeginSent();
      int left = 0;
      curl_multi_perform(multi_, &left);
      while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        // Both values are copied out for the call, because the message is no longer valid once
        // EndTransfer removes the handle.
        if (message->msg == CURLMSG_DONE) EndTransfer(message->easy_handle, message->data.result);
      }
      // Returns on traffic, on a wake-up or after a second; a wake-up that comes while the worker
      // is busy makes the next poll return at once.
      curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
    }
  }

  void BeginSent() {
    std::vector<std::unique_ptr<Transfer>> sent;
    {
      std::lock_guard hold(lock_);
      sent.swap(sent_);
    }
    for (auto& transfer : sent) {
      if (transfer->url.find("://") == std::string::npos) {
        ReadFile(*transfer, transfer->url);
        Arrive(std::move(transfer));
      } else if (transfer->url.starts_with("file://")) {
        int length = 0;
        char* path = curl_easy_unescape(nullptr, transfer->url.c_str() + 7, 0, &length);
        ReadFile(*transfer, std::string(path, static_cast<size_t>(length)));
        curl_free(path);
        Arrive(std::move(transfer));
      } else {
        Connect(*transfer);
        running_.push_back(std::move(transfer));
      }
    }
  }

  static void ReadFile(Transfer& transfer, const std::string& path) {
    std::error_code error;
    const auto size = std::filesystem::file_size(path, error);
    // On error `size` is the largest number of its type and no length to allocate. An empty file
    // is read as zero bytes and succeeds.
    std::string bytes(error ? 0 : size, '\0');
    std::ifstream file(path, std::ios::binary);
    if (error || !file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) {
      transfer.reply.error = "cannot read " + path + (error ? ": " + error.message() : "");
      return;
    }
    transfer.reply.status = 200;
    transfer.request->downloaded_ = static_cast<int64_t>(bytes.size());
    transfer.reply.body = std::move(bytes);
  }

  void Connect(Transfer& transfer) {
    CURL* handle = transfer.handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_URL, transfer.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    // In milliseconds, so 2.5 becomes 2500; 0 sets no limit on the whole transfer, which leaves
    // the silence limits below.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(transfer.timeout * 1000));
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, static_cast<long>(WebRequest::LongestSilence.count()));
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(WebRequest::LongestSilence.count()));
    curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, kLeastSpeed);
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer.reason);
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    if (IsLocal(transfer.url)) curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &OnBody);
    curl_multi_add_handle(multi_, handle);
  }

  static size_t OnBody(const char* bytes, size_t, size_t count, void* data) {
    auto& transfer = *static_cast<Transfer*>(data);
    // Checked before appending, so the body never passes the limit: with 10 allowed and 8 there, 3
    // more are refused.
    if (static_cast<int64_t>(transfer.reply.body.size() + count) > transfer.longest_body) {
      transfer.reply.error = "the answer is longer than " + std::to_string(transfer.longest_body) + " bytes";
      return 0;  // ends the transfer
    }
    transfer.reply.body.append(bytes, count);
    transfer.request->downloaded_ = static_cast<int64_t>(transfer.reply.body.size());
    return count;
  }

  void EndTransfer(CURL* handle, CURLcode result) {
    curl_multi_remove_handle(multi_, handle);
    const auto at =
        std::find_if(running_.begin(), running_.end(), [&](const auto& one) { return one->handle == handle; });
    auto transfer = std::move(*at);
    running_.erase(at);
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    transfer->reply.status = static_cast<int>(status);
    if (result != CURLE_OK) {
      // A reason set by OnBody is more exact than curl's write error, so it stays.
      if (transfer->reply.error.empty())
        transfer->reply.error = transfer->reason[0] ? transfer->reason : curl_easy_strerror(result);
      // No partial body is handed out, whereas a complete answer with status 400 or above keeps
      // its body next to the error.
      transfer->reply.body.clear();
    } else if (status >= 400) {
      transfer->reply.error = "the server answered with status " + std::to_string(status);
    }
    Arrive(std::move(transfer));
  }

  void Arrive(std::unique_ptr<Transfer> transfer) {
    {
      std::lock_guard hold(lock_);
      ended_.push_back(std::move(transfer));
    }
    Outside::Arrived();
  }

  static inline bool started_ = false;
  std::mutex lock_;
  std::vector<std::unique_ptr<Transfer>> sent_, ended_;  // under the lock
  std::vector<std::unique_ptr<Transfer>> running_;       // the thread's own, like multi_ but for the wake-ups
  CURLM* multi_ = nullptr;
  std::jthread thread_;
};

std::shared_ptr<WebRequest> WebRequest::Get(const std::string& url, const Headers& headers, float timeout,
                                            int64_t longest_body) {
  return WebLoop::Instance().Send(url, headers, timeout, longest_body);
}

void StepWeb() {
  if (WebLoop::Started()) WebLoop::Instance().Publish();
}

}  // namespace engine
