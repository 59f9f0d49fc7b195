import { servedManifest } from '../../../src/club-site/app-manifest.ts'
import { SERVED_ANSWERS } from '../../../src/core/reading/served-answers.ts'
import { metaTagsOf } from '../../../src/core/seo/page-head.ts'
import { escapeHtml } from '../../../src/ui/text/escape-html.ts'
import type { FoundHead } from './find-head.ts'

/** So that no text can end the element that it stands in. */
const writeJson = (data: unknown) => JSON.stringify(data).replaceAll('<', '\\u003c')

/** What the application's own head says, and not every page. */
const RARE = ['og:image:width', 'og:image:height', 'geo.region', 'geo.placename', 'geo.position']

const META = /<meta\s[^>]*(?:name|property)="([^"]+)"[^>]*>\s*/g

/**
 * Puts a head in the place of the application's own: messengers and search engines read it and run no script. Whoever
 * waits for the scripts on a slow line reads what the page is about.
 */
export function writePageHead(
  page: string,
  { head, icon, club, answers, files }: FoundHead & { files: string[] },
): string {
  const tags = Object.entries(metaTagsOf(head)).flatMap(([attribute, named]) =>
    Object.entries(named).map(([name, content]) => ({ attribute, name, content })),
  )
  const written = new Set([...RARE, ...tags.map(({ name }) => name)])
  const elements = [
    `<title>${escapeHtml(head.title)}</title>`,
    ...tags.map(
      ({ attribute, name, content }) => `<meta ${attribute}="${name}" content="${escapeHtml(content)}">`,
    ),
    `<link rel="canonical" href="${escapeHtml(head.canonical)}">`,
    head.hero && `<link rel="preload" as="image" fetchpriority="high" href="${escapeHtml(head.hero)}">`,
    icon && `<link rel="icon" href="${escapeHtml(icon)}">`,
    club && `<link rel="manifest" href="${servedManifest(club.id)}">`,
    ...files.map(
      (file) =>
        `<link rel="${file.endsWith('.css') ? 'stylesheet' : 'modulepreload'}" crossorigin href="/${file}">`,
    ),
    `<script type="application/ld+json">${writeJson(head.structuredData)}</script>`,
    answers && `<script type="application/json" id="${SERVED_ANSWERS}">${writeJson(answers)}</script>`,
  ]
  const words = `<p><strong>${escapeHtml(head.title)}</strong></p><p>${escapeHtml(head.description)}</p>`
  return page
    .replace(/(<div\s+id="root"[^>]*>)(?=<\/div>)/, (root) => `${root}<div class="opening">${words}</div>`)
    .replace(/<title>[^<]*<\/title>\s*/, '')
    .replace(META, (tag, name) => (written.has(name) ? '' : tag))
    .replace(icon ? /<link rel="icon"[^>]*>\s*/ : /$^/, '')
    .replace(club ? /<link rel="manifest"[^>]*>\s*/ : /$^/, '')
    .replace('</head>', () => `${elements.filter(Boolean).join('')}</head>`)
}
