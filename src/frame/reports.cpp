/*
 * Writes each report as one log line; properties follow the name as JSON, and an empty map adds
 * nothing.
 */
#include "frame/reports.h"

#include "engine/json.h"
#include "engine/log.h"

void TrackEvent(const std::string& name, const std::string& data) {
  engine::LogInfo("report {}{}{}", name, data.empty() ? "" : " ", data);
}

void TrackEvent(const std::string& name, const std::map<std::string, std::string>& properties) {
  TrackEvent(name, properties.empty() ? "" : engine::Json(properties).dump());
}

void TrackSecondDayEvent() { TrackEvent("TrackSecondDayEvent"); }
void AskForRating() { TrackEvent("Appraise"); }
