/** A joined cell takes so many places at most: a page may say anything. */
const MOST_JOINED = 100

/**
 * The cells of a web page or of an XML file, which programs also save under the name of a table. Each stands in the column in which it
 * is seen: others may reach into its line, and empty ones may be left out.
 */
export function readPageTable(text: string): string[][] {
  const kind = /^\s*<\?xml/.test(text) ? 'application/xml' : 'text/html'
  const rows = [...new DOMParser().parseFromString(text, kind).querySelectorAll('tr, row, Row')]
  const lines: (string | undefined)[][] = rows.map(() => [])
  for (const [nth, row] of rows.entries()) {
    let column = 0
    for (const cell of row.children) {
      const read = (name: string) => Math.min(Number(cell.getAttribute(name)) || 0, MOST_JOINED)
      column = read('ss:Index') ? read('ss:Index') - 1 : column
      while (lines[nth]?.[column] !== undefined) column++
      const end = column + Math.max(1, read('colspan'), read('ss:MergeAcross') + 1)
      for (const line of lines.slice(nth, nth + Math.max(1, read('rowspan'))))
        for (let joined = column; joined < end; joined++) line[joined] = ''
      lines[nth]?.splice(column, 1, cell.textContent ?? '')
      column = end
    }
  }
  return lines.map((line) => Array.from(line, (cell) => cell ?? ''))
}
