/*
 * Runs logWithoutWaiting in a process of its own, on a terminal whose output nobody takes.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { expect, it } from 'vitest'

it.runIf(process.platform === 'linux')('goes on when nobody reads its terminal', async () => {
  const log = new URL('log.ts', import.meta.url)
  const program = `import('${log}').then(({ logWithoutWaiting }) => {
    logWithoutWaiting()
    console.log('word '.repeat(100_000))
    process.exit(7)
  })`
  // Gives it a terminal, whose text stays in a pipe that is never read.
  const command = `"$NODE" --import tsx -e "$PROGRAM"`
  const env = { ...process.env, NODE: process.execPath, PROGRAM: program }
  const terminal = spawn('script', ['-qec', command, '/dev/null'], {
    env,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // Code 7 comes from the line after the 500,000 characters, and script hands it on: a process
  // stuck in writing would never get there.
  expect(await once(terminal, 'exit')).toEqual([7, null])
})
