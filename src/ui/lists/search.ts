/** How texts are compared when people look for something: «Артём  Ёлкин» is also "артем елкин". */
export const plainText = (text: string) =>
  text.toLocaleLowerCase('ru').replaceAll('ё', 'е').replace(/\s+/g, ' ').trim()

/** Whether each word that was typed stands somewhere in the texts. Nothing typed finds everything. */
export function isFound(searched: string, ...texts: (string | number | null | undefined)[]): boolean {
  const text = plainText(texts.filter((one) => one != null).join(' '))
  return plainText(searched)
    .split(' ')
    .every((word) => text.includes(word))
}
