/*
 * Lets a director have a text spoken: his rights are checked first, then the text, so nobody else
 * reaches the speech call.
 */
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { LONGEST_SPEECH, speak } from './shared/speech/speech.ts'

/** Speaks one announcement to the hall. */
async function voiceAnnouncement(request: Request): Promise<Response> {
  const director = await needDirector(request)
  // A Response here is a ready refusal and goes back unchanged.
  if (director instanceof Response) return director
  const body = await readJson(request)
  const announcement = text(body.text, LONGEST_SPEECH)
  if (!announcement) return refuse(400, 'Нет текста объявления')
  return reply(await speak(director, announcement, text(body.voice)))
}

export default once(voiceAnnouncement)
