import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needDirector } from './shared/rights.ts'
import { LONGEST_SPEECH, speak } from './shared/speech/speech.ts'
import { understand } from './shared/speech/voice-commands.ts'

/** Each is written down: enough for many busy evenings. */
const COMMANDS = { most: 3000, together: 100 }

/** Understands a director's command; his page carries it out, since it holds the clock. */
export default async function voiceAssistant(request: Request): Promise<Response> {
  const started = Date.now()
  const body = await readJson(request)
  const tournamentId = text(body.tournament_id)
  const director = await needDirector(request, tournamentId)
  if (director instanceof Response) return director
  const said = text(body.text, LONGEST_SPEECH)
  if (!said) return refuse(400, 'Нет текста')

  if (body.action === 'speak')
    return reply({ success: true, ...(await speak(director, said, text(body.voice))) })
  if (body.action !== 'process_command') return refuse(400, 'Неизвестное действие')
  if (!tournamentId) return refuse(400, 'Сначала выберите турнир')
  if (!(await hasLeft(director, 'voice commands', COMMANDS)))
    return refuse(429, 'Слишком много команд за день. Продолжите завтра')

  const { command, recognized, reply: answer, result } = understand(said)
  const spoken = command === 'chip_leaders' ? await nameChipLeaders(tournamentId) : answer
  const service = serviceClient()
  const logged = await service.from('voice_commands_log').insert({
    tournament_id: tournamentId,
    command,
    success: recognized,
    execution_time_ms: Date.now() - started,
  })
  if (logged.error) console.error('[Voice] command not logged:', logged.error.message)
  if (result?.action === 'announce' && result.message) {
    const announced = await service
      .from('voice_announcements')
      .insert({ tournament_id: tournamentId, message: result.message })
    if (announced.error) console.error('[Voice] announcement not kept:', announced.error.message)
  }
  return reply({
    success: true,
    command_recognized: recognized,
    response_text: spoken,
    action_result: result,
  })
}

async function nameChipLeaders(tournamentId: string): Promise<string> {
  const leaders = await unwrap(
    serviceClient()
      .from('tournament_registrations')
      .select('chips, player:players(name)')
      .eq('tournament_id', tournamentId)
      .neq('status', 'eliminated')
      .gt('chips', 0)
      .order('chips', { ascending: false })
      .limit(3),
  )
  if (!leaders.length) return 'Фишки игроков ещё не записаны.'
  return `Лидеры по фишкам: ${leaders.map(({ player, chips }) => `${player.name}, ${chips}`).join('; ')}.`
}
