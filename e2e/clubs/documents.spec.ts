/*
 * Builds a small Word file in memory, uploads it as a club's contract and checks the Markdown made
 * of it as well as the copy kept for download. The helpers return pieces of the XML, which are
 * zipped into one package when the module loads. A last step types lines by hand and looks at
 * their preview.
 */
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { signIn } from '../accounts.ts'
import { expect, test } from '../test.ts'

const word = (name: string, content: string) =>
  strToU8(
    `<w:${name} xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main">${content}</w:${name}>`,
  )
/**
 * Levels count from 0 while the placeholders count from 1, so the text %1.%2. on level 1 gives
 * numbers such as 1.2.
 */
const level = (at: number, text: string, more = '') =>
  `<w:lvl w:ilvl="${at}"><w:start w:val="1"/><w:numFmt w:val="decimal"/>${more}<w:lvlText w:val="${text}"/></w:lvl>`
const clause = (at: number, text: string) =>
  `<w:p><w:pPr><w:numPr><w:ilvl w:val="${at}"/><w:numId w:val="1"/></w:numPr></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`
/**
 * Carries no number of its own: the style points to the list, and the list's level 0 points back
 * to the style.
 */
const heading = (text: string) =>
  `<w:p><w:pPr><w:pStyle w:val="Heading1"/></w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`
const relation = (id: string, type: string, target: string) =>
  `<Relationship Id="${id}" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/${type}" Target="${target}"/>`
const relations = (content: string) =>
  strToU8(
    `<Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships">${content}</Relationships>`,
  )

/**
 * The numbers have to come out as 1, 1.1, 1.2, 2 and 2.1. The clause whose paragraph mark is
 * deleted must not take a number, or «Игрок приходит.» would become 1.3 and the reference to 1.2
 * would lead astray. The second heading starts the clauses under it from 1 again.
 */
const CONTRACT = zipSync({
  '_rels/.rels': relations(relation('a', 'officeDocument', 'word/document.xml')),
  'word/_rels/document.xml.rels': relations(
    relation('b', 'numbering', 'numbering.xml') + relation('c', 'styles', 'styles.xml'),
  ),
  'word/numbering.xml': word(
    'numbering',
    `<w:abstractNum w:abstractNumId="0">${level(0, '%1.', '<w:pStyle w:val="Heading1"/>')}${level(1, '%1.%2.')}
      </w:abstractNum><w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>`,
  ),
  'word/styles.xml': word(
    'styles',
    `<w:style w:type="paragraph" w:styleId="Heading1"><w:name w:val="heading 1"/>
      <w:pPr><w:numPr><w:numId w:val="1"/></w:numPr></w:pPr></w:style>`,
  ),
  'word/document.xml': word(
    'document',
    `<w:body>${heading('Предмет')}${clause(1, 'Клуб проводит вечера.')}<w:p><w:r><w:t>Без номера.</w:t></w:r>
        <w:del w:author="Юрист"><w:r><w:delText>Со скидкой.</w:delText></w:r></w:del></w:p>
      ${clause(1, '').replace('</w:pPr>', '<w:rPr><w:del/></w:rPr>$&')}
      ${clause(1, 'Игрок приходит.')}${heading('Оплата')}${clause(1, 'См. п. 1.2.')}</w:body>`,
  ),
})

test('a contract from Word keeps the numbers of its clauses, and tells nobody what was struck out', async ({
  page,
}) => {
  await signIn(page, 'owner@tavrello.local')
  await page.goto('/club-admin?tab=legal')
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles({
      name: 'Договор.docx',
      mimeType: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
      buffer: Buffer.from(CONTRACT),
    })
  const text = page.getByLabel('Содержание (Markdown)').first()
  await expect(text).toHaveValue(
    [
      ...['# 1. Предмет', '1.1. Клуб проводит вечера.', 'Без номера.', '1.2. Игрок приходит.'],
      ...['# 2. Оплата', '2.1. См. п. 1.2.'],
    ].join('\n\n'),
  )
  const address = await page.getByRole('link', { name: 'Скачать оригинальный файл' }).getAttribute('href')
  const stored = unzipSync(await (await page.request.get(address ?? '')).body())
  // The copy for download has to lose the deleted words and the name of whoever deleted them, too.
  expect(strFromU8(stored['word/document.xml'] ?? new Uint8Array())).not.toMatch(/скидкой|Юрист/)

  // Whoever types one indents paragraphs, ends lines, and leaves some to be filled in by hand.
  const typed = ['Стороны договорились.', '«___» ________ 20__ г.', '__________(подпись)__________']
  // Without a flag the pattern matches once, so the first line alone is indented. In Markdown
  // eight spaces would make it code, and the underscores could turn into emphasis.
  await text.fill(typed.join('\n').replace(/^/, '        '))
  await page.getByRole('button', { name: 'Предпросмотр' }).first().click()
  // The text has to stand in a paragraph. innerText keeps a rendered line break, which textContent
  // would drop.
  await expect(page.getByText('Стороны договорились.').and(page.locator('p'))).toHaveText(typed.join('\n'), {
    useInnerText: true,
  })
})
