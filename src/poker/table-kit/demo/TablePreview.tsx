import { Button } from '@mantine/core'
import { Play, Square, Volume2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { PanelTabs } from '@/ui/PanelTabs.tsx'
import { useCalibrationSync } from '../calibration/sync.ts'
import { FullscreenPokerTable } from '../FullscreenPokerTable.tsx'
import { CardBackPicker, CardStylePicker, TableGlowStylePicker, TableThemePicker } from '../look/pickers.tsx'
import { usePokerPreferences } from '../preferences.ts'
import { RECORDED_HAND, RECORDED_HERO } from '../recorded-hand.ts'
import { PokerSoundsDemo } from './PokerSoundsDemo.tsx'
import classes from './TablePreview.module.css'

const STEP_MS = 1600
/** Somebody has bet, and the flop lies on the table. */
const STILL = 15

/** The drawn table with a hand that was played at it, to be looked at in every dress. */
export function TablePreview() {
  useCalibrationSync()
  const { preferences, updatePreference } = usePokerPreferences()
  const { tableTheme, tableGlowStyle, cardBack, cardStyle, fastAnimations } = preferences
  const [step, setStep] = useState(STILL)
  const [isPlaying, setIsPlaying] = useState(false)
  const [hasSounds, setHasSounds] = useState(false)
  const isOver = step === RECORDED_HAND.length - 1

  useEffect(() => {
    if (!isPlaying) return
    if (isOver) {
      setIsPlaying(false)
      return
    }
    const next = setTimeout(setStep, fastAnimations ? STEP_MS / 2 : STEP_MS, step + 1)
    return () => clearTimeout(next)
  }, [isPlaying, isOver, step, fastAnimations])

  const state = RECORDED_HAND[step]
  return (
    <div className={classes.preview}>
      <div className={classes.table}>
        {state && (
          <FullscreenPokerTable
            tableState={state}
            maxSeats={9}
            heroSeat={RECORDED_HERO.seat}
            heroCards={RECORDED_HERO.cards}
          />
        )}
      </div>
      <div className={classes.side}>
        <div className={classes.buttons}>
          <Button
            variant="default"
            leftSection={isPlaying ? <Square size={18} aria-hidden /> : <Play size={18} aria-hidden />}
            onClick={() => {
              if (!isPlaying) setStep(0)
              setIsPlaying(!isPlaying)
            }}
          >
            {isPlaying ? 'Остановить' : 'Показать раздачу'}
          </Button>
          <Button
            variant="default"
            leftSection={<Volume2 size={18} aria-hidden />}
            onClick={() => setHasSounds(true)}
          >
            Звуки
          </Button>
        </div>
        <PanelTabs
          label="Оформление"
          tabs={[
            {
              id: 'theme',
              label: 'Стол',
              content: (
                <TableThemePicker
                  selected={tableTheme}
                  onChange={(id) => updatePreference('tableTheme', id)}
                />
              ),
            },
            {
              id: 'glow',
              label: 'Подсветка',
              content: (
                <TableGlowStylePicker
                  selected={tableGlowStyle}
                  onChange={(id) => updatePreference('tableGlowStyle', id)}
                />
              ),
            },
            {
              id: 'back',
              label: 'Рубашка',
              content: (
                <CardBackPicker selected={cardBack} onChange={(id) => updatePreference('cardBack', id)} />
              ),
            },
            {
              id: 'cards',
              label: 'Карты',
              content: (
                <CardStylePicker selected={cardStyle} onChange={(id) => updatePreference('cardStyle', id)} />
              ),
            },
          ]}
        />
      </div>
      <PokerSoundsDemo isOpen={hasSounds} onClose={() => setHasSounds(false)} />
    </div>
  )
}
