/*
 * Presents the platform to somebody who may found a club and ends in the form for it. The texts
 * come from the content module and are laid out by the small components below the page. A single
 * flag decides whether the last section holds an invitation or the form; the button at the top
 * sets it and scrolls down, the one in the invitation just sets it. The open question of the FAQ
 * is a state of its own and doesn't touch the rest.
 */
import { Badge, Button, SimpleGrid, UnstyledButton } from '@mantine/core'
import { Building2, ChevronDown, Rocket } from 'lucide-react'
import { domAnimation, LazyMotion, MotionConfig } from 'motion/react'
import * as m from 'motion/react-m'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { useLasting } from '@/ui/dialogs/left.ts'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './ClubOnboardingLanding.module.css'
import CreateClubForm from './CreateClubForm.tsx'
import {
  CLUB_ONBOARDING_FEATURES,
  ONBOARDING_AGGREGATOR_BENEFITS,
  ONBOARDING_DECAY_WEIGHTS,
  ONBOARDING_FAQ,
  ONBOARDING_HERO_STATS,
  ONBOARDING_RATING_FACTS,
} from './content.ts'

/**
 * The start of each entrance on this page: transparent and 20 pixels lower than its final place.
 * Hero and form play it on mounting, the feature cards when they scroll into view.
 */
const BELOW = { opacity: 0, y: 20 }
const IN_PLACE = { opacity: 1, y: 0 }
/**
 * Shared by two buttons that act differently: the one in the hero also scrolls, while the one in
 * the invitation already stands where the form will appear.
 */
const CREATE = 'Создать клуб бесплатно'
/** The form needs a moment to take its place before it can be scrolled to. */
const SCROLL_AFTER_MS = 100

/** What the platform offers a club, ending in the form that founds one; `children` are for who came for another. */
export default function ClubOnboardingLanding({ children }: { children?: ReactNode }) {
  // Both buttons set this to true and nothing here sets it back, so the invitation doesn't return
  // by a click on this page.
  const [isFormOpen, setIsFormOpen] = useLasting('founding', false)
  // Points at the section, not at the form: the section is mounted in either state, so there is a
  // target to scroll to however the flag stands.
  const registration = useRef<HTMLElement>(null)
  // The form stands at the end; the panel of the new club begins at its top.
  useLayoutEffect(() => () => window.scrollTo(0, 0), [])
  // The order matters. The state change has to be rendered first, since the form replaces a
  // smaller invitation and changes the height of the page; scrolling at once would aim at the old
  // layout. If the page is gone when the timer fires, the ref is null and the call does nothing.
  const openFormBelow = () => {
    setIsFormOpen(true)
    setTimeout(() => registration.current?.scrollIntoView({ behavior: 'smooth' }), SCROLL_AFTER_MS)
  }
  // `reducedMotion="user"` follows the system setting: for those who ask for less motion the shift
  // is dropped and the fade remains. `LazyMotion` supplies the animation features that the light
  // `m` elements lack by themselves, so an `m` element moved outside it would not animate.
  return (
    <MotionConfig reducedMotion="user">
      <LazyMotion features={domAnimation}>
        <div className={classes.page}>
          <m.section
            className={classes.hero}
            initial={BELOW}
            animate={IN_PLACE}
            transition={{ duration: 0.5 }}
          >
            <Badge size="lg">Покерный агрегатор №1</Badge>
            <h1>
              Управляйте покерным клубом
              <span>на профессиональном уровне</span>
            </h1>
            <p>
              Турниры, рейтинги, аналитика и единая площадка для всех покерных клубов. Стандарты EPT/WSOP в
              вашем клубе.
            </p>
            <Button size="lg" leftSection={<Rocket size={20} />} onClick={openFormBelow}>
              {CREATE}
            </Button>
            {children}
            <Facts facts={ONBOARDING_HERO_STATS.map(([value, label]) => [label, value])} />
          </m.section>

          <Section
            title="Всё для управления покерным клубом"
            text="Профессиональный инструментарий, который используют ведущие покерные серии мира"
          >
            <SimpleGrid minColWidth="16rem">
              {CLUB_ONBOARDING_FEATURES.map((feature, index) => (
                <m.div
                  key={feature.title}
                  className={classes.cell}
                  initial={BELOW}
                  whileInView={IN_PLACE}
                  viewport={{ once: true }}
                  transition={{ delay: index * 0.05 }}
                >
                  <FeatureCard {...feature} />
                </m.div>
              ))}
            </SimpleGrid>
          </Section>

          <Section
            title="Рейтинговая система RPS"
            text="Профессиональная система рейтинга по методологии ZUV с временным затуханием"
          >
            <SimpleGrid minColWidth="22rem" autoFlow="auto-fit">
              <Card title="Как работает рейтинг">
                <Facts facts={ONBOARDING_RATING_FACTS} />
                <div className={classes.weights}>
                  <p>Весовые коэффициенты по давности:</p>
                  <dl>
                    {ONBOARDING_DECAY_WEIGHTS.map(({ period, weight, color }) => (
                      <div key={period}>
                        <dt>{period}</dt>
                        <dd style={{ color }}>{weight}</dd>
                      </div>
                    ))}
                  </dl>
                </div>
              </Card>
              <Card title="Двойная архитектура">
                <RatingKind badge="Клубный" title="ELO рейтинг">
                  У каждого клуба он свой: начинается со 100 очков, меняется после каждого турнира и
                  показывает силу игроков внутри клуба.
                </RatingKind>
                <RatingKind badge="Глобальный" title="RPS рейтинг">
                  Общий для всех клубов, по методу ZUV: десять лучших результатов за 12 месяцев с убывающим
                  весом. Игрок видит своё место среди всех клубов платформы.
                </RatingKind>
                <p className={classes.note}>
                  <strong>💡 Конвертация</strong>1 RPS = 10 ₽. Бай-ины в рублях, призовые и рейтинг в RPS.
                </p>
              </Card>
            </SimpleGrid>
          </Section>

          <Section
            title="Преимущества агрегатора"
            text="Ваш клуб получает видимость на единой площадке покерного сообщества"
          >
            <SimpleGrid minColWidth="18rem">
              {ONBOARDING_AGGREGATOR_BENEFITS.map((benefit) => (
                <FeatureCard key={benefit.title} {...benefit} />
              ))}
            </SimpleGrid>
          </Section>

          <Section title="Частые вопросы">
            <Questions />
          </Section>

          <section id="register-section" ref={registration} className={classes.registration}>
            {isFormOpen ? (
              <m.div initial={BELOW} animate={IN_PLACE}>
                <CreateClubForm />
              </m.div>
            ) : (
              <EmptyState
                icon={Building2}
                title="Готовы начать?"
                text="Создайте клуб за тридцать секунд и проведите в нём первый турнир."
              >
                <Button size="lg" onClick={() => setIsFormOpen(true)}>
                  {CREATE}
                </Button>
              </EmptyState>
            )}
          </section>
        </div>
      </LazyMotion>
    </MotionConfig>
  )
}

