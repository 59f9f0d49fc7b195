/*
 * Runs spoken Russian phrases through `understand` and checks what would be done, asked or
 * refused. In the table a phrase passes through word reading, meanings and command matching in one
 * call, and `told` shrinks the outcome to a flat array that fits in a row. The last test covers
 * the exchange of two turns, where a command lacks its minutes and the answer supplies them.
 * Nothing is remembered between calls: the earlier command has to be handed in again as the second
 * argument, so rows can be added or reordered freely.
 */
import { expect, it } from 'vitest'
import { understand } from './voice-commands.ts'

/** What the page is told, in short: the action and its values, or what the director is asked first. */
const told = (text: string) => {
  // No earlier command is passed, so a phrase has to make sense by itself. `reply` and
  // `asksAmount` are left out: «перерыв» ends as null here just like noise, and only the last test
  // tells the two apart.
  const { command, recognized, result, deed } = understand(text)
  // A refused phrase has no `result`, nor has a question that the reply alone answers, such as
  // `tell_clock`. `action` is dropped because `done` gives the same string as `command`. The other
  // values keep the order in which they were set, with `starts` last and only when it is true:
  // «запусти таймер на сто двадцать минут» leaves 120, true.
  const { action: _, ...values } = result ?? {}
  // The deed comes first because such an outcome is also `recognized` and carries a full result,
  // which would otherwise look like a command carried out at once. `command` may name an action
  // even when nothing was recognized, hence the null.
  return deed ? [`${deed}?`] : [recognized ? command : null, ...Object.values(values)]
}

