/*
 * Explains one rank in a dialog: its tier and worth, whether the player has it, and a bar for each
 * requirement. The outer component handles the dialog and an absent rank; the inner one draws the
 * content and can count on a rank being there. Nothing is fetched: the figures and both flags come
 * from the caller.
 */
import { Badge } from '@mantine/core'
import { Check, Lock } from 'lucide-react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { getRarityInfo, getRequirements, type PlayerStatus, type StatusStats } from './player-statuses.ts'
import classes from './StatusDetails.module.css'
import { StatusProgressBar } from './StatusProgressBar.tsx'

interface StatusDetailsProps {
  status: PlayerStatus | undefined
  stats: StatusStats
  /**
   * Whether the rank is unlocked; whether the dialog shows is `opened`. A rank opened by hand may
   * still have requirements that are not met.
   */
  isOpen: boolean
  isCurrent: boolean
  opened: boolean
  onClose: () => void
}

/** What a rank asks for, and how far the player is. */
export const StatusDetails = ({ status, opened, onClose, ...rest }: StatusDetailsProps) => (
  <Modal opened={opened} onClose={onClose} title={status?.name} size="sm">
    {status && <Details status={status} {...rest} />}
  </Modal>
)

type DetailsProps = Omit<StatusDetailsProps, 'status' | 'opened' | 'onClose'> & { status: PlayerStatus }

function Details({ status, stats, isOpen, isCurrent }: DetailsProps) {
  // The tier has its own colour beside that of the rank: `soldato` is stone, its tier zinc.
  const rarity = getRarityInfo(status.rarity)
  // `getRequirements` leaves out thresholds of zero and caps `reached` at `least`, so the division
  // below has no zero divisor and the bar ends at 100. For Elite, 12 games of 15 give 80, and a
  // rating of 2000 counts as 1600 of 1600.
  return (
    <div className={classes.details}>
      <header className={classes.header} data-colour={status.color}>
        <img src={status.avatar} alt="" data-locked={!isOpen || undefined} />
        <div>
          <b>{status.title}</b>
          <span className={classes.rarity} data-colour={rarity.color}>
            {rarity.label} • +{rarity.xp} XP
          </span>
          {isCurrent ? (
            <Badge variant="filled">Текущий</Badge>
          ) : (
            isOpen && (
              <Badge variant="filled" color="live">
                ✓ Получен
              </Badge>
            )
          )}
        </div>
      </header>
      <p>{status.description}</p>
      <h3>Требования</h3>
      <dl className={classes.requirements}>
        {getRequirements(status, stats).map(({ label, reached, least, isMet }) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd data-met={isMet || undefined}>
              {reached}/{least}
              {isMet && <Check size={16} aria-label="выполнено" />}
            </dd>
            <StatusProgressBar value={(100 * reached) / least} color={status.color} label={label} />
          </div>
        ))}
      </dl>
      {!isOpen && (
        <p className={classes.locked}>
          <Lock size={18} aria-hidden />
          Выполните все условия выше, чтобы разблокировать этот статус
        </p>
      )}
    </div>
  )
}
