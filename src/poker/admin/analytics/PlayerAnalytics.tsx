/*
 * Shows one player in a card with three tabs, and exports his hands as text or JSON. The
 * statistics are asked for once and serve both the figures and the leaks. The history is turned
 * into summaries, which serve both the list of hands and the export. Both queries belong to the
 * card rather than to a tab, so the export doesn't depend on which tab is open.
 */
import { Button, Stack } from '@mantine/core'
import { Download } from 'lucide-react'
import { useMemo } from 'react'
import { useChoiceInAddress } from '@/core/site/filter-in-address.ts'
import { PlayerAvatar } from '@/player/PlayerAvatar.tsx'
import { saveFile } from '@/ui/copying/save-file.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingRows } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { useHandHistory } from '../../hands/queries.ts'
import { usePlayerStats } from '../../table-kit/hud/queries.ts'
import { HudFigures } from './HudFigures.tsx'
import { FORMATS, summariseHand } from './hands.ts'
import { LeakFinder } from './LeakFinder.tsx'
import { PlayerHands } from './PlayerHands.tsx'
import type { PlayedPlayer } from './queries.ts'

/**
 * `as const` keeps the values literal, so `contents[value]` is checked by type: a part added here
 * needs its entry in `contents`.
 */
const PARTS = [
  { value: 'hud', label: 'HUD Stats' },
  { value: 'leaks', label: 'Leak Finder' },
  { value: 'hands', label: 'История' },
] as const

/** How one player plays, what he could do better, and his latest hands. */
export function PlayerAnalytics({ played }: { played: PlayedPlayer }) {
  const { player } = played
  const [part, openPart] = useChoiceInAddress('part', PARTS)
  const stats = usePlayerStats(player.id)
  const history = useHandHistory(player.id)
  // Each hand is summed up for this player's id, so a change of player makes the summaries anew
  // even where the history stays the same. Undefined until the history is there, which keeps the
  // export buttons disabled.
  const hands = useMemo(
    () => history.data?.map((hand) => summariseHand(hand, player.id)),
    [history.data, player.id],
  )
  const exportPlayerHands = (format: keyof typeof FORMATS) => {
    // An empty history is still an array and leaves the buttons enabled, so a click without hands
    // has to be caught here.
    if (!hands?.length) return toast.error('No hand histories to export')
    const { extension, type, write } = FORMATS[format]
    // Writes the hands loaded so far; earlier ones get into the file only after they were fetched
    // in the history tab.
    saveFile(`${player.name}_hands.${extension}`, write(hands), type)
    toast.success(`Exported ${hands.length} hands as ${format.toUpperCase()}`)
  }
  // The history goes in with its `data` replaced by the summaries: waiting and failing follow the
  // query itself, while the list is given what `summariseHand` made.
  const contents = {
    hud: (
      <QueryState query={stats} waiting={<WaitingRows count={3} />}>
        {(figures) => <HudFigures stats={figures} played={played} />}
      </QueryState>
    ),
    leaks: (
      <QueryState query={stats} waiting={<WaitingRows count={3} />}>
        {(figures) => <LeakFinder stats={figures} />}
      </QueryState>
    ),
    hands: (
      <QueryState query={{ ...history, data: hands }} waiting={<WaitingRows />}>
        {(list) => (
          <Stack gap="md">
            <PlayerHands hands={list} />
            {history.hasNextPage && (
              <Button
                variant="default"
                loading={history.isFetchingNextPage}
                onClick={() => history.fetchNextPage()}
              >
                Более ранние
              </Button>
            )}
          </Stack>
        )}
      </QueryState>
    ),
  }
  // The cast on `openPart` relies on the tabs being built from `PARTS`, so that the ids they
  // report are its values.
  return (
    <Card
      level={2}
      leading={<PlayerAvatar player={player} />}
      title={player.name}
      actions={(['text', 'json'] as const).map((format) => (
        <Button
          key={format}
          variant="default"
          leftSection={<Download size={18} aria-hidden />}
          disabled={!hands}
          onClick={() => exportPlayerHands(format)}
        >
          {format === 'text' ? 'Text' : 'JSON'}
        </Button>
      ))}
    >
      <PanelTabs
        label="Аналитика игрока"
        value={part}
        onChange={(id) => openPart(id as typeof part)}
        tabs={PARTS.map(({ value, label }) => ({ id: value, label, content: contents[value] }))}
      />
    </Card>
  )
}
