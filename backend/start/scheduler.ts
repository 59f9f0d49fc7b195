/** The functions that no person calls, each with the milliseconds between two calls. */
const TASKS = {
  'tend-queues': 5000,
  'send-receipts': 10_000,
  'send-timed-pushes': 60_000,
  'keep-pictures': 60_000,
}

interface Scheduled {
  url: string
  serviceKey: string
}

/** Calls each of them again and again, as a hosted service's scheduler does. The result ends it, but for the calls under way. */
export function startScheduler(scheduled: Scheduled): () => void {
  const endings = Object.entries(TASKS).map(([name, everyMs]) => repeat(name, everyMs, scheduled))
  return () => {
    for (const end of endings) end()
  }
}

/** A task that takes long keeps no other waiting. */
function repeat(name: string, everyMs: number, { url, serviceKey }: Scheduled): () => void {
  let isStopped = false
  let timer: NodeJS.Timeout
  let hasFailed = false

  async function call() {
    const headers = { authorization: `Bearer ${serviceKey}` }
    const answer = await fetch(`${url}/functions/v1/${name}`, { method: 'POST', headers })
    if (!answer.ok) throw new Error(await answer.text())
    hasFailed = false
  }
  /** Of a database that is away for an hour the log needs one line, not hundreds. */
  function report(error: unknown) {
    if (!hasFailed && !isStopped) console.error(`[Scheduler] ${name}:`, error)
    hasFailed = true
  }
  const wait = () => {
    timer = setTimeout(() => {
      call()
        .catch(report)
        .finally(() => isStopped || wait())
    }, everyMs)
  }
  wait()
  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}
