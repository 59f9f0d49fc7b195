/*
 * Draws one control for each requested generator parameter and a button that starts the
 * generation. Which parameters appear, and as which kind of control, is decided by the "inputs"
 * list. The panel keeps nothing itself: an edit gives the parent a whole new parameters object,
 * and the button merely calls onGenerate.
 */
import { Button, Select, Switch } from '@mantine/core'
import { WandSparkles } from 'lucide-react'
import { WholeNumberInput } from '@/ui/WholeNumberInput.tsx'
import classes from './GeneratorPanel.module.css'
import type { GeneratorParameters } from './generator.ts'
import { type GeneratorInput, TARGET_HOURS } from './generator-panel.ts'

interface GeneratorPanelProps {
  title: string
  inputs: readonly GeneratorInput[]
  parameters: GeneratorParameters
  onChange: (parameters: GeneratorParameters) => void
  onGenerate: () => void
}

/**
 * The Select works with string values, so the hours become strings here and numbers again in its
 * onChange.
 */
const HOURS = TARGET_HOURS.map(({ value, label }) => ({ value: String(value), label }))

/** Asks what a generated structure depends on. */
export function GeneratorPanel({ title, inputs, parameters, onChange, onGenerate }: GeneratorPanelProps) {
  return (
    <section className={classes.panel} aria-label={title}>
      <h3>{title}</h3>
      <div className={classes.inputs}>
        {inputs.map(({ parameter, label, kind, placeholder }) => {
          const value = parameters[parameter]
          // Copies the other parameters along, because onChange takes the full set and not a
          // partial one.
          const set = (next: number | boolean) => onChange({ ...parameters, [parameter]: next })
          if (kind === 'hours') {
            return (
              <Select
                key={parameter}
                label={label}
                data={HOURS}
                allowDeselect={false}
                value={String(value)}
                onChange={(hours) => set(Number(hours))}
              />
            )
          }
          if (kind === 'switch') {
            return (
              <Switch
                key={parameter}
                className={classes.switch}
                label={`${label}: ${value ? 'Да' : 'Нет'}`}
                checked={Boolean(value)}
                onChange={(event) => set(event.currentTarget.checked)}
              />
            )
          }
          // Any other kind is a whole number. Zero with a placeholder is shown as an empty field,
          // so that the placeholder can be seen; without one it is shown as 0. A value of 500 is
          // shown as 500 either way.
          return (
            <WholeNumberInput
              key={parameter}
              label={label}
              placeholder={placeholder}
              min={0}
              value={Number(value) || (placeholder ? '' : 0)}
              onChange={(typed) => set(typed)}
            />
          )
        })}
      </div>
      <Button leftSection={<WandSparkles size={18} />} onClick={onGenerate}>
        Сгенерировать структуру
      </Button>
    </section>
  )
}
