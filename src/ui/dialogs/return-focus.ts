/** What has the focus, the rows among which it stands, in which of them, and what holds it on the page, the nearest first. */
interface Place {
  element: HTMLElement
  rows: Element[]
  row: number
  holders: HTMLElement[]
}

const openers = new Map<Element, Place>()

/** Where the person is, also when what had the focus has gone away or can't be pressed for a moment. */
let here: Place | undefined

const isThere = (element: Element) => element.isConnected && !element.closest('[inert], :disabled')

/** What is chosen in a menu goes with it; the menu's button stays. */
function placeOf(focused: HTMLElement): Place {
  const menu = focused.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  const element = (menu && document.getElementById(menu)) || focused
  const edge = element.closest('[role="dialog"], main')
  const holders: HTMLElement[] = []
  for (let up = edge && element.parentElement; up && up !== edge; up = up.parentElement) holders.push(up)
  const rows = [...(element.closest('li')?.parentElement?.children ?? [])]
  return { element, rows, row: rows.findIndex((row) => row.contains(element)), holders }
}

/** What was done to a row may have taken it from its list: then the next one stands in its place. */
function findWayBack({ element, rows, row, holders }: Place) {
  if (isThere(element)) return element
  const next = rows.slice(row).find(isThere) ?? rows.findLast(isThere)
  const control = next?.querySelector<HTMLElement>('a, button:enabled')
  if (control) return control
  const holder = holders.find(isThere)
  if (holder) {
    holder.tabIndex = -1
    // An outline would look as if it could be pressed.
    holder.style.outline = 'none'
  }
  return holder
}

/** Many buttons can't be pressed while their deed is done. */
const SHORT_DEED_MS = 300
let returning: ReturnType<typeof setTimeout>

function goBack(place: Place) {
  if (document.activeElement !== document.body) return
  const way = findWayBack(place)
  way?.focus({ preventScroll: true })
  // A question that its deed asks later leads back to the button, not to what stands in for it.
  if (!way || place.element.isConnected) here = way && place
}

function returnTo(place: Place) {
  clearTimeout(returning)
  returning = setTimeout(goBack, isThere(place.element) ? 0 : SHORT_DEED_MS, place)
}

// Not every browser tells when what has the focus goes away.
const leaving = new MutationObserver(() => {
  // The one that opened last knows the way back into the one below it.
  for (const [dialog, opener] of [...openers].reverse()) {
    if (dialog.isConnected) continue
    openers.delete(dialog)
    here = opener
    returnTo(opener)
  }
  if (here && !here.element.isConnected) returnTo(here)
})

/**
 * The focus stays in the place of a button that goes with its deed, and returns to what opened a dialog. The kit sees to
 * that only for a dialog that was there before, closed, and that fades in: not for one that is fetched first, opens from
 * a menu or by its address, or moves for nobody.
 */
export function returnFocus() {
  leaving.observe(document.body, { childList: true, subtree: true })
  document.addEventListener('focusin', ({ target }) => {
    const dialog = (target as Element).closest('[role="dialog"]')
    if (dialog && here && !openers.has(dialog) && !dialog.contains(here.element)) openers.set(dialog, here)
    here = placeOf(target as HTMLElement)
  })
  // Browsers are content when they show an edge of what Tab has led to.
  document.addEventListener('keyup', ({ key, target }) => {
    if (key === 'Tab') (target as Element).scrollIntoView({ block: 'nearest', inline: 'nearest' })
  })
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !here) return
    const place = here
    setTimeout(() => {
      if (document.activeElement !== document.body || here !== place) return
      // What can still be pressed then was left on purpose.
      if (isThere(target as Element)) here = undefined
      else returnTo(place)
    })
  })
}
