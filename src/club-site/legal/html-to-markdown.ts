const element = (name: string) => new RegExp(`<${name}(?:\\s[^>]*)?>(.*?)</${name}>`, 'gis')

const RULES: [pattern: RegExp, replacement: string][] = [
  [element('h1'), '# $1\n\n'],
  [element('h2'), '## $1\n\n'],
  [element('h3'), '### $1\n\n'],
  [element('h4'), '#### $1\n\n'],
  [element('strong'), '**$1**'],
  [element('b'), '**$1**'],
  [element('em'), '*$1*'],
  [element('i'), '*$1*'],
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
]

/** What a Word document says, in the marks that the editor understands. */
export const htmlToMarkdown = (html: string) =>
  RULES.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), html).trim()
