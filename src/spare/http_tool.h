#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/names.h"

// Talks to a JSON service that wants a key in the header. Certificates are checked as for every web request.
class HttpTool : public Component {
 public:
  using Callback = std::function<void(const std::optional<std::string>& response)>;  // nothing: it failed

  static HttpTool& Instance();

  std::string baseUrl, sKey;
  std::map<std::string, std::string> requestHeader;

  Task Get(std::string methodName, Callback callback);
  Task Post(int methodType, std::string jsonString, Callback callback);                  // 0 has a name of its own
  std::string PostWebRequest(const std::string& postUrl, const std::string& paramData);  // blocks; "" when it failed

  void OnCreate() override;

 private:
  static Ref<HttpTool> _instacne;
};
