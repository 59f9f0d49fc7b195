/**
 * How texts are compared when people look for something: «Артём  Ёлкин» is also "артем елкин". What was copied may hold signs that
 * nobody sees, or a letter in two pieces, such as «й».
 */
export const plainText = (text: string) =>
  text
    .normalize('NFC')
    .replace(/\p{Cf}/gu, '')
    .toLocaleLowerCase('ru')
    .replaceAll('ё', 'е')
    .replace(/\s+/g, ' ')
    .trim()

/** Whether each word that was typed stands somewhere in the texts. Nothing typed finds everything. */
export function isFound(searched: string, ...texts: (string | number | null | undefined)[]): boolean {
  const text = plainText(texts.filter((one) => one != null).join(' '))
  return plainText(searched)
    .split(' ')
    .every((word) => text.includes(word))
}
