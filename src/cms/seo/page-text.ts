import { pause } from '@/core/pause.ts'
import { listSitePages } from '@/core/seo/pages.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { Refused } from '@/core/writing/write.ts'

const LONGEST_TEXT = 2000
const LOOKS = 20
const BETWEEN_LOOKS_MS = 500

/** Where visitors find a page; empty for one that isn't in the table. */
export function findPageAddress(slug: string): string {
  const page = listSitePages().find((page) => page.slug === slug)
  if (!page?.sites[0]) return ''
  return new URL(getSiteAddress(page.sites[0], page.path, location), location.origin).href
}

/** What a page shows its visitors: it is opened out of sight until it has read what it needs. */
export async function readPageText(address: string): Promise<string> {
  if (!URL.canParse(address) || new URL(address).origin !== location.origin)
    throw new Refused('Страница на другом сайте: скопируйте её текст сами')
  const frame = document.createElement('iframe')
  frame.src = address
  frame.style.cssText = 'position: fixed; left: -2000px; width: 1280px; height: 800px; border: 0'
  frame.inert = true
  document.body.append(frame)
  try {
    for (let look = 0; look < LOOKS; look++) {
      await pause(BETWEEN_LOOKS_MS)
      const main = frame.contentDocument?.querySelector('main')
      // biome-ignore lint/performance/useDomNodeTextContent: unlike textContent it keeps lines apart
      const text = main?.querySelector('[role="status"]') ? '' : main?.innerText.trim()
      if (text) return text.slice(0, LONGEST_TEXT)
    }
    throw new Refused('Страница не открылась: скопируйте её текст сами')
  } finally {
    frame.remove()
  }
}
