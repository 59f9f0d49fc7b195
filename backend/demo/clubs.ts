/*
 * Describes the demo clubs in one record and derives from it the rows for clubs, members, staff
 * and channels. People are referred to by name throughout, and playerId and clubId turn names into
 * ids, so the rows of different tables fit together without being looked up. Membership itself is
 * not written here in full: membersOf combines each person's home club with the guests a club
 * lists. The functions that take now count every date back from it.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { minutesAfter } from './calendar.ts'
import { type ClubName, people, playerId } from './people.ts'
import { idOf } from './rows.ts'

/**
 * Columns of the club's row as they are stored. Partial, since clubRows supplies the id, the name
 * and the date.
 */
type Settings = Partial<TablesInsert<'clans'>>
type StaffRole = TablesInsert<'club_staff'>['role']
/** Below the head, in order. */
const FAMILY_ROLES = ['consigliere', 'underboss', 'capo', 'soldier', 'associate'] as const

interface Club {
  settings: Settings
  /**
   * Becomes don among the members and owner among the staff, so the name belongs in neither staff
   * nor family. It must be one that membersOf finds, or the club is left without a don.
   */
  head: string
  /**
   * By player name. Nothing checks that these people are members of the club as well.
   */
  staff: Record<string, StaffRole>
  /**
   * Gives a role only to people whom membersOf finds; other names have no effect. Members not
   * named here are plain members, and a name under two roles gets the higher one.
   */
  family: Partial<Record<(typeof FAMILY_ROLES)[number], string[]>>
  /** At home in another club, and members here since they first played. */
  fromElsewhere: string[]
  /**
   * Kept out of settings because it goes to clan_secrets and not to the club's own row.
   */
  telegramChannel?: string
}

/**
 * The order matters: a club's place sets its age, 400 days for the first, 355 for the second and
 * 45 fewer for each one after. Moving an entry therefore changes dates. Record makes the compiler
 * ask for an entry for every ClubName.
 */
export const clubs: Record<ClubName, Club> = {
  Полночь: {
    settings: {
      description:
        'Турнирный покер в центре Москвы: три игровых дня в неделю, живой рейтинг и финальный стол под софитами.',
      emblem_id: 7,
      seal_id: 6,
      logo_url: '/demo/logo-polnoch.png',
      city: 'Москва',
      latitude: 55.7689,
      longitude: 37.6155,
      primary_color: '#e8a33d',
      secondary_color: '#14110c',
      is_public: true,
      subdomain: 'polnoch',
      auto_post_registrations: true,
      auto_post_results: true,
    },
    head: 'Олег Савин',
    staff: { 'Маша Туз': 'admin', 'Дина Раевская': 'vovivudu', Седой: 'vovivudu', 'Вадим Холодов': 'member' },
    family: {
      consigliere: ['Маша Туз'],
      underboss: ['Барон'],
      capo: ['Дина Раевская', 'Профессор'],
      soldier: ['Павел Ривер', 'Костя Шторм', 'Катя Каре', 'Тихий'],
      associate: ['Ваня Флеш', 'Рита Блеф'],
    },
    fromElsewhere: ['Шкипер', 'Андрей Маяк', 'Граф'],
    telegramChannel: '@polnoch_demo',
  },
  'Северный берег': {
    settings: {
      description:
        'Клуб у воды: спокойная игра, длинные уровни и школа для тех, кто садится за стол впервые.',
      emblem_id: 10,
      seal_id: 8,
      logo_url: '/demo/logo-bereg.png',
      city: 'Москва',
      latitude: 55.7287,
      longitude: 37.5719,
      primary_color: '#4fa8c9',
      secondary_color: '#0c1418',
      is_public: true,
      subdomain: 'bereg',
    },
    head: 'Нина Прибой',
    staff: { 'Андрей Маяк': 'admin', Боцман: 'vovivudu', 'Соня Тёрн': 'member' },
    family: {
      consigliere: ['Андрей Маяк'],
      underboss: ['Шкипер'],
      capo: ['Боцман'],
      soldier: ['Кирилл Баттон', 'Виктор Морозов', 'Штурман'],
    },
    fromElsewhere: ['Барон', 'Профессор', 'Катя Каре', 'Костя Шторм', 'Маша Туз', 'Тихий'],
    telegramChannel: '@bereg_demo',
  },
  'Сретенка, 14': {
    settings: {
      description: 'Закрытый клуб для своих. Вход по приглашению.',
      emblem_id: 1,
      seal_id: 2,
      primary_color: '#a06bc9',
      secondary_color: '#120d16',
      require_legal_consent: true,
    },
    head: 'Граф',
    staff: { 'Мадам Роза': 'admin', Молчун: 'vovivudu' },
    family: { consigliere: ['Мадам Роза'], underboss: ['Старый Лис'], soldier: ['Белла', 'Молчун'] },
    fromElsewhere: [],
  },
  Бастион: {
    settings: {
      description: 'Петербургский клуб в старом каземате: толстые стены, тихий зал и турнир каждую субботу.',
      emblem_id: 4,
      seal_id: 3,
      logo_url: '/demo/logo-bastion.png',
      primary_color: '#5fae7b',
      secondary_color: '#101613',
      is_public: true,
      subdomain: 'bastion',
      city: 'Санкт-Петербург',
      latitude: 59.9502,
      longitude: 30.3167,
    },
    head: 'Марта Редут',
    staff: { 'Илья Равелин': 'admin' },
    family: { consigliere: ['Илья Равелин'], soldier: ['Комендант'] },
    fromElsewhere: ['Шкипер'],
  },
  Девятка: {
    settings: {
      description: 'Девять мест, один стол и разбор раздач после игры. Открываемся в январе.',
      emblem_id: 5,
      seal_id: 4,
      logo_url: '/demo/logo-devyatka.png',
      primary_color: '#c9485b',
      secondary_color: '#17111a',
      is_public: true,
      subdomain: 'devyatka',
      city: 'Санкт-Петербург',
      latitude: 59.9316,
      longitude: 30.3609,
    },
    head: 'Рената Девять',
    staff: {},
    family: {},
    fromElsewhere: [],
  },
  'Новая карта': {
    settings: { is_public: true, city: 'Москва' },
    head: 'Юра Новиков',
    staff: {},
    family: {},
    fromElsewhere: [],
  },
}

