import type { Call } from './calls.ts'

interface Step extends Call {
  number: number
  who: number
}

const MOST = 20
/** They lead to nothing else. */
const READS = /^(get_|find_|open_club|an evening)/

const idsOf = (call: Step): string[] =>
  JSON.stringify(call.values).match(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/g) ?? []

/** What was called, what came of it, and what is wrong. */
export class Findings {
  readonly found: string[] = []
  /** How often each call has had which outcome. */
  readonly outcomes = new Map<string, Map<string, number>>()
  private readonly done: Step[] = []
  private readonly kinds = new Set<string>()

  areMany = () => this.found.length >= MOST

  count({ name }: Call, outcome: string) {
    const counts = this.outcomes.get(name) ?? new Map<string, number>()
    this.outcomes.set(name, counts.set(outcome, (counts.get(outcome) ?? 0) + 1))
  }

  note(call: Call, number: number, who: number) {
    this.done.push({ ...call, number, who })
  }

  /** Of faults of one kind the first tells enough. */
  report(reasons: string[], step: string) {
    const at = this.done.findIndex(({ number }) => String(number) === step)
    const kind = `${this.done[at]?.name ?? step} ${reasons[0]?.split(' ', 2).join(' ')}`
    if (!reasons.length || this.kinds.has(kind)) return
    this.kinds.add(kind)
    const short = reasons.slice(0, 4).map((reason) => reason.slice(0, 300))
    this.found.push([...short, ...this.trace(at)].join('\n'))
  }

  /** A call, and what was done before it to the things that it names. */
  private trace(at: number): string[] {
    const fault = this.done[at]
    if (!fault) return []
    const named = idsOf(fault)
    const isNear = (call: Step) => !READS.test(call.name) && idsOf(call).some((id) => named.includes(id))
    const before = this.done.slice(0, at).filter(isNear).slice(-5)
    return [...before, fault].map(({ number, who, name, values }) =>
      `    #${number} by ${who}: ${name} ${JSON.stringify(values)}`.slice(0, 400),
    )
  }
}
