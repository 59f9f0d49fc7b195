import { expect, test } from 'vitest'
import { htmlToMarkdown } from './html-to-markdown.ts'

test.each([
  ['<h1>Оферта</h1><p>Текст<br/>дальше</p>', '# Оферта\n\nТекст\nдальше'],
  ['<p>Строка<br>и <b>важное</b></p>', 'Строка\nи **важное**'],
  ['<ul><li>один</li><li><em>два</em></li></ul>', '- один\n- *два*'],
  ['<p>&amp;lt;b&amp;gt; &quot;A&nbsp;&amp;&nbsp;B&quot;</p>', '&lt;b&gt; "A & B"'],
  ['<table><tr><td>ячейка</td></tr></table>', 'ячейка'],
  ['<p> </p>', ''],
])('%s', (html, markdown) => {
  expect(htmlToMarkdown(html)).toBe(markdown)
})
