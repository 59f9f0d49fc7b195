import type { Stop } from '../database/database.ts'
import { connections } from '../database/server-database.ts'
import type { Incoming, Outgoing, Resources, Service } from '../http/exchange.ts'
import { createFairQueue } from '../limits/fair-queue.ts'
import { askerOf } from '../limits/peers.ts'
import { toReader } from '../realtime/rights.ts'
import { type Answer, answerChange, answerRows, answerText, toAnswer } from './answers.ts'
import { createBuilder, type InsertOptions, type Statement } from './build-sql.ts'
import type { Routine } from './catalogue.ts'
import { answerFault, refusal } from './errors.ts'
import { createKeptReads } from './kept-reads.ts'
import { chooseRoutine, findRelation, keepCatalogue } from './known-names.ts'
import { parseQuery, type Query } from './parse-query.ts'
import { nameRequest, readFirstAnswer } from './repeated-requests.ts'
import {
  applyRange,
  checkKind,
  listNames,
  parseBody,
  readWishes,
  sharedKeys,
  splitPath,
  type Wishes,
} from './requests.ts'
import { createSharedReads } from './shared-reads.ts'

/** As many questions at a time as there are connections. For a hall full of people on one line, six are fast enough. */
const atATime = {
  anon: { each: 4, all: connections.anon, givesWay: true },
  authenticated: { each: 4, line: 6, all: connections.authenticated, byUse: true, givesWay: true },
}

/** These note at most how often somebody has asked. */
const ONLY_COUNTS = /^rpc\/(get|open|find)_/

/** What the database would say of a write without rows. */
const NOTHING = ['[]', '0', null]

