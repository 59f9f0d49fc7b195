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

const isClanRole = (role: string | null): role is ClanRole => role !== null && role in CLAN_ROLES

/** Members whom the club itself has entered have no family role; they are shown as soldiers. */
export const clanRoleOf = (role: string | null): ClanRole => (isClanRole(role) ? role : 'soldier')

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
  /** He came himself; others can enter anybody into their club. */
  shares_contacts: boolean
}

/**
 * Which of a player's clubs is his family. Playing somewhere makes him a member there, so that a role in a family
 * tells; without any, a single club is taken for it.
 */
export function findFamily<M extends Membership>(memberships: readonly M[]): M | undefined {
  const own = memberships
    .filter(({ shares_contacts }) => shares_contacts)
    .sort((a, b) => b.joined_at.localeCompare(a.joined_at))
  return (
    own.find(({ hierarchy_role }) => isClanRole(hierarchy_role)) ?? (own.length === 1 ? own[0] : undefined)
  )
}

/** Why a player can't be invited into a family, if so. Playing in a club doesn't tie him to another's family. */
export function findObstacle(
  memberships: readonly (Membership & { clan_id: string })[],
  clanId: string,
  isHead: boolean,
): string | undefined {
  const isTaken = memberships.some(
    ({ clan_id, hierarchy_role, shares_contacts }) =>
      clan_id === clanId || (shares_contacts && isClanRole(hierarchy_role) && hierarchy_role !== 'don'),
  )
  if (isTaken) return 'Игрок уже состоит в клане'
  return isHead ? 'Игрок является Доном другого клана' : undefined
}

/** By their roles from the head down; who has none stands before them. */
export const sortFamily = <M extends Pick<Membership, 'hierarchy_role'>>(members: readonly M[]): M[] => {
  const rank = ({ hierarchy_role }: M) => CLAN_ROLE_KEYS.indexOf(hierarchy_role as ClanRole)
  return members.toSorted((a, b) => rank(a) - rank(b))
}
