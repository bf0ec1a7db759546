#pragma once

#include "server/sql.h"

namespace tundrel::server {

/// Brings the tables to the form that this version works with, once. Several servers may start at once, and older ones
/// may go on meanwhile.
void MakeTables(Sql& sql);

}  // namespace tundrel::server
