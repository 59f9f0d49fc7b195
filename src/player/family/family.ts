/** What members of a family are to each other, the head first. `color` is one of the ranks' colours. */
export const CLAN_ROLES = {
  don: { name: 'Дон', description: 'Глава семьи', color: 'yellow' },
  consigliere: { name: 'Консильери', description: 'Советник Дона', color: 'purple' },
  underboss: { name: 'Андербосс', description: 'Заместитель Дона', color: 'blue' },
  capo: { name: 'Капо', description: 'Капитан', color: 'orange' },
  soldier: { name: 'Солдат', description: 'Боец семьи', color: 'zinc' },
  associate: { name: 'Ассоциат', description: 'Новый член', color: 'stone' },
} as const

export type ClanRole = keyof typeof CLAN_ROLES

export const CLAN_ROLE_KEYS = Object.keys(CLAN_ROLES) as ClanRole[]

/** The head's own is never given. */
export type GivenClanRole = Exclude<ClanRole, 'don'>

/** A club is also its head's family, but only members with such a role belong to that. */
export const isClanRole = (role: string | null): role is ClanRole => role !== null && role in CLAN_ROLES

export interface FamilyPicture {
  id: number
  name: string
  description: string
  picture: string
}

const pictures = (kind: string, rows: readonly (readonly [file: string, name: string, text: string])[]) =>
  rows.map(
    ([file, name, description], index): FamilyPicture => ({
      id: index + 1,
      name,
      description,
      picture: `/assets/${kind}-${file}.png`,
    }),
  )

export const CLAN_EMBLEM_IMAGES = pictures('emblem', [
  ['don', 'Дон', 'Силуэт босса мафии'],
  ['skull-boss', 'Король Криминала', 'Череп босса с сигарой'],
  ['tommy-guns', 'Томми-Ганы', 'Скрещённые автоматы'],
  ['gorilla', 'Горилла', 'Гангстер-горилла'],
  ['car', 'Чикаго', 'Гангстерский кортеж'],
  ['royal-lion', 'Королевский Лев', 'Величественный лев с короной'],
  ['iron-wolf', 'Железный Волк', 'Свирепый стальной волк'],
  ['golden-eagle', 'Золотой Орёл', 'Имперский золотой орёл'],
  ['dark-dragon', 'Тёмный Дракон', 'Огнедышащий дракон'],
  ['silver-phoenix', 'Серебряный Феникс', 'Возрождающийся феникс'],
])

export const CLAN_SEALS = pictures('seal', [
  ['famiglia', 'Famiglia', 'Печать семьи'],
  ['omerta', 'Omertà', 'Кодекс молчания'],
  ['cosa-nostra', 'Cosa Nostra', 'Наше дело'],
  ['capo', 'Il Capo', 'Печать босса'],
  ['vendetta', 'Vendetta', 'Кровная месть'],
  ['crown', 'Корона', 'Королевская власть'],
  ['sword', 'Мечи', 'Скрещённые клинки'],
  ['star', 'Звезда', 'Путеводная звезда'],
  ['skull', 'Череп', 'Знак опасности'],
  ['rose', 'Роза', 'Красота и шипы'],
])

/** Stands for the emblem where there is no room for a picture. */
export const CLAN_EMBLEMS: Record<number, string> = { 1: '🦁', 2: '🐺', 3: '🦅', 4: '🐉', 5: '🔥' }

export const MOST_MEMBERS = 20
const STRONG_MEMBER = 2000

/** How much of what twenty strong players would bring, in per cent. */
export const getFamilyPower = (rating: number | null) =>
  Math.min(100, Math.round(((rating ?? 0) / (MOST_MEMBERS * STRONG_MEMBER)) * 100))

interface Membership {
  hierarchy_role: string | null
  joined_at: string
  /** The player joined by himself: staff can add anybody to their club. */
  shares_contacts: boolean
}

/** Which of a player's clubs is his family: the one that he joined last. */
export const findFamily = <M extends Membership>(memberships: readonly M[]): M | undefined =>
  memberships
    .filter(({ hierarchy_role, shares_contacts }) => shares_contacts && isClanRole(hierarchy_role))
    .sort((a, b) => b.joined_at.localeCompare(a.joined_at))[0]

/** Why a player can't be invited into a family, if so. */
export function findObstacle(memberships: readonly Membership[], isHead: boolean): string | undefined {
  if (isHead) return 'Игрок является Доном другого клана'
  return findFamily(memberships) && 'Игрок уже состоит в клане'
}

/** By their roles, from the head down. */
export const sortFamily = <M extends { hierarchy_role: ClanRole }>(members: readonly M[]): M[] =>
  members.toSorted(
    (a, b) => CLAN_ROLE_KEYS.indexOf(a.hierarchy_role) - CLAN_ROLE_KEYS.indexOf(b.hierarchy_role),
  )
