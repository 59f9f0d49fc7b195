/** So long it may be quiet before each side asks whether the other one is still there. */
const QUIET_S = 10

/** How long a statement is waited for. The database gives up before, see also `acting.ts`, and says so. */
const PATIENCE_MS = 10_000

/**
 * How every connection is made. A host that vanishes says nothing, nor does it hear a goodbye: whoever waits gives up by himself, and
 * the database lets go of what a lost connection has locked. Without `patience` a statement may take as long as it needs.
 */
export const connectTo = (address: string, patience = PATIENCE_MS) => ({
  connectionString: address,
  connectionTimeoutMillis: patience || PATIENCE_MS,
  query_timeout: patience,
  statement_timeout: patience && patience - 2000,
  // Statements that don't wait for each other's result travel together. A late answer closes the connection.
  pipeline: true,
  keepAlive: true,
  keepAliveInitialDelayMillis: QUIET_S * 1000,
  // A time without an offset is Moscow time.
  options: `-c TimeZone=Europe/Moscow -c tcp_keepalives_idle=${QUIET_S} -c tcp_keepalives_interval=5 -c tcp_user_timeout=${3 * QUIET_S}s`,
})
