/*
 * Shows the ranks as buttons, locked or open, and a dialog with the details of the one that was
 * pressed. The press writes the rank's id to the address under `rank`; the dialog's state is read
 * back from there, not kept in the component. Which ranks are open and which is current follows
 * from the figures together with the rank given by hand.
 */
import { UnstyledButton } from '@mantine/core'
import { Lock } from 'lucide-react'
import { useInAddress } from '@/core/site/in-address.ts'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { useCurrentInView } from '@/ui/scrolling/use-current-in-view.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import {
  getUnlockedStatuses,
  PLAYER_STATUSES,
  resolvePlayerStatus,
  type StatusStats,
} from './player-statuses.ts'
import classes from './StatusCarousel.module.css'

const StatusDetails = optional(async () => (await import('./StatusDetails.tsx')).StatusDetails)

interface StatusCarouselProps extends StatusStats {
  /**
   * The id of a rank; null, or an id that no rank has, leaves the earned one in force.
   */
  manualRank: string | null
}

/** All ranks in a row that scrolls sideways: which are open, and which one the player holds. */
export function StatusCarousel({ manualRank, ...stats }: StatusCarouselProps) {
  const { value, open: show, close } = useInAddress('rank')
  const shown = useLast(value)
  // An id in the address that fits no rank finds nothing, and `OnceOpen` is then told to stay
  // closed.
  const subject = PLAYER_STATUSES.find(({ id }) => id === shown)
  // Before the first game this can be the Newbie status, which is not in the list: then no button
  // is marked as current.
  const { rank: current } = resolvePlayerStatus(stats, manualRank)
  const row = useCurrentInView<HTMLUListElement>(current.id)
  // The two can differ: with `picciotto` given by hand, 8 games, 3 wins and a rating of 1200 open
  // six ranks, yet `count` is 1.
  const { open, count } = getUnlockedStatuses(stats, manualRank)
  return (
    <Card
      title="Статусы"
      actions={<span className={classes.count}>{`${count}/${PLAYER_STATUSES.length}`}</span>}
    >
      <ul ref={row} className={classes.row}>
        {PLAYER_STATUSES.map((status, index) => {
          // Compares by identity, which works because `open` is filtered from this same array. A
          // locked rank can still be pressed, to see what it asks for.
          const isOpen = open.includes(status)
          return (
            <li key={status.id}>
              <UnstyledButton
                className={classes.status}
                style={{ animationDelay: `${index * 30}ms` }}
                data-locked={!isOpen || undefined}
                aria-current={status === current || undefined}
                aria-label={`${status.name}${isOpen ? '' : ', закрыт'}`}
                onClick={() => show(status.id)}
              >
                <img src={status.avatar} alt="" loading="lazy" />
                {!isOpen && <Lock size={18} aria-hidden />}
              </UnstyledButton>
            </li>
          )
        })}
      </ul>
      <OnceOpen isOpen={value !== null && Boolean(subject)} onClose={close}>
        <StatusDetails
          status={subject}
          stats={stats}
          isOpen={Boolean(subject && open.includes(subject))}
          isCurrent={subject === current}
          opened={value !== null}
          onClose={close}
        />
      </OnceOpen>
    </Card>
  )
}
