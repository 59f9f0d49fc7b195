/** What had the focus before a dialog opened, and the rows among which it stood. */
interface Opener {
  element: HTMLElement
  rows: Element[]
}

const openers = new Map<Element, Opener>()

const isThere = (element: Element) => element.isConnected && !element.closest('[inert]')

/** What was done to a row may have taken it from its list: then the next one stands in its place. */
function findWayBack({ element, rows }: Opener) {
  if (isThere(element)) return element
  const place = rows.findIndex((row) => row.contains(element))
  const next = rows.slice(place).find(isThere) ?? rows.findLast(isThere)
  return next?.querySelector<HTMLElement>('a, button')
}

const closing = new MutationObserver(() => {
  // The one that opened last knows the way back into the one below it.
  for (const [dialog, opener] of [...openers].reverse()) {
    if (dialog.isConnected) continue
    openers.delete(dialog)
    if (document.activeElement === document.body) findWayBack(opener)?.focus({ preventScroll: true })
  }
  if (!openers.size) closing.disconnect()
})

/** What was chosen in a menu is gone when the dialog closes; the menu's button is still there. */
function findOpener(focused: Element) {
  const menu = focused.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  return menu ? document.getElementById(menu) : focused
}

/**
 * The focus returns to what opened a dialog. The kit sees to that only for a dialog that was there before, closed, and
 * that fades in: not for one that is fetched first, opens from a menu or by its address, or moves for nobody.
 */
export function returnFocus() {
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    const dialog = (target as Element).closest('[role="dialog"]')
    if (!dialog || openers.has(dialog) || !(relatedTarget instanceof Element)) return
    const element = findOpener(relatedTarget)
    if (!(element instanceof HTMLElement) || dialog.contains(element)) return
    openers.set(dialog, { element, rows: [...(element.closest('li')?.parentElement?.children ?? [])] })
    closing.observe(document.body, { childList: true, subtree: true })
  })
}
