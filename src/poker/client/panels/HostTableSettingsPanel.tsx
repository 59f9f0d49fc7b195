/*
 * Lets the host change how the table is played, and shows the same settings disabled to others.
 * Sections and rows come from `SETTINGS_SECTIONS`, limits from `SETTINGS`, and `drawRow` joins the
 * two into a control. Edits gather in `changes` and reach the caller only on saving; cancelling
 * just closes the panel, and the editor is built afresh next time.
 */
import { Button, Slider } from '@mantine/core'
import {
  Bomb,
  Coins,
  Layers,
  MessageSquare,
  Percent,
  Settings,
  Sparkles,
  Timer,
  TrendingUp,
} from 'lucide-react'
import { useState } from 'react'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { SETTINGS, type TableSettings } from '../../table-settings.ts'
import classes from './SidePanel.module.css'
import { PanelSections, SettingRow, SidePanel, SwitchRow } from './SidePanel.tsx'
import { SETTINGS_SECTIONS, type SettingsRow } from './table-settings.ts'

interface EditorProps {
  /** As they are now. */
  settings: TableSettings
  onSave: (changes: Partial<TableSettings>) => void
  onClose: () => void
  /** Others only read them. */
  isHost: boolean
  /** Blinds and times are the tournament's. */
  isTournament: boolean
}

/** How a table is played. */
export const HostTableSettingsPanel = ({ isOpen, ...editor }: EditorProps & { isOpen: boolean }) => (
  <SidePanel
    isOpen={isOpen}
    onClose={editor.onClose}
    title="Настройки стола"
    icon={<Settings size={20} aria-hidden />}
  >
    <SettingsEditor {...editor} />
  </SidePanel>
)

/**
 * Matched to `SETTINGS_SECTIONS` by position, so both must be reordered together. A section past
 * the end gets the gear.
 */
const ICONS = [Coins, Timer, TrendingUp, Layers, Bomb, MessageSquare, Sparkles, Percent]

function SettingsEditor({ settings, onSave, onClose, isHost, isTournament }: EditorProps) {
  // Only touched fields are kept here. Untouched ones continue to follow `settings` while the
  // panel is open, and saving doesn't write them back.
  const [changes, setChanges] = useState<Partial<TableSettings>>({})
  const shown = { ...settings, ...changes }
  const change = (field: keyof TableSettings, value: number | boolean) =>
    setChanges({ ...changes, [field]: value })

  const drawRow = (row: SettingsRow) => {
    // Reads `shown`, so switching the parent setting reveals or hides its rows at once, before
    // saving. An edit made in a row that is hidden afterwards remains in `changes`.
    if (row.partOf && !shown[row.partOf]) return null
    if ('note' in row)
      return (
        <p key={row.note} className={classes.note}>
          {row.note}
        </p>
      )
    const { field, label } = row
    const value = shown[field]
    const { range, slidesTo, isTournaments } = SETTINGS.find(({ name }) => name === field) ?? {}
    // For example, the host of a tournament can't edit a field marked `isTournaments`, and a row
    // with `needs` is locked while that other setting is off.
    const disabled = !isHost || (isTournament && isTournaments) || (row.needs && !shown[row.needs])
    // The value's type picks the control: a boolean gets a switch, a number with a `step` a
    // slider, and other numbers an input field.
    if (typeof value === 'boolean')
      return (
        <SwitchRow
          key={field}
          label={label}
          description={'description' in row ? row.description : undefined}
          disabled={disabled}
          checked={value}
          onChange={(isOn) => change(field, isOn)}
        />
      )
    if (!('step' in row))
      return (
        <WholeNumberInput
          key={field}
          label={label}
          disabled={disabled}
          value={value}
          onChange={(next) => change(field, next)}
        />
      )
    // The slider may end at `slidesTo` instead of the range's own upper limit.
    return (
      <SettingRow key={field} label={label} description={row.says(value)}>
        <Slider
          {...byHandle}
          className={classes.slider}
          thumbLabel={label}
          label={null}
          size="lg"
          disabled={disabled}
          min={range?.[0]}
          max={slidesTo ?? range?.[1]}
          step={row.step}
          value={value}
          onChange={(next) => change(field, next)}
        />
      </SettingRow>
    )
  }

  return (
    <PanelSections
      sections={SETTINGS_SECTIONS.flatMap(({ title, isOpen, isForHost, isOneLine, rows }, index) => {
        // An empty array drops the section, yet `index` still counts it, so the icons of later
        // sections don't shift.
        if (isForHost && !isHost) return []
        const Icon = ICONS[index] ?? Settings
        const content = rows.map(drawRow)
        return {
          title,
          isOpen,
          icon: <Icon size={18} aria-hidden />,
          content: isOneLine ? <div className={classes.line}>{content}</div> : content,
        }
      })}
      footer={
        <>
          <Button variant="default" onClick={onClose}>
            Отмена
          </Button>
          <Button
            disabled={!isHost}
            onClick={() => {
              // Passes an empty object if nothing was touched.
              onSave(changes)
              onClose()
            }}
          >
            Сохранить
          </Button>
        </>
      }
    />
  )
}
