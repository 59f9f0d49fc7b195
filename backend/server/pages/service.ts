/*
 * Finds the head and the build files for a page, and writes the few files whose text depends on
 * the host. Both ways start from readAddress, and the manifest goes through describe as well, to
 * learn whose app it is. Answers are shared for a short time between requests with the same key. A
 * head or a build that can't be read is logged and replaced by something plainer.
 */
import type { IncomingHttpHeaders } from 'node:http'
import { siteName } from '../../../src/core/site/platform-name.ts'
import { learnPlatform } from '../../functions/shared/platform.ts'
import type { Settings } from '../settings.ts'
import { type PageAddress, readAddress } from './address.ts'
import { readBuild } from './built-files.ts'
import { createReader, type FoundHead, findHead, plainHead } from './find-head.ts'
import { writeClubManifest, writeOwnManifest, writeRobots, writeSitemap } from './site-files.ts'

interface FoundPage extends FoundHead {
  /** What the browser is to fetch beside the start. */
  files: string[]
}

/** Spares the backend a crowd; what was changed or taken back must not be handed out for long. */
const KEPT_MS = 5000
const MOST_KEPT = 500

const OWN_FILES = ['/robots.txt', '/sitemap.xml', '/manifest.json']

/** What the server itself says to whoever reads pages without running them. */
export function createPages(settings: Settings, folder: string) {
  const kept = new Map<string, { until: number; found: Promise<FoundPage> }>()

  function findFiles(address: PageAddress): string[] {
    try {
      // The build's manifest is read anew for each answer that isn't kept. Without it the page
      // still gets its head.
      return readBuild(folder).filesAt(address)
    } catch (error) {
      console.warn(`[Pages] no files for ${address.path}:`, error)
      return []
    }
  }

  async function describe(path: string, search: string, headers: IncomingHttpHeaders): Promise<FoundPage> {
    const address = readAddress(path, search, headers)
    const { origin, mode, subdomain, customDomain } = address
    await learnPlatform()
    // The site's name is part of the key, so a head written under one name isn't handed out under
    // another.
    const key = [siteName(mode), origin, mode, subdomain, customDomain, address.address].join(' ')
    const known = kept.get(key)
    if (known && known.until > performance.now()) return known.found
    const found = findHead(address, createReader(settings, headers))
      .catch((error) => {
        console.warn(`[Pages] no head for ${path}:`, error)
        // This runs only after the entry below is set, as nothing is awaited in between. So a
        // failure isn't kept, and the next request asks again.
        kept.delete(key)
        return { head: plainHead(address) }
      })
      .then((head) => ({ ...head, files: findFiles(address) }))
    // Outdated entries go only when overwritten or here, all at once. Whoever already waits for a
    // promise still gets it.
    if (kept.size >= MOST_KEPT) kept.clear()
    // The promise is kept before it settles, so simultaneous requests share one reading; the time
    // counts from its start.
    kept.set(key, { until: performance.now() + KEPT_MS, found })
    return found
  }

  return {
    /** The text of a file that differs by host; null for all others. */
    async writeFile(path: string, search: string, headers: IncomingHttpHeaders): Promise<string | null> {
      if (!OWN_FILES.includes(path)) return null
      const address = readAddress(path, search, headers)
      if (path === '/robots.txt') return writeRobots(address)
      if (path === '/sitemap.xml') return writeSitemap(address, createReader(settings, headers))
      const named = new URLSearchParams(search).get('club')
      // Encoding keeps a slash in the parameter from adding a path segment.
      const { club } = await describe(named ? `/club/${encodeURIComponent(named)}` : '/', search, headers)
      const manifest = club
        ? writeClubManifest(club, address, createReader(settings, headers))
        : writeOwnManifest(address, folder)
      return manifest.catch((error) => {
        console.warn('[Pages] no manifest of its own:', error)
        return null
      })
    },
    describe,
  }
}
