import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

export interface Question {
  path: string
  body: Record<string, unknown>
}

/** Whoever is silent keeps the line open. A lost answer breaks it after the question has arrived. */
export type Answer =
  'silence' | 'lost' | { status?: number; headers?: Record<string, string>; body?: unknown }

/** Stands in for a service outside, such as Telegram or a sender of SMS, and keeps what it was asked. */
export async function openOutsideService(answer: (question: Question) => Answer | Promise<Answer>) {
  const asked: Question[] = []
  const server = createServer(async (request, response) => {
    const sent = Buffer.concat(await request.toArray()).toString()
    const question = { path: request.url ?? '', body: sent ? JSON.parse(sent) : {} }
    asked.push(question)
    const told = await answer(question)
    if (told === 'silence') return
    if (told === 'lost') return response.destroy()
    response.writeHead(told.status ?? 200, told.headers).end(JSON.stringify(told.body ?? {}))
  })
  await new Promise<void>((opened) => server.listen(0, '127.0.0.1', opened))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    asked,
    close() {
      server.close()
      server.closeAllConnections()
    },
  }
}
