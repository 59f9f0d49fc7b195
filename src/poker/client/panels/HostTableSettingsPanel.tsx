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
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import type { TableSettings } from '../../protocol.ts'
import classes from './SidePanel.module.css'
import { PanelSections, SettingRow, SidePanel, SwitchRow } from './SidePanel.tsx'
import { DEFAULT_TABLE_SETTINGS, SETTINGS_SECTIONS, type SettingsRow } from './table-settings.ts'

interface EditorProps {
  /** As they are now; what is missing has its usual value. */
  settings: Partial<TableSettings>
  onSave: (settings: TableSettings) => void
  onClose: () => void
  /** Others only read them. */
  isHost: boolean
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

const ICONS = [Coins, Timer, TrendingUp, Layers, Bomb, MessageSquare, Sparkles, Percent]

function SettingsEditor({ settings, onSave, onClose, isHost }: EditorProps) {
  const [edited, setEdited] = useState<TableSettings>()
  const shown = edited ?? { ...DEFAULT_TABLE_SETTINGS, ...settings }
  const change = (field: keyof TableSettings, value: number | boolean) =>
    setEdited({ ...shown, [field]: value })

  const drawRow = (row: SettingsRow) => {
    if (row.partOf && !shown[row.partOf]) return null
    if ('note' in row)
      return (
        <p key={row.note} className={classes.note}>
          {row.note}
        </p>
      )
    const { field, label } = row
    const value = shown[field]
    const disabled = !isHost || (row.needs && !shown[row.needs])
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
    if (!('range' in row))
      return (
        <WholeNumberInput
          key={field}
          label={label}
          disabled={disabled}
          value={value}
          onChange={(next) => change(field, next)}
        />
      )
    const [min, max, step] = row.range
    return (
      <SettingRow key={field} label={label} description={row.says(value)}>
        <Slider
          className={classes.slider}
          thumbLabel={label}
          label={null}
          size="lg"
          disabled={disabled}
          min={min}
          max={max}
          step={step}
          value={value}
          onChange={(next) => change(field, next)}
        />
      </SettingRow>
    )
  }

  return (
    <PanelSections
      sections={SETTINGS_SECTIONS.flatMap(({ title, isOpen, isForHost, isOneLine, rows }, index) => {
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
              onSave(shown)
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
