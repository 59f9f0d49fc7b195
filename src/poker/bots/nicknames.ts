/**
 * Makes up nicknames and hides bot names behind them. A pattern function puts a name together from
 * word lists and numbers, drawing on a chance function that is passed in: Math.random for fresh
 * names, or a small seeded generator where the same bot must get the same name again. Masking
 * takes its seed from a hash of the bot's name and leaves other names alone. The lookup by player
 * id also keeps its results in a map shared by the whole module.
 */
const words = (text: string): readonly string[] => text.split(' ')

const NICKNAME_PREFIXES = words(
  'Pro Lucky King Ace Royal Dark Wild Cool Big Fast Hot Mad Rich Gold Silver Red Blue Black White Iron Steel Crazy Smart Slick Swift Mega Ultra Super Epic Turbo',
)
const NICKNAME_POKER_WORDS = words(
  'Shark Fish Bluff Nuts Dealer River Flop Turn Stack Chip Bet Fold Call Raise All Pot Blind Button Hand Card Pair Flush Straight Full Quad Royal Pocket Kicker Outs Draw',
)
const NICKNAME_RUSSIAN_NAMES = words(
  'Viktor Alexey Dmitry Sergey Andrey Maxim Ivan Pavel Nikita Roman Mikhail Artem Denis Kirill Anton Oleg Vladislav Timur Ruslan Ilya Anastasia Maria Elena Natalia Olga Anna Ekaterina Irina Tatiana Yulia',
)
const NICKNAME_INTERNATIONAL_NAMES = words(
  'John Mike Alex Max Sam Chris Dan Tom Nick Jake Leo Oscar Felix Hugo Carlos Marco Lucas Noah Liam James Emma Sofia Mia Luna Aria Eva Lily Zoe Ava Isla',
)
const NICKNAME_SUFFIXES = words(
  'Pro King Star Boss Master Ace Wolf Fox Bear Tiger Lion Hawk Eagle Dragon Phoenix Knight Ninja Samurai Viking Warrior 777 888 999 XX XO VIP GG WP GL HF',
)
const NICKNAME_ANIMALS = words('Wolf Fox Bear Tiger Lion Shark')

/** Gives a number from 0 up to 1, which it never reaches. */
type Chance = () => number

/**
 * The list length scales the draw, so adding a word can change seeded names too.
 */
const pick = (list: readonly string[], chance: Chance) => list[Math.floor(chance() * list.length)] ?? ''
/**
 * Both ends can come up: between(10, 99) has 90 outcomes, from 0 giving 10 to 0.999 giving 99.
 */
const between = (least: number, most: number, chance: Chance) =>
  Math.floor(chance() * (most - least + 1)) + least
const letter = (chance: Chance) => String.fromCharCode(65 + Math.floor(chance() * 26))

const prefix = (chance: Chance) => pick(NICKNAME_PREFIXES, chance)
const word = (chance: Chance) => pick(NICKNAME_POKER_WORDS, chance)
const russian = (chance: Chance) => pick(NICKNAME_RUSSIAN_NAMES, chance)
const international = (chance: Chance) => pick(NICKNAME_INTERNATIONAL_NAMES, chance)
const suffix = (chance: Chance) => pick(NICKNAME_SUFFIXES, chance)
const animal = (chance: Chance) => pick(NICKNAME_ANIMALS, chance)

/** The order of patterns, words and draws decides which name a bot has on every screen. */
const NICKNAME_PATTERNS: readonly ((chance: Chance) => string)[] = [
  (c) => `${russian(c)}${between(1, 999, c)}`,
  (c) => `${international(c)}${between(1, 999, c)}`,
  (c) => `${russian(c)}_${suffix(c)}`,
  (c) => `${international(c)}${suffix(c)}`,
  (c) => `${prefix(c)}${word(c)}`,
  (c) => `${prefix(c)}_${word(c)}`,
  (c) => `${prefix(c)}${between(10, 99, c)}`,
  (c) => `x${international(c).toLowerCase()}x`,
  (c) => `${word(c)}${suffix(c)}${between(1, 99, c)}`,
  (c) => `The${word(c)}${suffix(c)}`,
  (c) => `${russian(c).toLowerCase()}_${between(1, 9999, c)}`,
  (c) => `${prefix(c)}${russian(c)}`,
  (c) => `Hero${suffix(c)}${between(1, 99, c)}`,
  (c) => `${word(c)}Hero${between(1, 999, c)}`,
  (c) => `${prefix(c)}${animal(c)}`,
  (c) => `${animal(c)}${between(1, 999, c)}`,
  (c) => `${letter(c)}${letter(c)}${letter(c)}${between(100, 999, c)}`,
  (c) => `${international(c).slice(0, 3)}${between(10, 9999, c)}`,
]

/**
 * Needs a whole number of 0 or more, as a negative remainder finds no pattern; the callers pass a
 * floored product or an absolute value.
 */
const patternAt = (index: number) =>
  NICKNAME_PATTERNS[index % NICKNAME_PATTERNS.length] as (c: Chance) => string

const generatePokerNickname = () =>
  patternAt(Math.floor(Math.random() * NICKNAME_PATTERNS.length))(Math.random)

export function generateUniqueNicknames(count: number): string[] {
  const names = new Set<string>()
  for (let attempt = 0; attempt < 10 * count && names.size < count; attempt++)
    names.add(generatePokerNickname())
  // The set's size goes into the name and grows with each addition, so no two of these are alike
  // and the loop ends.
  while (names.size < count) names.add(`Player${between(1, 9999, Math.random)}_${names.size}`)
  return [...names]
}

function nicknameHash(text: string): number {
  let hash = 0
  // The | 0 keeps the hash a signed 32-bit integer, so it can be negative, which is why the caller
  // takes the absolute value.
  for (let index = 0; index < text.length; index++) hash = (31 * hash + text.charCodeAt(index)) | 0
  return hash
}

/** The same name each time; of the name rather than the number where there is one. */
export function generateNicknameForIndex(index: number, name?: string): string {
  const seed = Math.abs(name ? nicknameHash(name) : index)
  let state = seed
  return patternAt(seed)(() => {
    // For index 0 the first state is 49,297, or 0.211, which picks Ivan; the next is 165,494, or
    // 0.709, which gives 709.
    state = (state * 9301 + 49_297) % 233_280
    return state / 233_280
  })
}

export const isBotNickname = (name: string) => /^(TestBot|Bot|AI)_/.test(name)

/** Bots show a name as a person would have it. */
export const maskBotName = (name: string) => (isBotNickname(name) ? generateNicknameForIndex(0, name) : name)

const masked = new Map<string, string>()

/** For lists that are drawn again and again. */
export function maskBotNameById(playerId: string, name: string): string {
  // Tested before the map is read, so a person keeps their own name even if a bot's is stored
  // under the same id.
  if (!isBotNickname(name)) return name
  const known = masked.get(playerId) ?? maskBotName(name)
  masked.set(playerId, known)
  return known
}
