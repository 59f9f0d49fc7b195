/*
 * Draws the card that starts and stops the bots. What `view.isActive` says decides its shape:
 * while they are idle there is one button that calls the caller's `onConnect`; while they play
 * there is a button that disconnects them through the runtime, a speed slider and two figures.
 * Connecting is left to the caller because it depends on the kind of table.
 */
import { Button, Slider } from '@mantine/core'
import { Power, Zap } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Figures } from '@/ui/figures/Figures.tsx'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './Controls.module.css'
import type { Bots } from './use-bots.ts'

interface BotSwitchProps {
  title: string
  caption: ReactNode
  bots: Bots
  /** What the button says while they don't play. */
  label: string
  /**
   * Concerns connecting alone: once the bots play, the button to disconnect them stays enabled
   * whatever this says.
   */
  isDisabled: boolean
  onConnect: () => void
  /** Labels of the two figures: connected bots, and hands played. */
  figures: readonly [string, string]
  /** What is missing. */
  children?: ReactNode
}

/**
 * In milliseconds. The slider stops at 200, 300 and so on up to 3000.
 */
const SPEED = { least: 200, usual: 1000, most: 3000, step: 100 }

/** Lets the bots play, and how fast. */
export function BotSwitch({ bots, figures, children, ...props }: BotSwitchProps) {
  const { runtime, view } = bots
  // Kept outside the part drawn while the bots play, so the number shown outlives disconnecting
  // and connecting again.
  const [speed, setSpeed] = useState(SPEED.usual)
  return (
    <Card title={props.title} caption={props.caption}>
      {view.isActive ? (
        <Button
          variant="default"
          leftSection={<Power size={18} aria-hidden />}
          onClick={runtime.disconnectAllBots}
        >
          Отключить ботов
        </Button>
      ) : (
        <Button
          leftSection={<Zap size={18} aria-hidden />}
          disabled={props.isDisabled}
          onClick={props.onConnect}
        >
          {props.label}
        </Button>
      )}
      {children}
      {view.isActive && (
        <>
          <div className={classes.speed}>
            Скорость (мс): {speed}
            <Slider
              {...byHandle}
              thumbLabel="Скорость (мс)"
              label={null}
              size="lg"
              min={SPEED.least}
              max={SPEED.most}
              step={SPEED.step}
              value={speed}
              onChange={(next) => {
                setSpeed(next)
                // The state moves the thumb and the printed number; the runtime hears of each
                // change too, even in the middle of a drag.
                runtime.setSpeed(next)
              }}
            />
          </div>
          <Figures
            isPlain
            items={[
              [figures[0], view.connected.size],
              [figures[1], view.hands],
            ]}
          />
        </>
      )}
    </Card>
  )
}
