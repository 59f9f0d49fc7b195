export const CREATE_TABLE_DEFAULTS = {
  name: '',
  small_blind: 10,
  big_blind: 20,
  ante: 0,
  min_buy_in: 400,
  max_buy_in: 2000,
  max_players: 9,
  action_time_seconds: 25,
  time_bank_seconds: 30,
  auto_start_enabled: true,
  auto_start_delay_seconds: 3,
  straddle_enabled: false,
  mississippi_straddle_enabled: false,
  max_straddle_count: 1,
  button_ante_enabled: false,
  button_ante_amount: 0,
  big_blind_ante_enabled: false,
  big_blind_ante_amount: 0,
  bomb_pot_enabled: false,
  bomb_pot_multiplier: 2,
  bomb_pot_interval: 10,
  bomb_pot_double_board: false,
  run_it_twice_enabled: false,
  chat_enabled: true,
  chat_slow_mode: false,
  chat_slow_mode_interval: 5,
  rake_percent: 0,
  rake_cap: 0,
}

export type CreateTableForm = typeof CREATE_TABLE_DEFAULTS

export interface TableField {
  name: keyof CreateTableForm
  label: string
  placeholder?: string
  /** What an emptied number field or a typed 0 becomes. */
  fallback?: number
  hasFraction?: true
  /** The switch without which it means nothing: until then it is disabled … */
  needs?: keyof CreateTableForm
  /** … or not even there. */
  isHidden?: true
}

export const SEATS = [
  { value: '2', label: '2 (Heads-Up)' },
  { value: '6', label: '6 (Short-Handed)' },
  { value: '9', label: '9 (Full Ring)' },
]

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
      { name: 'action_time_seconds', label: 'Время на ход (сек)', fallback: 25 },
      { name: 'time_bank_seconds', label: 'Тайм-банк (сек)', fallback: 30 },
      { name: 'auto_start_delay_seconds', label: 'Задержка авто-старта', fallback: 3 },
    ],
  },
  {
    title: 'Страддл',
    fields: [
      { name: 'straddle_enabled', label: 'Страддл' },
      { name: 'mississippi_straddle_enabled', label: 'Миссисипи' },
      { name: 'max_straddle_count', label: 'Макс. страддлов', fallback: 1, needs: 'straddle_enabled' },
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
      { name: 'bomb_pot_multiplier', label: 'Множитель', fallback: 2, needs: 'bomb_pot_enabled' },
      { name: 'bomb_pot_interval', label: 'Интервал (рук)', fallback: 10, needs: 'bomb_pot_enabled' },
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
        fallback: 5,
        needs: 'chat_slow_mode',
        isHidden: true,
      },
    ],
  },
]

const LARGEST_BUY_IN = 100_000_000

const between = (value: number, least: number, most: number) =>
  value < least || value > most ? `От ${least} до ${most}` : null

/** What would keep everybody from sitting down, by field. */
export const checkTable = (form: CreateTableForm) => ({
  name: form.name.trim() ? null : 'Укажите название стола',
  small_blind: form.small_blind < 1 ? 'Не меньше 1' : null,
  big_blind: form.big_blind < form.small_blind ? 'Не меньше Small Blind' : null,
  min_buy_in: form.min_buy_in < 1 ? 'Не меньше 1' : null,
  max_buy_in:
    form.max_buy_in < form.min_buy_in
      ? 'Не меньше Min Buy-In'
      : form.max_buy_in > LARGEST_BUY_IN
        ? 'Слишком много'
        : null,
  action_time_seconds: between(form.action_time_seconds, 5, 300),
  time_bank_seconds: between(form.time_bank_seconds, 0, 600),
  auto_start_delay_seconds: between(form.auto_start_delay_seconds, 0, 60),
  rake_percent: between(form.rake_percent, 0, 100),
})
