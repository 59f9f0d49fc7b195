/*
 * Builds the public about page from the constants of `texts.ts` and the texts stored under
 * `about`. Stored values go over the built-in heading, introduction and figures, while steps,
 * modules and questions come from the constants alone. Module cards are also filtered by the
 * screens this site has. Stored keys that begin with story, value or team bring in one more part
 * at the end, `Written`, which gets the whole record and picks its own keys.
 */
import { Badge, SimpleGrid, Text } from '@mantine/core'
import { Suspense } from 'react'
import { useCmsContent } from '@/core/content/cms-content.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { lazyPart } from '@/core/site/lazy-part.ts'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { Questions } from '@/ui/surfaces/Questions.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'
import classes from './AboutPage.module.css'
import { Block } from './Block.tsx'
import { ABOUT_FAQ, ABOUT_MODULES, ABOUT_STATS, ABOUT_STEPS } from './texts.ts'

/**
 * Rendered only for a figure with a stored icon name; until it arrives, the built-in icon stands
 * in its place, so the figure is never without one.
 */
const CatalogIcon = lazyPart(() => import('@/ui/pictures/CatalogIcon.tsx'))
/**
 * The test that lets this in looks at the names of keys, not at their values: an empty
 * `value_1_title` passes it too. `Written` therefore checks the values again and may render
 * nothing.
 */
const Written = lazyPart(() => import('./Written.tsx'))

const INTRODUCTION =
  'Единая экосистема для покерных клубов — от проведения турниров до кросс-клубной аналитики. Профессиональные инструменты для турниров открыты каждому клубу.'

/** What the platform is, for those who found it through a tournament: in its editors' words, otherwise in its own. */
export default function AboutPage() {
  // Asked only about modules without a `site`: `/calendar` disappears where this site has no such
  // screen, while `/admin` stays, since its link leads to the platform's address.
  const { hasScreen } = useSite()
  // `getContent` is for texts that have a built-in fallback; `content` is read directly where a
  // missing value simply leaves the badge or the catalogue icon out.
  const { content, getContent } = useCmsContent('about')
  return (
    <PublicPage width="list" head={{ pageSlug: 'about' }}>
      <Block>
        <SectionHeading
          level={1}
          title={getContent('hero_title', platformName())}
          caption="Платформа-агрегатор покерных клубов"
        >
          {content.hero_badge && <Badge variant="default">{content.hero_badge}</Badge>}
        </SectionHeading>
        <Text size="lg">
          <TypedText>{getContent('hero_description', INTRODUCTION)}</TypedText>
        </Text>
        <StorageImage className={classes.picture} src={safeLink(content.hero_image, location.href)} alt="" />
        <Figures
          items={ABOUT_STATS.map(({ icon: Icon, value, label }, index) => {
            // Stored keys count from 1 and the index from 0, so the first figure reads
            // `achievement_1_icon`, `achievement_1_title` and `achievement_1_desc`. The order of
            // `ABOUT_STATS` matters for this reason: moving an item would give it the stored texts
            // of another.
            const written = `achievement_${index + 1}`
            const sign = content[`${written}_icon`]
            // Label first, then the figure itself: `_desc` replaces the label, and `_title` the
            // value, such as `1000+`.
            return [
              getContent(`${written}_desc`, label),
              <span key={label} className={classes.named}>
                <Suspense fallback={<Icon size={20} aria-hidden />}>
                  {sign ? <CatalogIcon name={sign} other={Icon} /> : <Icon size={20} aria-hidden />}
                </Suspense>{' '}
                {getContent(`${written}_title`, value)}
              </span>,
            ]
          })}
        />
      </Block>
      <Block title="Как это работает">
        <SimpleGrid minColWidth="18rem">
          {ABOUT_STEPS.map(({ icon: Icon, title, text }, index) => (
            <Card
              key={title}
              title={
                <span className={classes.named}>
                  <Icon size={20} aria-hidden /> {title}
                </span>
              }
              actions={<span className={`display ${classes.step}`}>0{index + 1}</span>}
            >
              <Text c="dimmed">{text}</Text>
            </Card>
          ))}
        </SimpleGrid>
      </Block>
      <Block title="Модули платформы">
        <SimpleGrid minColWidth="14rem">
          {ABOUT_MODULES.filter(({ to, site }) => site || hasScreen(to)).map(
            ({ icon: Icon, title, text, to, site }) => (
              <Card
                key={title}
                title={title}
                caption={text}
                actions={<Icon size={20} aria-hidden />}
                to={site ? getSiteAddress(site, to, location) : to}
                isElsewhere={Boolean(site)}
              />
            ),
          )}
        </SimpleGrid>
      </Block>
      <Block title="Часто задаваемые вопросы">
        <Questions items={ABOUT_FAQ} />
      </Block>
      {Object.keys(content).some((key) => /^(story|value|team)/.test(key)) && (
        <Suspense>
          <Written texts={content} />
        </Suspense>
      )}
    </PublicPage>
  )
}