/**
 * Object.entries gives plain strings as keys; the cast restores the club names that clubId and
 * membersOf need.
 */
const entries = Object.entries(clubs) as [ClubName, Club][]

/**
 * Worked out from the name, so any file can refer to a club without having its row.
 */
export const clubId = (name: ClubName) => idOf('club', name)

/** Everybody who comes to a club's tournaments. */
export const membersOf = (name: ClubName) =>
  people.filter((person) => person.club === name || clubs[name].fromElsewhere.includes(person.name))

const DAY = 24 * 60
const daysAgo = (now: Date, days: number) => minutesAfter(now, -days * DAY).toISOString()

/**
 * Settings are spread last, so a value given there would win over the ones set here.
 */
export const clubRows = (now: Date): TablesInsert<'clans'>[] =>
  entries.map(([name, { settings }], index) => ({
    id: clubId(name),
    name,
    created_at: daysAgo(now, 400 - index * 45),
    ...settings,
  }))

/**
 * The head joins on the day the club was created, by the same formula as in clubRows; the two have
 * to change together. Everybody else follows at half-day steps from 180 days ago: the member at
 * index 10 joined 175 days ago. Someone who belongs to two clubs gets a row in each.
 */
export const memberRows = (now: Date): TablesInsert<'clan_members'>[] =>
  entries.flatMap(([club, { head, family }], clubIndex) =>
    membersOf(club).map(({ name }, index) => ({
      clan_id: clubId(club),
      player_id: playerId(name),
      hierarchy_role:
        name === head ? 'don' : (FAMILY_ROLES.find((role) => family[role]?.includes(name)) ?? 'member'),
      joined_at: daysAgo(now, name === head ? 400 - clubIndex * 45 : 180 - index / 2),
    })),
  )

/** What a role brings with it unless the owner decides otherwise. */
const permissionsOf = (role: StaffRole) => ({
  manage_tournaments: role !== 'member',
  manage_players: role === 'owner' || role === 'admin',
  manage_staff: role === 'owner',
  view_analytics: role !== 'member',
})

/**
 * The head comes first as owner, so a club with no other staff still has one row. Permissions
 * follow from the role alone: an admin manages tournaments and players but not staff, and a member
 * gets none of the four.
 */
export const staffRows = (): TablesInsert<'club_staff'>[] =>
  entries.flatMap(([club, { head, staff }]) =>
    [[head, 'owner'] as const, ...Object.entries(staff)].map(([name, role]) => ({
      clan_id: clubId(club),
      player_id: playerId(name),
      role,
      permissions: permissionsOf(role),
    })),
  )

/**
 * Clubs without a channel give an empty list, which flatMap drops, so no row with an empty channel
 * is made.
 */
export const channelRows = (): TablesInsert<'clan_secrets'>[] =>
  entries.flatMap(([name, { telegramChannel }]) =>
    telegramChannel ? [{ clan_id: clubId(name), telegram_channel_id: telegramChannel }] : [],
  )

export const invitationRows = (): TablesInsert<'clan_invitations'>[] => [
  { clan_id: clubId('Северный берег'), player_id: playerId('Анна Вербицкая'), status: 'pending' },
]

/** Games that veterans had played before their club came here, as an import leaves them. */
export const importedRatings: TablesInsert<'club_ratings'>[] = (
  [
    ['Полночь', 'Барон', 340, 21, 4, 9],
    ['Полночь', 'Седой', 260, 18, 2, 6],
    ['Полночь', 'Дядя Миша', 150, 12, 0, 2],
    ['Северный берег', 'Шкипер', 310, 16, 3, 7],
  ] as const
).map(([club, player, rating, games, wins, top3]) => ({
  clan_id: clubId(club),
  player_id: playerId(player),
  base_elo: rating,
  elo_rating: rating,
  games_played: games,
  wins,
  top3_finishes: top3,
  games_played_imported: games,
  wins_imported: wins,
  top3_imported: top3,
}))
