import { needDirector } from './shared/directors.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { BROWSER_SPEECH, hasSpeech, recognize } from './shared/speech.ts'

/** Turns a recorded command into text. */
export default async function voiceToText(request: Request): Promise<Response> {
  const director = await needDirector(request)
  if (director instanceof Response) return director
  const audio = Buffer.from(text((await readJson(request)).audio), 'base64')
  if (!audio.length) return refuse(400, 'Нет записи')
  return reply(hasSpeech() ? { text: await recognize(audio) } : { text: '', ...BROWSER_SPEECH })
}
