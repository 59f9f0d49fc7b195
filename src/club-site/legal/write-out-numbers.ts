import { strFromU8, strToU8, zipSync } from 'fflate'
import { unzip } from '@/core/files/unzip.ts'
import { createNumbering, type ListLevel, type NumberedList } from './clause-numbers.ts'

const WORD = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main'

const child = (parent: Element | undefined, name: string) =>
  [...(parent?.children ?? [])].find(({ nodeName }) => nodeName === name)
const settingOf = (parent: Element | undefined, name: string) =>
  child(parent, name)?.getAttribute('w:val') ?? undefined
const numberOf = (parent: Element | undefined, name: string) => {
  const value = settingOf(parent, name)
  return value === undefined ? undefined : Number(value)
}

/** The elements of one kind, by their ids. */
const byId = (file: Document | undefined, name: string, id: string) =>
  new Map([...(file?.getElementsByTagName(name) ?? [])].map((one) => [one.getAttribute(id) ?? '', one]))

const readLevel = (level: Element): ListLevel => ({
  start: numberOf(level, 'w:start') ?? 1,
  format: settingOf(level, 'w:numFmt') ?? 'decimal',
  text: settingOf(level, 'w:lvlText') ?? '',
  isDecimal: Boolean(child(level, 'w:isLgl')),
})

interface Place {
  list?: string
  level?: number
}

/** A document's lists, and the one that a clause belongs to by its properties. */
function readLists(numbering: Document, styleSheet: Document | undefined) {
  const styles = byId(styleSheet, 'w:style', 'w:styleId')
  const series = byId(numbering, 'w:abstractNum', 'w:abstractNumId')
  const listed = byId(numbering, 'w:num', 'w:numId')

  /** Where a list has a style of its own, that one's levels count. */
  function findSeries(list: Element): string {
    const id = settingOf(list, 'w:abstractNumId') ?? ''
    const style = styles.get(settingOf(series.get(id), 'w:numStyleLink') ?? '')
    const other = listed.get(settingOf(child(child(style, 'w:pPr'), 'w:numPr'), 'w:numId') ?? '')
    return other && other !== list ? findSeries(other) : id
  }
  function readList(list: Element): NumberedList {
    const id = findSeries(list)
    const levels = [...(series.get(id)?.children ?? [])].filter(({ nodeName }) => nodeName === 'w:lvl')
    const restarts = [...list.children].flatMap((override) => {
      const start = numberOf(override, 'w:startOverride')
      return start === undefined ? [] : [[Number(override.getAttribute('w:ilvl')), start] as const]
    })
    return { series: id, levels: levels.map(readLevel), restarts }
  }
  const lists = new Map([...listed].map(([id, list]) => [id, readList(list)]))

  /** The list and the level that a style names, or the one that it is made of. */
  function findByStyle(id: string | undefined): Place {
    const style = styles.get(id ?? '')
    if (!style) return {}
    const based = findByStyle(settingOf(style, 'w:basedOn'))
    const own = child(child(style, 'w:pPr'), 'w:numPr')
    const list = settingOf(own, 'w:numId') ?? based.list
    const levels = series.get(lists.get(list ?? '')?.series ?? '')?.children ?? []
    const named = [...levels].find((level) => settingOf(level, 'w:pStyle') === id)?.getAttribute('w:ilvl')
    return { list, level: numberOf(own, 'w:ilvl') ?? (named ? Number(named) : based.level) }
  }
  function findPlace(properties: Element): Place {
    const own = child(properties, 'w:numPr')
    const { list, level } = findByStyle(settingOf(properties, 'w:pStyle'))
    return { list: settingOf(own, 'w:numId') ?? list, level: numberOf(own, 'w:ilvl') ?? level }
  }
  return { lists, findPlace }
}

/** Makes the number a part of the clause's text, and takes the clause out of its list. */
function writeNumber(properties: Element, number: string) {
  const make = (name: string, value?: string) => {
    const element = properties.ownerDocument.createElementNS(WORD, name)
    if (value !== undefined) element.setAttributeNS(WORD, 'w:val', value)
    return element
  }
  const [run, text, none] = [make('w:r'), make('w:t'), make('w:numPr')]
  text.append(`${number} `)
  run.append(text)
  properties.after(run)
  child(properties, 'w:numPr')?.remove()
  none.append(make('w:ilvl', '0'), make('w:numId', '0'))
  properties.append(none)
}

/**
 * A Word document notes of a clause only that it belongs to a list; its number is counted when it is shown. Here it is
 * written before the clause, so that «п. 2.1» still leads somewhere in the text that is taken from the document.
 */
export function writeOutNumbers(file: ArrayBuffer): ArrayBuffer {
  const parts = unzip(file)
  const read = (name: string) => {
    const part = parts[`word/${name}.xml`]
    return part && new DOMParser().parseFromString(strFromU8(part), 'application/xml')
  }
  const [text, numbering] = [read('document'), read('numbering')]
  if (!text || !numbering) return file
  const { lists, findPlace } = readLists(numbering, read('styles'))
  const nextNumber = createNumbering(lists)
  for (const paragraph of text.getElementsByTagName('w:p')) {
    const properties = child(paragraph, 'w:pPr')
    if (!properties) continue
    const { list = '', level = 0 } = findPlace(properties)
    if (lists.get(list)?.levels[level]?.format === 'bullet') continue
    const number = nextNumber(list, level)
    if (number) writeNumber(properties, number)
  }
  parts['word/document.xml'] = strToU8(new XMLSerializer().serializeToString(text))
  return zipSync(parts).buffer as ArrayBuffer
}
