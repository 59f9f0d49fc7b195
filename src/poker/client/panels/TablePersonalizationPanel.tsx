/*
 * Lays out the player's own look and sound settings for the poker table in a side panel.
 * TablePersonalizationPanel draws the frame and hands its other props to Choosing, which takes the
 * preferences from usePokerPreferences and builds the sections from them. A control shows the
 * current preference and writes a new one straight back through updatePreference, so there is no
 * draft to save or drop. The "Готово" button therefore does nothing but call onClose.
 */
import { Button, Slider } from '@mantine/core'
import {
  Armchair,
  Eye,
  Lightbulb,
  Palette,
  RotateCcw,
  Spade,
  Sparkles,
  SquareStack,
  Volume2,
} from 'lucide-react'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import {
  CardBackPicker,
  CardStylePicker,
  TableGlowStylePicker,
  TableThemePicker,
} from '../../table-kit/look/pickers.tsx'
import { type PokerPreferences, usePokerPreferences } from '../../table-kit/preferences.ts'
import { PreferredSeatPicker } from './PreferredSeatPicker.tsx'
import classes from './SidePanel.module.css'
import { PanelSections, SettingRow, SidePanel, SwitchRow } from './SidePanel.tsx'

/**
 * Shared by the frame and its content; isOpen is added for the frame alone, since Choosing has no
 * use for it.
 */
interface PersonalizationProps {
  onClose: () => void
  /**
   * Goes to PreferredSeatPicker, and counts as 6 when the caller leaves it out.
   */
  maxSeats?: number
}

/** How tables look and sound on this device. */
export const TablePersonalizationPanel = ({
  isOpen,
  ...props
}: PersonalizationProps & { isOpen: boolean }) => (
  <SidePanel
    isOpen={isOpen}
    onClose={props.onClose}
    title="Персонализация"
    icon={<Palette size={20} aria-hidden />}
  >
    <Choosing {...props} />
  </SidePanel>
)

/**
 * Names of the preferences that are on or off. The mapped type turns a boolean key into its own
 * name and another key into never, and never drops out of the union when the type is indexed. So
 * 'soundEnabled' belongs to it, while 'soundVolume', a number, is refused by the compiler.
 */
type Flag = {
  [Key in keyof PokerPreferences]: PokerPreferences[Key] extends boolean ? Key : never
}[keyof PokerPreferences]

/**
 * Without "as const" the values would widen to string and no longer be known as 'chips' or 'bb',
 * the two that the code below tells apart.
 */
const FORMATS = [
  { value: 'chips', label: '💎 Фишки' },
  { value: 'bb', label: 'BB Блайнды' },
] as const

/**
 * Binds controls in two ways: `of` for the pickers, which take selected and onChange, and `flag`
 * for the switches. The format choice and the volume slider are wired by hand. Resetting leaves
 * the panel open, because its button doesn't call onClose.
 */
function Choosing({ onClose, maxSeats = 6 }: PersonalizationProps) {
  const { preferences, updatePreference, resetPreferences } = usePokerPreferences()
  // Taken out because they are used beyond their own control: displayFormat also words the
  // sentence under the choice, and soundEnabled locks the slider. soundVolume runs from 0 to 1 and
  // is shown as a rounded percentage, so 0.7 reads "70%".
  const { displayFormat, soundEnabled, soundVolume } = preferences
  /** A picker's choice and what it does. */
  const of = <Key extends keyof PokerPreferences>(key: Key) => ({
    selected: preferences[key],
    // Key is fixed by the argument of `of`, so a picker for one preference can't write a value of
    // another one's type.
    onChange: (value: PokerPreferences[Key]) => updatePreference(key, value),
  })
  // A switch for one preference. The key is narrowed to Flag so that preferences[key] is a
  // boolean, as checked requires; a new boolean preference needs just one more call of this.
  const flag = (key: Flag, label: string, description?: string) => (
    <SwitchRow
      label={label}
      description={description}
      checked={preferences[key]}
      onChange={(isOn) => updatePreference(key, isOn)}
    />
  )
  // Spread into the section icons and the reset icon. They are hidden from screen readers because
  // the text beside them already says what is meant.
  const icon = { size: 18, 'aria-hidden': true }
  return (
    <PanelSections
      sections={[
        {
          title: 'Дизайн стола',
          icon: <Palette {...icon} />,
          isOpen: true,
          content: <TableThemePicker {...of('tableTheme')} />,
        },
        {
          title: 'Подсветка стола',
          icon: <Lightbulb {...icon} />,
          isOpen: true,
          content: <TableGlowStylePicker {...of('tableGlowStyle')} />,
        },
        {
          title: 'Рубашка карт',
          icon: <SquareStack {...icon} />,
          isOpen: true,
          content: <CardBackPicker {...of('cardBack')} />,
        },
        { title: 'Стиль карт', icon: <Spade {...icon} />, content: <CardStylePicker {...of('cardStyle')} /> },
        {
          title: 'Позиция за столом',
          icon: <Armchair {...icon} />,
          isOpen: true,
          content: <PreferredSeatPicker {...of('preferredSeatRotation')} maxSeats={maxSeats} />,
        },
        {
          title: 'Отображение',
          icon: <Eye {...icon} />,
          content: (
            <>
              <div>
                Формат отображения
                <Choices
                  label="Формат отображения"
                  options={FORMATS}
                  value={displayFormat}
                  onChange={(format) => updatePreference('displayFormat', format)}
                />
                <small>
                  Стеки и ставки отображаются в {displayFormat === 'bb' ? 'больших блайндах' : 'фишках'}
                </small>
              </div>
              {flag('showBetAmounts', 'Показывать ставки', 'Размер ставок у игроков')}
              {flag('showPotOdds', 'Пот-оддсы', 'Показывать шансы банка')}
              {flag('showHandStrength', 'Сила руки', 'Показывать текущую комбинацию')}
              {flag('autoMuckLosingHand', 'Авто-сброс', 'Автоматически скрывать проигрышные карты')}
            </>
          ),
        },
        {
          title: 'Звук',
          icon: <Volume2 {...icon} />,
          content: (
            <>
              {flag('soundEnabled', 'Звуки включены')}
              <SettingRow label="Громкость" description={`${Math.round(soundVolume * 100)}%`}>
                <Slider
                  {...byHandle}
                  className={classes.slider}
                  thumbLabel="Громкость"
                  label={null}
                  size="lg"
                  min={0}
                  max={1}
                  step={0.1}
                  disabled={!soundEnabled}
                  value={soundVolume}
                  onChange={(volume) => updatePreference('soundVolume', volume)}
                />
              </SettingRow>
            </>
          ),
        },
        {
          title: 'Анимации',
          icon: <Sparkles {...icon} />,
          content: (
            <>
              {flag('fastAnimations', 'Быстрые анимации', 'Ускорить анимации карт и фишек')}
              {flag('showConfetti', 'Конфетти', 'Праздничный эффект при победе')}
            </>
          ),
        },
      ]}
      footer={
        <>
          <Button variant="default" leftSection={<RotateCcw {...icon} />} onClick={resetPreferences}>
            Сбросить
          </Button>
          <Button onClick={onClose}>Готово</Button>
        </>
      }
    />
  )
}
