import type { ReactNode } from 'react'
import { useSearchParams } from 'react-router'
import { useLedTo } from '@/ui/scrolling/use-led-to.ts'
import classes from '../Profile.module.css'

/** A block to which other pages lead: `/profile?part=tournaments`. Invitations into families say `tab`. */
export function Part({ name, children }: { name: string; children: ReactNode }) {
  const [search] = useSearchParams()
  const ref = useLedTo<HTMLDivElement>([search.get('part'), search.get('tab')].includes(name))
  return (
    <div ref={ref} className={classes.part}>
      {children}
    </div>
  )
}
