#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <type_traits>
#include <vector>

#include "spare/tq_package.h"

// A raw connection: sends texts and records, collects whatever arrives.
class TqSocket {
 public:
  static TqSocket& GetInstance();

  TqSocket();
  ~TqSocket();

  bool Connect();  // to the address of the settings
  bool Connect(const std::string& host, int port);
  void SendLogin();
  void SendMessage(const std::string& text);  // waits at most 5 s, then the connection is closed
  // The record's size in four bytes, then the record as it lies in memory.
  template <class T>
  requires(std::is_trivially_copyable_v<T> &&
           !std::is_convertible_v<const T&, std::string_view>) void SendMessage(const T& structure) {
    const std::vector<uint8_t> bytes = StructToBytes(structure);
    const auto size = static_cast<uint32_t>(bytes.size());
    std::string packet(reinterpret_cast<const char*>(&size), sizeof size);
    packet.append(bytes.begin(), bytes.end());
    Send(packet);
  }
  void Closed();
  std::vector<TqPackage::WorldPackage> TakePackages();

  template <class T>
  requires std::is_trivially_copyable_v<T>
  static std::vector<uint8_t> StructToBytes(const T& structure) {
    std::vector<uint8_t> bytes(sizeof structure);
    std::memcpy(bytes.data(), &structure, sizeof structure);
    return bytes;
  }
  template <class T>
  requires std::is_trivially_copyable_v<T>
  static T BytesToStruct(const std::vector<uint8_t>& bytes) {
    T structure{};
    std::memcpy(&structure, bytes.data(), std::min(bytes.size(), sizeof structure));
    return structure;
  }

 private:
  class Link;

  bool Send(std::string_view bytes);
  void ReceiveSorket(const std::shared_ptr<Link>& link);
  void SplitPackage(std::string_view bytes);

  std::shared_ptr<Link> client_socket_;
  std::thread receiver_;
  std::mutex lock_;
  std::vector<TqPackage::WorldPackage> package_;
};
