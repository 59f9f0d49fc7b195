/*
 * Shows the rules that turn prize money into rating points: the conversion rate, the bonuses for
 * places, and the limits. The inputs and the switch work on the shared rps state, and the texts
 * beside them are drawn from the same config. The rules can be seen without a tournament; the pool
 * and the number of paid places need one.
 */
import { Alert, SimpleGrid, Text } from '@mantine/core'
import { Facts } from '@/ui/figures/Facts.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { formatRps } from '../../record/money.ts'
import { pointsPer1000 } from '../rating-settings.ts'
import { BONUS_FIELDS, LIMIT_FIELDS, POOL_FIELD, type SettingField } from './fields.ts'
import type { RpsPartProps } from './RpsOverview.tsx'
import { SettingInput } from './SettingInput.tsx'
import { SettingSwitch } from './SettingSwitch.tsx'

/** What an entry fee is worth, and what paid places get on top of it. */
export function PointsSettings({ tournament, rps }: RpsPartProps) {
  // Called as a function rather than used as a component, so that the inputs keep their place in
  // the tree, and with it their focus, from one render to the next.
  const inputs = (fields: SettingField[]) => (
    <FieldRow>
      {fields.map((field) => (
        <SettingInput key={field.key} field={field} rps={rps} />
      ))}
    </FieldRow>
  )
  // When the rules are not editable, only a note is added here; the inputs are still drawn and get
  // the same rps. With the bonuses off, their fields disappear and the caption says so, but the
  // switch stays to bring them back.
  return (
    <>
      <Alert color="gray">
        <strong>EPT/WSOP Pool-Based система</strong> — рейтинговые очки распределяются из призового фонда
        турнира по структуре выплат. Размер поля влияет только на количество ITM мест, а бай-ин — на размер
        пула. Дополнительные множители не применяются.
        {!rps.isEditable && (
          <>
            <br />
            По этим правилам считаются все клубы. Меняют их администраторы платформы.
          </>
        )}
      </Alert>
      <SimpleGrid minColWidth="22rem" autoFlow="auto-fit" verticalSpacing="lg">
        <Card title="Конвертация ₽ → RPS">
          <SettingInput field={POOL_FIELD} rps={rps} />
          <Text>
            <strong>1000₽ = {formatRps(pointsPer1000(rps.config))}</strong>
          </Text>
          {tournament && (
            <Facts
              items={[
                ['Текущий пул', formatRps(rps.pool)],
                ['Призовых мест (ITM)', `${rps.rows.length} из ${rps.players}`],
              ]}
            />
          )}
        </Card>
        <Card
          title="Позиционные бонусы"
          caption={
            rps.config.enable_position_bonus
              ? 'Фиксированные бонусы RPS сверх доли пула — начисляются только ITM игрокам'
              : 'Бонусы отключены — очки распределяются только из пула'
          }
          actions={<SettingSwitch setting="enable_position_bonus" label="Позиционные бонусы" rps={rps} />}
        >
          {rps.config.enable_position_bonus && inputs(BONUS_FIELDS)}
        </Card>
        <Card title="Участие и ограничения">{inputs(LIMIT_FIELDS)}</Card>
      </SimpleGrid>
    </>
  )
}
