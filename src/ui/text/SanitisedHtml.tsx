/*
 * Turns stored HTML into markup for the page: bare addresses and frames become links first, so
 * that the sanitiser and its hook see those links too, and top headings are lowered last.
 */
import createSanitiser from 'dompurify'
import { useMemo } from 'react'
import { linkInHtml } from './addresses.ts'
import classes from './Prose.module.css'
import { safeLink } from './safe-link.ts'

/**
 * An instance of its own, so the hook below doesn't touch other users of the library.
 */
const sanitiser = createSanitiser(window)

// Runs once an element's attributes have been filtered, so the `target` set here isn't removed
// again.
sanitiser.addHook('afterSanitizeAttributes', (element) => {
  if (element.nodeName !== 'A') return
  const address = safeLink(element.getAttribute('href'), location.href)
  if (address) element.setAttribute('href', address)
  else element.removeAttribute('href')
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

const TEXT_ONLY = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
  FORBID_ATTR: ['style', 'class', 'id', 'name'],
}

/** Loaded by `SafeHtml`, together with the sanitiser. */
export default function SanitisedHtml({ html }: { html: string }) {
  // The page has a title of its own.
  const safe = useMemo(
    () => sanitiser.sanitize(linkInHtml(html), TEXT_ONLY).replace(/(<\/?)h1\b/g, '$1h2'),
    [html],
  )
  // biome-ignore lint/security/noDangerouslySetInnerHtml: it comes out of the sanitiser
  return <div translate="yes" className={classes.prose} dangerouslySetInnerHTML={{ __html: safe }} />
}
