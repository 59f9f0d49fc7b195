/*
 * Frames the public gallery page: a first-level heading, worded longer on wide screens, above the
 * section that loads, filters and shows the pictures. The page itself holds no data or choice.
 */
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { GallerySection } from './GallerySection.tsx'

/** What the clubs' evenings look like. */
export default function GalleryPage() {
  const isWide = useScreen('desktop')
  return (
    <PublicPage width="public" head={{ pageSlug: 'gallery' }}>
      <SectionHeading
        level={1}
        title={isWide ? 'Галерея клуба' : 'Галерея'}
        caption={isWide ? 'Окунись в атмосферу премиального клуба' : 'Атмосфера клуба'}
      />
      <GallerySection />
    </PublicPage>
  )
}
