#pragma once

// What nearly every component needs. Widgets, tweens, drawing and the rest are included by those who use them.

#include "base/log.h"
#include "base/shared.h"
#include "engine/async/promise.h"
#include "engine/async/wait.h"
#include "engine/loop/time.h"
#include "engine/reactive/stream.h"
#include "engine/scene/component.h"
