import type { ReactNode } from 'react'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'

interface ColumnsProps {
  /** Beside the page where there is room. */
  aside: ReactNode
  /** On narrower screens it stands below instead of being left out. */
  keepsAside?: boolean
  children: ReactNode
}

/** A tab of the club's app. */
export function Columns({ aside, keepsAside, children }: ColumnsProps) {
  const isWide = useScreen('desktop')
  return (
    <PublicPage width="public" aside={(isWide || keepsAside) && aside}>
      {children}
    </PublicPage>
  )
}
