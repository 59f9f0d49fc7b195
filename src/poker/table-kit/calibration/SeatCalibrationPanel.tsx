/*
 * Lets a user move seats and bets on a preview, then stores the result in `localStorage` and sends
 * the changes to the server. Mode, player count, selected seat and the choice between seats and
 * bets together name the one point being edited; the preview, the editor and the table of
 * positions work on that same selection. Three versions of the layouts are held apart: the working
 * one, the one last saved here and the one last shared. Edits touch the working version alone
 * until `save` runs.
 */
import { Button, SegmentedControl, Stack, Switch } from '@mantine/core'
import { Code, Download, RotateCcw, Save } from 'lucide-react'
import { useEffect, useState } from 'react'
import { copyText } from '@/ui/copying/clipboard.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { PlainTable } from '@/ui/tables/PlainTable.tsx'
import { counted, formatDateTime, PLAYERS } from '@/ui/text/format.ts'
import { BET_OFFSETS_KEY, type LayoutMode, POSITIONS_KEY, type SeatPosition } from '../places.ts'
import classes from './Calibration.module.css'
import { CalibrationNotes } from './CalibrationNotes.tsx'
import { CalibrationPreview, RAIL_BOUNDS } from './CalibrationPreview.tsx'
import { SpotEditor } from './SpotEditor.tsx'
import { useCalibrationSync } from './sync.ts'
import {
  changedLayouts,
  currentLayouts,
  DEFAULT_LAYOUTS,
  layoutsAsCode,
  layoutsToStore,
  moveSpot,
  resetMode,
  SEAT_COUNTS,
  type WorkingLayouts,
} from './working-layouts.ts'

const MODES: { value: LayoutMode; label: string }[] = [
  { value: 'desktop', label: 'Desktop' },
  { value: 'telegram', label: 'Telegram' },
]

/** Within so many percent of the edge of the felt, or beyond it. */
const RAIL_WIDTH = 2

/**
 * Being near or past one edge is enough. On desktop that means x up to 26 or from 74, or y up to
 * 12 or from 88.
 */
function isOnRail({ x, y }: SeatPosition, mode: LayoutMode) {
  const { left, right, top, bottom } = RAIL_BOUNDS[mode]
  return (
    x <= left + RAIL_WIDTH || x >= right - RAIL_WIDTH || y <= top + RAIL_WIDTH || y >= bottom - RAIL_WIDTH
  )
}

/** Where administrators fit the seats and bets of all drawn tables by eye. */
export default function SeatCalibrationPanel() {
  const sync = useCalibrationSync()
  // `Calibration` is mounted only after loading has ended, because its `useState` initialisers run
  // once and would otherwise hold on to what was there before.
  return sync.isLoading ? <WaitingState /> : <Calibration sync={sync} />
}

