/** A button's label and the phrase that it gives to the assistant. */
type Command = readonly [label: string, phrase: string]

/**
 * The label is only shown, while the phrase is what a tap sends: «+5 мин» sends «добавить время 5
 * минут». Group names serve as React keys, and so do phrases within their group, so neither may
 * repeat there. The phrase that ends the tournament has to match FINAL_PHRASE letter for letter,
 * since the buttons compare the two to give that one its danger colour; a change to one needs the
 * same change to the other. Groups and buttons appear in the order written here.
 */
export const COMMAND_GROUPS: readonly { name: string; commands: readonly Command[] }[] = [
  {
    name: 'Основные команды',
    commands: [
      ['Статистика', 'показать статистику турнира'],
      ['Пауза', 'поставить турнир на паузу'],
      ['Продолжить', 'возобновить турнир'],
    ],
  },
  {
    name: 'Блайнды',
    commands: [
      ['След. уровень', 'следующий уровень блайндов'],
      ['Пред. уровень', 'предыдущий уровень блайндов'],
      ['Уровень 5', 'установить уровень 5'],
    ],
  },
  {
    name: 'Таймер',
    commands: [
      ['20 мин', 'таймер 20 минут'],
      ['+5 мин', 'добавить время 5 минут'],
      ['Стоп', 'остановить таймер'],
      ['Старт', 'запустить таймер'],
    ],
  },
  {
    name: 'Перерывы',
    commands: [
      ['Перерыв 15м', 'перерыв на 15 минут'],
      ['Перерыв 30м', 'перерыв на 30 минут'],
      ['Конец перерыва', 'закончить перерыв'],
    ],
  },
  {
    name: 'Игроки и столы',
    commands: [
      ['Игроки', 'список игроков'],
      ['Балансировка', 'перебалансировать столы'],
      ['Чип-лидеры', 'лидеры чипов'],
    ],
  },
  {
    name: 'Объявления',
    commands: [
      ['Тишина', 'тишина'],
      ['Последняя рука', 'последняя рука'],
      ['Финал', 'финальный стол'],
    ],
  },
  {
    name: 'Завершение',
    commands: [
      ['Выплаты', 'выплаты'],
      ['Награждение', 'награждение'],
      ['Завершить', 'завершить турнир'],
    ],
  },
]

/** The command whose effect can't be undone. */
export const FINAL_PHRASE = 'завершить турнир'

/** What can be said besides. */
export const EXAMPLES = [
  {
    name: 'Управление турниром:',
    phrases: [
      'Запустить турнир',
      'Поставить на паузу',
      'Возобновить турнир',
      'Завершить турнир',
      'Показать статистику',
    ],
  },
  {
    name: 'Блайнды и таймер:',
    phrases: [
      'Следующий уровень',
      'Установить уровень 5',
      'Таймер 20 минут',
      'Добавить время 5 минут',
      'Остановить таймер',
    ],
  },
  {
    name: 'Игроки:',
    phrases: [
      'Список игроков',
      'Исключить Ивана',
      'Пересадить игрока на стол 3',
      'Лидеры чипов',
      'Перебалансировать столы',
    ],
  },
  {
    name: 'Объявления:',
    phrases: ['Тишина', 'Последняя рука', 'Перерыв на 15 минут', 'Финальный стол', 'Объявление [текст]'],
  },
] as const

/** The assistant's voices by the speech service's ids. The browser's one voice takes their pitch. */
export const ASSISTANT_VOICES = [
  { name: 'Роджер', id: 'CwhRBWXzGAHq8TQ4Fs17', pitch: 0.8 },
  { name: 'Сара', id: 'EXAVITQu4vr4xnSDxMaL', pitch: 1.1 },
  { name: 'Джордж', id: 'JBFqnCBsd6RMkjVDRZzb', pitch: 0.9 },
  { name: 'Шарлотта', id: 'XB0fDUnXU5powFXDhCwa', pitch: 1.25 },
] as const

/**
 * One of the entries above, not just any object of that shape: as const keeps each name, id and
 * pitch as a literal type. A voice added to the list joins this type by itself.
 */
export type AssistantVoice = (typeof ASSISTANT_VOICES)[number]