/**
 * Heading and body of the middle sections. The hero and the registration don't use it, as the one
 * animates and the other needs a ref and an id.
 */
const Section = ({ title, text, children }: { title: string; text?: string; children: ReactNode }) => (
  <section>
    <header className={classes.heading}>
      <h2>{title}</h2>
      {text && <p>{text}</p>}
    </header>
    {children}
  </section>
)

/**
 * Takes label first, value second. Both are strings, so the compiler can't notice a swapped pair;
 * the hero's figures are stored the other way round and are turned before they get here. The label
 * is the key, so it must be unique within one list.
 */
const Facts = ({ facts }: { facts: readonly (readonly [label: string, value: string])[] }) => (
  <dl className={classes.facts}>
    {facts.map(([label, value]) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
)

/**
 * Typed after the feature list but also fed with the aggregator's benefits, so entries of both
 * lists need an icon, a title and a text.
 */
const FeatureCard = ({ icon: Icon, title, text }: (typeof CLUB_ONBOARDING_FEATURES)[number]) => (
  <Card>
    <Icon className={classes.icon} size={26} aria-hidden />
    <h3 className={classes.name}>{title}</h3>
    <p className={classes.text}>{text}</p>
  </Card>
)

/**
 * The children land inside a paragraph, so pass text or inline elements only; a block such as a
 * `div` would be invalid there.
 */
const RatingKind = ({ badge, title, children }: { badge: string; title: string; children: ReactNode }) => (
  <div>
    <div className={classes.kind}>
      <Badge>{badge}</Badge> <strong>{title}</strong>
    </div>
    <p className={classes.text}>{children}</p>
  </div>
)

function Questions() {
  // One index for the whole list, so at most one answer is open. With 2 open, a click on question
  // 4 stores 4 and thereby closes 2; another click on 4 stores null, and none is open.
  const [openIndex, setOpenIndex] = useState<number | null>(null)
  return (
    <div className={classes.questions}>
      {ONBOARDING_FAQ.map(({ question, answer }, index) => {
        const isOpen = index === openIndex
        // Closed answers stay in the document, and `inert` keeps them out of reach of focus and
        // screen readers. `data-open` falls back to undefined because React would write false out
        // as the text "false", and a selector for the bare attribute would match it.
        return (
          <article key={question} data-open={isOpen || undefined}>
            <UnstyledButton aria-expanded={isOpen} onClick={() => setOpenIndex(isOpen ? null : index)}>
              {question}
              <ChevronDown size={20} aria-hidden />
            </UnstyledButton>
            <div inert={!isOpen}>
              <p>{answer}</p>
            </div>
          </article>
        )
      })}
    </div>
  )
}
