/**
 * An address in a text, without what ends its sentence or marks its words. Its brackets come in pairs, and in HTML signs
 * such as `&nbsp;` end it.
 */
const ADDRESS = String.raw`https?://(?:&amp;|(?!&\w+;)[^\s\p{Cf}<>"()]|\([^\s<>"()]*\))*(?:[\p{L}\p{N}/=#%_~+$@\-]|\([^\s<>"()]*\))`

/** The parts of a text; every second one is an address. */
export const splitAtAddresses = (text: string) => text.split(new RegExp(`(${ADDRESS})`, 'iu'))

/** Writes a link in place of each address that doesn't lie in something which is to stay. */
const linkOutside = (staying: string, text: string, link: (address: string) => string) =>
  text.replace(new RegExp(`${staying}|(${ADDRESS})`, 'gisu'), (found, address) =>
    address ? link(address) : found,
  )

/** Markdown in which addresses can be pressed that stand there without any marks. */
export const linkInMarkdown = (text: string) =>
  linkOutside('`[^`]+`|(?:\\[[^[\\]]*)?\\]\\([^)]*\\)|<\\w[^>]*>', text, (address) => `<${address}>`)

const FRAME = /<(iframe|video|embed)\b[^>]*>(?:.*?<\/\1>)?/gis

/** The same for HTML. Of what other sites show in a frame, such as a video, a link is left. */
export const linkInHtml = (html: string) =>
  linkOutside(
    '<a\\b.*?</a>|<[\\w/!][^>]*>',
    html.replace(FRAME, (frame) => {
      const [, address = ''] = /\ssrc\s*=\s*["']?([^"'\s>]+)/i.exec(frame) ?? []
      const [, site] = /^(?:https?:)?\/\/(?:www\.)?([^/?#]+)/i.exec(address) ?? []
      return address && `<p><a href="${address}">Смотреть${site ? ` на ${site}` : ''}</a></p>`
    }),
    (address) => `<a href="${address}">${address}</a>`,
  )
