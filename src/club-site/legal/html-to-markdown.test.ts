/*
 * Compares small pieces of HTML with the Markdown expected from them. The rows cover headings,
 * line breaks, emphasis, nested lists, entities, tables, links and blank paragraphs.
 */
import { expect, test } from 'vitest'
import { htmlToMarkdown } from './html-to-markdown.ts'

// The row with «Исполнитель» shows stops moving out of the emphasis: `<b>клуб,</b>где` gives
// `**клуб**,где`, and a bold comma alone loses its stars. In the table, two paragraphs of one cell
// are joined by `<br>` and a pipe is escaped, since either would otherwise break the row.
test.each([
  ['<h1>Оферта</h1><p>Текст<br/>дальше</p>', '# Оферта\n\nТекст\nдальше'],
  ['<p>Строка<br>и <b>важное</b></p>', 'Строка\nи **важное**'],
  ['<ul><li>один</li><li><em>два</em></li></ul>', '- один\n- *два*'],
  [
    '<p>Стороны</p><ul><li>клуб<ul><li>дом</li><li>зал</li></ul></li><li>игрок</li></ul><p>и</p>',
    'Стороны\n\n- клуб\n  - дом\n  - зал\n- игрок\n\nи',
  ],
  [
    '<p>«Исполнитель<b>,</b>» <b>клуб,</b>где <i>«</i>игрок<b><i>»,</i></b> и<b>: да</b></p>',
    '«Исполнитель,» **клуб**,где «игрок», и: **да**',
  ],
  ['<p>&amp;lt;b&amp;gt; &quot;A&nbsp;&amp;&nbsp;B&quot;</p>', '&lt;b&gt; "A & B"'],
  [
    '<p>Взносы:</p><table><tr><td><p>Турнир</p></td><td><p><strong>Взнос</strong></p></td></tr><tr><td><p>Пт</p><p>Сб</p></td><td><p>1|2</p></td></tr></table><p>Дальше</p>',
    'Взносы:\n\n| Турнир | **Взнос** |\n| Пт<br>Сб | 1\\|2 |\n\nДальше',
  ],
  [
    '<p><a href="https://a.ru/b">Сайт</a> <a href="#_Toc1">Раздел</a><a id="_Toc2"></a></p>',
    '[Сайт](https://a.ru/b) Раздел',
  ],
  ['<p><strong>Важно: </strong>текст<b> </b></p>', '**Важно:** текст'],
  ['<p> </p>', ''],
])('%s', (html, markdown) => {
  expect(htmlToMarkdown(html)).toBe(markdown)
})
