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

/** A text argument; anything else counts as left out. */
export function text(value: unknown): string {
  return typeof value === 'string' ? value.trim() : ''
}
