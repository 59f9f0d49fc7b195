// Runs before anything is installed, so it uses nothing but Node itself.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const [major, minor] = process.versions.node.split('.').map(Number)
// 20.18 stops here, while 20.19 and 21.0 go on.
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Tavrello needs Node 20.19 or newer. This is ${process.version}.`)
  process.exit(1)
}

// Paths below are relative to this folder, wherever the command was typed. This also runs on
// import, and `test.mjs` relies on it for its own paths.
process.chdir(dirname(fileURLToPath(import.meta.url)))

const builtFrom = '.cache/built-from'

function run(command, ...options) {
  // On Windows npm is a command script, which needs a shell to start.
  const how = { stdio: 'inherit', shell: process.platform === 'win32' }
  const { status, signal } = spawnSync(command, options, how)
  const isKilled = signal === 'SIGKILL'
  if (signal) console.error(`Ended by ${signal}${isKilled ? ': most likely there is too little memory' : ''}`)
  // A process ended by a signal has the status null, which becomes 1. Any failure ends the whole
  // program here, so code after a call of `run` can count on success.
  if (status !== 0) process.exit(status ?? 1)
}

/**
 * A missing file reads as no packages: without an install record, required packages count as
 * missing.
 */
const readPackages = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {})

/** What npm installed last time, beside what the lockfile asks for now. */
function isInstalled() {
  const installed = readPackages('node_modules/.package-lock.json')
  // The entry with the empty path is the project itself. Optional packages may be absent on this
  // platform, and development ones are not demanded in production.
  return Object.entries(readPackages('package-lock.json')).every(
    ([path, { version, optional, dev, devOptional }]) =>
      !path ||
      optional ||
      ((dev || devOptional) && process.env.NODE_ENV === 'production') ||
      installed[path]?.version === version,
  )
}

export function installMissing() {
  if (isInstalled()) return
  console.log('Installing packages…')
  run('npm', 'ci', '--no-audit', '--no-fund')
}

function hashSources() {
  const hash = createHash('sha256')
  // The path goes in beside the content, so a renamed file changes the hash as well.
  const add = (path) => hash.update(path).update(readFileSync(path))
  for (const folder of ['src', 'public']) {
    const entries = readdirSync(folder, { recursive: true, withFileTypes: true })
    const files = entries
      .filter((entry) => entry.isFile())
      .map((entry) => join(entry.parentPath ?? entry.path, entry.name))
    // Sorting keeps the hash independent of the order in which folders are read. Test files are
    // left out, so editing one causes no build.
    for (const file of files.filter((path) => !path.includes('.test.')).sort()) add(file)
  }
  for (const file of ['index.html', 'vite.config.ts', 'chunks.ts', 'package-lock.json']) add(file)
  return hash.digest('hex')
}

export function buildChanged() {
  const sources = hashSources()
  const isCurrent =
    existsSync('dist/index.html') && existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === sources
  if (isCurrent) return
  console.log('Building the application…')
  run(process.execPath, 'node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn')
  mkdirSync(dirname(builtFrom), { recursive: true })
  // Reached only after a successful build, so a failed one is tried again next time. The hash was
  // taken before building, so a file edited meanwhile also leads to a new build.
  writeFileSync(builtFrom, sources)
}

const MEASURING = ['bench', 'night', 'festival', 'city']
const OPTIONS = ['--dev', '--reset', '--build', ...MEASURING.map((name) => `--${name}`)]

// Only a direct start goes on from here; an import just gets the functions.
if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const unknown = process.argv.slice(2).filter((option) => !OPTIONS.includes(option))
  if (unknown.length) {
    console.log(`node start.mjs [${OPTIONS.join(' | ')}]\nREADME.md tells the rest.`)
    // `--help` is not among the options either, but asking for it is no error.
    process.exit(unknown.includes('--help') ? 0 : 2)
  }
  const isDev = process.argv.includes('--dev')
  const measuring = MEASURING.find((name) => process.argv.includes(`--${name}`))
  // `--bench` gives `measuring/bench`, even beside `--dev`, which then still skips the build.
  const program = measuring ? `measuring/${measuring}` : `start/${isDev ? 'dev' : 'main'}`
  installMissing()
  if (!isDev) buildChanged()
  if (process.argv.includes('--build')) process.exit()
  // Imported only now, because a static import would fail before the packages are installed. Once
  // registered, it lets Node load the TypeScript files below.
  const { register } = await import('tsx/esm/api')
  register()
  // Some of them are read as soon as a file is loaded.
  const { readSettings } = await import('./backend/server/settings.ts')
  const { readSettingsFile } = await import('./backend/server/settings-file.ts')
  try {
    // Faults in the file only warn; what is thrown here ends the start with its message alone.
    for (const fault of readSettingsFile().faults) console.warn(fault)
    readSettings()
  } catch ({ message }) {
    console.error(`\nTavrello could not start. ${message}`)
    process.exit(1)
  }
  await import('./backend/start/rest-compiler.mjs')
  await import(`./backend/${program}.ts`)
}
