import { useEffect, useRef } from 'react'

const fieldsOf = (footer: HTMLElement) => [
  ...(footer.parentElement?.querySelectorAll<HTMLElement>('input:not([type="file"]), textarea') ?? []),
]
const bringUp = (field: HTMLElement | undefined) => field?.scrollIntoView({ block: 'nearest' })

/** For what stands at the lower edge of a form, over its fields: whatever somebody is filling in there stays in sight. */
export function useRoomAbove<Footer extends HTMLElement>(isInReach: boolean) {
  const footer = useRef<Footer>(null)

  // It has come up over the fields, but neither over the one that is being filled in nor over the next.
  useEffect(() => {
    if (!isInReach || !footer.current) return
    const fields = fieldsOf(footer.current)
    const at = fields.indexOf(document.activeElement as HTMLElement)
    if (at < 0) return
    bringUp(fields[at + 1])
    bringUp(fields[at])
  }, [isInReach])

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
