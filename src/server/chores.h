#pragma once

#include "server/sql.h"

namespace tundrel::server {

/// Work that waits for nobody's question, done now and then. It harms nothing when several servers do it at once.
void DoChores(Sql& sql);

}  // namespace tundrel::server
