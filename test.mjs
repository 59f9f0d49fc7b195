// Runs before anything is installed, so it uses nothing but Node itself.
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { stripVTControlCharacters } from 'node:util'
import { buildChanged, installMissing } from './start.mjs'

/**
 * All tests, and with `--checks` everything else that has to be right before a change lands.
 * Every step runs, whatever became of those before it; the last line counts them all.
 */

const reports = '.cache/reports'
const vitestReport = `${reports}/vitest.json`
const playwrightReport = `${reports}/playwright.json`

/**
 * Undefined when a runner ended before it wrote its report; both readers below allow for that.
 */
const readReport = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined)

/**
 * Playwright nests suites in suites; this flattens them to one list of specs.
 */
const listRoads = ({ specs, suites = [] }) => [...specs, ...suites.flatMap(listRoads)]

/** Whoever sees only the end of a long output learns from it what went wrong. */
const explain = (name, messages) =>
  [name, ...stripVTControlCharacters(messages.join('\n')).slice(0, 3000).split('\n')].join('\n    ')

/**
 * `run` splits each command at its spaces and hands the parts to Node, so no argument may contain
 * a space, and each command begins with a script or one of Node's own flags.
 */
const checks = [
  { name: 'Format and lint', command: 'node_modules/@biomejs/biome/bin/biome check --error-on-warnings' },
  { name: 'Types', command: 'node_modules/typescript/bin/tsc --noEmit -p .' },
  {
    name: 'Types without a browser',
    command: 'node_modules/typescript/bin/tsc --noEmit -p tsconfig.server.json',
  },
  { name: 'Types of the database', command: '--import tsx backend/server/generate-types.ts --check' },
  { name: 'Production build', command: 'start.mjs --build' },
]

const tests = [
  {
    name: 'Tests',
    command: `node_modules/vitest/vitest.mjs run --reporter=default --reporter=json --outputFile=${vitestReport}`,
    // Both readers return the same four things in this order: how many passed, how many failed,
    // the texts of those that passed on a retry, and the texts of those that failed.
    read() {
      const report = readReport(vitestReport)
      const results = report?.testResults.flatMap((file) => file.assertionResults) ?? []
      // A test that passed yet has failure messages needed another try; the check for messages
      // leaves out those that passed at once.
      const names = (status) =>
        results
          .filter((one) => one.status === status && one.failureMessages.length)
          .map((one) => explain(one.fullName, one.failureMessages))
      return [report?.numPassedTests, report?.numFailedTests, names('passed'), names('failed')]
    },
  },
  {
    name: 'Tests in a browser',
    command: 'node_modules/@playwright/test/cli.js test --pass-with-no-tests --reporter=list,json',
    read() {
      const { stats, suites = [] } = readReport(playwrightReport) ?? {}
      const names = (status) =>
        suites
          .flatMap(listRoads)
          .filter(({ tests }) => tests.some((one) => one.status === status))
          .map(({ title, tests }) =>
            explain(
              title,
              tests.flatMap(({ results }) =>
                results.flatMap(({ errors }) => errors.map((one) => one.message)),
              ),
            ),
          )
      // Flaky tests count as passed, but are listed by name. Without a report the guard gives
      // undefined, which `run` turns into 0.
      return [stats && stats.expected + stats.flaky, stats?.unexpected, names('flaky'), names('unexpected')]
    },
  },
]

/** A step without a report is one check; one that failed without a failed test counts as one more. */
function run({ name, command, read }) {
  console.log(`\n— ${name}`)
  const { status } = spawnSync(process.execPath, command.split(' '), {
    stdio: 'inherit',
    env: { ...process.env, PLAYWRIGHT_JSON_OUTPUT_NAME: playwrightReport },
  })
  const [passed = 0, failed = 0, again = [], broken = []] = read?.() ?? [status === 0 ? 1 : 0]
  // A runner that ends with status 1 and reports no failed test gives 0 || 1, so one failure under
  // the step's own name. Two reported failures stay two.
  const wrong = failed || (status === 0 ? 0 : 1)
  return { passed, failed: wrong, again, broken: wrong && !broken.length ? [name] : broken }
}

// Has to come before the imports below, which need installed packages.
installMissing()
// Otherwise a runner that crashed early would be judged by the report of the run before.
rmSync(reports, { recursive: true, force: true })
mkdirSync(reports, { recursive: true })
const { register } = await import('tsx/esm/api')
register()
const { installBrowser } = await import('./e2e/browser.ts')
installBrowser()
// With `--checks` the build is a step of its own, where a failure is counted; here it would end
// the program at once.
if (!process.argv.includes('--checks')) buildChanged()

/**
 * Steps run one after another, checks first, so the production build is done before the tests
 * begin.
 */
const results = [...(process.argv.includes('--checks') ? checks : []), ...tests].map(run)
for (const [kind, heading] of [
  ['again', 'Passed only at the second try'],
  ['broken', 'Failed'],
]) {
  const names = results.flatMap((result) => result[kind])
  if (names.length) console.log(`\n${heading}:\n  ${names.join('\n  ')}`)
}
const sum = (kind) => results.reduce((total, result) => total + result[kind], 0)
console.log(`\n${sum('passed')} passed, ${sum('failed')} failed`)
process.exit(sum('failed') ? 1 : 0)
