/*
 * Holds the cast of the demo and derives from it the clubs' names, the accounts and the rows of
 * players. Ids come from a person's name, while phone numbers and joining dates come from his
 * position in the list. Accounts are created from one export first, and the map of their ids by
 * name is then needed to build the player rows. Other parts of the demo find a person through the
 * same name.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { makeUpEmail } from '../../src/core/made-up-email.ts'
import { minutesAfter } from './calendar.ts'
import { idOf } from './rows.ts'

/**
 * The name serves as the key for ids, phones and accounts, so it must be unique across all clubs.
 */
export interface Person {
  name: string
  /** How often he finishes before others: 1 for most, 30 for a legend. */
  skill: number
  /** Where he plays at home; without one he comes for the platform's own tournaments. */
  club: ClubName | null
  avatar?: string
  telegram?: string
}

/** Those who can sign in, and what the start tells about them. */
export const demoAccounts = [
  { email: 'admin@tavrello.local', name: 'Анна Вербицкая', about: 'platform administrator' },
  { email: 'owner@tavrello.local', name: 'Олег Савин', about: 'owner of the club «Полночь»' },
  { email: 'director@tavrello.local', name: 'Дина Раевская', about: 'director of the club «Полночь»' },
  {
    email: 'player@tavrello.local',
    name: 'Павел Ривер',
    about: 'player of the club «Полночь», seated right now',
  },
]

/** Comes with the large club that can be added to the demo. */
export const LARGE_CLUB_OWNER = 'large@tavrello.local'

/**
 * Skipping the picture but giving a Telegram name takes an explicit undefined, since the places in
 * the tuple are fixed.
 */
type Row = [name: string, skill: number, avatar?: string, telegram?: string]

/**
 * The satisfies clause checks the rows and still keeps the exact keys, from which ClubName is
 * built. A plain annotation as a Record would turn that type into any string.
 */
const REGULARS = {
  Полночь: [
    ['Олег Савин', 3, 'mafia-avatar-1', 'savin_oleg'],
    ['Дина Раевская', 4, 'poker-avatar-14', 'dina_td'],
    ['Павел Ривер', 8, 'poker-avatar-5', 'pavel_river'],
    ['Барон', 30, 'mafia-avatar-4', 'baron_holdem'],
    ['Маша Туз', 8, 'poker-avatar-12', 'masha_tuz'],
    ['Костя Шторм', 4, 'poker-avatar-7', 'kostya_storm'],
    ['Профессор', 5, 'poker-avatar-9', 'prof_odds'],
    ['Лёха Тильт', 1, 'poker-avatar-1', 'leha_tilt'],
    ['Рита Блеф', 3, undefined, 'rita_bluff'],
    ['Ваня Флеш', 2, undefined, 'flush_ivan'],
    ['Тихий', 4, 'poker-avatar-20'],
    ['Серёга Чек', 1],
    ['Ника Оллин', 2, 'poker-avatar-16', 'nika_allin'],
    ['Дядя Миша', 2],
    ['Артём Лисицын', 3, 'poker-avatar-11'],
    ['Юля Северная', 3, undefined, 'yulia_north'],
    ['Доктор Пот', 2],
    ['Седой', 4, 'mafia-avatar-6'],
    ['Глеб Коллер', 1],
    ['Саня Префлоп', 2, undefined, 'sanya_preflop'],
    ['Тимур Ахметов', 3],
    ['Катя Каре', 4, 'poker-avatar-18', 'katya_kare'],
    ['Вадим Холодов', 2, undefined, 'vadim_kholod'],
    ['Кузьмич', 1, 'poker-avatar-2'],
    ['Олеся Пиковая', 3],
    ['Рома Стрит', 1, undefined, 'roma_straight'],
    ['Филин', 3, 'poker-avatar-9'],
    ['Денис Громов', 2],
    ['Света Фортуна', 2, undefined, 'fortuna_sv'],
    ['Бухгалтер', 3],
    ['Женя Сателлит', 1],
    ['Полина Вист', 2],
    ['Игорь Степнов', 1],
    ['Стас Баббл', 1, undefined, 'stas_bubble'],
    ['Марина Лис', 4, 'poker-avatar-11', 'marina_lis'],
    ['Гарик', 1],
  ],
  'Северный берег': [
    ['Шкипер', 10, 'poker-avatar-15', 'skipper_bereg'],
    ['Нина Прибой', 4, undefined, 'nina_priboy'],
    ['Андрей Маяк', 5, 'poker-avatar-5'],
    ['Толя Анте', 2, undefined, 'tolya_ante'],
    ['Боцман', 3, 'mafia-avatar-8'],
    ['Лара Балтийская', 3, undefined, 'lara_baltic'],
    ['Кирилл Баттон', 4],
    ['Ева Соколова', 2, 'poker-avatar-13'],
    ['Семён Лимп', 1],
    ['Гоша Рейз', 2, undefined, 'gosha_raise'],
    ['Тамара Сергеевна', 3, 'poker-avatar-17'],
    ['Даня Кикер', 1, undefined, 'danya_kicker'],
    ['Лёва Стек', 2],
    ['Алиса Колл', 3],
    ['Виктор Морозов', 4, 'poker-avatar-10'],
    ['Пингвин', 1],
    ['Штурман', 3],
    ['Соня Тёрн', 2, undefined, 'sonya_turn'],
  ],
  'Сретенка, 14': [
    ['Граф', 6, 'mafia-avatar-2'],
    ['Мадам Роза', 4, 'mafia-avatar-9'],
    ['Вольдемар', 2],
    ['Старый Лис', 4, 'poker-avatar-11'],
    ['Аркадий Палыч', 1],
    ['Белла', 3],
    ['Инга Страйк', 2],
    ['Молчун', 3, undefined, 'molchun_14'],
  ],
  Бастион: [
    ['Марта Редут', 5, 'poker-avatar-19', 'marta_redut'],
    ['Илья Равелин', 4, 'poker-avatar-3'],
    ['Комендант', 6, 'mafia-avatar-5'],
    ['Лиза Шпиль', 3],
    ['Савва Мостов', 2],
    ['Рыжий Кот', 3, 'poker-avatar-4'],
    ['Зоя Невская', 2, undefined, 'zoya_nevskaya'],
    ['Гриша Фонарь', 1],
    ['Капитан Туман', 3],
  ],
  Девятка: [
    ['Рената Девять', 4, 'poker-avatar-17'],
    ['Лёня Крупье', 2],
  ],
  'Новая карта': [
    ['Юра Новиков', 2, undefined, 'yura_novikov'],
    ['Аня Первая', 1],
    ['Коля Второй', 1],
    ['Света Третьякова', 2],
    ['Паша Четвертной', 1],
  ],
} satisfies Record<string, Row[]>

