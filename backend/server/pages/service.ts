import type { IncomingHttpHeaders } from 'node:http'
import type { Settings } from '../settings.ts'
import { type PageAddress, readAddress } from './address.ts'
import { readBuild } from './built-files.ts'
import { createReader, type FoundHead, findHead, plainHead } from './find-head.ts'
import { writeRobots, writeSitemap } from './site-files.ts'

interface FoundPage extends FoundHead {
  /** What the browser is to fetch beside the start. */
  files: string[]
}

const KEPT_MS = 60_000
const MOST_KEPT = 500

/** What the server itself says to whoever reads pages without running them. */
export function createPages(settings: Settings, folder: string) {
  const read = createReader(settings)
  const kept = new Map<string, { until: number; found: Promise<FoundPage> }>()

  function findFiles(address: PageAddress): string[] {
    try {
      return readBuild(folder).filesAt(address)
    } catch (error) {
      console.warn(`[Pages] no files for ${address.path}:`, error)
      return []
    }
  }

  return {
    /** The text of a file that differs by host; null for all others. */
    writeFile(path: string, search: string, headers: IncomingHttpHeaders): string | null {
      if (path !== '/robots.txt' && path !== '/sitemap.xml') return null
      const address = readAddress(path, search, headers, settings)
      return path === '/robots.txt' ? writeRobots(address) : writeSitemap(address)
    },

    async describe(path: string, search: string, headers: IncomingHttpHeaders): Promise<FoundPage> {
      const address = readAddress(path, search, headers, settings)
      const key = `${address.mode} ${address.subdomain} ${address.href}`
      const known = kept.get(key)
      if (known && known.until > Date.now()) return known.found
      const found = findHead(address, read)
        .catch((error) => {
          console.warn(`[Pages] no head for ${path}:`, error)
          kept.delete(key)
          return { head: plainHead(address) }
        })
        .then((head) => ({ ...head, files: findFiles(address) }))
      if (kept.size >= MOST_KEPT) kept.clear()
      kept.set(key, { until: Date.now() + KEPT_MS, found })
      return found
    },
  }
}
