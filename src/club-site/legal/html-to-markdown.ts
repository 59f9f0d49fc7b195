const element = (name: string) => new RegExp(`<(?:${name})(?:\\s[^>]*)?>(.*?)</(?:${name})>`, 'gis')

/** Stand beside the marks until it is known what they touch. */
const OPENED = '\uE000'
const CLOSED = '\uE001'

/** Marks hold only where they touch a word. */
const marked = (mark: string) => (_: string, text: string) =>
  text.replace(/^(\s*)(.*?)(\s*)$/s, (_, before, words, after) =>
    words ? `${before}${OPENED}${mark}${words}${mark}${CLOSED}${after}` : before,
  )

/** Each item has a line of its own, further in than the one that it belongs to. */
function writeLists(html: string) {
  let depth = 0
  return html.replace(/<(\/?)([uo]l|li)(?:\s[^>]*)?>/gi, (_, end, name) => {
    if (name.toLowerCase() === 'li') return end ? '' : `\n${'  '.repeat(depth - 1)}- `
    depth += end ? -1 : 1
    return depth ? '' : '\n\n'
  })
}

const STOPS = '[-.,:;!?…–—«»„“”"]+'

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
  [/<[uo]l[\s>].*<\/[uo]l>/gis, writeLists],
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
  // Between a letter and a comma they would be read as stars.
  [new RegExp(`([\\p{L}\\p{N}])((?:${OPENED}\\*+)+)(${STOPS}\\s*)`, 'gu'), '$1$3$2'],
  [new RegExp(`(\\s*${STOPS})((?:\\*+${CLOSED})+)(?=[\\p{L}\\p{N}])`, 'gu'), '$2$1'],
  [new RegExp(`(?:${OPENED}\\*+)+(?:\\*+${CLOSED})+|${OPENED}|${CLOSED}`, 'g'), ''],
  [/\n{3,}/g, '\n\n'],
  [new RegExp(CELL_LINE, 'g'), '<br>'],
]

/** What a Word document says, in the marks that the editor understands. */
export const htmlToMarkdown = (html: string) =>
  RULES.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement as string), html).trim()
