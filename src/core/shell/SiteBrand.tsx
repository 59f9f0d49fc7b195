/*
 * Draws one link to the front page, made of a picture, a name and a small caption. Where the site
 * belongs to a club, the club's logo and name are shown; otherwise the general mark and the site's
 * name take their place.
 */
import { Avatar } from '@mantine/core'
import { Link } from 'react-router'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { firstLetter } from '@/ui/text/first-letter.ts'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { resolveImageUrl } from '../files/images.ts'
import { siteName } from '../site/platform-name.ts'
import { useSite } from '../site/site.ts'
import { useTranslation } from '../texts/texts.ts'
import classes from './SiteBrand.module.css'

/** Whose site this is, and the way to its front page. */
export function SiteBrand({ isLive }: { isLive?: boolean }) {
  const { t } = useTranslation()
  const { mode, club } = useSite()
  // The portal's caption needs both this and the absence of a club: an aggregator that has a club
  // is captioned as a poker club.
  const isPortal = mode === 'aggregator'
  // Only a null or missing name gives way to the site's.
  const name = club?.name ?? siteName()
  return (
    <Link to="/" className={classes.brand}>
      {club ? (
        <Avatar src={resolveImageUrl(club.logo_url)} alt="" color="accent" size={36} radius="md">
          {firstLetter(name)}
        </Avatar>
      ) : (
        <BrandMark />
      )}
      <span>
        <strong>{name}</strong>
        <small>
          {isLive && <LiveDot />} {isPortal && !club ? 'Агрегатор покера' : t('nav.pokerClub')}
        </small>
      </span>
    </Link>
  )
}
