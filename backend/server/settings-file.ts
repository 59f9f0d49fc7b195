import { existsSync, readFileSync, statSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { isSetting } from './setting-kinds.ts'

/** Node and the system read them, and so does what we start. */
const OF_THE_SYSTEM = /^(TZ|PATH|HOME|LANG|LC_\w+|NODE_\w+|\w+_PROXY)$/i

/** Some editors on Windows write UTF-16. A mark at the beginning tells, which would become part of the first name. */
function readText(file: string): string {
  // Docker makes a folder of a file that isn't there to be mounted.
  if (statSync(file).isDirectory()) throw new Error(`${file} has to be a file, but is a folder`)
  const bytes = readFileSync(file)
  return new TextDecoder(bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf-16le' : 'utf-8').decode(bytes)
}

/** What a file of settings says, and what in it says nothing. Each line stands for itself, so that a wrong one spoils no other. */
export function readSettingsFile(file = '.env') {
  const written: Record<string, string> = {}
  const faults: string[] = []
  const lines = existsSync(file) ? readText(file).split(/\r?\n/) : []
  for (const [at, line] of lines.entries()) {
    if (/^\s*(#|$)/.test(line)) continue
    const [name = '', value = ''] = Object.entries(parseEnv(line))[0] ?? []
    const isNamed = /^\w+$/.test(name)
    if (isNamed) written[name] = value
    if (!isNamed) faults.push(`Line ${at + 1} of ${file} is not of the form NAME=value`)
    else if (!isSetting(name) && !OF_THE_SYSTEM.test(name))
      faults.push(`Line ${at + 1} of ${file}: Tavrello has no setting ${name}`)
  }
  return { written, faults }
}
