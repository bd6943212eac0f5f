/*
 * Writes lines at the engine's info, warning or error level, with a letter for the level and a
 * color tag around the message.
 */
#include "frame/log_util.h"

#include "engine/log.h"

void LogUtil::I(std::string_view msg) { engine::LogInfo("I-----<color=green>{}</color>", msg); }
void LogUtil::U(std::string_view msg) { engine::LogInfo("U-----<color=blue>{}</color>", msg); }
void LogUtil::W(std::string_view msg) { engine::LogWarning("W-----<color=yellow>{}</color>", msg); }
void LogUtil::E(std::string_view msg) { engine::LogError("E-----<color=red>{}</color>", msg); }
