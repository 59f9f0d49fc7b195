const EVERY_MS = 5000

interface Scheduled {
  url: string
  serviceKey: string
}

/** Calls by the clock what no person calls, as a hosted service's scheduler does. The result ends it. */
export function startScheduler({ url, serviceKey }: Scheduled): () => Promise<void> {
  let isStopped = false
  let timer: NodeJS.Timeout
  let turn = Promise.resolve()
  let hasFailed = false

  async function tendQueues() {
    const headers = { authorization: `Bearer ${serviceKey}` }
    const answer = await fetch(`${url}/functions/v1/tend-queues`, { method: 'POST', headers })
    if (!answer.ok) throw new Error(await answer.text())
    hasFailed = false
  }
  /** Of a database that is away for an hour the log needs one line, not hundreds. */
  function report(error: unknown) {
    if (!hasFailed) console.error('[Scheduler] tend-queues:', error)
    hasFailed = true
  }
  const wait = () => {
    timer = setTimeout(() => {
      turn = tendQueues()
        .catch(report)
        .finally(() => isStopped || wait())
    }, EVERY_MS)
  }
  wait()
  return async () => {
    isStopped = true
    clearTimeout(timer)
    await turn
  }
}
