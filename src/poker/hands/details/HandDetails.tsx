/*
 * Shows a single hand with its main facts, buttons to replay and to copy it, and tabs for the
 * summary, the actions and the players. The same hand goes to all three tabs, but playerId only to
 * the summary and the players, because the list of actions doesn't depend on who looks. The replay
 * itself is left to the caller through onReplay.
 */
import { Alert, Badge, Button } from '@mantine/core'
import dayjs from 'dayjs'
import { Check, Copy, Play, Trophy } from 'lucide-react'
import { useCopying } from '@/ui/copying/use-copying.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import type { HandOf } from '../hand-record.ts'
import { describeHand } from '../hand-results.ts'
import { HandActions } from './HandActions.tsx'
import classes from './HandDetails.module.css'
import { HandPlayers } from './HandPlayers.tsx'
import { HandSummary } from './HandSummary.tsx'

/** One hand in full: how it ended, who did what, and who sat there. */
export function HandDetails({ hand, playerId, onReplay }: HandOf & { onReplay: () => void }) {
  const [isCopied, copy] = useCopying()
  // Goes by the list of winners, not by the chips gained, so sharing a pot counts too. Without a
  // playerId nobody matches and the badge stays away.
  const hasWon = hand.winners.some((winner) => winner.playerId === playerId)
  // A cancelled hand gets the warning in place of its pot. The replay button depends on recorded
  // actions instead, as without them there are no moves to play. Copying puts the line from
  // describeHand on the clipboard, with all winners in it.
  return (
    <div className={classes.details}>
      <div className={classes.about}>
        {hasWon && (
          <Badge variant="filled" color="live" size="lg" leftSection={<Trophy size={14} aria-hidden />}>
            Победа
          </Badge>
        )}
        <span>{dayjs(hand.completedAt).format('DD.MM.YYYY, HH:mm:ss')}</span>
        <span>{counted(hand.players.length, PLAYERS)}</span>
        {!hand.isVoid && <span>Банк: {formatNumber(hand.pot)}</span>}
        {hand.tableName && <span>{hand.tableName}</span>}
      </div>
      {hand.isVoid && (
        <Alert color="warning" title="Раздача отменена">
          Связь со столом прервалась. Все остались с фишками, которые были до раздачи.
        </Alert>
      )}
      <div className={classes.buttons}>
        {hand.actions.length > 0 && (
          <Button leftSection={<Play size={18} aria-hidden />} onClick={onReplay}>
            Воспроизвести
          </Button>
        )}
        <Button
          variant="default"
          leftSection={isCopied ? <Check size={18} aria-hidden /> : <Copy size={18} aria-hidden />}
          onClick={() => copy(describeHand(hand), null)}
        >
          Скопировать
        </Button>
      </div>
      <PanelTabs
        label="Раздача"
        tabs={[
          { id: 'summary', label: 'Итоги', content: <HandSummary hand={hand} playerId={playerId} /> },
          { id: 'actions', label: 'Действия', content: <HandActions hand={hand} /> },
          { id: 'players', label: 'Игроки', content: <HandPlayers hand={hand} playerId={playerId} /> },
        ]}
      />
    </div>
  )
}
