/*
 * Draws the club's banner as one large button whose wording, icons and ornaments follow the style
 * the club has chosen. The style is settled first, and the texts and decorations are then picked
 * from it, while the layout is passed to the stylesheet as it stands. Nothing is drawn when the
 * club has switched the welcome off.
 */
import { UnstyledButton } from '@mantine/core'
import { ArrowRight, CalendarClock, CalendarDays, Crown } from 'lucide-react'
import type { DesktopLook } from '@/club/desktop-look.ts'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import classes from './ClubDesktopHero.module.css'

interface ClubDesktopHeroProps {
  look: Pick<
    DesktopLook,
    'showWelcome' | 'heroStyle' | 'heroLayout' | 'heroBannerUrl' | 'heroTitle' | 'heroSubtitle'
  >
  onClick: () => void
}

/**
 * 'premium' is missing on purpose of the lookup: it is what any style not listed here turns into.
 */
const STYLES = ['minimal', 'cinematic']

/** The club's banner, shown while no tournament is announced. A press leads to the schedule. */
export function ClubDesktopHero({ look, onClick }: ClubDesktopHeroProps) {
  if (!look.showWelcome) return null
  const { heroStyle, heroBannerUrl, heroTitle, heroSubtitle } = look
  const style = STYLES.includes(heroStyle) ? heroStyle : 'premium'
  const isCinematic = style === 'cinematic'
  // Each row is the small line above, the headline and the call to action. The club's title is the
  // small line in two styles but the headline in 'premium'. The cast hides a missing row from the
  // type checker, so a style added to `STYLES` needs a row here too, or the destructuring below
  // throws.
  const texts = {
    minimal: [heroTitle, 'Турниры скоро появятся', 'Смотреть расписание'],
    cinematic: [heroTitle, 'Готовьтесь\nк турниру', 'Расписание'],
    premium: ['Расписание турниров', heroTitle, 'Смотреть расписание'],
  }[style] as [string, string, string]
  const [above, headline, action] = texts
  const Icon = isCinematic ? CalendarDays : CalendarClock
  return (
    <UnstyledButton
      className={classes.hero}
      data-style={style}
      data-layout={look.heroLayout}
      onClick={onClick}
    >
      {heroBannerUrl && <img src={heroBannerUrl} alt="" />}
      {!isCinematic && <CalendarDays className={classes.icon} size={32} aria-hidden />}
      <span className={classes.text}>
        <small>
          {isCinematic && <LiveDot />} {above}
        </small>
        <strong>{headline}</strong>
        <span>{heroSubtitle}</span>
        <b>
          <Icon size={18} aria-hidden /> {action} <ArrowRight size={18} aria-hidden />
        </b>
      </span>
      {isCinematic && (
        <span className={classes.emblem} aria-hidden>
          <Crown size={56} strokeWidth={1.5} />
          TDA RULES
        </span>
      )}
      {style === 'premium' && (
        <span className={classes.bars} aria-hidden>
          <i />
          <i />
          <i />
        </span>
      )}
    </UnstyledButton>
  )
}
