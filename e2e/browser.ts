import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'

const places = [
  process.env.CHROMIUM_PATH,
  // Without windows of its own it takes a third less processor time.
  '/usr/bin/chromium-headless-shell',
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

/** A browser of the machine's own; Playwright's downloaded one is not needed. */
export function findBrowser(): string | undefined {
  return places.find((place) => place && existsSync(place))
}

export function installBrowser() {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo']
  const run = (...step: string[]) => {
    const [command = '', ...options] = [...asRoot, 'apt-get', ...step]
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    spawnSync(command, options, { stdio: 'inherit', env })
  }
  for (const name of ['chromium-headless-shell', 'chromium']) {
    if (findBrowser()) return
    run('update')
    run('install', '-y', '--no-install-recommends', name)
  }
  if (!findBrowser()) throw new Error('No Chromium found: install one, or name it in CHROMIUM_PATH')
}
