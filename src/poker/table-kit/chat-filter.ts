/** They are found inside longer words, too; only a bluff may be talked about. */
const PROFANITIES = [
  /бл+[яеэ]+(?!ф)/gi,
  /х[уy]+[йияе]/gi,
  /п[иеэ]+зд/gi,
  /[её]+б[аоуыи]/gi,
  /сук[аи]/gi,
  /fuck/gi,
  /shit/gi,
  /asshole/gi,
  /bitch/gi,
]

/** Puts asterisks over what nobody should read; the text stays as long as it was. */
export function filterProfanity(text: string) {
  const filtered = PROFANITIES.reduce(
    (left, profanity) => left.replace(profanity, (found) => '*'.repeat(found.length)),
    text,
  )
  return { filtered, hasProfanity: filtered !== text }
}

/** One character five times in a row, or a longer piece three times. */
const SPAM = /(.)\1{4}|(.{3,})\2{2}/

export const isSpamMessage = (text: string) => SPAM.test(text)
