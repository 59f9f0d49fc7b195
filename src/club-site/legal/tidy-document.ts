import { strFromU8, strToU8, zipSync } from 'fflate'
import { shrinkPicture } from '@/core/files/shrink-picture.ts'
import { unzip } from '@/core/files/unzip.ts'

/** Enough for a printed page. */
const LONGEST_SIDE = 1920

async function redraw(name: string, part: Uint8Array) {
  const photo = new File([part.slice()], name, { type: 'image/jpeg' })
  // One that can't be read shows nobody anything.
  const redrawn = await shrinkPicture(photo, LONGEST_SIDE).catch(() => new Blob())
  return new Uint8Array(await redrawn.arrayBuffer())
}

/** What was struck out or moved away, where remarks belong, and how something looked before. */
const OUTDATED = /^w:(del|moveFrom|comment\w+|move\w+Range\w+|\w+Change)$/
const ADDED = /^w:(ins|moveTo)$/

const STRUCK_OUT = 'struck-out'

/** The text as it reads once all corrections are accepted, without who has made them. */
function acceptCorrections(text: Document) {
  for (const element of [...text.getElementsByTagName('*')]) {
    const { nodeName, parentElement } = element
    if (ADDED.test(nodeName)) element.replaceWith(...element.childNodes)
    else if (!OUTDATED.test(nodeName)) continue
    // A row or a paragraph that was struck out only notes it.
    else if (parentElement?.nodeName === 'w:trPr') element.closest('tr')?.remove()
    else element.remove()
    const paragraph = parentElement?.nodeName === 'w:rPr' && parentElement.closest('pPr')?.parentElement
    if (nodeName === 'w:del' && paragraph) paragraph.setAttribute(STRUCK_OUT, '')
  }
  for (const paragraph of text.querySelectorAll(`[${STRUCK_OUT}]`)) {
    paragraph.removeAttribute(STRUCK_OUT)
    // A cell needs one.
    if (!paragraph.textContent && paragraph.parentElement?.nodeName !== 'w:tc') paragraph.remove()
  }
}

const emptyOut = (part: Document) => part.documentElement.replaceChildren()

/** By the names of the parts. */
const TIDIED: [part: RegExp, tidy: (part: Document) => void][] = [
  [/^word\/(comments\w*|people)\.xml$/, emptyOut],
  [/^docProps\/(core|custom)\.xml$/, emptyOut],
  [/^word\/(document|header\d*|footer\d*|footnotes|endnotes)\.xml$/, acceptCorrections],
]

/**
 * A Word document that says what it shows and nothing else, since everybody may download it: no remarks, nothing that was struck
 * out, no authors, and no places where its photos were taken.
 */
export async function tidyDocument(file: File): Promise<File> {
  const parts = unzip(await file.arrayBuffer())
  for (const [name, part] of Object.entries(parts)) {
    if (/\.jpe?g$/i.test(name)) parts[name] = await redraw(name, part)
    const tidy = TIDIED.find(([pattern]) => pattern.test(name))?.[1]
    if (!tidy) continue
    const content = new DOMParser().parseFromString(strFromU8(part), 'application/xml')
    tidy(content)
    parts[name] = strToU8(new XMLSerializer().serializeToString(content))
  }
  return new File([zipSync(parts).slice()], file.name, { type: file.type })
}