function Calibration({ sync }: { sync: ReturnType<typeof useCalibrationSync> }) {
  const { calibration, lastUpdated, saveCalibration } = sync
  const [layouts, setLayouts] = useState(currentLayouts)
  // Starts as the very object in `layouts`, so the comparison by reference below reports no
  // unsaved work at first. Code that changes layouts must therefore return a new object.
  const [stored, setStored] = useState(layouts)
  /** What the other devices have had from this one. */
  const [shared, setShared] = useState(calibration ? layouts : DEFAULT_LAYOUTS)
  const [isSaving, setIsSaving] = useState(false)
  const [mode, setMode] = useState<LayoutMode>('desktop')
  // Must be one of the seat counts the layouts have an entry for; otherwise the lists below are
  // empty.
  const [count, setCount] = useState(6)
  // Kept when the mode or the count changes, so it may point past the last seat; lookups by it
  // have to allow for undefined.
  const [selected, setSelected] = useState(0)
  const [shown, setShown] = useState({ grid: true, rail: true, bets: true })
  const [isEditingBets, setIsEditingBets] = useState(false)
  useUnsavedWork(layouts !== stored)

  useEffect(() => {
    // Compared as text, since two separate objects with equal contents would never be `===`. The
    // empty dependency list runs this on mount, not after later edits.
    if (JSON.stringify(currentLayouts()) !== JSON.stringify(DEFAULT_LAYOUTS))
      toast.info('Загружены сохранённые настройки')
  }, [])

  const seats = layouts.positions[mode][count] ?? []
  const offsets = layouts.betOffsets[mode][count] ?? []
  const kind: keyof WorkingLayouts = isEditingBets ? 'betOffsets' : 'positions'
  const point = layouts[kind][mode][count]?.[selected]
  // Uses the updater form, so that moves in quick succession each build on the latest layouts and
  // none is lost to an older render.
  const move = (change: Partial<SeatPosition>) =>
    setLayouts((current) => moveSpot(current, { kind, mode, count, seat: selected }, change))

  // Saves locally first and shares second. If `localStorage` throws, for instance because it is
  // full, the function ends before the server is called and the work still counts as unsaved.
  const save = async () => {
    const record = layoutsToStore(layouts)
    try {
      localStorage.setItem(POSITIONS_KEY, JSON.stringify(record.positions))
      localStorage.setItem(BET_OFFSETS_KEY, JSON.stringify(record.betOffsets))
    } catch {
      toast.error('Ошибка сохранения')
      return
    }
    setIsSaving(true)
    // Sends what differs from the version last shared. When no calibration had been loaded, that
    // starts as the defaults, so the first save covers departures from them.
    const isShared = await saveCalibration(changedLayouts(shared, layouts))
    setIsSaving(false)
    // Set whether or not the server accepted, as the local copy is written by now. `layouts` is
    // the value from when the save began, so edits made while waiting remain unsaved.
    setStored(layouts)
    if (isShared) {
      // Moves on only after success; after a failure the next save compares with the old version
      // again and so includes the changes that did not get through.
      setShared(layouts)
      toast.success('Сохранено локально и синхронизировано с сервером (для Telegram)')
    } else
      toast.warning(
        'Сохранено локально',
        'Синхронизация с сервером не удалась. Telegram mini-app может не увидеть изменения.',
      )
  }

  const switches = [
    ['grid', 'Сетка'],
    ['rail', 'Бортик'],
    ['bets', 'Ставки'],
  ] as const

  return (
    <Stack gap="md">
      <SectionHeading
        title="Калибровка позиций игроков"
        caption={lastUpdated && `Последняя синхронизация: ${formatDateTime(lastUpdated)}`}
      >
        <Button
          variant="default"
          leftSection={<RotateCcw size={18} />}
          onClick={() => {
            // Changes the working layouts alone; what is stored stays as it is until the next
            // save.
            setLayouts(resetMode(layouts, mode))
            toast.success('Сброшено к значениям по умолчанию')
          }}
        >
          Сброс
        </Button>
        <Button
          variant="default"
          leftSection={<Code size={18} />}
          onClick={() => copyText(layoutsAsCode(layouts, mode), 'Код скопирован в буфер обмена')}
        >
          Код
        </Button>
        <Button
          variant="default"
          leftSection={<Download size={18} />}
          onClick={() => {
            // Exports the whole working state, both modes and unsaved edits included, whereas the
            // code button passes on the current mode.
            saveFile('seat_and_bet_positions.json', JSON.stringify(layouts, null, 2), 'application/json')
            toast.success('Экспортировано в JSON')
          }}
        >
          Экспорт
        </Button>
        <Button leftSection={<Save size={18} />} loading={isSaving} onClick={save}>
          Сохранить
        </Button>
      </SectionHeading>

      <div className={classes.controls}>
        <span>Режим:</span>
        <SegmentedControl
          data={MODES}
          value={mode}
          onChange={(next) => setMode(next as LayoutMode)}
          aria-label="Режим"
        />
        <span>Игроков:</span>
        <Choices
          label="Игроков"
          options={SEAT_COUNTS.map((value) => ({ value, label: String(value) }))}
          value={count}
          onChange={setCount}
        />
        {switches.map(([name, label]) => (
          <Switch
            key={name}
            label={label}
            checked={shown[name]}
            onChange={({ currentTarget }) => setShown({ ...shown, [name]: currentTarget.checked })}
          />
        ))}
        <Switch
          label="Редакт. ставки"
          checked={isEditingBets}
          onChange={({ currentTarget }) => setIsEditingBets(currentTarget.checked)}
        />
      </div>

      <div className={classes.panel}>
        <CalibrationPreview
          mode={mode}
          seats={seats}
          offsets={offsets}
          selected={selected}
          isEditingBets={isEditingBets}
          shown={shown}
          onSelect={(seat, isBet) => {
            // A click on a mark also settles what is edited: a bet mark switches to bets, a seat
            // mark back to seats. A click on a row of the table below selects the seat and leaves
            // that choice alone.
            setSelected(seat)
            setIsEditingBets(isBet)
          }}
        />
        <div className={classes.side}>
          <SpotEditor
            seats={seats.length}
            selected={selected}
            onSelect={setSelected}
            isBet={isEditingBets}
            point={point}
            onMove={move}
          />
          <Card title={`Все позиции (${counted(count, PLAYERS)})`}>
            <PlainTable>
              <thead>
                <tr>
                  <th>Seat</th>
                  <th data-figure>X%</th>
                  <th data-figure>Y%</th>
                  <th data-figure>На бортике</th>
                </tr>
              </thead>
              <tbody>
                {seats.map((seat, index) => (
                  <tr
                    // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its number
                    key={index}
                    className={classes.row}
                    data-selected={index === selected || undefined}
                    onClick={() => setSelected(index)}
                  >
                    <td>{index ? `Seat ${index}` : 'Hero'}</td>
                    <td data-figure>{seat.x.toFixed(1)}</td>
                    <td data-figure>{seat.y.toFixed(1)}</td>
                    <td data-figure>{isOnRail(seat, mode) ? '✓' : '✗'}</td>
                  </tr>
                ))}
              </tbody>
            </PlainTable>
          </Card>

          <CalibrationNotes mode={mode} />
        </div>
      </div>
    </Stack>
  )
}
