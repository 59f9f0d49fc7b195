/*
 * Draws a fixed set of features as a list whose items are revealed with growing delays, followed
 * by a card that opens the platform's own site in a new tab. Nothing is fetched: the texts stand
 * here, and the names and the address come from the site's settings when the section renders.
 */
import { ChartColumn, ExternalLink, Trophy, Users, Zap } from 'lucide-react'
import { platformName, portalName } from '@/core/site/platform-name.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './PortalFeaturesSection.module.css'

/**
 * The title doubles as the React key, so two entries must not share one. The order here is the
 * order on the page and also sets the delays.
 */
const PORTAL_FEATURES = [
  {
    icon: ChartColumn,
    title: 'Единый рейтинг RPS',
    description:
      'Кросс-клубный рейтинг игроков по системе ZUV — объективная оценка мастерства через все клубы Москвы',
    colour: '#f59e0b',
  },
  {
    icon: Users,
    title: 'Каталог клубов',
    description:
      'Все покерные клубы, подключённые к платформе — расписание, турниры и контакты в одном месте',
    colour: '#a855f7',
  },
  {
    icon: Trophy,
    title: 'Афиша турниров',
    description: 'Актуальное расписание живых турниров с бай-инами, призовыми и онлайн-регистрацией',
    colour: '#22c06b',
  },
  {
    icon: Zap,
    title: 'Live результаты',
    description: 'Результаты в реальном времени: позиции, нокауты, динамика рейтинга сразу после турнира',
    colour: '#60a5fa',
  },
]

/** What the portal is good for, and the system behind it for those who run a club. */
export default function PortalFeaturesSection() {
  // The delay is the index times 0.1, so the four entries get 0, 0.1, 0.2 and 0.3 and a fifth
  // would get 0.4. `location` is the browser's global, which ties rendering to a browser.
  return (
    <section className={classes.features}>
      <SectionHeading title={`Возможности ${portalName()}`} />
      <ul>
        {PORTAL_FEATURES.map(({ icon: Icon, title, description, colour }, index) => (
          <li key={title}>
            <RevealOnScroll delay={index * 0.1}>
              <Icon size={26} color={colour} aria-hidden />
              <h3>{title}</h3>
              <p>{description}</p>
            </RevealOnScroll>
          </li>
        ))}
      </ul>
      <Card
        title={`${platformName()} Platform`}
        caption="Система управления покерным клубом — таймеры, рейтинги, аналитика и Mini App"
        actions={<ExternalLink size={20} aria-hidden />}
        to={getSiteAddress('platform', '/', location)}
        isNewTab
      />
    </section>
  )
}
