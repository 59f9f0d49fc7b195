import { Anchor, Box, Checkbox, Text } from '@mantine/core'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { untilAnswered } from '@/core/writing/turns.ts'
import { isRefusal, Refused, unwrap } from '@/core/writing/write.ts'
import { confirm, withdrawQuestion } from '@/ui/dialogs/confirm.tsx'
import { counted, formatDateTime, PLAYERS } from '@/ui/text/format.ts'
import { offerStartBack } from '../../record/actions.ts'
import { findAbsent, findField } from '../../record/attendance.ts'
import { isAhead, isFinished, isLive } from '../../record/statuses.ts'
import { nameEntries } from '../entries/entry-names.ts'
import { lineOf } from '../entry-context.ts'
import { type Entry, readEntries } from '../queries.ts'
import { LastStacks } from './LastStacks.tsx'

/** The tournament as it stands. Its version is read first: what changes until the rest is there is asked about anew. */
async function readEnding(id: string) {
  // Whom the director has put out just now doesn't play any more, though his line may be slow.
  await untilAnswered(lineOf({ id }))
  const versions = backendClient.rpc('read_rated_tournaments', { p_tournament_ids: [id] })
  const { version } = await unwrap(versions.select('version').single())
  const record = backendClient
    .from('tournaments')
    .select('id, name, status, start_time, started_at, players_per_table')
    .eq('id', id)
  const [tournament, entries] = await Promise.all([unwrap(record.single()), readEntries(id)])
  if (isFinished(tournament.status)) throw new Refused('Турнир уже завершён')
  // The end gives places as if it had been played, also where nobody has pressed «Начать».
  const left = findField('running', entries).filter(({ status }) => status !== 'eliminated')
  return { version: version ?? '', tournament, entries, left, absent: findAbsent('running', entries) }
}

const isAheadOfTime = ({ start_time }: { start_time: string }) => Date.parse(start_time) > backendNow()

type Ending = Awaited<ReturnType<typeof readEnding>>

/** What the director has decided beside the end itself. */
interface Decided {
  /** Stacks as he has counted them, by entry. */
  stacks: ReadonlyMap<string, number>
  /** Who never came is taken out, unless he is to have paid. */
  takesOut: boolean
}

/** What each question begins with. Whoever reads the last one isn't kept from the end by others any more. */
const NOTICES = [
  undefined,
  'Турнир изменился, пока вы решали. Проверьте игроков, стеки и призы.',
  'Турнир всё ещё меняют другие. Он завершится таким, каким будет, когда вы нажмёте.',
]

/** Somebody may have begun another tournament than he meant, which can be taken back as long as nobody is out. */
function Plan({ tournament, entries }: Ending) {
  const { id, status, start_time, started_at } = tournament
  const hasWayBack = isLive(status) && entries.every((entry) => entry.status !== 'eliminated')
  const takeBack = () => {
    withdrawQuestion()
    offerStartBack(id, started_at).accept()
  }
  return (
    <Text c="warning" mb="md">
      Он назначен на {formatDateTime(start_time)}.
      {hasWayBack && (
        <>
          {' Начали не тот турнир? '}
          <Anchor component="button" type="button" py="sm" my={-8} onClick={takeBack}>
            Отменить старт
          </Anchor>
        </>
      )}
    </Text>
  )
}

/**
 * Where several are left, their stacks decide who wins: they are shown, and can be corrected. What can't be taken back stands above
 * them, since their list is long.
 */
function askToEnd(ending: Ending, decided: Decided, notice: string | undefined, more = '') {
  const { tournament, entries, left, absent } = ending
  return confirm({
    title: 'Завершить турнир?',
    text: (
      <>
        {notice && (
          <Text c="warning" mb="md">
            {notice}
          </Text>
        )}
        {isAheadOfTime(tournament) && <Plan {...ending} />}
        Продолжить «{tournament.name}» будет нельзя. {more}
        {absent.length > 0 && (
          <Checkbox
            my="md"
            label={`Убрать тех, кто не пришёл: ${absent.map(nameEntries(entries, tournament.players_per_table)).join(', ')}`}
            description="Иначе их взносы войдут в фонд, который делят призёры"
            defaultChecked={decided.takesOut}
            onChange={(event) => {
              decided.takesOut = event.currentTarget.checked
            }}
          />
        )}
        {left.length > 1 && (
          <Box mt="md">
            Ещё в игре {counted(left.length, PLAYERS)}. Места они получат по стекам, сверьте их со столом:
            <LastStacks
              entries={left}
              playersPerTable={tournament.players_per_table}
              counted={decided.stacks}
              onCount={(stacks) => {
                decided.stacks = stacks
              }}
            />
          </Box>
        )}
      </>
    ),
    action: 'Завершить',
    danger: true,
  })
}

/** Stores what was decided, and gives the version that is to end. */
async function prepareEnd(
  id: string,
  version: string | undefined,
  { absent }: Ending,
  { stacks, takesOut }: Decided,
) {
  const p_changes = Array.from(stacks, ([id, chips]) => ({ id, changes: { chips } }))
  const p_entry_ids = takesOut ? absent.map((entry) => entry.id) : []
  if (!p_changes.length && !p_entry_ids.length) return version
  const decided = { p_tournament_id: id, p_version: version, p_changes, p_entry_ids }
  return unwrap(backendClient.rpc('prepare_end', decided))
}

/**
 * Counted stacks stand where nobody else has counted them. Who goes out or comes back changes the others' only by a guess, and
 * that would decide who wins.
 */
function keepCounted(stacks: Decided['stacks'], before: readonly Entry[], now: readonly Entry[]) {
  const chipsIn = (entries: readonly Entry[], id: string) => entries.find((entry) => entry.id === id)?.chips
  const isGuessed = before.length !== now.length
  return new Map(
    [...stacks].filter(([id]) => {
      const chips = chipsIn(now, id)
      return chips !== undefined && (isGuessed || chips === chipsIn(before, id))
    }),
  )
}

export interface EndingOptions {
  /** What else follows from the end. */
  more?: string
  /** The director sees that nobody is left to play against: only what he may not know is asked about. */
  isDecided?: boolean
}

/**
 * Ends a tournament as the director has agreed to: where others change it while he is asked, `end` is refused and he is
 * asked anew. Undefined when it goes on.
 */
export async function endAsAgreed<T>(
  id: string,
  end: (version?: string) => Promise<T>,
  { more, isDecided }: EndingOptions = {},
): Promise<T | undefined> {
  const decided: Decided = { stacks: new Map(), takesOut: true }
  let ending = await readEnding(id)
  for (let asked = 0; ; asked++) {
    const isPlain = ending.left.length < 2 && !ending.absent.length && !isAheadOfTime(ending.tournament)
    const isAsked = !isDecided || asked > 0 || !isPlain
    if (isAsked && !(await askToEnd(ending, decided, NOTICES[asked], more))) return undefined
    const agreed = asked < NOTICES.length - 1 ? ending.version : undefined
    let prepared = agreed
    try {
      prepared = await prepareEnd(id, agreed, ending, decided)
      // After the last question it ends as it is.
      return await end(agreed && prepared)
    } catch (error) {
      if (!agreed || !isRefusal(error)) throw error
      const now = await readEnding(id)
      // Nobody has changed it, so it was refused for another reason.
      if (now.version === prepared) throw error
      if (isLive(ending.tournament.status) && isAhead(now.tournament.status))
        throw new Refused('Другой директор отменил старт')
      decided.stacks = keepCounted(decided.stacks, ending.left, now.left)
      ending = now
    }
  }
}
