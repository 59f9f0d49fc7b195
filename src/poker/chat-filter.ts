/** They are found inside longer words, too. */
const PROFANITIES = [
  'бл+[яеэ]+',
  'ху+[йияе]',
  'п[иеэ]+зд',
  '[её]+б[аоуыи]',
  'гр[её]бан+[аоуы]',
  'сук[аи]',
  'fuck',
  'shit',
  'asshole',
  'bitch',
]

/** Pieces of ordinary words that look like them; what follows a piece is looked at again. */
const ORDINARY = [
  // Блеф, таблетка, рублей
  'бле(?=[б-су-яё])(?!яд)',
  '(?:[а-дж-я]|[б-джзй-нп-тф-щ]е)бле(?!а)',
  'блэ[кйр]',
  // Рубля, корабля, употреблять; not «ну бля» in one word
  '(?:ре|со|л[аеоую]|ор|гу|[рд]о|р[ау]|ко|те|ду|ам|жа|са)бля(?!д)',
  'обляп|абля[тц]и|бля(?=ш|мб|ха)',
  // Страхуй, психует
  '(?:страх|псих|штрих|плох)у',
  // Ребай, небо, учёба: obscene words have no such consonant there
  '[гжклмнрцчшщ][её]б(?=[аоуыи])',
  'деб(?=а[гртй]|и[лт]|о[рш])',
  'стеб(?=[аоу])|веби|беби|ебург|[вр]оебор|свадебо|фтеба|себаст',
  'барсук',
]

const LATIN = 'aceopxyk3@'
const CYRILLIC = 'асеорхукза'
/** Latin letters and signs as the Cyrillic ones that they are taken for; the text stays as long as it was. */
const fold = (text: string) =>
  text.replace(/[aceopxyk3@]/gi, (sign) => CYRILLIC.charAt(LATIN.indexOf(sign.toLowerCase())))

const WORDS = new RegExp(`(${ORDINARY.join('|')})|${fold(PROFANITIES.join('|'))}`, 'gi')

/** Letters that stand apart, as in «х у й» and «су.ка». */
const APART = /(^|[^а-яё])([а-яё](?:[^а-яё\d]+[а-яё]){2,}|[а-яё]{1,2}(?:[._*]+[а-яё]{1,2})+)(?![а-яё])/gi

/** Puts asterisks over what nobody should read; the text stays as long as it was. */
export function filterProfanity(text: string) {
  let filtered = text
  const hide = (found: string, at: number) => {
    filtered = filtered.slice(0, at) + '*'.repeat(found.length) + filtered.slice(at + found.length)
  }
  const folded = fold(text)
  for (const { 0: found, 1: ordinary, index } of folded.matchAll(WORDS)) if (!ordinary) hide(found, index)
  for (const { 1: before = '', 2: letters = '', index } of folded.matchAll(APART))
    if (filterProfanity(letters.replace(/[^а-яё]/gi, '')).hasProfanity) hide(letters, index + before.length)
  return { filtered, hasProfanity: filtered !== text }
}

/** One character five times in a row, or a longer piece three times. */
const SPAM = /(.)\1{4}|(.{3,})\2{2}/

export const isSpamMessage = (text: string) => SPAM.test(text)
