import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'

const places = [
  process.env.CHROMIUM_PATH,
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
  if (findBrowser()) return
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo']
  for (const step of [['update'], ['install', '-y', '--no-install-recommends', 'chromium']]) {
    const [command = '', ...options] = [...asRoot, 'apt-get', ...step]
    spawnSync(command, options, {
      stdio: 'inherit',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  }
  if (!findBrowser()) throw new Error('No Chromium found: install one, or name it in CHROMIUM_PATH')
}
