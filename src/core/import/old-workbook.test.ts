/*
 * Checks the reader of old workbooks against a small packed file, comparing all cells of both
 * sheets at once, and against bytes that hold no workbook.
 */
import { gunzipSync } from 'node:zlib'
import { expect, it } from 'vitest'
import { readOldWorkbook } from './old-workbook.ts'

/** Two sheets, the first of them empty. */
const WORKBOOK = `
H4sIAAAAAAACA+1YvWsUQRT/zd7cl6i5nEkKIRIEP5JYRA8hKJpcRLAOiiksPJHTEE3gSKGV6xcWKohKZDvzJ9jYaHF2FguKvRDF
wkawULAwjr95s5tcjkQukiIJ++7evHm/997M7Lzbd7vz/l373OyLnZ/QRMeRwh+TR6YBU+RcrBRAuzG2G8s82SS0oSifYyIzabza
FmbLzJ/N9wg8fNHHUJREnzv8bWAwyv+Y95A2YLe0B9GJtzbnNx4p96NIo1wbr1xZJ4bXXquGLjxfMlQGpyuXp65W4pCtsBa1GDKH
DnH8aXoabpB6zxL8R4KvFa6w3D73O/9fzXjvCviBFfC+FfD8sviWeD25RfyJp1HwU8bKdj8jsuhrkTv8rEj4ENnhp81jfIa7qWzt
lOoZNbaUCsKOb6Go8X1pYTv1ep3CRxAYBKUqXUOE9K/yY6xjlXpoJM5EY7rx/Gg4301IHxsXMt6YAAF1EzCW45owQKlqUApD4vS2
HJCrHL4aYGZmBnRAKSBQ4pccCBMrMZbAXe7gR+3yV7bKh7RTRh5AUyj8xilYB8spqG49qI9o1qDRyvT45KU0VIH6CX1UD+hdwLV/
kmFmcriv7e0KyZIrboUlxa1PSlc/W4Vb0vcXE4k9Nk/cmZu0vNEdXBOp04nb4n1H2r0LMV+H9jX09y/0vw/1NvRnWTKBi3D1xWMh
HYtq0NxQLBXO0MIYb3vzn7FXxMus7Q03oN1ocwtDNOxGv2gV/RAgU8/zaizSJojTFDUVaZ7YbJtirCc2odqzYYukIuTe0/OTh0Zs
RIpebstkQ1WLG5pQQgkllFBCCSW0qWgUU/xM83XmJCYpa7i+qvguvhHHZwmqxZj4vMjSWc5ewwQuyDomVr3+Ip/pGs8zWg4srN0e
/tf8WB/zK3kyd0/cWs433BtDNsqT5fnkmGzT0l8EqmeGABYAAA==`

it('reads the cells of a workbook from before 2007', () => {
  const file = gunzipSync(Buffer.from(WORKBOOK, 'base64'))
  // `Uint8Array.from` copies the bytes, since the buffer behind a Node Buffer may be larger than
  // its content. An empty sheet keeps its place as an empty list, a skipped row becomes an empty
  // one, and a skipped cell before a filled one becomes ''.
  expect(readOldWorkbook(Uint8Array.from(file).buffer)).toEqual([
    [],
    [[], ['Ник', 'Rating'], ['Акула', 1500.5], ['', 79161234567, 'x'.repeat(30)]],
  ])
  // Zeros yield a folder of one byte, too short for an entry of 128, so no stream is found.
  expect(() => readOldWorkbook(new ArrayBuffer(512))).toThrow('нет таблицы')
})
