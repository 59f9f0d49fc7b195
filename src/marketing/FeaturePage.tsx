/*
 * Draws the page of one feature from the slug in the address: the slug picks the texts and
 * pictures through findFeature, and its position in FEATURE_PAGES gives the icon and the links to
 * the pages before and after. The page's content is keyed by the slug, so going from one feature
 * to another mounts it afresh, with its reveals and screenshots, while the layout around it stays.
 * The feature's tone reaches the stylesheet as the variable `--frame`, and the head texts go to
 * the layout as defaults under a key made from the slug.
 */
import { Button } from '@mantine/core'
import { ArrowLeft, ArrowRight, ChevronRight, CircleCheck, Target } from 'lucide-react'
import type { CSSProperties } from 'react'
import { Link, NavLink, useParams } from 'react-router'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { useCurrentInView } from '@/ui/scrolling/use-current-in-view.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './FeaturePage.module.css'
import { findFeature } from './features.ts'
import { Chips } from './landing/Chips.tsx'
import { FEATURE_PAGES, FOUND_CLUB, featureAddress } from './navigation.ts'
import { PlatformLayout } from './PlatformLayout.tsx'
import { Screenshots } from './Screenshots.tsx'

/** One thing that the platform does, told at length. */
export default function FeaturePage() {
  // A route without this parameter shows the timer; an unknown slug is passed on as it is.
  const { slug = 'timer' } = useParams()
  // `feature` keeps the rest: images, hasPhones, highlights and useCases. Its pictures stand in at
  // most two columns, so one picture gets one column and five get two. The title is used again in
  // the trail and in the closing invitation, while the list of highlights has a `title` of its own
  // that hides this one.
  const { title, subtitle, description, head, tone, tags, ...feature } = findFeature(slug)
  // Position in the order of the strip, which Neighbours counts from; -1 when the slug has no
  // entry there.
  const place = FEATURE_PAGES.findIndex((page) => page.slug === slug)
  // Index -1 gives undefined, so a slug without an entry borrows the icon of the first page. The
  // capital letter lets JSX take the value for a component.
  const Icon = (FEATURE_PAGES[place] ?? FEATURE_PAGES[0]).icon
  // The ref belongs to the strip of links to all feature pages. As the strip lies inside the keyed
  // block, each new slug brings a new element, and the hook is given the slug along with it.
  const strip = useCurrentInView<HTMLElement>(slug)
  return (
    <PlatformLayout
      head={{
        pageSlug: `features-${slug}`,
        defaultTitle: head.title,
        defaultDescription: head.description,
        defaultKeywords: head.keywords,
      }}
    >
      <div
        key={slug}
        className={classes.page}
        style={{ '--frame': `var(--mantine-color-${tone}-5)` } as CSSProperties}
      >
        <nav className={classes.trail} aria-label="Где я">
          <Link to="/">Главная</Link> <ChevronRight size={16} aria-hidden /> {title}
        </nav>
        <nav ref={strip} className={classes.pages} aria-label="Возможности">
          {FEATURE_PAGES.map(({ slug, label, icon: Icon }) => (
            <NavLink key={slug} to={featureAddress(slug)}>
              <Icon size={18} aria-hidden /> {label}
            </NavLink>
          ))}
        </nav>
        <RevealOnScroll>
          <header className={classes.hero}>
            <span className={classes.icon}>
              <Icon size={28} aria-hidden />
            </span>
            <p className={classes.subtitle}>{subtitle}</p>
            <h1>{title}</h1>
            <p className={classes.description}>{description}</p>
            <Chips texts={tags} />
          </header>
        </RevealOnScroll>
        <RevealOnScroll delay={0.05}>
          <Card level={2} title="Скриншоты" caption="Нажмите для увеличения">
            <Screenshots
              set={slug}
              pictures={feature.images}
              columns={Math.min(feature.images.length, 2)}
              hasPhones={feature.hasPhones}
              className={feature.hasPhones ? '' : classes.screens}
            />
          </Card>
        </RevealOnScroll>
        <RevealOnScroll delay={0.1}>
          <Card level={2} title="Ключевые возможности">
            <ul className={classes.highlights}>
              {feature.highlights.map(({ title, desc }, index) => (
                <li key={title}>
                  <RevealOnScroll delay={index * 0.05}>
                    <CircleCheck size={20} aria-hidden />
                    <h3>{title}</h3>
                    <p>{desc}</p>
                  </RevealOnScroll>
                </li>
              ))}
            </ul>
          </Card>
        </RevealOnScroll>
        <RevealOnScroll delay={0.12}>
          <Card level={2} title="Сценарии использования">
            <ul className={classes.cases}>
              {feature.useCases.map((text) => (
                <li key={text}>
                  <Target size={20} aria-hidden /> {text}
                </li>
              ))}
            </ul>
          </Card>
        </RevealOnScroll>
        <Neighbours place={place} />
        <RevealOnScroll delay={0.15}>
          <Card
            level={2}
            tone="accent"
            title={`Попробуйте ${title}`}
            caption="Создайте клуб бесплатно: все основные функции открыты сразу"
            actions={
              <Button component={Link} to={FOUND_CLUB} rightSection={<ArrowRight size={18} aria-hidden />}>
                Попробовать бесплатно
              </Button>
            }
          />
        </RevealOnScroll>
      </div>
    </PlatformLayout>
  )
}

/**
 * Links to the pages on either side in the order of FEATURE_PAGES. The ends are not joined: the
 * first page has only a next link, the last only a previous one.
 */
function Neighbours({ place }: { place: number }) {
  // Reading past either end gives undefined, which leaves that link out. With place 0 the indexes
  // are -1 and 1, so only the second page is offered.
  const [before, after] = [FEATURE_PAGES[place - 1], FEATURE_PAGES[place + 1]]
  return (
    <nav className={classes.neighbours} aria-label="Соседние страницы">
      {before && (
        <Link to={featureAddress(before.slug)} rel="prev">
          <ArrowLeft size={18} aria-hidden /> {before.label}
        </Link>
      )}
      {after && (
        <Link to={featureAddress(after.slug)} rel="next">
          {after.label} <ArrowRight size={18} aria-hidden />
        </Link>
      )}
    </nav>
  )
}
