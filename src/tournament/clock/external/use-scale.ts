import { useLayoutEffect, useState } from 'react'
import { openingStep, SCALE_STEPS } from './appearance.ts'

/** How large everything is drawn. It opens with what suits the screen, which then is the plain size. */
export function useScale() {
  const [opening] = useState(() => openingStep(screen.width * (devicePixelRatio || 1)))
  const [step, setStep] = useState(opening)

  useLayoutEffect(() => {
    const { style } = document.documentElement
    style.setProperty('--enlarged', String(step.scale / opening.scale))
    return () => {
      style.removeProperty('--enlarged')
    }
  }, [step, opening])

  const next = SCALE_STEPS[(SCALE_STEPS.indexOf(step) + 1) % SCALE_STEPS.length] ?? opening
  return { label: step.label, change: () => setStep(next) }
}
