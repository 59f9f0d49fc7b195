/*
 * Builds the lower part of the landing page as a fixed column of cards and ends it with the call
 * to found a club. Nothing here holds state: the steps, comparison rows and quotes are mapped from
 * constant lists, and platformName() is read on each render. The texts prop decides just two
 * things, the words above the quotes and whether the lazily loaded written sections are drawn.
 * Each LandingSection brings its own RevealOnScroll, and the list items inside add a second one,
 * so their delays count separately from those of the cards.
 */
import { Button } from '@mantine/core'
import { ArrowRight, Check, MonitorSmartphone, PanelsTopLeft, Quote, Rocket, X } from 'lucide-react'
import { type CSSProperties, Suspense } from 'react'
import { Link } from 'react-router'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { FOUND_CLUB } from '../navigation.ts'
import { Screenshots } from '../Screenshots.tsx'
import { Chips } from './Chips.tsx'
import { ClubAppSection } from './ClubAppSection.tsx'
import { hasWrittenPart, OWN_TEXTS, type Written } from './front-page-texts.ts'
import { LandingSection } from './LandingSection.tsx'
import classes from './LandingSections.module.css'
import { LANDING_COMPARISON_ROWS, LANDING_STEPS, LANDING_TESTIMONIALS } from './texts.ts'

/**
 * Stays at module level so that React sees the same component on every render; made inside
 * LandingSections, it would be a new type each time and its subtree would be mounted anew. The
 * import sits in a function, so it runs when lazyPart calls it and not while this module loads.
 */
const WrittenSections = lazyPart(() => import('./WrittenSections.tsx'))

/** What follows the modules: the club's own pages, the way to start, and what speaks for it. */
export function LandingSections({ texts }: { texts: Written }) {
  // Delays grow down the page, from 0.1 to 0.23, and the written sections use 0.19 like the quotes
  // before them, so a section put in between needs a value that fits. Inside the lists the delay
  // comes from the index: the four steps get 0, 0.1, 0.2 and 0.3, the three quotes 0, 0.08 and
  // 0.16. The fallback with ?? replaces a missing social_title but not an empty one, so blank
  // texts have to be dropped before they get here. social_subtitle has no fallback, and
  // LandingSection then leaves its paragraph out.
  return (
    <>
      <ClubAppSection />
      <LandingSection
        title="Сайт клуба — Mobile & Desktop"
        tag="Responsive"
        tone="blue"
        delay={0.1}
        text="Сайт клуб получает сразу. На телефоне — меню под рукой и баннер идущего турнира, на компьютере рядом помещаются лидерборд, новости и результаты."
      >
        <Screenshots
          set="site"
          className={classes.site}
          pictures={[
            {
              name: 'club-website-combined',
              alt: 'Сайт клуба — мобильная и десктоп версии',
              badge: 'Mobile + Desktop',
              icon: MonitorSmartphone,
            },
            {
              name: 'club-website-combined',
              alt: 'Сайт клуба — навигация и контент',
              badge: 'Навигация & Контент',
              icon: PanelsTopLeft,
            },
          ]}
        />
      </LandingSection>
      <LandingSection
        title="Рейтинговая система ELO/RPS"
        tag="Core"
        tone="warning"
        delay={0.12}
        text="Подиум первой тройки, полный лидерборд с аватарами и статистика клуба. Турнир завершён — рейтинг уже новый."
      >
        <Screenshots
          set="rating"
          pictures={[{ name: 'club-rating-admin', alt: 'Рейтинг клуба — лидерборд и подиум' }]}
        />
        <Chips texts={['Подиум Топ-3', 'ELO/RPS', 'Win Rate', 'Кросс-клуб']} />
      </LandingSection>
      <LandingSection
        title="Кастомизация PWA & Mini App"
        tone="violet"
        delay={0.14}
        text="Название, иконка, цвет, галерея, контакты и правила: приложение клуба выглядит так, как вы зададите в панели управления."
      >
        <Screenshots
          set="look"
          pictures={[{ name: 'admin-pwa-settings', alt: 'Настройка PWA приложения клуба' }]}
        />
        <Chips texts={['Иконка PWA', 'Название', 'Цвет темы', 'Контент']} />
      </LandingSection>
      <LandingSection title="Как это работает" link={<small>4 шага</small>} delay={0.15}>
        <ol className={classes.steps}>
          {LANDING_STEPS.map(({ num, title, desc, icon: Icon, color }, index) => (
            <li key={num}>
              <RevealOnScroll delay={index * 0.1}>
                <Icon size={26} color={`var(--mantine-color-${color}-5)`} aria-hidden />
                <h3>{title}</h3>
                <p>{desc}</p>
                <span className="display" aria-hidden>
                  {num}
                </span>
              </RevealOnScroll>
            </li>
          ))}
        </ol>
      </LandingSection>
      <LandingSection title={`${platformName()} vs альтернативы`} delay={0.17}>
        <Comparison />
      </LandingSection>
      <LandingSection
        title={texts.social_title ?? OWN_TEXTS.social_title}
        text={texts.social_subtitle}
        link={<small>Примеры</small>}
        tone="pink"
        delay={0.19}
      >
        <ul className={classes.quotes}>
          {LANDING_TESTIMONIALS.map(({ name, role, text, avatar }, index) => (
            <li key={name}>
              <RevealOnScroll delay={index * 0.08}>
                <Quote size={26} aria-hidden />
                <blockquote>«{text}»</blockquote>
                <p>
                  <i aria-hidden>{avatar}</i>
                  <strong>{name}</strong>
                  <small>{role}</small>
                </p>
              </RevealOnScroll>
            </li>
          ))}
        </ul>
      </LandingSection>
      {hasWrittenPart(texts) && (
        <Suspense>
          <WrittenSections texts={texts} />
        </Suspense>
      )}
      <RevealOnScroll delay={0.23} className={classes.end}>
        <span className={classes.sign}>
          <Rocket size={26} aria-hidden />
        </span>
        <h2>Готовы автоматизировать клуб?</h2>
        <p>Создайте клуб за тридцать секунд. Срока у бесплатного доступа нет.</p>
        <Button
          component={Link}
          to={FOUND_CLUB}
          size="lg"
          rightSection={<ArrowRight size={20} aria-hidden />}
        >
          Создать клуб бесплатно
        </Button>
      </RevealOnScroll>
    </>
  )
}

/**
 * Cells are drawn from the array [us, excel, paper], so its order must stay that of the header
 * columns. A row with us and excel true and paper false gives a check, a check and a cross. For
 * false, data-has becomes undefined and React leaves the attribute out; a plain false would be
 * written as data-has="false" and still match a selector for the attribute's presence. The row's
 * index goes to the stylesheet as --place, starting at 0.
 */
const Comparison = () => (
  <div className={classes.comparison}>
    <PlainTable>
      <thead>
        <tr>
          <th>Функция</th>
          <th>
            <span>
              <BrandMark size={18} /> {platformName()}
            </span>
          </th>
          <th>Excel</th>
          <th>Бумага</th>
        </tr>
      </thead>
      <tbody>
        {LANDING_COMPARISON_ROWS.map(({ feature, us, excel, paper }, index) => (
          <tr key={feature} style={{ '--place': index } as CSSProperties}>
            <th>{feature}</th>
            {[us, excel, paper].map((hasIt, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the columns never change places
              <td key={column} data-has={hasIt || undefined}>
                {hasIt ? <Check size={18} aria-label="Есть" /> : <X size={18} aria-label="Нет" />}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </PlainTable>
  </div>
)
