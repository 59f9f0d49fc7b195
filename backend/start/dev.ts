import { spawn } from 'node:child_process'
import { createServer } from 'vite'
import { learnPlatform } from '../functions/shared/platform.ts'
import { settingsScript } from '../server/http/static-files.ts'
import { readSettings } from '../server/settings.ts'
import { endWithParent } from './parent.ts'

/**
 * For work on the source: the page comes from Vite, which shows a change at once, and the backend
 * behind it starts again when one of its own files changes.
 */

const settings = readSettings()
const backendPort = settings.port + 1

const watch = ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', '--include=backend/**/*.sql']
const lifeline = ['--import', './backend/start/lifeline.mjs']
const backend = spawn(process.execPath, [...lifeline, ...watch, 'backend/start/main.ts'], {
  stdio: 'inherit',
  env: {
    ...process.env,
    PORT: String(backendPort),
    PAGE_URL: `http://${settings.host === '0.0.0.0' ? 'localhost' : settings.host}:${settings.port}`,
  },
})
Object.assign(process.env, {
  BACKEND_URL: settings.backendUrl || `http://127.0.0.1:${backendPort}`,
  BACKEND_ANON_KEY: settings.backendAnonKey,
})
// However this ends, the backend must not stay behind and hold the data folder.
process.on('exit', () => backend.kill())
process.on('SIGTERM', () => process.exit())
process.on('SIGINT', () => process.exit())
endWithParent(() => process.exit())
backend.on('exit', (code) => process.exit(code ?? 0))

const page = await createServer({
  server: {
    host: settings.host,
    port: settings.port,
    strictPort: true,
    proxy: {
      '^/((rest|auth|storage|functions|realtime)/v1|health|ws/poker)': {
        target: `http://127.0.0.1:${backendPort}`,
        ws: true,
      },
    },
  },
  plugins: [
    {
      name: 'page-settings',
      async transformIndexHtml() {
        await learnPlatform()
        return [{ tag: 'script', children: settingsScript(settings), injectTo: 'head-prepend' }]
      },
    },
  ],
})
await page.listen()
