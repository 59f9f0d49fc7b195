/*
 * Shows how many players must still go out before the prizes begin, and in hand-for-hand play also
 * how each table stands. It has no state: distanceToMoney turns two counts into the text, bar and
 * colours, and isWaiting sorts the tables. Switching hand-for-hand is left to the caller through a
 * callback. The list of tables appears only while hand-for-hand is active, but their number is
 * shown in either case.
 */
import { Badge, Button, Progress } from '@mantine/core'
import { Pause, Play, TriangleAlert } from 'lucide-react'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, PLAYERS, plural } from '@/ui/text/format.ts'
import { formatPrize, type Prize } from '../../../tournaments/prizes.ts'
import type { PlayedTable } from '../queries.ts'
import { isWaiting } from '../use-hand-for-hand.ts'
import classes from './BubbleZonePanel.module.css'
import { distanceToMoney } from './bubble.ts'

interface BubbleZonePanelProps {
  /** How many places win a prize, and which prize the last of them wins. */
  bubblePosition: number
  /**
   * Without it the line about the smallest prize is left out.
   */
  prizeForBubble?: Prize
  playersRemaining: number
  /**
   * Each table is either waiting or playing, as isWaiting decides; one without a current hand just
   * has no hand number in its caption.
   */
  tablesInTournament: readonly PlayedTable[]
  /**
   * Decides the button's text as well as what it asks for, which is the opposite of this value.
   */
  handForHandActive: boolean
  /** Missing while the tournament can't change it. */
  onToggleHandForHand?: (isOn: boolean) => void
  /**
   * Puts the button into its loading state, in which Mantine also disables it, so a second click
   * can't ask twice.
   */
  isToggling: boolean
}

/** How far the field is from the prizes, and whether the tables wait for each other. */
export function BubbleZonePanel(props: BubbleZonePanelProps) {
  // prizeForBubble and isToggling are read from props directly further down.
  const { bubblePosition, playersRemaining, tablesInTournament, handForHandActive, onToggleHandForHand } =
    props
  // With 20 paid places, 25 players give toMoney 5 and progress 75, with no highlight. At 21 it is
  // 1 and 95: the panel is close, the tone is 'danger' and the bubble warning appears. At 20 it is
  // 0 and 100, the tone is 'live', and the panel is no longer close because that needs at least 1.
  // From 40 players upwards progress stays at 0.
  const { toMoney, progress, isClose, tone } = distanceToMoney(playersRemaining, bubblePosition)
  // Counted with the same test that picks the icon in each row, so the badges and the rows agree.
  const waiting = tablesInTournament.filter(isWaiting).length
  // Whatever isn't waiting counts as playing: of 5 tables with 3 waiting, 2 play.
  const playing = tablesInTournament.length - waiting
  return (
    <div className={classes.panel} data-close={isClose || undefined}>
      <Card
        title="BUBBLE ZONE"
        tone={isClose ? 'warning' : undefined}
        leading={<TriangleAlert className={classes.mark} data-close={isClose || undefined} aria-hidden />}
        actions={
          <>
            {handForHandActive && (
              <Badge variant="filled" color="warning">
                Hand-for-Hand
              </Badge>
            )}
            {onToggleHandForHand && (
              <Button
                variant="default"
                loading={props.isToggling}
                onClick={() => onToggleHandForHand(!handForHandActive)}
              >
                {handForHandActive ? 'Resume Normal' : 'Start H4H'}
              </Button>
            )}
          </>
        }
      >
        <p className={classes.distance}>
          До денег: <b data-tone={tone}>{toMoney > 0 ? counted(toMoney, PLAYERS) : '🎉 В деньгах!'}</b>
        </p>
        <Progress value={progress} color={toMoney > 0 ? 'warning' : 'live'} aria-label="До денег" />
        <p className={classes.notes}>
          <span>Bubble: {bubblePosition} место</span>
          {props.prizeForBubble && <span>Мин. приз: {formatPrize(props.prizeForBubble)}</span>}
        </p>
        {toMoney === 1 && <p className={classes.warning}>⚠️ BUBBLE! Следующее выбывание = В деньгах!</p>}
        <Figures
          items={[
            ['Осталось', playersRemaining],
            ['ITM', bubblePosition],
            ['Столов', tablesInTournament.length],
          ]}
        />
        {handForHandActive && (
          <>
            <p className={classes.notes}>
              <span>Статус столов:</span>
              <Badge color="live">
                ✓ {waiting} {plural(waiting, ['ждёт', 'ждут', 'ждут'])}
              </Badge>
              <Badge color="blue">
                ▶ {playing} {plural(playing, ['играет', 'играют', 'играют'])}
              </Badge>
            </p>
            <div className={classes.tables}>
              <RowList rows={tablesInTournament}>
                {(table) => (
                  <Row
                    key={table.id}
                    leading={
                      isWaiting(table) ? (
                        <Pause size={20} color="var(--live)" aria-label="Ждёт" />
                      ) : (
                        <Play size={20} color="#60a5fa" className={classes.playing} aria-label="Играет" />
                      )
                    }
                    title={table.name}
                    caption={table.hand && `Рука #${table.hand.hand_number}`}
                    figure={`${table.playersRemaining} игр.`}
                  />
                )}
              </RowList>
            </div>
          </>
        )}
      </Card>
    </div>
  )
}
