/*
 * Puts a composed head into the live document, reusing the elements that are there so that going
 * from page to page leaves no duplicates. Title, meta tags, canonical link and JSON-LD are each
 * overwritten.
 */
import { metaTagsOf, type PageHead } from './page-head.ts'

/** The one element of its kind: what the page came with, or the page before left, is changed in place. */
function keepOne<Tag extends 'meta' | 'link' | 'script'>(tag: Tag, attribute: string, value: string) {
  const found = document.head.querySelector<HTMLElementTagNameMap[Tag]>(`${tag}[${attribute}="${value}"]`)
  if (found) return found
  const created = document.createElement(tag)
  created.setAttribute(attribute, value)
  document.head.append(created)
  return created
}

export function writeHead(head: PageHead) {
  document.title = head.title
  // A portrait gets no `og:image:width`, and places may differ in their keys, so what the page
  // before left must go first.
  for (const rare of document.head.querySelectorAll('meta:is([property^="og:image:"], [name^="geo."])'))
    rare.remove()
  for (const [attribute, tags] of Object.entries(metaTagsOf(head)))
    for (const [name, content] of Object.entries(tags)) keepOne('meta', attribute, name).content = content
  keepOne('link', 'rel', 'canonical').href = head.canonical
  keepOne('script', 'type', 'application/ld+json').text = JSON.stringify(head.structuredData)
  document.head.querySelector('script[data-schema="poker-events"]')?.remove()
}
