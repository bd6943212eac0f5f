/*
 * Finds a widget by walking its name from one '#' to the next: the part before the first goes to
 * engine::Find, each number picks a shown child, and the path behind it leads on from there. Any
 * part not found ends the walk with nothing.
 */
#include "ui/find_widget.h"

#include <charconv>

namespace {

Ref<Object> ShownChild(Ref<Object> list, int number) {
  for (const Ref<Object>& child : list->Children())
    if (child->ActiveInScene() && --number == 0) return child;
  return nullptr;
}

}  // namespace

Ref<Object> FindWidget(const std::string& name) {
  size_t mark = name.find('#');
  Ref<Object> object = engine::Find(name.substr(0, mark));
  while (object && mark != name.npos) {
    int number = 0;
    const char* end = std::from_chars(name.data() + mark + 1, name.data() + name.size(), number).ptr;
    object = ShownChild(object, number);
    // In "Content#2/Button_buy" the number ends at 9, so the path starts at 10. For "Content#2"
    // that lies past the end, and the child itself is returned.
    const size_t path = static_cast<size_t>(end - name.data()) + 1;  // behind the slash
    mark = name.find('#', path);
    if (object && path < name.size()) object = object->Find(name.substr(path, mark - path));
  }
  return object;
}
