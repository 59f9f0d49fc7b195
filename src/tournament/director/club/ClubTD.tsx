/*
 * Renders the director screen for one tournament of a club. The record is loaded first and its
 * clan_id compared with the club of the panel: a match opens the working screen, anything else
 * goes to a fallback that either moves on to the person's other club or says that nothing was
 * found. The working screen loads the entries and sets up the clock, then passes both with the tab
 * state to the screen of the open tab. Below the clock, the components read `now`, the tournament
 * as the clock sees it, rather than the stored record.
 */
import { ActionIcon, Button } from '@mantine/core'
import { ArrowLeft, SearchX } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { useTabInAddress } from '@/core/panel/open-tab.ts'
import { PanelNotices } from '@/core/panel/PanelNotices.tsx'
import { PanelScreen } from '@/core/panel/PanelScreen.tsx'
import { PanelStrip } from '@/core/panel/PanelStrip.tsx'
import { hasClubRole } from '@/core/session/club-role.ts'
import { useOwnClubs } from '@/core/session/own-clubs.ts'
import { OfflineIndicator } from '@/offline/OfflineIndicator.tsx'
import { withdrawQuestion } from '@/ui/dialogs/confirm.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingState } from '@/ui/feedback/States.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { ClockBar } from '../../clock/display/ClockBar.tsx'
import type { RunningClock } from '../../clock/engine/tournament-clock.ts'
import { CLUB_SCREEN } from '../../clock/screens.ts'
import { useClock } from '../../clock/use-clock.ts'
import { useLevel } from '../../clock/use-level.ts'
import { useTournamentClock, useTournamentNow } from '../../clock/use-tournament-clock.ts'
import { useClockVoice } from '../../clock/voice/use-clock-voice.ts'
import { type Tournament, useTournament } from '../../record/queries.ts'
import { isOver, TOURNAMENT_STATUS_LABELS } from '../../record/statuses.ts'
import { TournamentStatusBadge } from '../../record/TournamentStatusBadge.tsx'
import { OPEN_REQUESTS } from '../../seating/entries/entries.ts'
import { useEntries } from '../../seating/queries.ts'
import classes from './ClubTD.module.css'
import { StatusControls } from './StatusControls.tsx'
import { CLUB_DIRECTOR_TABS } from './tabs.ts'
import { useRequestAlerts } from './use-request-alerts.ts'

interface ClubTDProps {
  clubId: string
  tournamentId: string
  /** Leads back to the club's tournaments. */
  onBack: () => void
  /** Goes on in the panel of another club that the person runs. */
  onOtherClub: (clubId: string) => void
}

/** In letters: longer ones would need more than two lines on a phone. */
const LONG_NAME = 45

/** A club's director runs one tournament here, with a connection and without. */
export default function ClubTD({ clubId, tournamentId, onBack, onOtherClub }: ClubTDProps) {
  // A missing record and one of another club take the same branch: for null, `tournament?.clan_id`
  // is undefined, which never equals the clubId string, so Elsewhere is shown with no club id.
  const record = useTournament(tournamentId)
  return (
    <div className={classes.screen}>
      <PanelNotices>
        <OfflineIndicator />
      </PanelNotices>
      <QueryState query={record}>
        {(tournament) =>
          tournament?.clan_id === clubId ? (
            <Screen tournament={tournament} onBack={onBack} />
          ) : (
            <Elsewhere clubId={tournament?.clan_id} onBack={onBack} onOtherClub={onOtherClub} />
          )
        }
      </QueryState>
    </div>
  )
}

interface ElsewhereProps extends Pick<ClubTDProps, 'onBack' | 'onOtherClub'> {
  /** Whose tournament it is; none where it is gone. */
  clubId: string | null | undefined
}

/** Whoever runs several clubs may have followed a link to a tournament of another one. */
function Elsewhere({ clubId, onBack, onOtherClub }: ElsewhereProps) {
  // The argument is false when the tournament is gone, since there is then no club to look for.
  const clubs = useOwnClubs(Boolean(clubId))
  // Stays undefined until the clubs have arrived, and so counts as not own. Both the id and the
  // role must fit; membership in the club alone is not enough.
  const isOwn = clubs.data?.some(({ id, role }) => id === clubId && hasClubRole(role, 'vovivudu'))
  // As an effect event it sees the latest clubId and onOtherClub without being a dependency. A
  // parent that passes a new callback on each render therefore does not cause another switch.
  const open = useEffectEvent(() => clubId && onOtherClub(clubId))
  useEffect(() => {
    if (isOwn) open()
  }, [isOwn])
  // Another director may have removed it while this one was asked about it.
  useEffect(() => {
    // Runs once on mount, whether or not the club turns out to be an own one.
    withdrawQuestion()
  }, [])
  // Waiting also covers isOwn being true: the switch happens in an effect after this render, and
  // without this check the "not found" text would show for a moment before it.
  if (isOwn || clubs.isLoading) return <WaitingState />
  return (
    <EmptyState icon={SearchX} title="Турнир не найден" text="Его удалили, или у вас нет к нему доступа">
      <Button onClick={onBack}>К турнирам клуба</Button>
    </EmptyState>
  )
}

