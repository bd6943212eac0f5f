/*
 * Sends GET and POST requests and reports the answer to a callback, or returns it directly. Get
 * goes through the engine's WebRequest, while Post and PostWebRequest share the blocking Send.
 * Post runs it on another thread and waits without holding up the game; PostWebRequest holds its
 * caller. Instance keeps one component alive across scenes.
 */
#include "spare/http_tool.h"

#include <curl/curl.h>

#include <future>

#include "engine/assets/web.h"
#include "spare/spare_setting.h"

ENGINE_COMPONENT(HttpTool);

using engine::WebRequest;

Ref<HttpTool> HttpTool::_instacne;

namespace {

struct Answer {
  std::string body, error;  // without an error: the whole one
};

Answer Send(const std::string& url, const std::string& body) {
  Answer answer;
  const std::unique_ptr<CURL, void (*)(CURL*)> request(curl_easy_init(), curl_easy_cleanup);
  // The plus makes a plain function pointer, which curl's variadic setter needs. curl always
  // passes 1 as the size, so count is the number of bytes; returning any other number would abort
  // the transfer.
  const auto keep = +[](const char* bytes, size_t, size_t count, void* to) {
    static_cast<std::string*>(to)->append(bytes, count);
    return count;
  };
  curl_easy_setopt(request.get(), CURLOPT_URL, url.c_str());
  curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(request.get(), CURLOPT_NOPROXY, "127.0.0.1,localhost");
  // Send may run beside the main thread, where curl's timeouts must not use signals.
  curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, 20L);
  // Turns a status of 400 or above into an error.
  curl_easy_setopt(request.get(), CURLOPT_FAILONERROR, 1L);
  curl_easy_setopt(request.get(), CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
  // curl does not copy the body; it has to live until the transfer is over, as this reference
  // does.
  curl_easy_setopt(request.get(), CURLOPT_POSTFIELDS, body.c_str());
  curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, keep);
  curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &answer.body);
  const CURLcode result = curl_easy_perform(request.get());
  if (result != CURLE_OK) answer.error = curl_easy_strerror(result);
  return answer;
}

void Tell(const Answer& answer, const HttpTool::Callback& callback) {
  if (answer.error.empty()) return callback(answer.body);
  LogError("{}\n{}", answer.error, answer.body);
  // The empty braces make an empty optional, which tells a failure from an empty answer.
  callback({});
}

}  // namespace

HttpTool& HttpTool::Instance() {
  if (!_instacne) {
    Ref<Object> home = Find("HttpTool");
    if (!home) home = engine::NewObject("HttpTool");
    engine::KeepAcrossScenes(home);
    _instacne = home->GetOrAdd<HttpTool>();
  }
  return *_instacne;
}

void HttpTool::OnCreate() {
  baseUrl = SpareSetting("HttpTool.baseUrl");
  sKey = SpareSetting("HttpTool.sKey");
  // Holds a copy of the key: a later change of sKey does not reach the header.
  requestHeader = {{"Content-Type", "application/json"}, {"sKey", sKey}};
}

Task HttpTool::Get(std::string methodName, Callback callback) {
  const auto request = WebRequest::Get(baseUrl + methodName, requestHeader);
  co_await request;
  Tell({request->Body(), request->Error()}, callback);
}

Task HttpTool::Post(int methodType, std::string jsonString, Callback callback) {
  const std::string url = methodType == 0 ? baseUrl + "messagecode" : baseUrl;
  std::future<Answer> answer = std::async(std::launch::async, Send, url, jsonString);
  // A wait of zero seconds just asks whether the thread is done.
  co_await Until([&answer] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  Tell(answer.get(), callback);
}

std::string HttpTool::PostWebRequest(const std::string& postUrl, const std::string& paramData) {
  // Can hold the caller for up to the 20 seconds set in Send.
  const Answer answer = Send(postUrl, paramData);
  if (answer.error.empty()) return answer.body;
  LogInfo("ex{}", answer.error);
  return "";
}
