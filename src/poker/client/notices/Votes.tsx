/*
 * Puts the run-it-twice and bomb pot questions into the page as sections rather than modal
 * dialogs. Each proposal goes from the game to its own `Vote`, which shows it to the players it
 * lists and hides it once the answer has been sent. As the two keep separate state, answering one
 * leaves the other standing, and both can be visible together.
 */
import { Button } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { useNow } from '@/core/device/use-now.ts'
import { useReadTime } from '../actions/use-read-time.ts'
import type { Proposal } from '../state/table-view.ts'
import type { GameServerTable } from '../use-game-table.ts'
import classes from './Votes.module.css'

interface VoteProps {
  playerId: string
  proposal: Proposal | null
  /** False when the answer couldn't be sent. */
  onVote: (accept: boolean) => boolean
  title: string
  text: string
  points: readonly string[]
  question: ReactNode
}

/** A question to those at the table, in place of their buttons, until it is answered or the server knows without. */
function Vote({ playerId, proposal, onVote, title, text, points, question }: VoteProps) {
  // Holds the answered proposal by identity, so another proposal object appears as a new question
  // without a reset.
  const [answered, setAnswered] = useState<Proposal | null>(null)
  // Both answers stay disabled until this is true, so that a press meant for something else in the
  // same place doesn't become a vote. The hook must stay above the early return, because React
  // needs the same hooks in each render.
  const isRead = useReadTime(proposal)
  if (!proposal || proposal === answered || !proposal.players.includes(playerId)) return null
  // Only an answer that could be sent hides the question; after a false from `onVote` the buttons
  // remain usable.
  const vote = (accept: boolean) => onVote(accept) && setAnswered(proposal)
  return (
    <section className={classes.vote} role="alertdialog" aria-label={`${title}?`}>
      <header>
        <b>{title}?</b>
        <small>{text}</small>
        <SecondsLeft endsAt={proposal.endsAt} />
      </header>
      <p>{question}</p>
      <ul>
        {points.map((point) => (
          <li key={point}>• {point}</li>
        ))}
      </ul>
      <div className={classes.answers}>
        <Button size="lg" variant="default" disabled={!isRead} onClick={() => vote(false)}>
          Нет
        </Button>
        <Button size="lg" disabled={!isRead} onClick={() => vote(true)}>
          {title}
        </Button>
      </div>
    </section>
  )
}

const LAST_SECONDS = 3

function SecondsLeft({ endsAt }: { endsAt: number }) {
  // Never below 0, and rounded up: with 400 ms left it still shows 1.
  const seconds = Math.max(0, Math.ceil((endsAt - useNow('second')) / 1000))
  return (
    <span className={classes.seconds} role="timer" data-last={seconds <= LAST_SECONDS || undefined}>
      {seconds}
    </span>
  )
}

export const Votes = ({ game, playerId }: { game: GameServerTable; playerId: string }) => (
  <>
    <Vote
      playerId={playerId}
      proposal={game.runItTwiceProposal}
      onVote={game.voteRunItTwice}
      title="Run It Twice"
      text="Раздать борд дважды"
      question="Оба игрока олл-ин. Хотите раздать оставшиеся карты дважды?"
      points={['Банк делится на 2 части', 'Каждая часть разыгрывается отдельно', 'Снижает дисперсию']}
    />
    <Vote
      playerId={playerId}
      proposal={game.bombPotProposal}
      onVote={game.voteBombPot}
      title="Bomb Pot"
      text="Следующая раздача без префлопа"
      question="Все игроки ставят фишки, и сразу открывается флоп. Играем?"
      points={['Блайндов нет, ставки одинаковые', 'Дальше торги как обычно', 'Один отказ — обычная раздача']}
    />
  </>
)
