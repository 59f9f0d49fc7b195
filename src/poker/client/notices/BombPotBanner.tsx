/*
 * Draws the strip that announces a bomb pot, with the ante in big blinds and a mention of the
 * double board where it applies. Nothing is rendered while `isActive` is false.
 */
import { Bomb, Sparkles } from 'lucide-react'
import classes from './BombPotBanner.module.css'

interface BombPotBannerProps {
  isActive: boolean
  /** The ante in big blinds. */
  multiplier: number
  isDoubleBoard?: boolean
}

/**
 * Degrees at which the sparks stand, also used as their keys, so no angle may repeat. The index
 * sets the delay: 135 has index 3 and starts after 0.3s.
 */
const SPARKS = [0, 45, 90, 135, 180, 225, 270, 315]

/** Everybody has paid, and the hand begins with the flop. */
export const BombPotBanner = ({ isActive, multiplier, isDoubleBoard = false }: BombPotBannerProps) =>
  isActive && (
    <div className={classes.bomb} role="status">
      {SPARKS.map((angle, index) => (
        <i
          key={angle}
          style={{ rotate: `${angle}deg`, '--after': `${index / 10}s` } as React.CSSProperties}
        />
      ))}
      <Bomb className={classes.wobbling} size={14} aria-hidden />
      <span>
        <b>BOMB POT</b>
        {multiplier}x BB Ante{isDoubleBoard && ' • Double Board'}
      </span>
      <Sparkles className={classes.turning} size={14} aria-hidden />
    </div>
  )
