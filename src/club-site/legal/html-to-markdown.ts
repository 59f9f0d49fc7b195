const element = (name: string) => new RegExp(`<(?:${name})(?:\\s[^>]*)?>(.*?)</(?:${name})>`, 'gis')

/** Marks hold only where they touch a word. */
const marked = (mark: string) => (_: string, text: string) =>
  text.replace(/^(\s*)(.*?)(\s*)$/s, (_, before, words, after) =>
    words ? `${before}${mark}${words}${mark}${after}` : before,
  )

/** Stands for a new line within a cell, until all others are written. */
const CELL_LINE = '\u2028'

const writeTable = (_: string, table: string) => {
  const rows = Array.from(table.matchAll(element('tr')), ([, row = '']) =>
    Array.from(row.matchAll(element('td|th')), ([, cell = '']) =>
      cell
        .replace(/<br\s*\/?>|<\/(p|li|h\d)>(?=\s*<)/gi, CELL_LINE)
        .replace(/<\/?(p|[uo]l|li|h\d)(\s[^>]*)?>|\n/gi, '')
        .replaceAll('|', '\\|')
        .replace(new RegExp(`${CELL_LINE}+$`), '')
        .trim(),
    ),
  )
  return `\n\n${rows.map((cells) => `| ${cells.join(' | ')} |\n`).join('')}\n`
}

const RULES: [pattern: RegExp, replacement: string | ((...found: string[]) => string)][] = [
  [element('table'), writeTable],
  [element('h1'), '# $1\n\n'],
  [element('h2'), '## $1\n\n'],
  [element('h3'), '### $1\n\n'],
  [element('h4'), '#### $1\n\n'],
  [element('strong|b'), marked('**')],
  [element('em|i'), marked('*')],
  // Those within the document lead nowhere once its pages are gone.
  [/<a\s[^>]*?href="([^"#][^"]*)"[^>]*>(.*?)<\/a>/gis, '[$2]($1)'],
  [element('li'), '- $1\n'],
  [/<\/?[uo]l(?:\s[^>]*)?>/gi, '\n'],
  [element('p'), '$1\n\n'],
  [/<br\s*\/?>/gi, '\n'],
  [/<[^>]+>/g, ''],
  [/&nbsp;/g, ' '],
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&quot;/g, '"'],
  [/&#39;/g, "'"],
  // Last, so that `&amp;lt;` becomes `&lt;` and not `<`.
  [/&amp;/g, '&'],
  [/\n{3,}/g, '\n\n'],
  [new RegExp(CELL_LINE, 'g'), '<br>'],
]

/** What a Word document says, in the marks that the editor understands. */
export const htmlToMarkdown = (html: string) =>
  RULES.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement as string), html).trim()
