/*
 * Shows the optional factors of the rating formula in a section that starts closed. Field size,
 * entry fee and dampening each have a switch, and their details appear only while the setting is
 * on; the multipliers for rebuys and add-ons have no switch and are shown whenever the section is
 * open. The factors displayed here are worked out for illustration from the current players and
 * fee, while the switches and inputs work on the shared rps state.
 */
import { Alert, Button, Collapse, SimpleGrid, Text } from '@mantine/core'
import { useDisclosure } from '@mantine/hooks'
import { ChevronDown, ChevronUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { counted, formatNumber, PLAYERS } from '@/ui/text/format.ts'
import { entryFee } from '../../record/fields.ts'
import { DAMPENING_FIELD, ENTRY_FIELDS, type SwitchSetting } from './fields.ts'
import type { RpsPartProps } from './RpsOverview.tsx'
import { SettingInput } from './SettingInput.tsx'
import { SettingSwitch } from './SettingSwitch.tsx'

/** Factors that most clubs do without. */
export function ModifierSettings({ tournament, rps }: RpsPartProps) {
  const [isOpen, { toggle }] = useDisclosure(false)
  const { config, players } = rps
  // Undefined without a tournament, which hides the example; a fee of 0 is still a fee and keeps
  // it.
  const fee = tournament && entryFee(tournament)
  // A plain function, not a component: a component declared inside the render would be a new type
  // each time, and its inputs would be mounted anew and lose focus. The switch sits outside the
  // condition, so a modifier that is off can be turned on again.
  const modifier = (setting: SwitchSetting, title: string, caption: string, children: ReactNode) => (
    <Card
      title={title}
      caption={caption}
      actions={<SettingSwitch setting={setting} label={title} rps={rps} />}
    >
      {config[setting] && children}
    </Card>
  )
  // The field factor is 1 at 100 players, and the fee factor is 1 at 1000₽. A field of 21 gives
  // log₁₀(21) / 2 ≈ 0.661, the -34% of the warning. An empty field is left out, since its
  // logarithm is minus infinity, and a fee of 0 is counted as 1000, which gives ×1.
  return (
    <section>
      <Button
        variant="subtle"
        color="gray"
        aria-expanded={isOpen}
        rightSection={isOpen ? <ChevronUp size={18} /> : <ChevronDown size={18} />}
        onClick={toggle}
      >
        Расширенные модификаторы
      </Button>
      <Text c="dimmed" px="lg">
        ⚠ Не рекомендуется для стандартных турниров — могут существенно искажать расчёт RPS
      </Text>
      <Collapse expanded={isOpen}>
        <Alert color="warning" my="lg">
          Эти модификаторы применяют множители ко всем RPS очкам ITM игроков. Для полей &lt;100 игроков «Учёт
          размера поля» <strong>уменьшает</strong> очки (например, -34% при 21 игроке). В стандартах EPT/WSOP
          эти модификаторы <strong>не используются</strong>.
        </Alert>
        <SimpleGrid minColWidth="20rem" autoFlow="auto-fit" verticalSpacing="lg">
          {modifier(
            'field_size_modifier',
            'Учёт размера поля',
            'Множитель = log₁₀(игроков) / 2',
            players > 0 && <Factor of={counted(players, PLAYERS)} factor={Math.log10(players) / 2} />,
          )}
          {modifier(
            'buy_in_modifier',
            'Учёт размера бай-ина',
            'Множитель = log₁₀(бай-ин) / 3',
            fee !== undefined && <Factor of={`${formatNumber(fee)}₽`} factor={Math.log10(fee || 1000) / 3} />,
          )}
          {modifier(
            'progressive_scaling',
            'Прогрессивное сдерживание',
            'Уменьшает очки для игроков с рейтингом >1000',
            <>
              <SettingInput field={DAMPENING_FIELD} rps={rps} />
              <Text size="sm">
                Игрок с рейтингом &gt;1000 получит ×{config.high_rating_dampening} от очков
              </Text>
            </>,
          )}
          <Card title="Мультипликаторы ребаев/аддонов">
            <FieldRow>
              {ENTRY_FIELDS.map((field) => (
                <SettingInput key={field.key} field={field} rps={rps} />
              ))}
            </FieldRow>
          </Card>
        </SimpleGrid>
      </Collapse>
    </section>
  )
}

/**
 * A fee of 500₽ gives ×0.900 and the warning; 5000₽ gives ×1.233 and the other colour.
 */
const Factor = ({ of, factor }: { of: string; factor: number }) => (
  <Text c={factor < 1 ? 'danger.4' : 'live'} fw={700}>
    {of} → ×{factor.toFixed(3)} {factor < 1 ? '⚠ уменьшает очки' : '✅ увеличивает очки'}
  </Text>
)
