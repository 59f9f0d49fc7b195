import type { ComponentProps, ReactNode } from 'react'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { PlatformAside } from './PlatformAside.tsx'
import { PlatformFooter } from './PlatformFooter.tsx'
import { PlatformSidebar } from './PlatformSidebar.tsx'

interface PlatformLayoutProps extends Pick<ComponentProps<typeof PublicPage>, 'head' | 'top'> {
  children: ReactNode
}

/** The frame of the marketing pages: they are read by people who don't use the product yet. */
export function PlatformLayout(props: PlatformLayoutProps) {
  const isWide = useScreen('desktop')
  return (
    <PublicPage
      width="console"
      isFront
      sidebar={<PlatformSidebar />}
      aside={isWide && <PlatformAside />}
      footer={<PlatformFooter />}
      {...props}
    />
  )
}
