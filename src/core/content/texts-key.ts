/** By which a page's stored texts are asked for. The server sends them along with the page. */
export const textsKey = (slug: string) => ['cms-content', slug]
