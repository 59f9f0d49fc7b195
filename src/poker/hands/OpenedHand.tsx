import type { useInAddress } from '@/core/site/in-address.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { OnceOpen } from '@/ui/dialogs/OnceOpen.tsx'
import { useLast } from '@/ui/dialogs/use-dialog.ts'
import { optional } from '@/ui/feedback/optional.tsx'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows, WaitingState } from '@/ui/feedback/States.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { HandDetails } from './details/HandDetails.tsx'
import type { HandHistoryItem } from './hand-record.ts'
import { useHand } from './queries.ts'

const HandReplayer = optional(async () => (await import('./replay/HandReplayer.tsx')).default)

const REPLAY = 'replay-'
/** How a hand that is played again stands in the address; one that is looked into is there with its id alone. */
export const replayOf = (id: string) => `${REPLAY}${id}`

interface OpenedHandProps {
  opened: ReturnType<typeof useInAddress>
  /** Those that have been read already. */
  hands?: readonly HandHistoryItem[]
  /** Whose cards are shown. Without it all cards are, for an administrator who settles a dispute. */
  playerId?: string
}

/** The hand that was chosen, also where a link or a reload has led to it. */
export function OpenedHand({ opened, hands = [], playerId }: OpenedHandProps) {
  const isPhone = useScreen('phone')
  const last = useLast(opened.value)
  const isReplay = last?.startsWith(REPLAY) ?? false
  const id = last?.replace(REPLAY, '') ?? ''
  const hand = useHand(
    playerId,
    id,
    hands.find((one) => one.id === id),
  )
  const isOpen = opened.value !== null
  const replayed = isReplay ? hand.data : null
  return (
    <>
      <Modal
        opened={isOpen && !replayed}
        onClose={opened.close}
        size="lg"
        fullScreen={isPhone}
        title={hand.data ? `Раздача #${hand.data.handNumber}` : 'Раздача'}
      >
        <QueryState
          query={hand}
          waiting={<WaitingRows />}
          isEmpty={(data) => !data}
          empty={<NoHand isOwn={Boolean(playerId)} />}
        >
          {(data) =>
            data && (
              <HandDetails hand={data} playerId={playerId} onReplay={() => opened.open(replayOf(data.id))} />
            )
          }
        </QueryState>
      </Modal>
      <Modal
        opened={isOpen && Boolean(replayed)}
        onClose={opened.close}
        fullScreen
        withCloseButton={false}
        padding={0}
      >
        <OnceOpen isOpen={isOpen} onClose={opened.close}>
          {replayed && (
            <HandReplayer hand={replayed} playerId={playerId} onClose={opened.close}>
              <WaitingState full />
            </HandReplayer>
          )}
        </OnceOpen>
      </Modal>
    </>
  )
}

const NoHand = ({ isOwn }: { isOwn: boolean }) => (
  <EmptyState
    title="Раздача не найдена"
    text={isOwn ? 'Видны только раздачи, в которых вы играли.' : 'Пока она идёт, её карты никто не видит.'}
  />
)
