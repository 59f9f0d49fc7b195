/*
 * Serves two actions for a director: speaking a given text, and understanding a command. A command
 * passes the quota, is understood, may be sent back for confirmation, is logged, and returns as
 * words to say plus an action for the page. Rights and text are checked before either action.
 */
import { serviceClient } from './shared/client.ts'
import { once } from './shared/once.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { ANSWERS, nameAmongOthers } from './shared/speech/answers.ts'
import { LONGEST_SPEECH, speak } from './shared/speech/speech.ts'
import { understand } from './shared/speech/voice-commands.ts'

/** Each is written down: enough for many busy evenings. */
const COMMANDS = { most: 3000, together: 100 }

/** Understands a director's command; his page carries it out, since it holds the clock. */
async function voiceAssistant(request: Request): Promise<Response> {
  const started = Date.now()
  // The body comes before the rights, because the check needs the tournament's id.
  const body = await readJson(request)
  const tournamentId = text(body.tournament_id)
  const director = await needDirector(request, tournamentId)
  if (director instanceof Response) return director
  const said = text(body.text, LONGEST_SPEECH)
  if (!said) return refuse(400, 'Нет текста')

  // Speaking ends here, so it needs no tournament and does not touch the command quota.
  if (body.action === 'speak')
    return reply({ success: true, ...(await speak(director, said, text(body.voice))) })
  if (body.action !== 'process_command') return refuse(400, 'Неизвестное действие')
  if (!tournamentId) return refuse(400, 'Сначала выберите турнир')
  if (!(await hasLeft(director, 'voice commands', COMMANDS)))
    return refuse(429, 'Слишком много команд за день. Продолжите завтра')

  const understood = understand(said, text(body.before, LONGEST_SPEECH))
  // A command with a deed first returns as a question and leaves no log entry. It goes on only
  // when a request carries is_meant as true; the string "true" is not enough.
  const { command, recognized, reply: answer, result, deed, asksAmount } = understood
  // Nothing has happened until he says so.
  if (deed && body.is_meant !== true)
    return reply({ success: true, command_recognized: true, asked_deed: deed })
  // A command without an entry in ANSWERS, or whose entry yields null or undefined, falls back on
  // the reply from understand.
  const spoken = (await ANSWERS[command]?.(tournamentId)) ?? answer
  const service = serviceClient()
  const logged = await service.from('voice_commands_log').insert({
    tournament_id: tournamentId,
    command,
    success: recognized,
    execution_time_ms: Date.now() - started,
  })
  // A failed log entry is only reported to the console; the director still gets his answer.
  if (logged.error) console.error('[Voice] command not logged:', logged.error.message)
  if (result?.action === 'announce' && result.message) {
    const announced = await service
      .from('voice_announcements')
      .insert({ tournament_id: tournamentId, message: result.message })
    if (announced.error) console.error('[Voice] announcement not kept:', announced.error.message)
  }
  // The tournament's name is fetched only for a recognized command that has something to say, so
  // an empty answer stays empty.
  return reply({
    success: true,
    command_recognized: recognized,
    response_text: recognized && spoken ? (await nameAmongOthers(tournamentId)) + spoken : spoken,
    action_result: result,
    asks_amount: asksAmount,
  })
}

export default once(voiceAssistant)