const BackButton = ({ onBack }: Pick<ClubTDProps, 'onBack'>) => (
  <ActionIcon variant="default" aria-label="К турнирам клуба" onClick={onBack}>
    <ArrowLeft size={20} />
  </ActionIcon>
)

function Screen({ tournament, onBack }: { tournament: Tournament } & Pick<ClubTDProps, 'onBack'>) {
  // Entries load separately from the record, so the header and the tab strip can be shown while
  // only the part below them waits.
  const query = useEntries(tournament.id)
  // The result may be empty at first; each use of it below is guarded, and the tab screen is
  // replaced by a waiting text until it exists.
  const clock = useTournamentClock({ tournament, screen: CLUB_SCREEN, ...useClockVoice(tournament.id) })
  // Falls back to the stored record when useTournamentNow gives null or undefined, so `now` is
  // always a tournament.
  const now = useTournamentNow(tournament, clock) ?? tournament
  const openTab = useTabInAddress(CLUB_DIRECTOR_TABS, IN_CLUB_PANEL)
  const isWide = useScreen('desktop')
  // Decides where the clock is shown. Away from the main tab the header gets the level line and
  // ClockBar appears. On the main tab a wide screen has StatusControls in this header, while
  // TournamentMainView shows them on a narrow one, so the two conditions must stay opposite.
  const isClockAway = openTab.tab.id !== 'main'
  // The list is undefined until it is loaded, and so is the count. The callback takes the director
  // to the active part of the players tab with the open requests filter set to 'all'.
  const requests = useRequestAlerts(query.data, now, () =>
    openTab.open('players', { part: 'active', [OPEN_REQUESTS]: 'all' }),
  )
  return (
    <>
      <header className={classes.header}>
        <BackButton onBack={onBack} />
        <div className={classes.names}>
          <h1 title={now.name} data-long={now.name.length > LONG_NAME || undefined}>
            {now.name}
          </h1>
          {clock && isClockAway && !isOver(now.status) && <ClockLine clock={clock} />}
        </div>
        {clock && <HallStatus clock={clock} />}
        {isWide && clock && !isClockAway && (
          <div className={classes.status}>
            <StatusControls tournament={now} clock={clock} />
          </div>
        )}
      </header>
      <PanelStrip
        tabs={CLUB_DIRECTOR_TABS}
        openTab={openTab}
        waiting={{ players: requests }}
        label="Разделы турнира"
      />
      {clock && isClockAway && <ClockBar clock={clock} />}
      <QueryState query={query} failed="Не удалось загрузить участников">
        {(entries) =>
          clock ? (
            <PanelScreen tab={openTab.tab} data={{ tournament: now, entries, clock, openTab }} />
          ) : (
            <WaitingState text="Сверяем часы…" />
          )
        }
      </QueryState>
    </>
  )
}

/** The club's panel has its own tab in the address, and which tournament it is. */
const IN_CLUB_PANEL = { name: 'section', around: ['tab', 'tournament'] }

/** Whatever is neither in play nor over still waits for its start. */
const { running, paused, finished, completed, cancelled } = TOURNAMENT_STATUS_LABELS
/**
 * A status without a key here falls through to 'Ожидание' in HallStatus; 'registration' is one
 * such case.
 */
const STATUS_WORDS: Record<string, string | undefined> = { running, paused, finished, completed, cancelled }

function HallStatus({ clock }: { clock: RunningClock }) {
  // Read from the clock's shown state and not from the record, so the badge changes together with
  // the clock.
  const status = useClock(clock, ({ shown }) => shown.status)
  return (
    <TournamentStatusBadge status={status} size="lg">
      {STATUS_WORDS[status] ?? 'Ожидание'}
    </TournamentStatusBadge>
  )
}

/** The level that is played, and which device runs the clock. */
function ClockLine({ clock }: { clock: RunningClock }) {
  // The filter in the returned line drops an empty controllerInfo, so level 5 without it reads
  // "Уровень 5" with no separator left hanging.
  const { number } = useLevel(clock)
  const controllerInfo = useClock(clock, ({ control }) => control.controllerInfo)
  return <p>{[`Уровень ${number}`, controllerInfo].filter(Boolean).join(' · ')}</p>
}
