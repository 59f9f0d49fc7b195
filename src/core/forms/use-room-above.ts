import { useEffect, useRef } from 'react'
import { useScreen } from '@/ui/theme/use-screen.ts'

const fieldsOf = (footer: HTMLElement) => [
  ...(footer.parentElement?.querySelectorAll<HTMLElement>('input:not([type="file"]), textarea') ?? []),
]
const isFocused = (field: HTMLElement) => field === document.activeElement
const bringUp = (field: HTMLElement | undefined) => field?.scrollIntoView({ block: 'nearest' })

/** For what stands at the lower edge of a form, over its fields: whatever somebody is filling in there stays in sight. */
export function useRoomAbove<Footer extends HTMLElement>(isInReach: boolean) {
  const footer = useRef<Footer>(null)

  // It has come up over the fields, but neither over the one that is being filled in nor over the next.
  useEffect(() => {
    if (!isInReach || !footer.current) return
    const fields = fieldsOf(footer.current)
    const at = fields.findIndex(isFocused)
    if (at < 0) return
    bringUp(fields[at + 1])
    bringUp(fields[at])
  }, [isInReach])

  // A keyboard has taken half of the window, and with it what was to be filled in.
  const isTyping = useScreen('typing')
  useEffect(() => {
    if (isTyping && footer.current) bringUp(fieldsOf(footer.current).find(isFocused))
  }, [isTyping])

  // Something is said there: the field that it would cover moves up with it.
  useEffect(() => {
    const bar = footer.current
    if (!bar) return
    let height = bar.offsetHeight
    const growth = new ResizeObserver(() => {
      const before = bar.getBoundingClientRect().bottom - height
      const hasGrown = bar.offsetHeight > height
      height = bar.offsetHeight
      bar.parentElement?.style.setProperty('--footer', `${height}px`)
      if (hasGrown) bringUp(fieldsOf(bar).findLast((field) => field.getBoundingClientRect().top < before))
    })
    growth.observe(bar)
    return () => growth.disconnect()
  }, [])
  return footer
}