// A row is the phrase, then the command, a question or null, then the values in order. Times are
// in minutes: «+2 минуты 30 секунд» is 2 + 30/60 = 2.5. Neighbouring rows often differ by one
// rule: «он сказал пауза» opens with a word of the past and gives null, while «пауза, он упал»
// opens with the command and is asked about.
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
  ['Объявление: Ужин в 20:30, господа', 'announce', 'Ужин в 20:30, господа'],
  ['скажи всем, что курить нельзя', 'announce', 'курить нельзя'],
  ['Так, э-э, давай следующий уровень, пожалуйста', 'next_blind_level'],
  ['господа игроки, перерыв минут на пятнадцать', 'break', 15],
  ['добавь ещё минут пять', 'add_time', 5],
  ['+2 минуты 30 секунд', 'add_time', 2.5],
  ['сними две минуты с таймера', 'add_time', -2],
  ['запусти таймер на сто двадцать минут', 'set_timer', 120, true],
  ['перерыв окончен, продолжаем игру', 'end_break', true],
  ['на уровень назад', 'previous_blind_level'],
  ['отмени паузу', 'resume_tournament'],
  ['последняя раздача перед перерывом', 'announce', expect.stringContaining('Последняя раздача')],
  ['ну поехали уже', 'start_timer'],
  ['стоп машина', 'stop_timer'],
  ['давайте следующий', 'next_blind_level'],
  ['перерыв окончен, поехали', 'end_break', true],
  ['будьте добры, на паузу', 'pause_tournament'],
  ['Так, все сели, запускай', 'start_timer'],
  ['давай уже пятый уровень', 'set_level', 5],
  ['подожди, поставь на паузу', 'pause_tournament'],
  ['поставь на таймере пятнадцать минут', 'set_timer', 15],
  ['ну что, перерыв четверть часа', 'break', 15],
  // Of players: they are chosen from the list.
  ['исключи Ивана, он ушёл', 'show_players'],
  ['Пересади Петрова за стол номер пять', 'show_seating'],
  ['добавь Иванову ребай за пятый стол', 'show_players'],
  ['Алексею ре бай', 'show_players'],
  // Questions.
  ['какие сейчас бланды', 'announce_blinds'],
  ['сколько минут до перерыва', 'tell_clock'],
  ['сколько минут осталось', 'tell_clock'],
  ['какие следующие блайнды', 'tell_clock'],
  ['когда начинаем турнир', 'tell_clock'],
  ['почему таймер стоит', 'tell_clock'],
  ['мы на паузе или нет', 'tell_clock'],
  ['скоро перерыв', 'tell_clock'],
  ['сколько игроков осталось', 'show_players'],
  ['сколько столов осталось', 'show_seating'],
  ['когда конец регистрации', 'tell_entries'],
  ['до какого уровня ребаи', 'tell_entries'],
  ['до какого уровня можно войти', 'tell_entries'],
  ['сколько стоит ребай', null],
  // Perhaps meant, perhaps talk.
  ['поставь двадцать минут', 'Поставить на таймер 20 минут?'],
  ['следующий, пожалуйста', 'Перейти на следующий уровень?'],
  ['пауза, дилер не успевает', 'Поставить на паузу?'],
  ['пауза, он упал', 'Поставить на паузу?'],
  ['поставь сателлит на паузу', 'Поставить на паузу?'],
  ['мы турнир уже запустили', 'Запустить турнир?'],
  ['турнир на паузе', 'Поставить на паузу?'],
  ['это ты поставил на паузу', 'Поставить на паузу?'],
  ['объявили перерыв десять минут', 'Объявить перерыв на 10 минут?'],
  ['перерыв закончился', 'Закончить перерыв?'],
  ['у нас перерыв пятнадцать минут', 'Объявить перерыв на 15 минут?'],
  ['Завершить турнир?', 'Завершить турнир?'],
  ['турнир закончен', 'Завершить турнир?'],
  ['сейчас пятый уровень', 'Поставить уровень 5?'],
  ['на таймере двадцать минут', 'Поставить на таймер 20 минут?'],
  // Better asked again than done wrongly.
  ['не завершай турнир', null],
  ['не надо паузу', null],
  ['ещё не исключай Петрова', null],
  ['подожди с паузой', null],
  ['рано ещё на следующий уровень', null],
  ['через десять минут перерыв', null],
  ['поставь на паузу и добавь пять минут', null],
  ['следующий уровень и покажи игроков', null],
  ['перерыв', null],
  ['перерыв до 21:00', null],
  ['какая завтра погода', null],
  // Said to others.
  ['Иван, садись за третий стол', null],
  ['убери со стола фишки', null],
  ['ну давай', null],
  ['давай ещё по одной', null],
  ['поехали домой', null],
  ['игроки, займите места', null],
  ['закройте двери, пятница, семинар', null],
  ['минуту внимания', null],
  ['он сказал пауза', null],
  ['был перерыв пятнадцать минут', null],
  // As recognition writes down mere noise.
  ['Продолжение следует...', null],
  ['раздайте стартовые стеки', null],
])('%s', (text, ...expected) => {
  // The length counts too, so a row also fails when a value turns up that it doesn't list, such as
  // an unexpected `starts`.
  expect(told(text)).toEqual(expected)
})

// «Пятнадцать» means nothing alone, so it is read again as «перерыв пятнадцать», where a bare
// number counts as minutes. «Таймер 10 минут» is complete and wins over the earlier command; «не
// надо» holds no number and is never joined to it. The talk at the end names a break without
// minutes, but its words of state or past, or its question mark, keep it from being asked about.
it('takes the minutes that it has asked for', () => {
  expect(understand('перерыв')).toMatchObject({ recognized: false, asksAmount: true })
  expect(understand('пятнадцать', 'перерыв').result).toEqual({ action: 'break', duration: 15 })
  expect(understand('таймер 10 минут', 'перерыв').result).toEqual({ action: 'set_timer', minutes: 10 })
  expect(understand('не надо', 'перерыв').recognized).toBe(false)
  for (const talk of ['уже перерыв был', 'сейчас перерыв', 'перерыв начался', 'уже перерыв?'])
    expect(understand(talk).asksAmount).toBeUndefined()
})
