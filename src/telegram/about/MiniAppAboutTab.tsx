/*
 * Shows the page about the clubs: a gallery, the rules one at a time, the mission, the values and
 * the reasons to join. Which picture and which rule are chosen is not kept in component state but
 * in the details of the open tab, as text counted from 1. Each render turns that text into an
 * index within range, and each choice writes the number back.
 */
import { ActionIcon, Badge, Group, List, SimpleGrid, Text } from '@mantine/core'
import { ChevronLeft, ChevronRight, CircleCheck } from 'lucide-react'
import { TabHeading } from '@/club-app/about/TabHeading.tsx'
import type { ClubAppScope } from '@/club-app/scope.ts'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { Photos } from '@/ui/pictures/Photos.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { BrandMark } from '@/ui/theme/BrandMark.tsx'
import { useGallery } from './gallery.ts'
import { MINI_APP_RULES, REASONS_TO_JOIN, VALUES } from './texts.ts'

/** Which one of so many an address names, counted from 1 there. */
const indexOf = (named: string | undefined, count: number) =>
  Math.min(Math.max(Math.floor(Number(named)) || 1, 1), Math.max(count, 1)) - 1

/** What the clubs have in common. The chosen picture and rule stay while other tabs are looked at. */
export default function MiniAppAboutTab({ openTab }: ClubAppScope) {
  // Every write spreads the old details first, because setting the photo alone would drop the
  // chosen rule, and the other way round.
  const { details, setDetails } = openTab
  // Undefined until the pictures are there, and the card is left out for that time.
  const gallery = useGallery()
  // Of 4 pictures, '3' gives index 2, '9' is cut to 3, and '0', '-2', 'abc' or nothing at all give
  // 0. While the gallery is loading the count is 0 and the index 0; it is worked out anew on every
  // render, so '3' becomes 2 once the pictures arrive.
  const photo = indexOf(details.photo, gallery?.length ?? 0)
  return (
    <PublicPage width="text">
      <TabHeading title="О нас" caption="Покерный клуб" openTab={openTab} />
      <Card title={platformName()} caption="Покерное сообщество" actions={<BrandMark size={48} />} />
      {gallery && (
        <Card
          title="Наши залы"
          actions={
            <Text c="dimmed" className="figures">
              {photo + 1} / {gallery.length}
            </Text>
          }
        >
          <Photos
            pictures={gallery}
            isStrip
            selected={photo}
            onOpen={(index) => setDetails({ ...details, photo: String(index + 1) })}
          />
        </Card>
      )}
      <Rules
        current={indexOf(details.rule, MINI_APP_RULES.length)}
        onTurn={(index) => setDetails({ ...details, rule: String(index + 1) })}
      />
      <SimpleGrid minColWidth="9.5rem" autoFlow="auto-fit">
        <Card title="Миссия">
          <Text>Создание среды для покера</Text>
        </Card>
        <Card title="Ценности">
          <List>
            {VALUES.map((value) => (
              <List.Item key={value}>{value}</List.Item>
            ))}
          </List>
        </Card>
      </SimpleGrid>
      <Card title="Станьте частью сообщества">
        <List icon={<CircleCheck size={18} color="var(--accent)" aria-hidden />} spacing="sm">
          {REASONS_TO_JOIN.map((reason) => (
            <List.Item key={reason}>{reason}</List.Item>
          ))}
        </List>
      </Card>
    </PublicPage>
  )
}

/**
 * Keeps no state of its own: the arrows report the neighbouring index, and the new rule comes back
 * through `current`. They are disabled at both ends, so neither -1 nor an index past the last rule
 * is reported.
 */
function Rules({ current, onTurn }: { current: number; onTurn: (index: number) => void }) {
  const rule = MINI_APP_RULES[current]
  // The caller's index is already within range, so this happens only if the list of rules is
  // empty, where the index is still 0.
  if (!rule) return null
  return (
    <Card
      title="Правила"
      actions={
        <Group gap="xs" wrap="nowrap">
          <ActionIcon aria-label="Предыдущее правило" disabled={!current} onClick={() => onTurn(current - 1)}>
            <ChevronLeft size={20} />
          </ActionIcon>
          <span className="figures">
            {current + 1}/{MINI_APP_RULES.length}
          </span>
          <ActionIcon
            aria-label="Следующее правило"
            disabled={current === MINI_APP_RULES.length - 1}
            onClick={() => onTurn(current + 1)}
          >
            <ChevronRight size={20} />
          </ActionIcon>
        </Group>
      }
    >
      <Group gap="sm" wrap="nowrap">
        <Badge variant="filled" color={rule.color} size="lg">
          {String(current + 1).padStart(2, '0')}
        </Badge>
        <b>{rule.title}</b>
      </Group>
      <Text>{rule.text}</Text>
      <Text size="sm" c="dimmed">
        <b>Важно:</b> Участвуя в турнирах, вы соглашаетесь с правилами.
      </Text>
    </Card>
  )
}
