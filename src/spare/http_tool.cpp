#include "spare/http_tool.h"

#include <chrono>
#include <thread>

#include "engine/assets/web.h"
#include "spare/spare_setting.h"

ENGINE_COMPONENT(HttpTool);

using engine::WebRequest;

Ref<HttpTool> HttpTool::_instacne;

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
  requestHeader = {{"Content-Type", "application/json"}, {"sKey", sKey}};
}

Task HttpTool::Get(std::string methodName, Callback callback) {
  return Finish(WebRequest::Get(baseUrl + methodName, requestHeader), std::move(callback));
}

Task HttpTool::Post(int methodType, std::string jsonString, Callback callback) {
  const std::string url = methodType == 0 ? baseUrl + "messagecode" : baseUrl;
  return Finish(WebRequest::Post(url, std::move(jsonString)), std::move(callback));
}

Task HttpTool::Finish(std::shared_ptr<WebRequest> request, Callback callback) {
  co_await request;
  if (request->Failed()) {
    LogError("{}\n{}", request->Error(), request->Body());
    callback({});
  } else {
    callback(request->Body());
  }
}

std::string HttpTool::PostWebRequest(const std::string& postUrl, const std::string& paramData) {
  const auto request = WebRequest::Post(postUrl, paramData, {{"Content-Type", "application/x-www-form-urlencoded"}});
  while (!request->Done()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::StepWeb();
  }
  if (!request->Failed()) return request->Body();
  LogInfo("ex{}", request->Error());
  return "";
}
