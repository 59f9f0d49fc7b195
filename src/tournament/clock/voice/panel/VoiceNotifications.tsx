/*
 * Lists voice announcements and keeps the list live while it is on screen. The first rows come
 * from a query; later ones arrive over a change channel and are written into the cached list,
 * which redraws it. Each arrival may also beep and raise a toast, depending on the sound switch
 * and the kind of announcement. Rows not yet delivered carry a button that marks them.
 */
import { Badge, Button } from '@mantine/core'
import { useQueryClient } from '@tanstack/react-query'
import { Bell, Clock, type LucideIcon, Monitor, Volume2, VolumeX } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { backendNow } from '@/core/backend/backend-time.ts'
import { playTones, type Tone, useSounds } from '@/core/device/tones.ts'
import { followChanges } from '@/core/reading/live-channel.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatDateTime } from '@/ui/text/format.ts'
import { useMarkDelivered } from '../actions.ts'
import { announcementsKey, useVoiceFeed, type VoiceAnnouncement } from '../queries.ts'

/**
 * Kinds not named here fall back to the bell when a row is drawn.
 */
const ICONS: Record<string, LucideIcon> = { voice: Volume2, system: Monitor, scheduled: Clock }

/**
 * Two falling tones without a gap: the second starts at 100, where the first ends (0 + 100), and
 * is quieter.
 */
const BEEP: Tone[] = [
  { frequency: 800, start: 0, length: 100, gain: 0.3, shape: 'strike' },
  { frequency: 600, start: 100, length: 100, gain: 0.1, shape: 'strike' },
]

/**
 * The order of the tests matters: delivery wins over any schedule, so a delivered row never shows
 * as planned.
 */
function statusOf({ delivered_at, scheduled_at }: VoiceAnnouncement) {
  if (delivered_at) return { label: 'Доставлено', color: 'live' }
  // Compared with backend time, not with the device clock. A row planned for 20:00 counts as
  // planned at 19:55 and as new from 20:00 on, because the comparison is strict. The label changes
  // at the next render, as no timer runs here.
  if (scheduled_at && Date.parse(scheduled_at) > backendNow())
    return { label: 'Запланировано', color: 'warning' }
  return { label: 'Новое', color: 'accent' }
}

/** What was announced, as it comes. Without a tournament: all that the caller may read. */
export function VoiceNotifications({ tournamentId }: { tournamentId: string | undefined }) {
  const announcements = useVoiceFeed(tournamentId)
  // Kept in this component only, so it starts switched on each time the component mounts.
  const [hasSound, setHasSound] = useState(true)
  useSounds(hasSound)
  const [markDelivered, , isMarking] = useMarkDelivered(tournamentId)
  useNewAnnouncements(tournamentId, (row) => {
    // The switch silences the toast along with the beep, and system announcements cause neither.
    // The row is in the list either way, since the list is updated before this callback runs.
    if (!hasSound || row.announcement_type === 'system') return
    playTones(BEEP)
    toast.info(`Новое объявление: ${row.message.slice(0, 50)}...`)
  })
  return (
    <Card
      title="Голосовые уведомления"
      actions={
        <Button
          variant="default"
          aria-pressed={hasSound}
          leftSection={hasSound ? <Volume2 size={18} /> : <VolumeX size={18} />}
          onClick={() => setHasSound(!hasSound)}
        >
          {hasSound ? 'Звук вкл' : 'Звук выкл'}
        </Button>
      }
    >
      <QueryState
        query={announcements}
        failed="Ошибка загрузки объявлений"
        waiting={<WaitingState text="Загрузка уведомлений..." />}
        empty={
          <EmptyState
            icon={Bell}
            title="Пока нет голосовых уведомлений"
            text="Здесь появится всё, что ассистент объявит залу"
          />
        }
      >
        {(rows) => (
          <RowList rows={rows}>
            {(row) => {
              const Icon = ICONS[row.announcement_type] ?? Bell
              const status = statusOf(row)
              // The button exists only while the row has no delivery time, and its loader is asked
              // for row by row, so marking one does not have to show on the others.
              return (
                <Row
                  key={row.id}
                  leading={<Icon size={20} aria-hidden />}
                  title={row.message}
                  caption={
                    <>
                      {formatDateTime(row.created_at)}
                      {row.auto_generated && <Badge variant="default">Авто</Badge>}
                      <Badge color={status.color}>{status.label}</Badge>
                    </>
                  }
                  actions={
                    !row.delivered_at && (
                      <Button
                        variant="default"
                        loading={isMarking(row)}
                        onClick={() => markDelivered(row.id)}
                      >
                        Отметить
                      </Button>
                    )
                  }
                />
              )
            }}
          </RowList>
        )}
      </QueryState>
    </Card>
  )
}

/** Puts new rows on top of the list and tells of each. */
function useNewAnnouncements(tournamentId: string | undefined, onNew: (row: VoiceAnnouncement) => void) {
  const queries = useQueryClient()
  // Lets the subscription call the newest callback without depending on it. Otherwise the effect
  // would close and reopen the channel on each render, as the callback is a new function every
  // time; without it or the dependency, an old sound setting would stay in use.
  const tell = useEffectEvent(onNew)
  useEffect(() => {
    // Has to be the key under which the list is cached, or new rows would land in an entry that
    // nobody draws.
    const queryKey = announcementsKey(tournamentId)
    // Undefined without a tournament, which leaves the subscription unfiltered.
    const filter = tournamentId && `tournament_id=eq.${tournamentId}`
    // What this returns goes to React as the effect's cleanup, so the old subscription ends before
    // one for another tournament starts.
    return followChanges(
      `voice_announcements_${tournamentId ?? 'all'}`,
      [{ table: 'voice_announcements', event: 'INSERT', filter }],
      {
        changed(change) {
          const row = change.new as VoiceAnnouncement
          // Builds a new array, as the cache needs one to notice the change. With [b, a] stored, c
          // gives [c, b, a], and a repeated b gives [b, a] again instead of a duplicate key. If
          // nothing is cached yet, the list starts with this row alone.
          queries.setQueryData<VoiceAnnouncement[]>(queryKey, (rows = []) => [
            row,
            // The list may have been read with it a moment ago.
            ...rows.filter(({ id }) => id !== row.id),
          ])
          tell(row)
        },
        // Reads the list again once the channel is joined, because rows inserted between the first
        // reading and the joining would not arrive as changes.
        joined: () => queries.invalidateQueries({ queryKey }),
      },
    )
  }, [queries, tournamentId])
}
