import { Anchor } from '@mantine/core'
import type { LucideIcon } from 'lucide-react'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { FOUND_CLUB } from '@/marketing/navigation.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'

/** The portal before its first club, which is founded on the platform's site. */
export function NoClubs({ icon }: { icon: LucideIcon }) {
  const { t } = useTranslation()
  return (
    <EmptyState
      icon={icon}
      title={t('clubs.notCreatedTitle')}
      text={
        <Anchor href={getSiteAddress('platform', FOUND_CLUB, location)}>{t('clubs.notCreatedHint')}</Anchor>
      }
    />
  )
}
