/** What every function answers with. */
export function reply(value: unknown, status = 200): Response {
  return Response.json(value, { status })
}

/** Screens show `error` as it stands, so it is a sentence for people. */
export function refuse(status: number, error: string): Response {
  return reply({ success: false, error }, status)
}

export async function readJson(request: Request): Promise<Record<string, unknown>> {
  const value: unknown = await request.json().catch(() => null)
  return value && typeof value === 'object' ? (value as Record<string, unknown>) : {}
}

/** The address that a request came from, as the server in front of the functions names it. */
export const senderOf = ({ headers }: Request) => text(headers.get('x-forwarded-for')?.split(',')[0])

/** A text argument, cut to what its kind may have; anything else counts as left out. */
export function text(value: unknown, longest = 4000): string {
  return typeof value === 'string' ? value.slice(0, longest).trim() : ''
}
