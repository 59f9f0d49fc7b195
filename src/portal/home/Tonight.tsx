/*
 * Heads the front page with the next start in the city and, below it, a strip of what is being
 * played. Both are worked out from the same tournament list, the next start against the current
 * time and the strip by status. Pressing the time opens that tournament's details.
 */
import { Anchor } from '@mantine/core'
import { useNow } from '@/core/device/use-now.ts'
import { useTranslation } from '@/core/texts/texts.ts'
import { isToCome } from '@/tournament/record/play-order.ts'
import { isLive } from '@/tournament/record/statuses.ts'
import { LiveStrip } from '@/tournament/schedule/cards/LiveStrip.tsx'
import { useTournamentInAddress } from '@/tournament/schedule/details/tournament-address.ts'
import { useTournaments } from '@/tournament/schedule/queries.ts'
import { nameDay } from '@/tournament/schedule/start-time.ts'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, formatTime, TOURNAMENTS } from '@/ui/text/format.ts'
import { knownFirst } from './club-summaries.ts'
import classes from './Tonight.module.css'

/** The answer to what brings people here: when the city plays next, and what is on right now. */
export function Tonight({ isWide }: { isWide?: boolean }) {
  const { t, i18n } = useTranslation()
  // Until the list is there it counts as empty, so the heading stands alone, without caption or
  // strip.
  const { data: tournaments = [] } = useTournaments()
  const details = useTournamentInAddress()
  const now = useNow()
  const live = knownFirst(tournaments.filter(({ status }) => isLive(status)))
  // Takes the first match, so the list must come in order of start. It is searched as it came:
  // after `knownFirst` a new club's tournament at 18:00 would stand behind another's at 20:00.
  const next = tournaments.find((one) => isToCome(one, now))
  const start = next && new Date(next.start_time)
  // Wide screens name all running tournaments; narrow ones name a single one, but show only the
  // count from two on.
  return (
    <div className={classes.tonight}>
      <SectionHeading
        level={1}
        title={t('start.portalTitle')}
        caption={
          start && (
            <>
              {t('start.nextStart')}:
              <Anchor component="button" type="button" py="sm" my={-8} onClick={() => details.open(next.id)}>
                {nameDay(start, i18n.language, now)}, {formatTime(start)}
              </Anchor>
            </>
          )
        }
      />
      {live.length > 0 && (
        <LiveStrip to="/tournaments" action={isWide ? 'Смотреть' : undefined}>
          {isWide || live.length === 1
            ? live.map(({ name }) => name).join(' · ')
            : `${counted(live.length, TOURNAMENTS)} сейчас`}
        </LiveStrip>
      )}
    </div>
  )
}
