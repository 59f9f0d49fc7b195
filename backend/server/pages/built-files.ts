import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { findRoute, type PageAddress } from './address.ts'

const START = 'index.html'
const CLUB_HOST = 'src/app/ClubDomainApp.tsx'

/** A file of the build, by the name of its source. One that other files share has only a name of its own. */
type Manifest = Record<string, { file: string; name?: string; imports?: string[]; css?: string[] }>

export function readBuild(folder: string) {
  const manifest: Manifest = JSON.parse(readFileSync(join(folder, '.vite/manifest.json'), 'utf8'))
  const findSource = (screen: string) =>
    Object.keys(manifest).find(
      (part) => part.endsWith(`/${screen}.tsx`) || (manifest[part]?.name === screen && part.endsWith('.js')),
    ) ?? screen

  /** The scripts and styles without which these sources can't run, each after those that it needs itself. */
  function findFiles(sources: string[]): Set<string> {
    const files = new Set<string>()
    const seen = new Set<string>()
    function add(source: string) {
      const part = manifest[source]
      if (!part) throw new Error(`${source} is no part of the build`)
      if (seen.has(source)) return
      seen.add(source)
      part.imports?.forEach(add)
      for (const file of [...(part.css ?? []), part.file]) files.add(file)
    }
    sources.forEach(add)
    return files
  }

  return {
    /** What the page at an address needs besides the start, which the page names itself. */
    filesAt({ mode, path, subdomain, customDomain }: PageAddress): string[] {
      const isClubSite = Boolean(subdomain || customDomain)
      const route = findRoute(isClubSite ? 'club' : mode, path)
      const sources = [...(isClubSite ? [CLUB_HOST] : []), ...(route ? [findSource(route.screen)] : [])]
      const known = findFiles([START])
      return [...findFiles(sources)].filter((file) => !known.has(file))
    },
  }
}
