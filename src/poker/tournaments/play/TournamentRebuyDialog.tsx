import { Button } from '@mantine/core'
import { CircleAlert, Timer } from 'lucide-react'
import { useEffect } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useNow } from '@/core/device/use-now.ts'
import { sendOnce } from '@/core/writing/book-once.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { Refused, unwrap } from '@/core/writing/write.ts'
import { BuyDiamondsButton } from '@/profile/wallet/PurchaseInAddress.tsx'
import { useWallet } from '@/profile/wallet/queries.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Facts } from '@/ui/figures/Facts.tsx'
import { CHIPS, counted, formatKnown, formatNumber } from '@/ui/text/format.ts'
import { useReadTime } from '../../client/actions/use-read-time.ts'
import { useOnlineTournament } from '../queries.ts'
import classes from './Overlays.module.css'

/** Each offer is taken once. */
async function buyIn(tournamentId: string, playerId: string, until: number) {
  const ids = { p_tournament_id: tournamentId, p_player_id: playerId }
  const answer = await sendOnce([ids, until], (p_key) =>
    unwrap(backendClient.rpc('process_online_tournament_rebuy', { ...ids, p_key })),
  )
  if (!answer.success) throw new Refused(answer.error ?? 'Ошибка при ребае')
  return Number(answer.new_chips)
}

const sendDecline = (p_tournament_id: string, p_player_id: string) =>
  unwrap(backendClient.rpc('decline_online_tournament_rebuy', { p_tournament_id, p_player_id }))

const OFFERED_MS = 30_000
const URGENT_S = 10

interface TournamentRebuyDialogProps {
  tournamentId: string
  playerId: string
  /** When the offer ends, by the backend's time. */
  until: number
  /** How long it is open before. */
  offeredMs?: number
  onRebuySuccess: (chips: number) => void
  onLeave: () => void
}

/** Whoever has lost all his chips may buy new ones, for half a minute after the cards were shown. */
export function TournamentRebuyDialog(props: TournamentRebuyDialogProps) {
  const { tournamentId, playerId, until, offeredMs = OFFERED_MS, onRebuySuccess, onLeave } = props
  const { data: tournament } = useOnlineTournament(tournamentId)
  const balance = useWallet(playerId).data?.balance
  const isShort = balance !== undefined && balance < (tournament?.rebuy_cost ?? 0)
  const now = useNow('second')
  // A pause stops the time, but not before the cards have been shown.
  const stop = tournament?.paused_at ? Math.max(Date.parse(tournament.paused_at), until - offeredMs) : now
  const left = until - Math.min(now, stop)
  const [rebuy, isBuying] = useWrite(() => buyIn(tournamentId, playerId, until), {
    done: (chips) => `Ребай выполнен! +${counted(chips, CHIPS)}`,
    failed: 'Не удалось выполнить ребай',
    reloads: [['player', playerId]],
  })
  // Unless he says so, the others wait for him until the offer ends.
  const [decline, isLeaving] = useWrite(() => sendDecline(tournamentId, playerId), {
    reloads: [['player', playerId]],
  })
  const seconds = Math.max(0, Math.ceil(left / 1000))
  const isUrgent = seconds <= URGENT_S
  // What was asked in the last second is answered after it.
  const isOpen = left <= offeredMs && (left > 0 || isBuying)
  const isRead = useReadTime(isOpen)
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each offer
  useEffect(() => {
    if (isOpen) return toast.info(`Ребай доступен! Осталось ${seconds} сек`)
  }, [isOpen])
  return (
    <Modal
      opened={isOpen}
      // Only an answer closes it, or the end of the offer.
      onClose={() => {}}
      closeOnEscape={false}
      closeOnClickOutside={false}
      withCloseButton={false}
      size="24rem"
      centered
      title={
        <span className={classes.title}>
          <CircleAlert size={22} aria-hidden /> Вы выбыли!
        </span>
      }
    >
      {/* It comes up while he plays: what he was just pressing must neither buy nor leave. */}
      <div className={classes.rebuy} data-urgent={isUrgent || undefined} tabIndex={-1} data-autofocus>
        <p role="timer" className="display">
          <Timer className={isUrgent ? classes.beating : undefined} size={32} aria-hidden /> {seconds}
        </p>
        <p>{isUrgent ? 'Срочно примите решение!' : 'секунд на решение'}</p>
        {tournament && (
          <Facts
            items={[
              ['Турнир', tournament.name],
              ['Стоимость ребая', `${formatNumber(tournament.rebuy_cost)} 💎`],
              ['Получите фишек', formatNumber(tournament.rebuy_chips)],
              ['Ваш баланс', `${formatKnown(balance)} 💎`],
            ]}
          />
        )}
        {isShort && <p role="alert">Недостаточно алмазов для ребая</p>}
        <div className={classes.answers}>
          <Button
            size="lg"
            variant="default"
            disabled={isBuying || !isRead}
            loading={isLeaving}
            onClick={async () => {
              await decline()
              onLeave()
            }}
          >
            Покинуть
          </Button>
          <Button
            size="lg"
            loading={isBuying}
            disabled={!tournament || isLeaving || isShort || !isRead}
            onClick={async () => {
              const chips = await rebuy()
              if (chips !== undefined) onRebuySuccess(chips)
            }}
          >
            Ребай
          </Button>
          {isShort && <BuyDiamondsButton />}
        </div>
        <footer>При истечении времени вы автоматически покинете турнир</footer>
      </div>
    </Modal>
  )
}
