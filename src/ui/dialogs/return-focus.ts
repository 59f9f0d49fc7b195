/** What had the focus, the rows among which it stood, and what held it on the page, the nearest first. */
interface Place {
  element: HTMLElement
  rows: Element[]
  holders: HTMLElement[]
}

const openers = new Map<Element, Place>()

const isThere = (element: Element) => element.isConnected && !element.closest('[inert], :disabled')

function placeOf(element: HTMLElement): Place {
  const edge = element.closest('[role="dialog"], main')
  const holders: HTMLElement[] = []
  for (let up = edge && element.parentElement; up && up !== edge; up = up.parentElement) holders.push(up)
  return { element, rows: [...(element.closest('li')?.parentElement?.children ?? [])], holders }
}

/** What was done to a row may have taken it from its list: then the next one stands in its place. */
function findWayBack({ element, rows, holders }: Place) {
  if (isThere(element)) return element
  const place = rows.findIndex((row) => row.contains(element))
  const next = rows.slice(place).find(isThere) ?? rows.findLast(isThere)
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

const goBack = (place: Place) => {
  if (document.activeElement === document.body) findWayBack(place)?.focus({ preventScroll: true })
}

const closing = new MutationObserver(() => {
  // The one that opened last knows the way back into the one below it.
  for (const [dialog, opener] of [...openers].reverse()) {
    if (dialog.isConnected) continue
    openers.delete(dialog)
    goBack(opener)
  }
  if (!openers.size) closing.disconnect()
})

/** What was chosen in a menu is gone when the dialog closes; the menu's button is still there. */
function findOpener(focused: Element) {
  const menu = focused.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  return menu ? document.getElementById(menu) : focused
}

/** Many buttons can't be pressed while their deed is done. */
const SHORT_DEED_MS = 300

/**
 * The focus stays in the place of a button that goes with its deed, and returns to what opened a dialog. The kit sees to
 * that only for a dialog that was there before, closed, and that fades in: not for one that is fetched first, opens from
 * a menu or by its address, or moves for nobody.
 */
export function returnFocus() {
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    const dialog = (target as Element).closest('[role="dialog"]')
    if (!dialog || openers.has(dialog) || !(relatedTarget instanceof Element)) return
    const element = findOpener(relatedTarget)
    if (!(element instanceof HTMLElement) || dialog.contains(element)) return
    openers.set(dialog, placeOf(element))
    closing.observe(document.body, { childList: true, subtree: true })
  })
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof HTMLElement)) return
    const place = placeOf(target)
    // What can still be pressed then was left on purpose.
    setTimeout(() => isThere(target) || setTimeout(goBack, SHORT_DEED_MS, place))
  })
}
