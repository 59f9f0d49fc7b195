import type { Caller } from '../client.ts'
import { mayHaveArrived, postToService } from '../outside.ts'
import { giveBack, hasLeft } from '../quotas.ts'

/** The speech service's voices by the names that the settings offer. */
const voices: Record<string, string> = {
  Aria: '9BWtsMINqrJLrRacOk9x',
  Roger: 'CwhRBWXzGAHq8TQ4Fs17',
  Sarah: 'EXAVITQu4vr4xnSDxMaL',
  George: 'JBFqnCBsd6RMkjVDRZzb',
  Charlotte: 'XB0fDUnXU5powFXDhCwa',
}
const STANDARD_VOICE = 'Aria'

/** What is said to a hall, or by a director. */
export const LONGEST_SPEECH = 1000

/**
 * The service is paid for, and whoever founds a club is a director: so a day has room for several busy evenings, of
 * letters to speak and of bytes to listen to.
 */
const MOST = { speak: { most: 60_000, together: 3 }, listen: { most: 50_000_000, together: 3 } }

/** Without a key, beyond the day's share, or while the service is away, the browser speaks and listens itself. */
const BROWSER_SPEECH = { browser_speech: true }

/** Nobody waits longer for a voice. What was said into a microphone would be lost. */
const LONGEST_ANSWER_MS = { speak: 5000, listen: 15_000 }
/** So long whoever has just waited in vain isn't kept waiting again. */
const REST_MS = 60_000
const restingUntil = new Map<string | null, number>()

async function ask(what: keyof typeof MOST, path: string, body: string | FormData): Promise<Response> {
  // Writes a form down, and names what parts it.
  const request = new Request('http://localhost', { method: 'POST', body })
  const answer = await postToService(new URL(`https://api.elevenlabs.io/v1/${path}`), {
    headers: {
      'xi-api-key': process.env.ELEVENLABS_API_KEY ?? '',
      'content-type':
        typeof body === 'string' ? 'application/json' : (request.headers.get('content-type') ?? ''),
    },
    body: Buffer.from(await request.arrayBuffer()),
    limitMs: LONGEST_ANSWER_MS[what],
  })
  if (!answer.ok) throw new Error(`The speech service answered ${answer.status}: ${await answer.text()}`)
  return answer
}

/** Has the service do something that counts for the caller's share of the day; null where the browser has to. */
async function use<T>(caller: Caller, what: keyof typeof MOST, amount: number, work: () => Promise<T>) {
  const isResting = amount > 0 && Date.now() < (restingUntil.get(caller.accountId) ?? 0)
  if (!process.env.ELEVENLABS_API_KEY || isResting || !(await hasLeft(caller, what, MOST[what], amount)))
    return null
  try {
    const done = await work()
    restingUntil.delete(caller.accountId)
    return done
  } catch (error) {
    restingUntil.set(caller.accountId, Date.now() + REST_MS)
    console.warn('[Speech] left to the browser:', error)
    if (!mayHaveArrived(error)) await giveBack(caller, what, MOST[what], amount)
    return null
  }
}

/** The text as MP3 in base64. `voice` is a name from the settings or the service's own id. */
export async function speak(caller: Caller, text: string, voice: string) {
  const id = voices[voice] ?? (/^\w{20}$/.test(voice) ? voice : voices[STANDARD_VOICE])
  const audioContent = await use(caller, 'speak', text.length, async () => {
    const asked = JSON.stringify({ text, model_id: 'eleven_multilingual_v2' })
    const answer = await ask('speak', `text-to-speech/${id}`, asked)
    return Buffer.from(await answer.arrayBuffer()).toString('base64')
  })
  return audioContent === null ? BROWSER_SPEECH : { audioContent }
}

/** What was said in Russian; empty when nothing was. Without a recording the answer only tells who listens. */
export async function recognize(caller: Caller, audio: Buffer) {
  const text = await use(caller, 'listen', audio.length, async () => {
    if (!audio.length) return ''
    const form = new FormData()
    form.set('model_id', 'scribe_v1')
    form.set('language_code', 'rus')
    form.set('file', new Blob([new Uint8Array(audio)], { type: 'audio/webm' }), 'command.webm')
    const { text = '' } = (await (await ask('listen', 'speech-to-text', form)).json()) as { text?: string }
    return text.trim()
  })
  return text === null ? { text: '', ...BROWSER_SPEECH } : { text }
}
