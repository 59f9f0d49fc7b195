import { OWN_MOVES } from '@/ui/scrolling/use-led-to.ts'

/** What follows a moment later, such as long lists, has come by then. */
const GROWS_WITHIN_MS = 3000
const SETTLED_AFTER_MS = 300

/** What lies in the middle of something that scrolls, and how far into it. */
interface Part {
  part: Element
  share: number
}

/** For the page, and for each dialog and list that scrolls by itself: the innermost part first, then all around it. */
const middles = new Map<Element, Part[]>()
let width = innerWidth
let settling: ReturnType<typeof setTimeout> | undefined
let release: (() => void) | undefined
/** In which somebody types, as long as he sees it. */
let field: Element | undefined

const isDrawn = (part: Element) => part.isConnected && part.getClientRects().length > 0

/** On the screen, from its upper edge. */
function middleOf(scroller: Element) {
  if (scroller === document.scrollingElement) return innerHeight / 2
  const { top, height } = scroller.getBoundingClientRect()
  return top + height / 2
}

/** Bars stay where they are while the rest is scrolled. Of two columns the lower one sticks, too, but moves along with the page. */
function floats(part: Element) {
  const { position } = getComputedStyle(part)
  return position === 'fixed' || (position === 'sticky' && part.clientHeight < innerHeight / 2)
}

/** Between two rows there is only the list, so a few lines are tried for the smallest part. */
const LINES_PX = [0, 24, -24]

function findMiddle(scroller: Element): Part[] {
  const middle = middleOf(scroller)
  const { left, width } = scroller.getBoundingClientRect()
  const partsAt = (line: number) => {
    for (const found of document.elementsFromPoint(left + width / 2, middle + line)) {
      const parts: Element[] = []
      for (let part: Element | null = found; part && part !== scroller; part = part.parentElement)
        parts.push(part)
      if (scroller.contains(found) && !parts.some(floats)) return parts.filter(isDrawn)
    }
    return []
  }
  const heightOf = ([innermost]: Element[]) =>
    innermost?.getBoundingClientRect().height ?? Number.POSITIVE_INFINITY
  const [nearest = []] = LINES_PX.map(partsAt).sort((one, other) => heightOf(one) - heightOf(other))
  return nearest.map((part) => {
    const { top, height } = part.getBoundingClientRect()
    return { part, share: (middle - top) / height }
  })
}

/** Once all stands still: what was scrolled, and what a press has opened above it. */
function note({ type, target }: Event) {
  const scroller = target instanceof Element ? target : document.scrollingElement
  if (type === 'scroll' && scroller && !release) middles.set(scroller, middles.get(scroller) ?? [])
  clearTimeout(settling)
  settling = setTimeout(() => {
    // A browser that is being turned scrolls by itself.
    if (release || innerWidth !== width) return
    const { top = 0, bottom = 0 } = field?.getBoundingClientRect() ?? {}
    if (top > innerHeight || bottom < 0) field = undefined
    for (const known of middles.keys())
      if (known.isConnected && known.scrollTop) middles.set(known, findMiddle(known))
      else middles.delete(known)
  }, SETTLED_AFTER_MS)
}

/** Where a part was replaced by another way to draw it, what is around it tells the place well enough. */
function bringBack() {
  for (const [scroller, parts] of middles) {
    const known = parts.find(({ part }) => isDrawn(part))
    if (!known || !isDrawn(scroller)) continue
    const { top, height } = known.part.getBoundingClientRect()
    scroller.scrollTop += top + known.share * height - middleOf(scroller)
  }
  field?.scrollIntoView({ block: 'nearest' })
}

/** Until all has come, or the person moves by himself. */
function hold() {
  if (innerWidth === width) return
  width = innerWidth
  release?.()
  const growth = new ResizeObserver(bringBack)
  const stop = () => {
    growth.disconnect()
    clearTimeout(limit)
    for (const move of OWN_MOVES) removeEventListener(move, stop, true)
    release = undefined
  }
  const limit = setTimeout(stop, GROWS_WITHIN_MS)
  for (const move of OWN_MOVES) addEventListener(move, stop, { capture: true, passive: true })
  release = stop
  // Components hear of another width after this event, and have drawn what it changes by the next frame.
  requestAnimationFrame(() => {
    if (release !== stop) return
    bringBack()
    growth.observe(document.body)
    for (const scroller of middles.keys()) for (const part of scroller.children) growth.observe(part)
  })
}

addEventListener('scroll', note, { capture: true, passive: true })
addEventListener('click', note, { capture: true })
addEventListener('resize', hold)
addEventListener('focusin', ({ target }) => {
  field = target instanceof Element && target.matches('input, textarea') ? target : undefined
})
// The first scroll has brought this file.
note(new Event('scroll'))
