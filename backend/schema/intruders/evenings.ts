/*
 * Runs one club through evenings at different stages, saving and entering them under the head's
 * account and moving them on with direct calls. Each played evening is saved, entered and started
 * in that order, since every step needs the id from the first; it is then finished, finished and
 * deleted, or left running. The full evening is entered but not started here, and its id goes back
 * to the caller.
 */
import type { Builder, Person } from './builder.ts'

/**
 * Computed once when the module loads, so evenings whose settings name no start_time share the
 * same one.
 */
const EVENING = {
  start_time: new Date().toISOString(),
  is_published: true,
  status: 'registration',
  tournament_format: 'knockout',
  participation_fee: 1000,
  reentry_fee: 700,
  reentry_chips: 5000,
  reentry_end_level: 6,
  knockout_bounty: 50,
}
const LEVELS = [1, 2].map((level) => ({ level, big_blind: 200 * level, duration: 1200 }))
/**
 * These have no player id, only a name and a phone; the index 0 to 4 ends the phone, so no two are
 * alike.
 */
const TYPED = ['Борис', 'Вера', 'Глеб', 'Дина', 'Егор'].map((name, at) => ({
  name,
  phone: `+7916000000${at}`,
}))

export async function announce({ as }: Builder, account: string, settings: object): Promise<string> {
  // Settings are spread last, so a club, name or max_players given by the caller wins over the
  // defaults.
  const [saved] = await as<{ id: string }>(account, 'select save_tournament($1, $2) as id', [
    { ...EVENING, ...settings },
    LEVELS,
  ])
  return String(saved?.id)
}

/**
 * Known people go in by player_id and the typed ones by name and phone, so two known people make
 * seven entries, all with the same is_playing.
 */
export function enter({ as }: Builder, account: string, evening: string, known: Person[], is_playing = true) {
  const people = [...known.map(({ player }) => ({ player_id: player })), ...TYPED]
  const entered = people.map((one) => ({ ...one, is_playing }))
  return as(account, 'select register_players($1, $2)', [evening, entered])
}

/** Some are over, one is played, one is full and has people waiting, and others are to come. Gives the full one. */
export async function holdEvenings(
  builder: Builder,
  club: { clan_id: string },
  { head, anna, late, patient }: Record<'head' | 'anna' | 'late' | 'patient', Person>,
) {
  const { add, direct } = builder
  const members = [anna, head]
  async function play(name: string) {
    const evening = await announce(builder, head.account, { ...club, name })
    await enter(builder, head.account, evening, members)
    await direct('select start_tournament($1)', evening)
    return evening
  }
  await finish(builder, await play('Прошлая пятница'))
  const deleted = await play('Удалённый турнир')
  await finish(builder, deleted)
  await direct('select archive_tournament($1), delete_tournament_safe($1)', deleted)
  await playOn(builder, await play('Полночный турнир'))

  // Two members and five typed people make 7, exactly as many as are entered below, so no place is
  // left for those who queue.
  const max_players = members.length + TYPED.length
  const tournament_id = await announce(builder, head.account, { ...club, name: 'Полный стол', max_players })
  await enter(builder, head.account, tournament_id, members, false)
  for (const { player } of [late, patient])
    await add('tournament_queue', { tournament_id, player_id: player })
  // Leaves only the late one waiting. The delete goes by player alone, so it would clear his place
  // in any other queue too.
  await direct('delete from tournament_queue where player_id = $1', patient.player)
  await add('tournament_bounty_targets', { tournament_id, player_id: patient.player, bounty_rps: 30 })
  await announce(builder, head.account, { ...club, name: 'Открытый стол' })
  await direct(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Черновик', now())`,
    club.clan_id,
  )
  return tournament_id
}

/**
 * Results are derived from final_position: place 3 gets elo_before 100, elo_after 130 and
 * elo_change 30.
 */
async function finish({ run, direct }: Builder, evening: string) {
  await direct('select complete_tournament($1)', evening)
  await run(
    `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     select tournament_id, player_id, final_position, 100, 100 + 10 * final_position, 10 * final_position
     from tournament_registrations where tournament_id = $1`,
    [evening],
  )
}

/** Somebody is knocked out, somebody is removed, and there are prices and payouts. */
async function playOn({ run, add, direct }: Builder, tournament_id: string) {
  const { rows: field } = await run<{ id: string; player_id: string }>(
    'select id, player_id from tournament_registrations where tournament_id = $1 order by created_at',
    [tournament_id],
  )
  // The earliest row is skipped and the next four get the roles, so fewer than five registrations
  // would leave some of them undefined.
  const [, knocker, knocked, wanted, removed] = field
  await add('tournament_bounty_targets', { tournament_id, player_id: wanted?.player_id, bounty_rps: 30 })
  await add('tournament_payouts', { tournament_id, place: 1, percentage: 100 })
  await add('voice_announcements', { tournament_id, message: 'Перерыв' })
  await direct('select eliminate_player($1, $2, $3)', tournament_id, knocked?.player_id, knocker?.player_id)
  // Takes the id of the registration, while eliminate_player above takes ids of players; that is
  // why the query reads both.
  await direct('select remove_entries($1, array[$2::uuid])', tournament_id, removed?.id)
  await run('update tournament_registrations set final_position = 9 where id = $1', [knocked?.id])
}
