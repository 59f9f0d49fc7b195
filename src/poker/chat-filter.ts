/** They are found inside longer words, too. */
const PROFANITIES = [
  'бл+[яеэ]+',
  'х[уy]+[йияе]',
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
  'стеб(?=[аоу])|веби|беби|ебург|[вр]оебор|свадебо|фтеба',
  'барсук',
]

const WORDS = new RegExp(`(${ORDINARY.join('|')})|${PROFANITIES.join('|')}`, 'gi')

/** Puts asterisks over what nobody should read; the text stays as long as it was. */
export function filterProfanity(text: string) {
  const filtered = text.replace(WORDS, (found, ordinary) => ordinary ?? '*'.repeat(found.length))
  return { filtered, hasProfanity: filtered !== text }
}

/** One character five times in a row, or a longer piece three times. */
const SPAM = /(.)\1{4}|(.{3,})\2{2}/

export const isSpamMessage = (text: string) => SPAM.test(text)
