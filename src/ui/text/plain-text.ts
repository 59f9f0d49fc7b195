const CHARACTERS: Record<string, string> = {
  nbsp: ' ',
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  laquo: '«',
  raquo: '»',
  ndash: '–',
  mdash: '—',
  hellip: '…',
}

/** What a text says that was typed as HTML, without its form. */
export const plainText = (html: string) =>
  html
    .replace(/<(script|style)\b.*?<\/\1\s*>/gis, '')
    .replace(/\s+/g, ' ')
    .replace(/<br\b[^>]*>|<\/(p|div|li|tr|td|h\d)>/gi, '\n')
    // «5 < 10» is no tag.
    .replace(/<[a-z/!][^>]*>/gi, '')
    .replace(/&#(\d{1,6});/g, (_, code) => String.fromCodePoint(code))
    .replace(/&([a-z]+);/g, (written, name) => CHARACTERS[name] ?? written)
    .replace(/ ?\n\s*/g, '\n')
    .trim()
