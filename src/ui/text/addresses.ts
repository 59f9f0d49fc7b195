/** An address in a text, without the stop that ends its sentence. */
const ADDRESS = /https?:\/\/[^\s<>"]*[^\s<>"'.,:;!?)»]/

/** The parts of a text; every second one is an address. */
export const splitAtAddresses = (text: string) => text.split(new RegExp(`(${ADDRESS.source})`, 'i'))

/** Markdown in which addresses can be pressed that stand there without any marks. */
export const linkInMarkdown = (text: string) =>
  text.replace(new RegExp(`(\\]\\(|[<["])?${ADDRESS.source}`, 'gi'), (found, mark) =>
    mark ? found : `<${found}>`,
  )

const FRAME = /<(iframe|video|embed)\b[^>]*>(?:.*?<\/\1>)?/gis
const OWN_LINK = '<a\\b.*?</a>|<[^>]+>'

/** The same for HTML. Of what other sites show in a frame, such as a video, a link is left. */
export const linkInHtml = (html: string) =>
  html
    .replace(FRAME, (frame) => {
      const [, address = ''] = /\ssrc\s*=\s*["']?([^"'\s>]+)/i.exec(frame) ?? []
      const [, site] = /^(?:https?:)?\/\/(?:www\.)?([^/?#]+)/i.exec(address) ?? []
      return address && `<p><a href="${address}">Смотреть${site ? ` на ${site}` : ''}</a></p>`
    })
    .replace(new RegExp(`${OWN_LINK}|${ADDRESS.source}`, 'gis'), (found) =>
      found.startsWith('<') ? found : `<a href="${found}">${found}</a>`,
    )
