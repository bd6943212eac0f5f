#pragma once

#include <functional>
#include <vector>

namespace engine {

// Runs `call` on the main thread, at the start of the next frame, in the order of posting. Callable from any thread.
void RunOnMainThread(std::function<void()> call);
void RunPosted();  // for the frame loop

}  // namespace engine
