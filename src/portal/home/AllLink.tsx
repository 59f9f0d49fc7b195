import { Anchor } from '@mantine/core'
import { ArrowRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { useSite } from '@/core/site/site.ts'

/** From a section of the front page to the page that has all of it, once that page is there. */
export function AllLink({ to, children }: { to: string; children: ReactNode }) {
  const { hasScreen } = useSite()
  if (!hasScreen(to)) return null
  return (
    <Anchor component={Link} to={to}>
      {children} <ArrowRight size={16} aria-hidden />
    </Anchor>
  )
}
