import { expect, it } from 'vitest'
import { understand } from './voice-commands.ts'

/** What the page is told, in short: the action and its values. */
const told = (text: string) => {
  const { command, recognized, result } = understand(text)
  const { action: _, ...values } = result ?? {}
  return [recognized ? command : null, ...Object.values(values)]
}

it.each([
  // The phrases of the command buttons.
  ['показать статистику турнира', 'show_stats'],
  ['поставить турнир на паузу', 'pause_tournament'],
  ['возобновить турнир', 'resume_tournament'],
  ['следующий уровень блайндов', 'next_blind_level'],
  ['предыдущий уровень блайндов', 'previous_blind_level'],
  ['установить уровень 5', 'set_level', 5],
  ['таймер 20 минут', 'set_timer', 20],
  ['добавить время 5 минут', 'add_time', 5],
  ['остановить таймер', 'stop_timer'],
  ['запустить таймер', 'start_timer'],
  ['перерыв на 15 минут', 'break', 15],
  ['перерыв на 30 минут', 'break', 30],
  ['закончить перерыв', 'end_break'],
  ['список игроков', 'show_players'],
  ['перебалансировать столы', 'rebalance_tables'],
  ['лидеры чипов', 'chip_leaders'],
  ['тишина', 'announce', expect.stringContaining('тишину')],
  ['последняя рука', 'announce', expect.stringContaining('Последняя раздача')],
  ['финальный стол', 'announce', expect.stringContaining('финальный стол')],
  ['выплаты', 'show_payouts'],
  ['награждение', 'announce', expect.stringContaining('награждение')],
  ['завершить турнир', 'complete_tournament'],
  // As people say it, and as recognition hears it.
  ['Запусти турнир.', 'start_tournament'],
  ['Сними с паузы!', 'resume_tournament'],
  ['следущий уровень', 'next_blind_level'],
  ['перейди на двадцать первый уровень', 'set_level', 21],
  ['установи таймир на двадцать пять минут', 'set_timer', 25],
  ['добавь семьдесят пять минут', 'add_time', 75],
  ['плюс минуту', 'add_time', 1],
  ['перерыв полчаса', 'break', 30],
  ['осталось десять секунд', 'announce', 'Внимание! До окончания уровня осталось 10 секунд.'],
  ['какие сейчас бланды', 'announce_blinds'],
  ['Объявление: Ужин в 20:30, господа', 'announce', 'Ужин в 20:30, господа'],
  // Better asked again than done wrongly.
  ['не завершай турнир', null],
  ['перерыв', null],
  ['какая завтра погода', null],
])('%s', (text, ...expected) => {
  expect(told(text)).toEqual(expected)
})
