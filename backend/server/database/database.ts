/** On whose behalf a transaction runs: the database's row rules and grants decide what he may do. */
export interface Caller {
  role: 'anon' | 'authenticated' | 'service_role'
  /** The claims of his access token; `sub` is the account id. */
  claims: Record<string, unknown>
  /** Where he calls from, as `lineOf` names it. What this installation asks for itself comes from nowhere. */
  line?: string
  /** The id of what he asks for by a link. */
  named?: string
}

export interface Result<T> {
  rows: T[]
  /** Rows that an insert, update or delete changed. */
  affected: number
}

export type Run = <T = Record<string, unknown>>(sql: string, values?: unknown[]) => Promise<Result<T>>

/** Statements under way, which can be stopped when others wait for their place. */
export interface Stop {
  /** When they began. */
  since: number
  /** There as soon as there is something to stop. */
  now?: () => void
}

/** A statement that gives one row of texts, asked again and again with other values. */
export interface Question {
  sql: string
  values: (string | null)[]
  caller: Caller
  readOnly: boolean
  stop?: Stop
  /** The name of a change that is done once, however often it comes: the second time it fails with `PT425`. */
  request?: string
}

export interface Database {
  /** Answers as soon as the database does, however many wait for theirs. */
  answers(): Promise<void>
  /** One statement as the owner of the schema, past all row rules. */
  run: Run
  /** Several statements in one text, without values. They may take as long as they need. */
  script(sql: string): Promise<void>
  /** The same for a transaction: whoever sets up the schema. */
  install<T>(work: (run: Run) => Promise<T>): Promise<T>
  /**
   * All or nothing; with a caller, under his role and row rules. Where others are in its way it begins anew, so `work` may be
   * done twice.
   */
  transaction<T>(work: (run: Run) => Promise<T>, caller?: Caller, stop?: Stop, request?: string): Promise<T>
  /** A transaction of one statement in one round trip, planned once: the fast road for REST. */
  ask(question: Question): Promise<(string | null)[]>
  /**
   * Calls back with the payload of each NOTIFY on the channel, and when it listens again after an interruption
   * in which it heard nothing; the result ends it.
   */
  listen(channel: string, heard: (payload: string) => void, resumed: () => void): Promise<() => Promise<void>>
  close(): Promise<void>
}
