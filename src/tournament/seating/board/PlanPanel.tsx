import { Button } from '@mantine/core'
import { ArrowRight, Check } from 'lucide-react'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted, PLAYERS } from '@/ui/text/format.ts'
import { followMoves, groupByRoute } from './moves.ts'
import classes from './PlanPanel.module.css'
import type { Board } from './use-seating-board.ts'
import { isForAll } from './use-seating-plan.ts'

/** The panel lies over the board but comes after it in the page: the keyboard would reach its buttons last. */
const takeFocus = (panel: HTMLElement | null) => panel?.focus({ preventScroll: true })

/**
 * Who goes where, to be read out in the hall: before the new seating is stored, and until it is closed. On a phone its
 * place is that of the step which leads to the final table.
 */
export function PlanPanel({ board }: { board: Board }) {
  const { plan, playersPerTable } = board
  if (!plan) return null
  const moves = followMoves(plan.moves, plan.isStored, board.playing)
  const routes = groupByRoute(moves, playersPerTable)
  const movers = moves.filter(({ from, to }) => to && (isForAll(plan) || to !== from)).length
  // It has been taken back.
  if (plan.isStored && !movers) return null
  const stage = plan.isOnItsWay ? 'Сохраняется…' : plan.isStored ? 'Готово' : 'Предпросмотр'
  const [title, reason] = typeof plan.title === 'string' ? [plan.title] : plan.title
  return (
    <section ref={takeFocus} tabIndex={-1} className={classes.panel} aria-label={title}>
      <SectionHeading level={3} title={title} caption={`${stage} • ${counted(movers, PLAYERS)}`}>
        <Button variant="default" onClick={board.dropPlan}>
          {plan.isStored ? 'Закрыть' : 'Отмена'}
        </Button>
        {!plan.isStored && (
          <Button leftSection={<Check size={18} aria-hidden />} onClick={board.applyPlan}>
            {(plan.kind === 'balance' && board.texts.applyMoves) || 'Применить'}
          </Button>
        )}
      </SectionHeading>
      {reason && !plan.isStored && <p className={classes.reason}>{reason}</p>}
      {!isForAll(plan) && (
        <ul>
          {routes.map(({ from, to, players }) => (
            <li key={`${from} ${to}`}>
              <strong>
                {from && (
                  <>
                    Стол {from} <ArrowRight size={16} aria-label="→" />{' '}
                  </>
                )}
                Стол {to} <small>{counted(players.length, PLAYERS)}:</small>
              </strong>
              <span>
                {players.map(({ id, name, seat }) => (
                  <span key={id}>
                    {name} <small>место {seat}</small>
                  </span>
                ))}
              </span>
            </li>
          ))}
        </ul>
      )}
      {plan.kind === 'balance' && !plan.isStored && board.texts.balanceNote && (
        <p className={classes.note}>{board.texts.balanceNote}</p>
      )}
    </section>
  )
}
