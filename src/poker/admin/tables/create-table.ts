/*
 * Describes the form for a new cash table: its starting values, the layout of its fields in titled
 * sections and the check of what was entered. The columns in SETTINGS bring their own usual values
 * and rules, while the name, the buy-ins and the number of seats are added by hand. In checkTable
 * the rules of SETTINGS come first and the later spreads override them by key. The result holds
 * null or a message per field, so its keys alone do not mean that something was refused.
 */
import { refuseSetting, SETTINGS, type TableSettingColumns } from '../../table-settings.ts'

export type CreateTableForm = TableSettingColumns & {
  name: string
  min_buy_in: number
  max_buy_in: number
  max_players: number
}

/**
 * Object.fromEntries loses the link between a column and the type of its value, hence the cast. A
 * column added to TableSettingColumns but not to SETTINGS would therefore be absent here without a
 * type error.
 */
export const CREATE_TABLE_DEFAULTS: CreateTableForm = {
  ...(Object.fromEntries(SETTINGS.map(({ column, usual }) => [column, usual])) as TableSettingColumns),
  name: '',
  min_buy_in: 400,
  max_buy_in: 2000,
  max_players: 9,
}

/**
 * One field as the form shows it. The name must be a key of the form, so a renamed column fails to
 * compile here.
 */
export interface TableField {
  name: keyof CreateTableForm
  label: string
  placeholder?: string
  /** Emptied or set to 0, it takes its usual value. */
  isNeverZero?: true
  /**
   * Set for the rake alone, the one field here marked as taking values such as 2.5.
   */
  hasFraction?: true
  /** The switch without which it means nothing: until then it is disabled … */
  needs?: keyof CreateTableForm
  /** … or not even there. */
  isHidden?: true
}

/**
 * The values are strings, while max_players in the form is a number, so a choice has to be
 * converted both ways: 9 selects '9'.
 */
export const SEATS = [
  { value: '2', label: '2 (Heads-Up)' },
  { value: '6', label: '6 (Short-Handed)' },
  { value: '9', label: '9 (Full Ring)' },
]

/**
 * The order here is the order of sections and fields. Dependencies can form a chain:
 * chat_slow_mode_interval needs chat_slow_mode, which in turn needs chat_enabled.
 */
export const TABLE_SECTIONS: { title: string; fields: TableField[] }[] = [
  {
    title: 'Основные настройки',
    fields: [
      { name: 'name', label: 'Название стола', placeholder: 'Стол NL200' },
      { name: 'max_players', label: 'Макс. игроков' },
    ],
  },
  {
    title: 'Блайнды и анте',
    fields: [
      { name: 'small_blind', label: 'Small Blind' },
      { name: 'big_blind', label: 'Big Blind' },
      { name: 'ante', label: 'Анте' },
    ],
  },
  {
    title: 'Бай-ин',
    fields: [
      { name: 'min_buy_in', label: 'Min Buy-In' },
      { name: 'max_buy_in', label: 'Max Buy-In' },
    ],
  },
  {
    title: 'Тайминг',
    fields: [
      { name: 'action_time_seconds', label: 'Время на ход (сек)', isNeverZero: true },
      { name: 'time_bank_seconds', label: 'Тайм-банк (сек)', isNeverZero: true },
      { name: 'auto_start_delay_seconds', label: 'Задержка авто-старта', isNeverZero: true },
    ],
  },
  {
    title: 'Страддл',
    fields: [
      { name: 'straddle_enabled', label: 'Страддл' },
      { name: 'mississippi_straddle_enabled', label: 'Миссисипи' },
      { name: 'max_straddle_count', label: 'Макс. страддлов', isNeverZero: true, needs: 'straddle_enabled' },
    ],
  },
  {
    title: 'Расширенное анте',
    fields: [
      { name: 'button_ante_enabled', label: 'Button Ante' },
      { name: 'button_ante_amount', label: 'Сумма', needs: 'button_ante_enabled', isHidden: true },
      { name: 'big_blind_ante_enabled', label: 'BB Ante' },
      { name: 'big_blind_ante_amount', label: 'Сумма', needs: 'big_blind_ante_enabled', isHidden: true },
    ],
  },
  {
    title: 'Bomb Pot',
    fields: [
      { name: 'bomb_pot_enabled', label: 'Bomb Pot' },
      { name: 'bomb_pot_double_board', label: 'Double Board', needs: 'bomb_pot_enabled' },
      { name: 'bomb_pot_multiplier', label: 'Множитель', isNeverZero: true, needs: 'bomb_pot_enabled' },
      { name: 'bomb_pot_interval', label: 'Интервал (рук)', isNeverZero: true, needs: 'bomb_pot_enabled' },
    ],
  },
  {
    title: 'Рейк',
    fields: [
      { name: 'rake_percent', label: 'Рейк (%)', hasFraction: true },
      { name: 'rake_cap', label: 'Кап рейка' },
    ],
  },
  {
    title: 'Функции',
    fields: [
      { name: 'auto_start_enabled', label: 'Авто-старт' },
      { name: 'run_it_twice_enabled', label: 'Run It Twice' },
      { name: 'chat_enabled', label: 'Чат' },
      { name: 'chat_slow_mode', label: 'Slow Mode', needs: 'chat_enabled' },
      {
        name: 'chat_slow_mode_interval',
        label: 'Интервал (сек)',
        isNeverZero: true,
        needs: 'chat_slow_mode',
        isHidden: true,
      },
    ],
  },
]

/**
 * The limit itself is still allowed: 100 000 000 passes and 100 000 001 is refused. It is tested
 * only once the maximum is not below the minimum, so a minimum of 2001 against a maximum of 2000
 * is reported at max_buy_in as the smaller of the two.
 */
const LARGEST_BUY_IN = 100_000_000

/** What would keep everybody from sitting down, by field. */
export const checkTable = (form: CreateTableForm): { [Field in keyof CreateTableForm]?: string | null } => ({
  ...Object.fromEntries(
    SETTINGS.map((setting) => [setting.column, refuseSetting(setting, form[setting.column])]),
  ),
  name: form.name.trim() ? null : 'Укажите название стола',
  ...(form.big_blind < form.small_blind && { big_blind: 'Не меньше Small Blind' }),
  min_buy_in: form.min_buy_in < 1 ? 'Не меньше 1' : null,
  max_buy_in:
    form.max_buy_in < form.min_buy_in
      ? 'Не меньше Min Buy-In'
      : form.max_buy_in > LARGEST_BUY_IN
        ? 'Слишком много'
        : null,
})
