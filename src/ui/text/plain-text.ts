const CHARACTERS: Record<string, string> = { nbsp: ' ', amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'" }

/** What a text says that was typed as HTML, without its form. */
export const plainText = (html: string) =>
  html
    .replace(/<(script|style)\b.*?<\/\1\s*>/gis, '')
    .replace(/\s+/g, ' ')
    .replace(/<br\b[^>]*>|<\/(p|div|li|tr|td|h\d)>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&([a-z]+|#39);/g, (written, name) => CHARACTERS[name] ?? written)
    .replace(/ ?\n\s*/g, '\n')
    .trim()
