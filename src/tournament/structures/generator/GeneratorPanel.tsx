/*
 * Draws one control for each input it is given and reports every change as a complete new set of
 * parameters. It keeps no state: the parent has to pass the changed parameters back for a control
 * to show them. Generating is left to the parent as well, through the button's callback.
 */
import { Button, Select, Switch } from '@mantine/core'
import { WandSparkles } from 'lucide-react'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { WholeNumberInput } from '@/ui/inputs/WholeNumberInput.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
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
 * The select works with string values, so the hours become text here and numbers again when one is
 * chosen.
 */
const HOURS = TARGET_HOURS.map(({ value, label }) => ({ value: String(value), label }))

/** Asks what a generated structure depends on. */
export function GeneratorPanel({ title, inputs, parameters, onChange, onGenerate }: GeneratorPanelProps) {
  return (
    <Card
      title={title}
      level={4}
      footer={
        <Button leftSection={<WandSparkles size={18} />} onClick={onGenerate}>
          Сгенерировать структуру
        </Button>
      }
    >
      <FieldRow>
        {inputs.map(({ parameter, label, kind, placeholder }) => {
          const value = parameters[parameter]
          // Copies the current parameters and replaces one, so the other controls keep their
          // values and the parent's object isn't mutated.
          const set = (next: number | boolean) => onChange({ ...parameters, [parameter]: next })
          // Deselecting is off because a cleared choice would be null, which `Number` turns into 0
          // hours.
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
                style={{ alignSelf: 'end' }}
                pb="sm"
                label={`${label}: ${value ? 'Да' : 'Нет'}`}
                checked={Boolean(value)}
                onChange={(event) => set(event.currentTarget.checked)}
              />
            )
          }
          // Where a placeholder explains that 0 means none, a zero is shown as an empty field so
          // that the hint can be seen. Other fields show the 0.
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
      </FieldRow>
    </Card>
  )
}
