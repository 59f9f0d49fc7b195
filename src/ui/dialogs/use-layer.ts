import { useEffect, useEffectEvent } from 'react'
import { readEntryState } from './history-entry.ts'
import { getLayers, type Layer, setLayers } from './layers.ts'

/**
 * Whatever lies over a page tells so here. Back closes the uppermost instead of leaving the page, and so does Escape, unless
 * it may only be closed on purpose.
 */
export function useLayer(isOpen: boolean, onClose: () => void, closesOnEscape = true) {
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (!isOpen) return
    const inAddress = getLayers().filter(({ isInAddress }) => isInAddress).length
    const layer: Layer = {
      close: () => close(),
      isInAddress: inAddress < (readEntryState()?.depth ?? 0),
      closesOnEscape,
      openedAt: performance.now(),
    }
    setLayers([...getLayers(), layer])
    return () => setLayers(getLayers().filter((one) => one !== layer))
  }, [isOpen, closesOnEscape])
}

/** False where nothing lies over the page. */
export function closeUppermost(): boolean {
  const uppermost = getLayers().at(-1)
  uppermost?.close()
  return Boolean(uppermost)
}

/** The kit itself closes what belongs to the control that has the focus: a field's choices, a menu. */
const isHeardAtFocus = ({ target }: KeyboardEvent) =>
  (target as Element)
    .closest?.('[data-mantine-stop-propagation="true"], [data-mantine-escape-popover], [aria-modal]')
    ?.matches(':not([aria-modal])')

/** The browser closes its own by itself. */
const hasPopover = () =>
  CSS.supports('selector(:popover-open)') && document.querySelector(':popover-open') !== null

// The kit would tell every dialog that is open, so it doesn't hear of it: its own listeners come later.
globalThis.window?.addEventListener(
  'keydown',
  (event) => {
    if (event.key !== 'Escape' || event.isComposing || isHeardAtFocus(event)) return
    if (!getLayers().at(-1)?.closesOnEscape) return
    event.stopImmediatePropagation()
    if (!event.repeat && !hasPopover()) closeUppermost()
  },
  true,
)

/** What was open when the press began: a menu closes before the press ends. */
let pressedUnder: Layer | undefined
let hadChoices = false
globalThis.window?.addEventListener(
  'pointerdown',
  () => {
    pressedUnder = getLayers().at(-1)
    hadChoices = Boolean(document.activeElement?.matches('[data-mantine-stop-propagation="true"]'))
  },
  true,
)

/** Somebody who presses one row after another may already be on his way to the next one when a dialog opens over them. */
const ON_HIS_WAY_MS = 700

// Beside a dialog, such a press closed what lay over it, and not the dialog as well.
globalThis.window?.addEventListener(
  'click',
  (event) => {
    if (!(event.target as Element).matches?.('.mantine-Overlay-root')) return
    const uppermost = getLayers().at(-1)
    const isNew = performance.now() - (uppermost?.openedAt ?? 0) < ON_HIS_WAY_MS
    if (hadChoices || isNew || pressedUnder !== uppermost) event.stopPropagation()
  },
  true,
)
