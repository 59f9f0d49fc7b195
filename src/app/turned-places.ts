import { OWN_MOVES } from '@/ui/scrolling/use-led-to.ts'

/** What follows a moment later, such as long lists, has come by then. */
const GROWS_WITHIN_MS = 3000
const SETTLED_AFTER_MS = 100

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

/** Bars stay where they are while the rest is scrolled. */
const floats = (part: Element) => ['fixed', 'sticky'].includes(getComputedStyle(part).position)

function findMiddle(scroller: Element): Part[] {
  const middle = middleOf(scroller)
  const { left, width } = scroller.getBoundingClientRect()
  for (const found of document.elementsFromPoint(left + width / 2, middle)) {
    const parts: Element[] = []
    for (let part: Element | null = found; part && part !== scroller; part = part.parentElement)
      parts.push(part)
    if (!scroller.contains(found) || parts.some(floats)) continue
    return parts.filter(isDrawn).map((part) => {
      const { top, height } = part.getBoundingClientRect()
      return { part, share: (middle - top) / height }
    })
  }
  return []
}

function note({ target }: Event) {
  const scroller = target instanceof Element ? target : document.scrollingElement
  if (release || !scroller) return
  clearTimeout(settling)
  settling = setTimeout(() => {
    // A browser that is being turned scrolls by itself.
    if (innerWidth !== width) return
    const { top = 0, bottom = 0 } = field?.getBoundingClientRect() ?? {}
    if (top > innerHeight || bottom < 0) field = undefined
    for (const known of middles.keys()) if (!known.isConnected) middles.delete(known)
    if (scroller.scrollTop) middles.set(scroller, findMiddle(scroller))
    else middles.delete(scroller)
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
addEventListener('resize', hold)
addEventListener('focusin', ({ target }) => {
  field = target instanceof Element && target.matches('input, textarea') ? target : undefined
})
// The first scroll has brought this file.
note(new Event('scroll'))
