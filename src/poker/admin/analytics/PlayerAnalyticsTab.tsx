/*
 * Shows a list of players next to the analytics of the chosen one. The choice is kept by
 * `useInAddress('player')`: the list opens an id, the back button closes it, and both this layout
 * and the query follow from that one value. On a phone the list and the analytics take turns, so
 * the back button is drawn there alone.
 */
import { Button } from '@mantine/core'
import { ArrowLeft, ChartNoAxesColumn } from 'lucide-react'
import type { ReactNode } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { useScreen } from '@/ui/theme/use-screen.ts'
import { AnalyticsPlayers } from './AnalyticsPlayers.tsx'
import { PlayerAnalytics } from './PlayerAnalytics.tsx'
import classes from './PlayerAnalyticsTab.module.css'
import { usePlayed } from './queries.ts'

/** Who wins and who loses, and how the chosen one plays. A phone shows one after the other. */
export default function PlayerAnalyticsTab() {
  const isPhone = useScreen('phone')
  const { value: chosen, open, close } = useInAddress('player')
  // One element serves two cases: nobody is chosen on a wide screen, or the chosen id finds no
  // player.
  const nobody = <EmptyState icon={ChartNoAxesColumn} title="Выберите игрока для аналитики" />
  return (
    <div className={classes.columns}>
      {!(isPhone && chosen) && <AnalyticsPlayers chosen={chosen} onChoose={open} />}
      {isPhone && chosen && (
        <Button
          variant="subtle"
          color="gray"
          justify="start"
          leftSection={<ArrowLeft size={18} aria-hidden />}
          onClick={close}
        >
          Все игроки
        </Button>
      )}
      {chosen ? <Chosen key={chosen} id={chosen} nobody={nobody} /> : !isPhone && nobody}
    </div>
  )
}

/**
 * The query yields a list, of which the first row is drawn; `player &&` covers an empty one. The
 * parent keys this by id, so another choice mounts it afresh and carries no state over.
 */
function Chosen({ id, nobody }: { id: string; nobody: ReactNode }) {
  return (
    <QueryState query={usePlayed(id)} waiting={<WaitingRows />} empty={nobody}>
      {([player]) => player && <PlayerAnalytics played={player} />}
    </QueryState>
  )
}
