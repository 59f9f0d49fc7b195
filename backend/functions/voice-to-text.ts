import { once } from './shared/once.ts'
import { readJson, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { recognize } from './shared/speech/speech.ts'

/** Turns a recorded command into text. Without a recording the answer only tells whether the browser has to listen. */
async function voiceToText(request: Request): Promise<Response> {
  const director = await needDirector(request)
  if (director instanceof Response) return director
  const audio = Buffer.from(text((await readJson(request)).audio, Number.POSITIVE_INFINITY), 'base64')
  return reply(await recognize(director, audio))
}

export default once(voiceToText)
