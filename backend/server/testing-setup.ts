import { SERVER_VARIABLE, startTestServer } from './testing-database.ts'

/** Once before all test files; the result runs after the last. */
export async function setup() {
  const server = await startTestServer()
  process.env[SERVER_VARIABLE] = server.address
  return server.stop
}
