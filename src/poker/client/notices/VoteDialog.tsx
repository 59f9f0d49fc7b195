/*
 * Asks a player to accept or refuse a proposal in a modal dialog, with the seconds that remain.
 * The two exported votes supply only the wording and pass their props on to one shared dialog. The
 * dialog opens when the player is among those asked and closes once his answer is sent or the
 * proposal is gone.
 */
import { Button, Modal } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import type { Proposal } from '../state/table-view.ts'
import classes from './Notices.module.css'

interface VoteProps {
  playerId: string | null
  proposal: Proposal | null
  /** False when the answer couldn't be sent. */
  onVote: (accept: boolean) => boolean
}

interface VoteDialogProps extends VoteProps {
  title: string
  text: string
  points: readonly string[]
  question: ReactNode
  action: string
}

/** A question to those at the table, open until it is answered or the server knows without. */
function VoteDialog({ playerId, proposal, onVote, title, text, points, question, action }: VoteDialogProps) {
  // The proposal itself is remembered, not a flag, so the next one is asked without any reset. The
  // comparison is by identity: the same question in a new object would be asked again.
  const [answered, setAnswered] = useState<Proposal | null>(null)
  // Somebody without a player id is never asked, nor is a player whom the proposal doesn't list.
  const isAsked = proposal !== answered && Boolean(playerId && proposal?.players.includes(playerId))
  // If `onVote` returns false, nothing is remembered and the dialog stays open for another try.
  // Since `onClose` does nothing, Escape or a click outside can't count as an answer.
  const vote = (accept: boolean) => onVote(accept) && setAnswered(proposal)
  return (
    <Modal
      opened={isAsked}
      onClose={() => {}}
      withCloseButton={false}
      size="23rem"
      title={
        <span className={classes.question}>
          {title}
          <small>{text}</small>
        </span>
      }
    >
      <div className={classes.vote}>
        <p>{question}</p>
        <ul>
          {points.map((point) => (
            <li key={point}>• {point}</li>
          ))}
        </ul>
        {proposal && <SecondsLeft endsAt={proposal.endsAt} />}
        <div className={classes.answers}>
          <Button size="lg" variant="default" onClick={() => vote(false)}>
            Нет
          </Button>
          <Button size="lg" onClick={() => vote(true)}>
            {action}
          </Button>
        </div>
      </div>
    </Modal>
  )
}

const LAST_SECONDS = 3

function SecondsLeft({ endsAt }: { endsAt: number }) {
  // Rounded up, so 2.1 seconds left reads as 3 and already carries the `data-last` mark; after the
  // end it stays at 0.
  const seconds = Math.max(0, Math.ceil((endsAt - useNow('second')) / 1000))
  return (
    <span className={classes.seconds} role="timer" data-last={seconds <= LAST_SECONDS || undefined}>
      {seconds}
    </span>
  )
}

export const RunItTwiceVote = (props: VoteProps) => (
  <VoteDialog
    {...props}
    title="Run It Twice?"
    text="Раздать борд дважды"
    question="Оба игрока олл-ин. Хотите раздать оставшиеся карты дважды?"
    points={['Банк делится на 2 части', 'Каждая часть разыгрывается отдельно', 'Снижает дисперсию']}
    action="Run It Twice"
  />
)

export const BombPotVote = (props: VoteProps) => (
  <VoteDialog
    {...props}
    title="Bomb Pot?"
    text="Следующая раздача без префлопа"
    question="Все игроки ставят фишки, и сразу открывается флоп. Играем?"
    points={['Блайндов нет, ставки одинаковые', 'Дальше торги как обычно', 'Один отказ — обычная раздача']}
    action="Bomb Pot"
  />
)
