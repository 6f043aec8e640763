/*
 * Applies RECORD to a server's entry and to the asset listing them.
 */
#include "net/server_config.h"

RECORD(Tessar::Config::ServerDefinition)
RECORD(Tessar::Config::ServerConfig)
