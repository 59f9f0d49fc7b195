/*
 * Makes up the evening of a tournament director: voice settings, timed reminders, announcements,
 * voice commands and one notification to the club. Times are counted back from the given moment,
 * so the log looks fresh whenever the demo is built. Announcements and commands belong to one
 * tournament, whose id is derived from its name, while the settings and reminders belong to the
 * director.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { minutesAfter } from './calendar.ts'
import { clubId } from './clubs.ts'
import { idOf } from './rows.ts'

/** What the director's desk has said, heard and sent this evening. */
export function messageRows(now: Date, director: string) {
  const tournament_id = idOf('tournament', 'Марафон длинных стеков')
  const ago = (minutes: number) => minutesAfter(now, -minutes).toISOString()
  const voice_settings: TablesInsert<'voice_settings'>[] = [
    { user_id: director, volume_level: 70, voice_provider: 'system' },
  ]
  // The name spells out the seconds: 180 is 3 minutes and 0 seconds. Keep the two in step.
  const voice_time_intervals: TablesInsert<'voice_time_intervals'>[] = [
    { user_id: director, name: 'За 3 мин 0 сек', seconds: 180, message: 'Три минуты до конца уровня' },
    {
      user_id: director,
      name: 'За 0 мин 15 сек',
      seconds: 15,
      message: 'Последняя раздача на этих блайндах',
    },
  ]
  const voice_announcements: TablesInsert<'voice_announcements'>[] = (
    [
      ['Уровень 8. Блайнды 600 и 1200, анте 1200', 7],
      ['До конца уровня две минуты', 9],
      ['На восьмом уровне начинается аддон', 26],
    ] as const
  ).map(([message, minutes]) => ({
    tournament_id,
    message,
    auto_generated: true,
    created_at: ago(minutes),
    delivered_at: ago(minutes),
  }))
  // The last number is how many minutes ago the command was given, the one before it how long it
  // took in milliseconds.
  const voice_commands_log: TablesInsert<'voice_commands_log'>[] = (
    [
      ['next_level', true, 180, 7],
      ['show_stats', true, 95, 31],
      ['pause_tournament', false, 410, 52],
      ['resume_tournament', true, 160, 68],
    ] as const
  ).map(([command, success, execution_time_ms, minutes]) => ({
    tournament_id,
    command,
    success,
    execution_time_ms,
    created_at: ago(minutes),
  }))
  // Of 39 recipients 31 were reached and 2 failed; the other 6 count as neither.
  const notification_log: TablesInsert<'notification_log'>[] = [
    {
      clan_id: clubId('Полночь'),
      event: 'manual',
      title: 'Сегодня играем марафон',
      body: 'Двери открыты, осталось несколько мест.',
      recipients: 39,
      sent: 31,
      failed: 2,
      created_by: director,
      created_at: ago(300),
    },
  ]
  return { voice_settings, voice_time_intervals, voice_announcements, voice_commands_log, notification_log }
}
