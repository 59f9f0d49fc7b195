/*
 * Shows one table at a time in a full-screen dialog, with swipes and dots to change it. The index
 * of the table and the direction of the last change are kept together in state, since the slide
 * needs both in the same render. Touch handlers record where a finger began and along which axis
 * it went, and only lifting it turns the page or closes the dialog. Each seat gets its buttons
 * from the callbacks that the parent passed in.
 */
import { ActionIcon, Badge, UnstyledButton } from '@mantine/core'
import { ArrowLeftRight, Trophy, UserX, X } from 'lucide-react'
import { AnimatePresence, domAnimation, LazyMotion, MotionConfig } from 'motion/react'
import * as m from 'motion/react-m'
import { type TouchEvent, useRef, useState } from 'react'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { type Axis, decideAxis } from '@/ui/scrolling/axis.ts'
import { formatNumber } from '@/ui/text/format.ts'
import type { SeatingSeat, SeatingTable } from '../../seats/seats.ts'
import { readSwipe } from './swipe.ts'
import classes from './TableSwipeViewer.module.css'

interface SeatParts {
  /**
   * Keyed by the entry's id, which a seat carries as `reg_id`.
   */
  chipsOf: ReadonlyMap<string, number | null>
  /** Both get the entry's id. */
  onMovePlayer: (id: string) => void
  onEliminatePlayer: (id: string) => void
}

interface TableSwipeViewerProps extends SeatParts {
  tables: SeatingTable[]
  /**
   * Read only when the viewer mounts; a later change of this prop doesn't turn the page.
   */
  initialTableIndex: number
  onClose: () => void
}

/** The new table comes from the side to which the list goes on; the old one leaves the other way. */
const SLIDE = {
  // With step 1 the new table starts at 100% on the right while the old one goes to -100%; with
  // step -1 both signs turn round.
  enter: (step: number) => ({ x: `${step * 100}%`, opacity: 0 }),
  shown: { x: 0, opacity: 1 },
  leave: (step: number) => ({ x: `${step * -100}%`, opacity: 0 }),
}
const SPRING = { type: 'spring', stiffness: 300, damping: 30 } as const

