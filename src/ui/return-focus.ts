/** The open dialogs, and what had the focus before each. */
const openers = new Map<Element, HTMLElement>()

const closing = new MutationObserver(() => {
  // The one that opened last knows the way back into the one below it.
  for (const [dialog, opener] of [...openers].reverse()) {
    if (dialog.isConnected) continue
    openers.delete(dialog)
    if (document.activeElement === document.body) opener.focus({ preventScroll: true })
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
    const opener = findOpener(relatedTarget)
    if (!(opener instanceof HTMLElement) || dialog.contains(opener)) return
    openers.set(dialog, opener)
    closing.observe(document.body, { childList: true, subtree: true })
  })
}
