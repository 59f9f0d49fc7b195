import { Button, List, SimpleGrid, Text } from '@mantine/core'
import { CircleCheck, Clock, Coins, Crown, type LucideIcon, Phone, Star, Trophy, Users } from 'lucide-react'
import { ClubMark } from '@/club/ClubMark.tsx'
import { type ClubContent, type ContentType, useClubContent } from '@/club/content.ts'
import { newsOf } from '@/club/news.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { useLedTo } from '@/ui/scrolling/use-led-to.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { Questions } from '@/ui/surfaces/Questions.tsx'
import { formatKnown, formatNumber } from '@/ui/text/format.ts'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { Columns } from '../Columns.tsx'
import { OwnCard } from '../OwnCard.tsx'
import { useCommunityFigures } from '../queries.ts'
import type { ClubAppScope } from '../scope.ts'
import classes from './AboutTab.module.css'
import { ClubGallery } from './ClubGallery.tsx'
import { ClubNews } from './ClubNews.tsx'
import {
  DEFAULT_CLUB_FEATURES,
  DEFAULT_CLUB_MISSION,
  DEFAULT_CLUB_QA,
  DEFAULT_CLUB_RULES,
  DEFAULT_CLUB_VALUES,
} from './defaults.ts'
import { TabHeading } from './TabHeading.tsx'

const SHOWN_NEWS = 6
const QUESTION_ICONS = [CircleCheck, Users, Trophy, Crown, Coins, Star, Clock]

/** Who the club is, by what its staff have written, and what holds everywhere where they have written nothing. */
export default function AboutTab({ club, openTab }: ClubAppScope) {
  const { query, getByType } = useClubContent(club?.id ?? '')
  const { data: figures } = useCommunityFigures(club?.id)
  const { data: tournaments } = useTournaments(club?.id)
  const isWide = useScreen('desktop')
  if (!club) return null
  return (
    <Columns
      keepsAside
      aside={
        <>
          <OwnCard club={club} openTab={openTab} />
          <ClubGallery getByType={getByType} />
        </>
      }
    >
      <TabHeading title="О клубе" caption={club.name} openTab={openTab} />
      <Card
        title={club.name}
        caption={club.description || 'Покерный клуб'}
        leading={<ClubMark club={club} />}
      />
      {!isWide && (
        <Button variant="default" leftSection={<Phone size={18} />} onClick={() => openTab.open('contacts')}>
          Контакты
        </Button>
      )}
      <Figures
        items={[
          ['Участников', formatKnown(figures?.players)],
          ['Турниров', formatKnown(tournaments?.length)],
          ['Рейтинг', formatNumber(club.total_rating)],
        ]}
      />
      <QueryState query={query} waiting={<WaitingRows />} isEmpty={() => false}>
        {() => <ClubTexts name={club.name} getByType={getByType} part={openTab.details.part} />}
      </QueryState>
    </Columns>
  )
}

/** A headline and its text; the given ones while the club has none of its own. */
function pairs(getByType: ClubContent['getByType'], type: ContentType, given: [string, string][]) {
  const own = getByType(type).map((one): [string, string] => [one.title ?? '', one.content_value ?? ''])
  return own.length ? own : given
}

const lines = (getByType: ClubContent['getByType'], type: ContentType) =>
  getByType(type).map(({ title, content_value }) => title || content_value || '')

interface ClubTextsProps extends Pick<ClubContent, 'getByType'> {
  name: string
  /** What the tab was opened for. */
  part: string | undefined
}

function ClubTexts({ name, getByType, part }: ClubTextsProps) {
  const questions = useLedTo<HTMLElement>(part === 'qa')
  const news = newsOf(getByType).slice(0, SHOWN_NEWS)
  const values = lines(getByType, 'values')
  const features = lines(getByType, 'features').map((line): [string, LucideIcon] => [line, CircleCheck])
  return (
    <>
      <Card title="Правила клуба">
        <List translate="yes" type="ordered" listStyleType="decimal-leading-zero" spacing="md" ms="sm">
          {pairs(getByType, 'rules', DEFAULT_CLUB_RULES).map(([title, text], index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: rules are numbered
            <List.Item key={index}>
              <b>{title}</b>
              <Text c="dimmed">{text}</Text>
            </List.Item>
          ))}
        </List>
      </Card>
      <SimpleGrid minColWidth="16rem">
        <Card title="Миссия">
          <Text translate="yes">{getByType('mission')[0]?.content_value || DEFAULT_CLUB_MISSION}</Text>
        </Card>
        <Card title="Ценности">
          <List>
            {(values.length ? values : DEFAULT_CLUB_VALUES).map((line) => (
              <List.Item key={line}>{line}</List.Item>
            ))}
          </List>
        </Card>
      </SimpleGrid>
      <Card title={name} caption="Станьте частью клуба">
        <List spacing="sm">
          {(features.length ? features : DEFAULT_CLUB_FEATURES).map(([line, Icon]) => (
            <List.Item key={line} icon={<Icon size={18} color="var(--accent)" aria-hidden />}>
              {line}
            </List.Item>
          ))}
        </List>
      </Card>
      {news.length > 0 && (
        <Card title="Новости клуба" caption="Анонсы и обновления">
          <ClubNews posts={news} />
        </Card>
      )}
      <section ref={questions} className={classes.part}>
        <Card title="Q&A" caption="Вопросы и ответы">
          <Questions items={pairs(getByType, 'qa', DEFAULT_CLUB_QA)} icons={QUESTION_ICONS} />
        </Card>
      </section>
    </>
  )
}
