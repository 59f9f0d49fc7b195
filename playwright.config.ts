import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from '@playwright/test'
import { findFreePort } from './backend/server/free-port.ts'
import { findBrowser } from './e2e/browser.ts'

// Each worker reads this file again and has to come to the same server, hence the environment.
if (!process.env.E2E_PORT) {
  process.env.E2E_PORT = `${await findFreePort()}`
  process.env.E2E_TELEGRAM_PORT = `${await findFreePort()}`
  const dataDir = mkdtempSync(join(tmpdir(), 'tavrello-e2e-'))
  process.env.E2E_DATA_DIR = dataDir
  process.on('exit', () => rmSync(dataDir, { recursive: true, force: true }))
}
const url = `http://127.0.0.1:${process.env.E2E_PORT}`

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  // Against roads that hang; how long they take is a matter of the machine.
  timeout: 600_000,
  workers: '100%',
  retries: 1,
  expect: { timeout: 60_000 },
  use: {
    baseURL: url,
    actionTimeout: 60_000,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    // Keeping the whole application on the device costs more than a road; those that go offline ask for it.
    serviceWorkers: 'block',
    contextOptions: { reducedMotion: 'reduce' },
    trace: 'on-first-retry',
    // Without a graphics card it would only be imitated, which costs as much as all the rest.
    launchOptions: { executablePath: findBrowser(), args: ['--disable-gpu'] },
  },
  webServer: {
    command: 'node start.mjs',
    url: `${url}/health`,
    timeout: 180_000,
    gracefulShutdown: { signal: 'SIGTERM', timeout: 10_000 },
    env: {
      PORT: process.env.E2E_PORT ?? '',
      HOST: '127.0.0.1',
      DATA_DIR: process.env.E2E_DATA_DIR ?? '',
      DEMO: 'on',
      EMAIL_CONFIRMATION: 'on',
      TELEGRAM_API_URL: `http://127.0.0.1:${process.env.E2E_TELEGRAM_PORT}`,
    },
  },
})
