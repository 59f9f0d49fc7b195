const NAMED = /(?:^|[?&])(?:id|tournament_id)=eq\.([\da-f-]{36})/

/**
 * Nobody can guess an id, so who asks for something by it was given a link: that opens it where no list shows it. The row
 * rules see only the headers of a request.
 */
export function namingHeaders(query: string): Record<string, string> {
  const id = NAMED.exec(query)?.[1]
  return id ? { 'x-named': id } : {}
}