export type ClubName = keyof typeof REGULARS

/**
 * New people are best added at the end: an insertion further up shifts the index of those behind
 * it, and with it their phones and joining dates. The first one has no club and is written out by
 * hand.
 */
export const people: Person[] = [
  { name: 'Анна Вербицкая', skill: 12, club: null, avatar: 'poker-avatar-8', telegram: 'anna_tavrello' },
  ...Object.entries(REGULARS).flatMap(([club, rows]) =>
    rows.map(([name, skill, avatar, telegram]) => ({
      name,
      skill,
      club: club as ClubName,
      avatar,
      telegram,
    })),
  ),
]

/**
 * Doesn't check that the person exists, so a misspelt name gives an id that no player row has.
 */
export const playerId = (name: string) => idOf('player', name)

/** Whoever has a picture or a Telegram name signs in himself. The others are people that their club has noted. */
export const accountHolders = people.filter(({ avatar, telegram }) => avatar || telegram)

/**
 * Built from the index, so the numbers repeat on each build. Index 5 ends in 15-85, because 5 × 37
 * is 185 and the last two digits are kept. The first pair differs from person to person, which
 * keeps the numbers distinct, and it stays at two digits up to index 89.
 */
const phones = new Map(
  people.map(({ name }, index) => [
    name,
    `+7 900 000-${String(index + 10).padStart(2, '0')}-${String((index * 37) % 100).padStart(2, '0')}`,
  ]),
)
const phoneOf = (name: string) => phones.get(name) ?? ''

/** Those whom the start doesn't name have come by an SMS code. */
export const accountRows = accountHolders.map(({ name }) => {
  // Keeps the digits alone: the account stores the number without plus, spaces or dashes, while
  // the player row keeps it formatted.
  const phone = phoneOf(name).replace(/\D/g, '')
  const known = demoAccounts.find((account) => account.name === name)
  // Accounts named at the start sign in by their email and have no phone. For the others an email
  // is made up from the number, so that every account has one.
  return known
    ? { name, email: known.email, phone: null }
    : { name, email: makeUpEmail({ way: 'phone', number: phone }), phone }
})

const DAY = 24 * 60

/** Everybody came within the year before the first of the results. */
export const playerRows = (now: Date, accounts: Map<string, string>): TablesInsert<'players'>[] =>
  people.map(({ name, club, avatar, telegram }, index) => ({
    id: playerId(name),
    name,
    user_id: accounts.get(name) ?? null,
    email: demoAccounts.find((account) => account.name === name)?.email ?? null,
    phone: phoneOf(name),
    telegram_username: telegram ?? null,
    avatar_url: avatar ? `/assets/${avatar}.png` : null,
    clan_id: club && idOf('club', club),
    elo_rating: 100,
    games_played: 0,
    wins: 0,
    created_at: minutesAfter(now, -(180 + ((index * 53) % 185)) * DAY).toISOString(),
  }))
