import { type ReactNode, useEffect, useState } from 'react'
import type { PokerSounds } from '../../table-kit/sounds.ts'
import classes from './ActionPanel.module.css'
import { PreActions } from './PreActions.tsx'
import { type PreChoice, playAhead } from './pre-action.ts'
import { TurnActions } from './TurnActions.tsx'
import { type TurnAct, useSentAction } from './use-sent-action.ts'

interface ProActionPanelProps {
  /** He has cards that may still win. */
  isInHand: boolean
  /** The table says why nobody gets cards. */
  isHalted: boolean
  isMyTurn: boolean
  canCheck: boolean
  /** To call; 0 when nothing is due. */
  callAmount: number
  /** Totals that a raise may come to. */
  minRaise: number
  maxRaise: number
  /** The highest bet of the street. */
  currentBet: number
  pot: number
  myStack: number
  /** Raises are chosen in steps of it. */
  smallBlind: number
  handId: string | null
  /** Another one each time that somebody has to act. */
  turn: number | null
  onFold: () => void
  onCheck: () => void
  onCall: () => void
  onRaise: (total: number) => void
  onAllIn: () => void
  sounds: PokerSounds
  /** Nothing can be sent. */
  disabled?: boolean
  /** Why the server hasn't done what was asked. */
  refusal?: string | null
  /** Beside «Call», what share of the pot it costs. */
  showPotOdds?: boolean
  /** Stands above what can be chosen before one's turn. */
  straddle?: ReactNode
}

/** What a seated player can do now, and before it is his turn. */
export function ProActionPanel(props: ProActionPanelProps) {
  const { isMyTurn, canCheck, callAmount, myStack, handId, turn, sounds, straddle } = props
  const { disabled = false, refusal = null, showPotOdds = false } = props
  const due = { canCheck, callAmount, myStack, handId }
  const [choice, setChoice] = useState<PreChoice | null>(null)
  // A sum of the last hand, confirmed by habit, would cost dearly.
  const [chosen, setChosen] = useState({ handId, total: 0 })
  const raise = chosen.handId === handId ? chosen.total : 0
  const { sent, isLate, markSent } = useSentAction(isMyTurn ? turn : null, disabled || refusal !== null)

  const acts: Record<TurnAct, readonly [sound: () => void, tell: (total: number) => void]> = {
    fold: [sounds.playFold, props.onFold],
    check: [sounds.playCheck, props.onCheck],
    call: [sounds.playCall, props.onCall],
    raise: [sounds.playRaise, props.onRaise],
    allin: [sounds.playAllIn, props.onAllIn],
  }
  const play = (act: TurnAct, total = 0) => {
    const [sound, tell] = acts[act]
    markSent(act)
    sound()
    tell(total)
  }

  useEffect(() => {
    if (!isMyTurn || disabled || !choice) return
    setChoice(null)
    const act = playAhead(choice, due)
    if (act) play(act)
  })

  const words = refusal ?? (isLate ? 'Ответа пока нет. Нажмите ещё раз.' : null)
  return (
    <section className={classes.panel} aria-label="Действия">
      <p className={classes.words} role="alert">
        {words}
      </p>
      {isMyTurn ? (
        <TurnActions
          key={turn}
          {...due}
          currentBet={props.currentBet}
          pot={props.pot}
          range={{ minRaise: props.minRaise, maxRaise: props.maxRaise, step: props.smallBlind || 1 }}
          raise={raise}
          onRaiseChange={(total) => setChosen({ handId, total })}
          onAct={play}
          sent={sent}
          disabled={disabled}
          showPotOdds={showPotOdds}
        />
      ) : (
        <>
          {straddle}
          {props.isInHand && myStack > 0 && <PreActions due={due} choice={choice} onChange={setChoice} />}
          <p className={classes.waiting}>
            {props.isInHand ? 'Ожидание хода...' : !props.isHalted && 'Ожидание раздачи...'}
          </p>
        </>
      )}
    </section>
  )
}
