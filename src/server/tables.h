#pragma once

#include "server/sql.h"

namespace tundrel::server {

/// Makes the tables that are missing. Several servers may start at once.
void MakeTables(Sql& sql);

}  // namespace tundrel::server
