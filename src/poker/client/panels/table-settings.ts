/*
 * Describes the form for a table's settings as data: sections in the order they are listed, each
 * with rows that point to fields of TableSettings. A row holds no value itself, just the name of
 * its field and how to word it. The key types make the compiler check that a switch points to a
 * boolean and a slider or an amount to a number. Rows can also name a switch on which they depend,
 * through needs or partOf.
 */
import { counted } from '@/ui/text/format.ts'
import type { TableSettings } from '../../table-settings.ts'

/**
 * Picks the fields of TableSettings whose type fits Value. Key<boolean> accepts 'autoStartEnabled'
 * and Key<number> accepts 'smallBlind'; a renamed or retyped field makes the rows below fail to
 * compile.
 */
type Key<Value> = {
  [K in keyof TableSettings]: TableSettings[K] extends Value ? K : never
}[keyof TableSettings]

interface Common {
  label: string
  /** Can be changed only while this one is on. */
  needs?: Key<boolean>
  /** Is there only while this one is on. */
  partOf?: Key<boolean>
}

/**
 * Has no mark of its own kind: without a description it looks just like an AmountRow, as { label,
 * field } does for both 'chatEnabled' and 'ante'. The type of the setting's value tells them
 * apart.
 */
interface SwitchRow extends Common {
  field: Key<boolean>
  description?: string
}

/**
 * Recognised by step and says, which the other rows lack. The ends of the range aren't part of the
 * row.
 */
interface SliderRow extends Common {
  field: Key<number>
  step: number
  /**
   * Words the value for the reader; the setting itself stays a plain number.
   */
  says: (value: number) => string
}

interface AmountRow extends Common {
  field: Key<number>
}

/**
 * A note has no field and no label, so check for it before reading either. It must name a partOf,
 * unlike the other rows.
 */
export type SettingsRow = SwitchRow | SliderRow | AmountRow | { note: string; partOf: Key<boolean> }

interface SettingsSection {
  title: string
  isOpen?: boolean
  /**
   * Set on the rake section alone.
   */
  isForHost?: boolean
  /** Short fields beside each other. */
  isOneLine?: boolean
  rows: readonly SettingsRow[]
}

/**
 * Turns 15 into "15сек".
 */
const seconds = (value: number) => `${value}сек`

/**
 * A switch stands above the rows that depend on it, in the same section. A row names its nearest
 * condition only: the slow mode interval is part of chatSlowMode, which in turn needs chatEnabled.
 * Labels may repeat, as "Интервал" does, so tell rows apart by field.
 */
export const SETTINGS_SECTIONS: readonly SettingsSection[] = [
  {
    title: 'Блайнды и анте',
    isOpen: true,
    isOneLine: true,
    rows: [
      { label: 'SB', field: 'smallBlind' },
      { label: 'BB', field: 'bigBlind' },
      { label: 'Ante', field: 'ante' },
    ],
  },
  {
    title: 'Тайминг',
    isOpen: true,
    rows: [
      { label: 'Время на ход', field: 'actionTimeSeconds', step: 5, says: seconds },
      { label: 'Тайм-банк', field: 'timeBankSeconds', step: 10, says: seconds },
      { label: 'Авто-старт', field: 'autoStartEnabled', description: 'Автоматический старт раздачи' },
      {
        label: 'Задержка авто-старта',
        field: 'autoStartDelaySeconds',
        step: 1,
        says: seconds,
        partOf: 'autoStartEnabled',
      },
    ],
  },
  {
    title: 'Стрэддл',
    rows: [
      {
        label: 'Straddle (2×BB)',
        field: 'straddleEnabled',
        description: 'Добровольный 3-й блайнд, ставится UTG позицией',
      },
      {
        label: 'Mississippi Straddle (2×BB)',
        field: 'mississippiStraddleEnabled',
        description: 'Стрэддл с баттона, действие начинается с SB',
        needs: 'straddleEnabled',
      },
      {
        label: 'Макс. стрэддлов',
        field: 'maxStraddleCount',
        step: 1,
        says: String,
        partOf: 'straddleEnabled',
      },
    ],
  },
  {
    title: 'Расширенный анте',
    rows: [
      { label: 'Button Ante', field: 'buttonAnteEnabled', description: 'Анте ставит дилер' },
      { label: 'Размер Button Ante', field: 'buttonAnteAmount', partOf: 'buttonAnteEnabled' },
      { label: 'Big Blind Ante', field: 'bigBlindAnteEnabled', description: 'BB платит анте за всех' },
      { label: 'Размер BB Ante', field: 'bigBlindAnteAmount', partOf: 'bigBlindAnteEnabled' },
    ],
  },
  {
    title: 'Bomb Pot',
    rows: [
      { label: 'Bomb Pot', field: 'bombPotEnabled', description: 'Периодическое предложение бомбочки' },
      {
        note: '💣 Все игроки ставят фишки, сразу флоп, торги как обычно. 10 сек на решение, отказ = обычная раздача. После бомбочки баттон остаётся на месте.',
        partOf: 'bombPotEnabled',
      },
      {
        label: 'Интервал',
        field: 'bombPotInterval',
        step: 1,
        // The forms go with 1, 2 and 5 in Russian, in this order.
        says: (hands) => `Каждые ${counted(hands, ['раздачу', 'раздачи', 'раздач'])}`,
        partOf: 'bombPotEnabled',
      },
      {
        label: 'Множитель',
        field: 'bombPotMultiplier',
        step: 1,
        // A multiplier of 3 reads "3x BB".
        says: (blinds) => `${blinds}x BB`,
        partOf: 'bombPotEnabled',
      },
      {
        label: 'Double Board',
        field: 'bombPotDoubleBoard',
        description: 'Два борда (делим банк)',
        partOf: 'bombPotEnabled',
      },
    ],
  },
  {
    title: 'Чат',
    isOpen: true,
    rows: [
      { label: 'Чат включен', field: 'chatEnabled' },
      {
        label: 'Slow Mode',
        field: 'chatSlowMode',
        description: 'Ограничение частоты сообщений',
        needs: 'chatEnabled',
      },
      {
        label: 'Интервал',
        field: 'chatSlowModeInterval',
        step: 1,
        says: seconds,
        partOf: 'chatSlowMode',
      },
    ],
  },
  {
    title: 'Особые правила',
    rows: [
      { label: 'Run It Twice', field: 'runItTwiceEnabled', description: 'Раздать борд дважды при олл-ине' },
    ],
  },
  {
    title: 'Рейк',
    isForHost: true,
    rows: [
      { label: 'Процент рейка', field: 'rakePercent', step: 0.5, says: (percent) => `${percent}%` },
      { label: 'Кап рейка', field: 'rakeCap' },
    ],
  },
]
