#pragma once

// The names that the whole game uses without a prefix.

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/fields.h"
#include "engine/log.h"
#include "engine/value.h"
#include "engine/world.h"

using engine::AnyAsset;
using engine::Asset;
using engine::Color;
using engine::Component;
using engine::Destroy;
using engine::Fields;
using engine::Find;
using engine::Instantiate;
using engine::Keep;
using engine::LogError;
using engine::LogInfo;
using engine::LogWarning;
using engine::NextFrame;
using engine::Object;
using engine::Quat;
using engine::RealSeconds;
using engine::Ref;
using engine::Seconds;
using engine::Task;
using engine::TaskId;
using engine::Template;
using engine::Time;
using engine::Until;
using engine::Value;
using engine::Values;
using engine::Vec2;
using engine::Vec3;
