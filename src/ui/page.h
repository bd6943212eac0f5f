#pragma once

#include <string>
#include <type_traits>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "ui/widgets.h"

// Base of everything that opens over the map: a template and what it shows. A page is one .cpp file without a header;
// it is opened by the name of its template, whose root carries the page's component and a PageFrame.
//   class UIMailContent : public Page {
//    public:
//     void OnStart() override { Text("contentTxt", Given<std::string>(0)); … }
//   };
//   ENGINE_COMPONENT(UIMailContent);
//   …  Page::Open("UIMailContent", {mail.Id});
class Page : public Component, public MsgListener, public Widgets {
 public:
  // On the pages' layer of the map. Empty when its frame says that it may not open now, or there is no such template.
  static Ref<Object> Open(const std::string& name, Values given = {});
  // The same as a piece of something else, without a frame of its own.
  static Ref<Object> Put(const std::string& name, Ref<Object> parent, Values given = {});
  static bool Exists(const std::string& name);  // there is such a template
  static bool IsOpen(const std::string& name);
  static void Close(const std::string& name);
  void Close();

  void OnCreate() override { SetRoot(object()); }

 protected:
  // What the opener gave, from OnStart on. Throws std::out_of_range for a missing one.
  template <class T>
  T Given(size_t index) const {
    if constexpr (std::is_same_v<T, std::string>)
      return given_.at(index).ToText();
    else
      return given_.at(index).As<T>();
  }
  size_t GivenCount() const { return given_.size(); }

 private:
  Values given_;
};
