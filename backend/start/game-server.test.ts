import { fork } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { POKER_PROTOCOL, REFUSED, SERVER_RESTARTS } from '../../src/poker/protocol.ts'
import { startTestBackend } from '../server/testing.ts'
import { createGameServer } from './game-server.ts'

const { url, tokens, settings, close } = await startTestBackend()
const gameServer = createGameServer()
const door = createServer().on('upgrade', gameServer.upgrade).listen(0, '127.0.0.1')
afterAll(async () => {
  door.close()
  await gameServer.close()
  await close()
})

/** Comes to a table that doesn't exist: a server that is well says so. */
const visit = () =>
  new Promise<number>((done) => {
    const { port } = door.address() as AddressInfo
    new WebSocket(`ws://127.0.0.1:${port}/ws/poker?tableId=none`, POKER_PROTOCOL).on('close', done)
  })

it('starts a game server anew that hangs, and tells players meanwhile why they wait', async () => {
  gameServer.start({ url, serviceKey: tokens.serviceKey, anonKey: settings.backendAnonKey })
  expect(await visit()).toBe(SERVER_RESTARTS)
  const isWell = { interval: 500, timeout: 120_000 }
  await expect.poll(visit, isWell).toBe(REFUSED)
  const hanging = process.env.GAME_SERVER_PID
  process.kill(Number(hanging), 'SIGSTOP')
  await new Promise((pass) => setTimeout(pass, 5000))
  expect(await visit()).toBe(SERVER_RESTARTS)
  await expect.poll(visit, isWell).toBe(REFUSED)
  expect(process.env.GAME_SERVER_PID).not.toBe(hanging)
})

it('outlives a game server that dies while nothing else is heard, and then ends at once', async () => {
  const other = createGameServer()
  other.start({ url, serviceKey: tokens.serviceKey, anonKey: settings.backendAnonKey })
  process.kill(Number(process.env.GAME_SERVER_PID), 'SIGKILL')
  // It is asked whether it is there before its end is heard of.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 1500)
  await expect.poll(() => process.env.GAME_SERVER_PID).toBe('')
  await other.close()
})

it('leaves no game server behind that is still starting when its server is killed', async () => {
  const silent = createServer(() => {}).listen(0, '127.0.0.1')
  await once(silent, 'listening')
  const { port } = silent.address() as AddressInfo
  const backend = { BACKEND_URL: `http://127.0.0.1:${port}`, BACKEND_ANON_KEY: 'a', BACKEND_SERVICE_KEY: 'b' }
  const started = fork('backend/game-server/main.ts', {
    execArgv: ['--import', 'tsx', '--import', './backend/start/rest-compiler.mjs'],
    env: { ...process.env, ...backend, PORT: '0', HOST: '127.0.0.1' },
  })
  await once(silent, 'request')
  started.disconnect()
  expect(await once(started, 'exit')).toEqual([0, null])
  silent.close()
  silent.closeAllConnections()
})