/** One table as large as the phone: sideways to the next one, up or down to close. */
export default function TableSwipeViewer(props: TableSwipeViewerProps) {
  // What is left in `parts` is just what `Seat` needs: the chips and the two callbacks.
  const { tables, initialTableIndex, onClose, ...parts } = props
  const [{ index, step }, setShown] = useState({ index: initialTableIndex, step: 1 })
  // A ref, because following the finger needn't render anything. It is undefined while no swipe is
  // under way.
  const finger = useRef<{ x: number; y: number; axis?: Axis }>(undefined)
  // An index without a table falls back to the last one, whether the list became shorter or the
  // parent's search gave -1. Only an empty list shows nothing. Hooks have to stay above this
  // return, or their order would change between renders.
  const table = tables[index] ?? tables.at(-1)
  if (!table) return null

  // Does nothing where there is no table, so a swipe beyond either end has no effect. The sign
  // keeps a jump by dots to one slide: from index 1 to 4 the step is 1, not 3.
  const show = (next: number) => tables[next] && setShown({ index: next, step: Math.sign(next - index) })
  const gestures = {
    // A second finger clears the record, so pinching isn't taken for a swipe. A touch that begins
    // on a button is left to the button.
    onTouchStart({ target, touches }: TouchEvent) {
      const isSwipe = touches.length === 1 && !(target as Element).closest('button')
      const { clientX: x, clientY: y } = touches[0] as React.Touch
      finger.current = isSwipe ? { x, y } : undefined
    },
    // The axis found so far is passed back in, so that a finger which set out sideways isn't
    // judged anew at each move.
    onTouchMove({ changedTouches }: TouchEvent) {
      if (finger.current) finger.current.axis = decideAxis(finger.current.axis, ...measure(changedTouches))
    },
    // A lifted finger is no longer in `touches`, only in `changedTouches`. Going from x 200 to 140
    // gives a dx of -60, which sideways means the next table. Without a recorded finger the axis
    // is undefined, and `readSwipe` then answers nothing whatever the distances are.
    onTouchEnd({ changedTouches }: TouchEvent) {
      const swipe = readSwipe(finger.current?.axis, ...measure(changedTouches))
      finger.current = undefined
      if (swipe === 'close') onClose()
      else if (swipe) show(index + (swipe === 'next' ? 1 : -1))
    },
  }
  // Distance from where the finger began. The handlers above may use it although it is defined
  // after them, as they run only on later events.
  const measure = (touches: TouchEvent['changedTouches']): [dx: number, dy: number] => {
    const { x = 0, y = 0 } = finger.current ?? {}
    return [(touches[0]?.clientX ?? 0) - x, (touches[0]?.clientY ?? 0) - y]
  }

  return (
    <Modal
      opened
      onClose={onClose}
      fullScreen
      withCloseButton={false}
      // Below the dialogs that it opens.
      zIndex={199}
      padding={0}
      aria-label={`Стол ${table.table_number}`}
    >
      <div className={classes.viewer} {...gestures}>
        <header className={classes.header}>
          <h2>
            {table.is_final_table ? (
              <>
                <Trophy size={22} aria-hidden /> ФИНАЛ
              </>
            ) : (
              `СТОЛ ${table.table_number}`
            )}
          </h2>
          <Badge size="lg" variant="default">
            {table.active_players}/{table.max_seats}
          </Badge>
          {table.average_stack > 0 && <span>avg {formatNumber(table.average_stack)}</span>}
          <ActionIcon aria-label="Закрыть" onClick={onClose}>
            <X size={22} />
          </ActionIcon>
        </header>
        {tables.length > 1 && (
          <nav className={classes.dots} aria-label="Столы">
            {tables.map(({ table_number }, other) => (
              <UnstyledButton
                key={table_number}
                aria-label={`Стол ${table_number}`}
                aria-current={table_number === table.table_number || undefined}
                onClick={() => show(other)}
              />
            ))}
          </nav>
        )}
        <LazyMotion features={domAnimation}>
          <MotionConfig reducedMotion="user" transition={SPRING}>
            <div className={classes.stage}>
              <AnimatePresence initial={false} custom={step}>
                <m.div
                  key={table.table_number}
                  className={classes.seats}
                  custom={step}
                  variants={SLIDE}
                  initial="enter"
                  animate="shown"
                  exit="leave"
                >
                  {table.seats.map((seat) => (
                    <Seat
                      key={seat.seat_number}
                      seat={seat}
                      isDealer={seat.seat_number === table.dealer_position}
                      {...parts}
                    />
                  ))}
                </m.div>
              </AnimatePresence>
            </div>
          </MotionConfig>
        </LazyMotion>
        <p className={classes.hint}>← свайп → другой стол • ↕ закрыть</p>
      </div>
    </Modal>
  )
}

/**
 * One place in the enlarged table. Both buttons and the chip count go by `reg_id`, while the
 * avatar takes `player_id`; the two must not be swapped. A missing or null chip count is shown as
 * 0.
 */
function Seat(props: SeatParts & { seat: SeatingSeat; isDealer: boolean }) {
  const { seat, isDealer, chipsOf, onMovePlayer, onEliminatePlayer } = props
  const number = <span className={classes.number}>М{seat.seat_number}</span>
  if (seat.player_id === undefined) return <div className={classes.free}>{number}—</div>
  const { reg_id, player_id, player_name, avatar_url, stack_bb } = seat
  return (
    <div className={classes.seat}>
      {number}
      {isDealer && <span className={classes.dealer}>D</span>}
      <PlayerAvatar player={{ id: player_id, name: player_name, avatar_url }} size={52} />
      <strong>{player_name}</strong>
      <span>
        {stack_bb}BB • {formatNumber(chipsOf.get(reg_id) ?? 0)}
      </span>
      <div className={classes.actions}>
        <ActionIcon aria-label={`Переместить ${player_name}`} onClick={() => onMovePlayer(reg_id)}>
          <ArrowLeftRight size={18} />
        </ActionIcon>
        <ActionIcon
          className={classes.eliminate}
          aria-label={`Исключить ${player_name}`}
          onClick={() => onEliminatePlayer(reg_id)}
        >
          <UserX size={18} />
        </ActionIcon>
      </div>
    </div>
  )
}
