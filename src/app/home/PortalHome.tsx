/*
 * Puts the portal's front page together: head data, mobile header, a heading with the site tools,
 * the published tournaments and the footer. It holds no state and fetches nothing itself; the
 * texts come by key from the translations, and the tournaments are left to their own component.
 */
import { useTranslation } from 'react-i18next'
import { SeoHead } from '@/core/seo/SeoHead.tsx'
import { MobileHeader } from '@/core/shell/MobileHeader.tsx'
import { SiteFooter } from '@/core/shell/SiteFooter.tsx'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import classes from './Home.module.css'
import { PublishedTournaments } from './PublishedTournaments.tsx'
import { SiteTools } from './SiteTools.tsx'

/** The city's tournaments, for players who look for a game. */
export default function PortalHome() {
  const { t } = useTranslation()
  return (
    <>
      <SeoHead pageSlug="home" />
      <MobileHeader />
      <div className={classes.page}>
        <main>
          <div className={classes.heading}>
            <SectionHeading level={1} title={t('start.portalTitle')} caption={t('start.portalLead')} />
            <div className={classes.narrow}>
              <SiteTools hidesSignIn />
            </div>
          </div>
          <PublishedTournaments />
        </main>
        <SiteFooter />
      </div>
    </>
  )
}