/** Tables and procedures over HTTP. What the caller may do is decided by the database alone. */
export function createRestService({ database }: Pick<Resources, 'database'>): Service {
  const withCatalogue = keepCatalogue(database.run)
  const queues = {
    anon: createFairQueue(atATime.anon),
    authenticated: createFairQueue(atATime.authenticated),
  }

  const shareRead = createSharedReads<Outgoing>()
  const keepRead = createKeptReads<{ query: Query; statement: Statement }>()

  /** This server's own functions wait for nobody. */
  function enqueue<T>(
    { caller, isGone }: Incoming,
    work: (stop?: Stop) => Promise<T>,
    isPress = false,
  ): Promise<T> {
    if (caller.role === 'service_role') return work()
    const begin = async (stop: Stop) => {
      // Whoever waits for long asks again or loads the page anew, which would keep a busy server busy for ever longer.
      if (!isPress && isGone()) throw refusal(499, '499', 'Nobody waits for this answer any more')
      return work(stop)
    }
    return queues[caller.role](askerOf(caller), begin, isPress)
  }

  /** What a procedure has done stays, or its caller could undo what it counts against him. */
  async function execute(
    incoming: Incoming,
    statement: Statement,
    wishes: Wishes,
    routine?: Routine,
  ): Promise<Answer> {
    const readOnly = incoming.method === 'GET' || incoming.method === 'HEAD'
    const { caller } = incoming
    const work = async (stop?: Stop) => {
      if (readOnly || routine || !(wishes.single || Number.isFinite(wishes.mostAffected)))
        return toAnswer(await database.ask({ ...statement, caller, readOnly, stop }), wishes)
      // A write that changed more rows than it was to must not stay.
      return database.transaction(
        async (run) => {
          const { rows } = await run<{ body: string; size: string }>(statement.sql, statement.values)
          return toAnswer([rows[0]?.body ?? null, rows[0]?.size ?? null, null], wishes)
        },
        caller,
        stop,
        statement.request,
      )
    }
    const workOnce = async (stop?: Stop) => {
      try {
        return await work(stop)
      } catch (error) {
        const { request } = statement
        if (!request || (error as { code?: string }).code !== 'PT425') throw error
        const first = await readFirstAnswer(database.run, request)
        if (!first) throw error
        return toAnswer(first, wishes)
      }
    }
    const isPress = !(readOnly || routine?.reads)
    if (isPress && !ONLY_COUNTS.test(incoming.path)) await incoming.insistOnDisk(caller)
    return enqueue(incoming, workOnce, isPress)
  }

  async function readTable(incoming: Incoming, name: string, wishes: Wishes): Promise<Outgoing> {
    const { form, rows, total } = wishes
    const request = [form, rows, total, incoming.headers.range, name, incoming.query].join(' ')
    const { query, statement } = await withCatalogue((known) =>
      keepRead(known, request, () => {
        const query = applyRange(incoming, parseQuery(incoming.query))
        return { query, statement: createBuilder(known, form).read(findRelation(known, name), query, wishes) }
      }),
    )
    const { caller } = incoming
    const asker = statement.isOpenTo?.(caller.role) ? caller.role : toReader(caller).key
    return shareRead(
      JSON.stringify([asker, caller.named, statement.sql, statement.values, wishes]),
      (work) => enqueue(incoming, work),
      async (stop) => {
        const answer = toAnswer(await database.ask({ ...statement, caller, readOnly: true, stop }), wishes)
        const { body, ...outgoing } = answerRows(answer, query, wishes)
        return { ...outgoing, body: typeof body === 'string' ? Buffer.from(body) : body }
      },
    )
  }

  async function insertRows(incoming: Incoming, name: string, wishes: Wishes): Promise<Outgoing> {
    const text = incoming.body.toString()
    const value = parseBody(text)
    const rows = Array.isArray(value) ? value : [value]
    const query = parseQuery(incoming.query)
    const options: InsertOptions = {
      columns: listNames(incoming.query.get('columns')) ?? sharedKeys(rows),
      conflict: listNames(incoming.query.get('on_conflict')) ?? [],
      duplicates: wishes.duplicates,
      standards: wishes.standards,
      wantsRows: wishes.rows,
    }
    const statement = await withCatalogue((known) => {
      const list = Array.isArray(value) ? text : `[${text}]`
      return createBuilder(known, wishes.form, nameRequest(incoming)).insert(
        findRelation(known, name),
        query,
        list,
        options,
      )
    })
    const answer = rows.length ? await execute(incoming, statement, wishes) : toAnswer(NOTHING, wishes)
    return answerChange(201, 201, answer, wishes)
  }

  async function changeRows(incoming: Incoming, name: string, wishes: Wishes): Promise<Outgoing> {
    const isDelete = incoming.method === 'DELETE'
    const query = parseQuery(incoming.query)
    // One forgotten filter would otherwise reach every row that the caller may touch.
    if (!query.conditions.length)
      throw refusal(400, '21000', `${isDelete ? 'DELETE' : 'UPDATE'} requires a WHERE clause`)
    if (query.limit !== null || query.offset !== null)
      throw refusal(400, 'PGRST109', 'A change of some of the rows has to name them in its filter')
    const text = isDelete ? '' : incoming.body.toString()
    const columns = isDelete ? [] : sharedKeys([parseBody(text)])
    const statement = await withCatalogue((known) => {
      const relation = findRelation(known, name)
      const builder = createBuilder(known, wishes.form, nameRequest(incoming))
      if (isDelete) return builder.remove(relation, query, wishes.rows)
      return columns.length ? builder.update(relation, query, text, columns, wishes.rows) : null
    })
    const answer = statement ? await execute(incoming, statement, wishes) : toAnswer(NOTHING, wishes)
    return answerChange(200, 204, answer, wishes)
  }

  async function callRoutine(incoming: Incoming, name: string, asked: Wishes): Promise<Outgoing> {
    const isPost = incoming.method === 'POST'
    const wishes = { ...asked, rows: incoming.method !== 'HEAD' }
    const parameters = [...incoming.query]
    const text = incoming.body.toString() || '{}'
    const posted = isPost ? sharedKeys([parseBody(text)]) : null
    const { statement, routine, query } = await withCatalogue((known) => {
      const routines = known.routines.get(name) ?? []
      const isArgument = (key: string) =>
        routines.some((one) => one.arguments.some((argument) => argument.name === key))
      const given = posted ?? parameters.map(([key]) => key).filter(isArgument)
      const routine = chooseRoutine(name, routines, given)
      const query = applyRange(
        incoming,
        parseQuery(parameters.filter(([key]) => isPost || !given.includes(key))),
      )
      const isPress = isPost && !routine.reads && !ONLY_COUNTS.test(incoming.path)
      const request = isPress ? nameRequest(incoming) : undefined
      const body = isPost ? text : JSON.stringify(Object.fromEntries(parameters))
      return {
        statement: createBuilder(known, wishes.form, request).call(routine, given, body, query, wishes.total),
        routine,
        query,
      }
    })
    if (routine.result === 'row' && routine.many) {
      return answerRows(await execute(incoming, statement, wishes, routine), query, wishes)
    }
    const answer = await execute(
      incoming,
      statement,
      { ...wishes, single: routine.result === 'row' },
      routine,
    )
    return routine.result === 'nothing'
      ? { status: 204 }
      : answerText(200, answer, { ...wishes, form: 'json' })
  }

  async function answer(incoming: Incoming): Promise<Outgoing> {
    try {
      checkKind(incoming)
      const wishes = readWishes(incoming)
      const [name = '', routine, ...rest] = splitPath(incoming.path)
      if (rest.length || (routine && name !== 'rpc'))
        throw refusal(404, 'PGRST125', 'Invalid path in the address')
      if (routine) {
        if (!['GET', 'HEAD', 'POST'].includes(incoming.method)) throw refuseMethod(incoming.method)
        return await callRoutine(incoming, routine, wishes)
      }
      switch (incoming.method) {
        case 'GET':
        case 'HEAD':
          return await readTable(incoming, name, wishes)
        case 'POST':
          return await insertRows(incoming, name, wishes)
        case 'PATCH':
        case 'DELETE':
          return await changeRows(incoming, name, wishes)
        default:
          throw refuseMethod(incoming.method)
      }
    } catch (error) {
      return answerFault(error, incoming.caller.role === 'anon')
    }
  }

  return answer
}

const refuseMethod = (method: string) => refusal(405, 'PGRST117', `Unsupported HTTP method: ${method}`)
