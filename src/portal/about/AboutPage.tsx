import { SimpleGrid, Text } from '@mantine/core'
import { Spade, Trophy, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { useSite } from '@/core/site/site.ts'
import { getSiteAddress } from '@/core/site/site-mode.ts'
import { useFinishedList } from '@/tournament/results/public/queries.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { RevealOnScroll } from '@/ui/scrolling/RevealOnScroll.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { Questions } from '@/ui/surfaces/Questions.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { formatNumber } from '@/ui/text/format.ts'
import { useCrossRatingOverview } from '../cross-rating/queries.ts'
import classes from './AboutPage.module.css'
import { ABOUT_FAQ, ABOUT_MODULES, ABOUT_STEPS } from './texts.ts'

/** What the platform is, for those who found it through a tournament. */
export default function AboutPage() {
  const { hasScreen } = useSite()
  const { data: overview } = useCrossRatingOverview()
  const { data: finished } = useFinishedList({ isPublic: true, limit: 1 })
  const figures = [
    { icon: Users, value: overview?.players, label: 'Активных игроков' },
    { icon: Trophy, value: finished && (finished[0]?.found ?? 0), label: 'Турниров проведено' },
    { icon: Spade, value: overview?.clubs, label: 'Покерных клубов' },
  ]
  return (
    <PublicPage width="list" head={{ pageSlug: 'about' }}>
      <Block>
        <SectionHeading level={1} title={platformName()} caption="Платформа-агрегатор покерных клубов" />
        <Text size="lg">
          Единая экосистема для покерных клубов — от проведения турниров до кросс-клубной аналитики.
          Профессиональные инструменты для турниров открыты каждому клубу.
        </Text>
        <Figures
          items={figures.map(({ icon: Icon, value, label }) => [
            label,
            <span key={label} className={classes.named}>
              <Icon size={20} aria-hidden /> {value === undefined ? '…' : formatNumber(value)}
            </span>,
          ])}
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
                to={site ? getSiteAddress(site, to) : to}
                isElsewhere={Boolean(site)}
              />
            ),
          )}
        </SimpleGrid>
      </Block>
      <Block title="Часто задаваемые вопросы">
        <Questions items={ABOUT_FAQ} />
      </Block>
    </PublicPage>
  )
}

const Block = ({ title, children }: { title?: string; children: ReactNode }) => (
  <RevealOnScroll className={classes.block}>
    {title && <SectionHeading title={title} />}
    {children}
  </RevealOnScroll>
)
