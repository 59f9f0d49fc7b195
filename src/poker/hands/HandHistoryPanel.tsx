/*
 * Loads a player's hands page by page and shows them as figures, filters and groups of days, with
 * a text export. The hands become rows as that player saw them; all rows feed the figures and the
 * total, while the filtered ones feed the day groups. Filtering covers only what has been read so
 * far, so loading earlier hands can add matches. Selecting a hand or its replay goes through the
 * shared address value, from which OpenedHand decides what to show.
 */
import { Alert, Button } from '@mantine/core'
import dayjs from 'dayjs'
import { Download, Spade } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useInAddress } from '@/core/site/in-address.ts'
import { failureText } from '@/core/writing/write.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { RefreshButton } from '@/ui/feedback/RefreshButton.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { HandHistoryDayGroup } from './HandHistoryDayGroup.tsx'
import { HandHistoryFilters } from './HandHistoryFilters.tsx'
import classes from './HandHistoryPanel.module.css'
import { HandHistoryStats } from './HandHistoryStats.tsx'
import type { HandHistoryItem } from './hand-record.ts'
import { buildHandHistoryRow, exportHands, filterRows, groupByDay, type HandFilter } from './hand-results.ts'
import { OpenedHand, replayOf } from './OpenedHand.tsx'
import { useHandHistory } from './queries.ts'

interface HandHistoryPanelProps {
  /** Whose hands. */
  playerId: string
  /** Only those at this table. */
  tableId?: string
}

/**
 * Both the filter at the start and the one that the reset button puts back when nothing matches.
 */
const ALL: HandFilter = { result: 'all', order: 'newest', searched: '' }

/**
 * Takes the hands as they were read, not the filtered rows: a filter doesn't narrow the file, and
 * earlier pages that haven't been loaded are not in it.
 */
function download(hands: readonly HandHistoryItem[]) {
  // The local day of the export, not of the hands, as in hand-history-2026-03-02.txt.
  const day = dayjs().format('YYYY-MM-DD')
  saveFile(`hand-history-${day}.txt`, exportHands(hands), 'text/plain')
}

/** What somebody has played online, day by day; each hand can be looked into and played again. */
export default function HandHistoryPanel({ playerId, tableId }: HandHistoryPanelProps) {
  const history = useHandHistory(playerId, tableId)
  // Until hands have been read the list is empty, which disables the export and hides the alert,
  // so a first failure is told by QueryState alone. A later failure stands as an alert as well,
  // because there are hands to keep in view.
  const { data: hands = [], error, isFetching, isFetchingNextPage, refetch } = history
  const [filter, setFilter] = useState(ALL)
  // Result, gain and own cards depend on playerId, so it has to be among the dependencies.
  const rows = useMemo(() => {
    const rows = hands.map((hand) => buildHandHistoryRow(hand, playerId))
    // At a table everybody knows where he is.
    return tableId ? rows.map((row) => ({ ...row, tableName: undefined })) : rows
  }, [hands, playerId, tableId])
  // Kept apart from the rows, so that typing in the search field filters again without building
  // each row anew.
  const shown = useMemo(() => filterRows(rows, filter), [rows, filter])
  // A bare id opens the details, and the same id through replayOf opens the replay.
  const opened = useInAddress('hand')
  return (
    <div className={classes.panel}>
      <div className={classes.tools}>
        <RefreshButton isBusy={isFetching && !isFetchingNextPage} onClick={refetch} />
        <Button
          variant="default"
          leftSection={<Download size={18} aria-hidden />}
          disabled={!hands.length}
          onClick={() => download(hands)}
        >
          Экспорт
        </Button>
      </div>
      {error && hands.length > 0 && <Alert color="danger">{failureText(error)}</Alert>}
      <QueryState
        query={history}
        failed={error ? failureText(error) : undefined}
        waiting={<WaitingRows />}
        empty={<EmptyState icon={Spade} title="История пуста" text="Сыграйте раздачу: она появится здесь." />}
      >
        {() => (
          <>
            <HandHistoryStats rows={rows} />
            <HandHistoryFilters
              filter={filter}
              onChange={setFilter}
              total={rows.length}
              found={shown.length}
            />
            {!shown.length && (
              <EmptyState icon={Spade} title="Нет рук по фильтру">
                <Button variant="default" onClick={() => setFilter(ALL)}>
                  Сбросить фильтр
                </Button>
              </EmptyState>
            )}
            {groupByDay(shown).map((day, index) => (
              <HandHistoryDayGroup
                key={day.day}
                {...day}
                isNewest={!index}
                onSelect={opened.open}
                onReplay={(id) => opened.open(replayOf(id))}
              />
            ))}
            {history.hasNextPage && (
              <Button variant="default" loading={isFetchingNextPage} onClick={() => history.fetchNextPage()}>
                Более ранние
              </Button>
            )}
          </>
        )}
      </QueryState>
      <OpenedHand opened={opened} hands={hands} playerId={playerId} />
    </div>
  )
}
