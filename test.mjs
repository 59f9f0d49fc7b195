// Runs before anything is installed, so it uses nothing but Node itself.
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { buildChanged, installMissing } from './start.mjs'

/**
 * All tests, and with `--checks` everything else that has to be right before a change lands.
 * Every step runs, whatever became of those before it; the last line counts them all.
 */

const reports = '.cache/reports'
const vitestReport = `${reports}/vitest.json`
const playwrightReport = `${reports}/playwright.json`

const readReport = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined)

const checks = [
  { name: 'Format and lint', command: 'node_modules/@biomejs/biome/bin/biome check --error-on-warnings' },
  { name: 'Types', command: 'node_modules/typescript/bin/tsc --noEmit -p .' },
  { name: 'Types of the database', command: '--import tsx backend/server/generate-types.ts --check' },
  { name: 'Production build', command: 'node_modules/vite/bin/vite.js build --logLevel warn' },
]

const tests = [
  {
    name: 'Tests',
    command: `node_modules/vitest/vitest.mjs run --reporter=default --reporter=json --outputFile=${vitestReport}`,
    count() {
      const report = readReport(vitestReport)
      return report && [report.numPassedTests, report.numFailedTests]
    },
  },
  {
    name: 'Tests in a browser',
    command: 'node_modules/@playwright/test/cli.js test --pass-with-no-tests --reporter=list,json',
    count() {
      const stats = readReport(playwrightReport)?.stats
      return stats && [stats.expected + stats.flaky, stats.unexpected]
    },
  },
]

/** A step without a count of its own is one check; one that failed without a failed test counts as one more. */
function run({ name, command, count }) {
  console.log(`\n— ${name}`)
  const { status } = spawnSync(process.execPath, command.split(' '), {
    stdio: 'inherit',
    env: { ...process.env, PLAYWRIGHT_JSON_OUTPUT_NAME: playwrightReport },
  })
  const [passed, failed] = count?.() ?? [status === 0 && !count ? 1 : 0, 0]
  return [passed, failed || (status === 0 ? 0 : 1)]
}

installMissing()
rmSync(reports, { recursive: true, force: true })
mkdirSync(reports, { recursive: true })
const { register } = await import('tsx/esm/api')
register()
const { installBrowser } = await import('./e2e/browser.ts')
installBrowser()
if (!process.argv.includes('--checks')) buildChanged()

const results = [...(process.argv.includes('--checks') ? checks : []), ...tests].map(run)
const sum = (at) => results.reduce((total, result) => total + result[at], 0)
console.log(`\n${sum(0)} passed, ${sum(1)} failed`)
process.exit(sum(1) ? 1 : 0)
