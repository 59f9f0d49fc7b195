export interface PageHead {
  title: string
  description: string
  keywords: string
  robots: string
  canonical: string
  image: string
  /** A picture that is no wide banner: messengers show it small. */
  isPortrait: boolean
  brand: string
  shared: { title: string; description: string }
  structuredData: object
}

/** The one element of its kind: what the page came with, or the page before left, is changed in place. */
function keepOne<Tag extends 'meta' | 'link' | 'script'>(tag: Tag, attribute: string, value: string) {
  const found = document.head.querySelector<HTMLElementTagNameMap[Tag]>(`${tag}[${attribute}="${value}"]`)
  if (found) return found
  const created = document.createElement(tag)
  created.setAttribute(attribute, value)
  document.head.append(created)
  return created
}

export function writeHead(head: PageHead) {
  const { title, description, canonical, image, brand, shared } = head
  const names = {
    description,
    keywords: head.keywords,
    robots: head.robots,
    author: brand,
    'geo.region': 'RU-MOW',
    'geo.placename': 'Москва',
    'geo.position': '55.7558;37.6176',
    'twitter:card': head.isPortrait ? 'summary' : 'summary_large_image',
    'twitter:title': title,
    'twitter:description': description,
    'twitter:image': image,
  }
  const properties = {
    'og:title': shared.title,
    'og:description': shared.description,
    'og:type': 'website',
    'og:url': canonical,
    'og:site_name': brand,
    'og:locale': 'ru_RU',
    'og:image': image,
    ...(!head.isPortrait && { 'og:image:width': '1200', 'og:image:height': '630' }),
    'og:image:alt': title,
  }
  document.title = title
  for (const size of document.head.querySelectorAll('meta[property^="og:image:"]')) size.remove()
  for (const [name, content] of Object.entries(names)) keepOne('meta', 'name', name).content = content
  for (const [name, content] of Object.entries(properties)) {
    keepOne('meta', 'property', name).content = content
  }
  keepOne('link', 'rel', 'canonical').href = canonical
  keepOne('script', 'type', 'application/ld+json').text = JSON.stringify(head.structuredData)
  document.head.querySelector('script[data-schema="poker-events"]')?.remove()
}
