#pragma once

// The records of all action commands.
#include "data/ObjectCommands_move.h"
#include "data/ObjectCommands_object.h"
#include "data/ObjectCommands_program.h"
#include "data/ObjectCommands_scene.h"
#include "data/ObjectCommands_show.h"
#include "data/ObjectCommands_sound.h"
