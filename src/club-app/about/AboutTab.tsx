/*
 * Puts together the club's "about" tab from its record, its figures and the texts its staff keep.
 * The tab first waits for the content and then for the list of types ever written, because
 * `ClubTexts` needs both to choose between the club's words and the usual ones. That choice is
 * made for each type separately, so a club with its own rules may still show the usual values. The
 * side column stays on narrow screens too, where it moves below.
 */
import { Button, List, SimpleGrid, Text } from '@mantine/core'
import { CircleCheck, Clock, Coins, Crown, type LucideIcon, Phone, Star, Trophy, Users } from 'lucide-react'
import { ClubMark } from '@/club/ClubMark.tsx'
import { type ClubContent, type ContentType, useClubContent, useWrittenTypes } from '@/club/content.ts'
import { newsOf, SHOWN_NEWS } from '@/club/news.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { Figures } from '@/ui/figures/Figures.tsx'
import { useLedTo } from '@/ui/scrolling/use-led-to.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { Questions } from '@/ui/surfaces/Questions.tsx'
import { formatKnown, formatNumber } from '@/ui/text/format.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'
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

/**
 * These belong to no question in particular: the same set goes with the club's own questions and
 * with the usual ones.
 */
const QUESTION_ICONS = [CircleCheck, Users, Trophy, Crown, Coins, Star, Clock]

/** Who the club is, by what its staff have written, and what holds everywhere where they have written nothing. */
export default function AboutTab({ club, openTab }: ClubAppScope) {
  // The hooks stand before the check for a missing club because React needs the same hooks in the
  // same order on every render. That is why they are given a substitute or undefined when there is
  // no id.
  const { query, getByType } = useClubContent(club?.id ?? '')
  // Kept apart from the content itself, since an empty list of entries can't tell a type that was
  // never written from one whose entries are no longer shown.
  const written = useWrittenTypes(club?.id ?? '')
  const { data: figures } = useCommunityFigures(club?.id)
  const { data: tournaments } = useTournaments(club?.id)
  const isWide = useScreen('desktop')
  if (!club) return null
  // Both `QueryState` wrappers answer false to `isEmpty`, so a club without any content still
  // reaches `ClubTexts`, where the usual texts take over. The button to the contacts is for
  // narrower screens only.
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
        caption={<TypedText>{club.description || 'Покерный клуб'}</TypedText>}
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
        {() => (
          <QueryState query={written} waiting={<WaitingRows />} isEmpty={() => false}>
            {(types) => (
              <ClubTexts name={club.name} getByType={getByType} written={types} part={openTab.details.part} />
            )}
          </QueryState>
        )}
      </QueryState>
    </Columns>
  )
}

/**
 * The common shape of the club's entries and the usual rules and answers, so that both are drawn
 * by the same markup. A null title or text becomes an empty string on the way in.
 */
type Pair = [title: string, text: string]

interface ClubTextsProps extends Pick<ClubContent, 'getByType'> {
  name: string
  /** Of which types the club has ever written something. */
  written: readonly string[]
  /** What the tab was opened for. */
  part: string | undefined
}

function ClubTexts({ name, getByType, written, part }: ClubTextsProps) {
  // Only the part named 'qa' leads anywhere. The ref sits on the questions section, which is not
  // drawn when there are no answers, so it may have no element.
  const questions = useLedTo<HTMLElement>(part === 'qa')
  // News has no usual text to fall back on: without posts its card is left out. The cut comes
  // after `newsOf`, so the order that function gives decides which posts stay.
  const news = newsOf(getByType).slice(0, SHOWN_NEWS)
  /** What the club shows of what it has written; nothing where it has never written any, and the usual texts stand. */
  const read = (type: ContentType) =>
    written.includes(type)
      ? getByType(type).map(({ title, content_value }): Pair => [title ?? '', content_value ?? ''])
      : undefined
  // For lists of single lines, the title wins and the text fills in when the title is empty: a
  // pair of '' and 'Дружба' gives 'Дружба'. An undefined result passes through, so the `??` below
  // can still choose the default.
  const readLines = (type: ContentType) => read(type)?.map(([title, text]) => title || text)
  // Undefined and empty mean different things here. If 'rules' was never written, the default
  // rules appear; if it was written but no entry comes back, the list is empty, `??` keeps it, and
  // the card disappears.
  const rules = read('rules') ?? DEFAULT_CLUB_RULES
  // Only the first entry counts, and here the text goes before the title, the reverse of
  // `readLines`. If the type was written but has no entries, `mission` is undefined and its card
  // is dropped.
  const [mission] = read('mission')?.map(([title, text]) => text || title) ?? [DEFAULT_CLUB_MISSION]
  const values = readLines('values') ?? DEFAULT_CLUB_VALUES
  // The club's own lines all get the same check mark, while the default features carry their own
  // icons. The return type keeps each item a pair of text and icon instead of a looser array.
  const features =
    readLines('features')?.map((line): [string, LucideIcon] => [line, CircleCheck]) ?? DEFAULT_CLUB_FEATURES
  const answers = read('qa') ?? DEFAULT_CLUB_QA
  return (
    <>
      {rules.length > 0 && (
        <Card title="Правила клуба">
          <List translate="yes" type="ordered" listStyleType="decimal-leading-zero" spacing="md" ms="sm">
            {rules.map(([title, text], index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: rules are numbered
              <List.Item key={index}>
                <b>
                  <TypedText>{title}</TypedText>
                </b>
                <Text c="dimmed">
                  <TypedText>{text}</TypedText>
                </Text>
              </List.Item>
            ))}
          </List>
        </Card>
      )}
      <SimpleGrid minColWidth="16rem">
        {mission && (
          <Card title="Миссия">
            <Text translate="yes">
              <TypedText>{mission}</TypedText>
            </Text>
          </Card>
        )}
        {values.length > 0 && (
          <Card title="Ценности">
            <List>
              {values.map((value, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the same may be said twice
                <List.Item key={index}>
                  <Text span>
                    <TypedText>{value}</TypedText>
                  </Text>
                </List.Item>
              ))}
            </List>
          </Card>
        )}
      </SimpleGrid>
      {features.length > 0 && (
        <Card title={name} caption="Станьте частью клуба">
          <List spacing="sm">
            {features.map(([feature, Icon], index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the same may be said twice
              <List.Item key={index} icon={<Icon size={18} color="var(--accent)" aria-hidden />}>
                <Text span>
                  <TypedText>{feature}</TypedText>
                </Text>
              </List.Item>
            ))}
          </List>
        </Card>
      )}
      {news.length > 0 && (
        <Card title="Новости клуба" caption="Анонсы и обновления">
          <ClubNews posts={news} />
        </Card>
      )}
      {answers.length > 0 && (
        <section ref={questions} className={classes.part}>
          <Card title="Q&A" caption="Вопросы и ответы">
            <Questions items={answers} icons={QUESTION_ICONS} />
          </Card>
        </section>
      )}
    </>
  )
}
