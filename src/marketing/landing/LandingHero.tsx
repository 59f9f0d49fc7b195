/*
 * Draws the first screen of the landing page: background, promises, title, two buttons, figures
 * and, on wide screens, two pictures of the clock. The texts are passed in, and each one that is
 * missing falls back to its counterpart in OWN_TEXTS. Promises, figures and pictures are constants
 * and can't be replaced that way.
 */
import { Button } from '@mantine/core'
import { ArrowRight, CircleCheck, Monitor, Play, RefreshCw, Rocket } from 'lucide-react'
import { Link } from 'react-router'
import { LiveDot } from '@/ui/marks/LiveDot.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { FOUND_CLUB, featureAddress } from '../navigation.ts'
import { Screenshots } from '../Screenshots.tsx'
import { OWN_TEXTS, type Written } from './front-page-texts.ts'
import classes from './LandingHero.module.css'

/**
 * The colour is a name and not a value: "live" ends up as var(--mantine-color-live-5), so the
 * theme must have a palette of that name.
 */
const PROMISES = [
  { icon: CircleCheck, text: '99.9% Uptime', color: 'live' },
  { icon: RefreshCw, text: 'Realtime Sync', color: 'warning' },
  { icon: Rocket, text: '5 мин старт', color: 'blue' },
]

/**
 * Value first, label second; the list turns them round, because in a dl the term comes before its
 * description.
 */
const FIGURES = [
  ['19+', 'Модулей'],
  ['24/7', 'Доступность'],
  ['0₽', 'Чтобы начать'],
] as const

/**
 * Split once, when the module loads. The built-in title needs exactly one line break: "A\nB" gives
 * A and, in a span of its own, B, while a third line would be dropped. A title from texts isn't
 * split but shown as it comes.
 */
const [FIRST_LINE, SECOND_LINE] = OWN_TEXTS.hero_title.split('\n')

/**
 * The order matters: the pictures are stacked, and the second lies small over the corner of the
 * first.
 */
const SCREENS = [
  {
    name: 'timer-fullscreen-live',
    alt: 'Внешний таймер — Live режим',
    frame: 'var(--live)',
    badge: (
      <>
        <b>
          <LiveDot /> Live
        </b>
        Внешний экран — FHD / 2K / 4K
      </>
    ),
  },
  {
    name: 'timer-fullscreen-break',
    alt: 'Внешний таймер — Перерыв',
    frame: 'var(--warning)',
    badge: (
      <>
        <b>☕ Перерыв</b>
        Динамические темы и 3D-кольцо
      </>
    ),
  },
] as const

/** What it is, for whom, and the way in; where there is room, with the clock as it hangs in a hall. */
export function LandingHero({ texts }: { texts: Written }) {
  // On narrower screens the pictures aren't rendered at all instead of being hidden by CSS, so
  // this section doesn't load them there.
  const isWide = useScreen('wide')
  // Used twice, in the row of promises and above the title. As with the other texts, ?? replaces
  // only null and undefined, so an empty string would be shown as it is.
  const name = texts.hero_badge ?? OWN_TEXTS.hero_badge
  return (
    <section className={classes.hero}>
      <img
        className={classes.picture}
        src={safeLink(texts.hero_background_image, location.href) ?? '/assets/marketing/hero-bg-premium.webp'}
        alt=""
        fetchPriority="high"
      />
      <div className={classes.promises}>
        <span>
          <Monitor size={16} aria-hidden /> {name}
        </span>
        {PROMISES.map(({ icon: Icon, text, color }) => (
          <span key={text}>
            <Icon size={16} color={`var(--mantine-color-${color}-5)`} aria-hidden /> {text}
          </span>
        ))}
      </div>
      <div className={classes.words}>
        <div className={classes.title}>
          <p>{name}</p>
          <h1>
            {texts.hero_title ?? (
              <>
                {FIRST_LINE}
                <br />
                <span>{SECOND_LINE}</span>
              </>
            )}
          </h1>
          <p>{texts.hero_subtitle ?? OWN_TEXTS.hero_subtitle}</p>
        </div>
        <p className={classes.lead}>{texts.hero_description ?? OWN_TEXTS.hero_description}</p>
        <div className={classes.buttons}>
          <Button
            component={Link}
            to={FOUND_CLUB}
            size="lg"
            px="md"
            className={classes.main}
            rightSection={<ArrowRight size={20} aria-hidden />}
          >
            {texts.hero_cta_text ?? OWN_TEXTS.hero_cta_text}
          </Button>
          <Button
            component={Link}
            to={featureAddress('timer')}
            size="lg"
            px="md"
            variant="default"
            leftSection={<Play size={18} aria-hidden />}
          >
            Демо
          </Button>
        </div>
        <dl className={classes.figures}>
          {FIGURES.map(([value, label]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </div>
      {isWide && <Screenshots set="hall" pictures={SCREENS} isStacked className={classes.screens} />}
    </section>
  )
}
