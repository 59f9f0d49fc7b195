/**
 * For what may happen twice: gives the first answer, and fails once nothing is under way any more. A browser keeps
 * connections, and doesn't notice when a router has forgotten one of them. What goes out on it is never answered, while
 * whatever is sent beside it is.
 */
export function sendSeveral<Answer>(send: () => Promise<Answer>) {
  let underWay = 0
  let sendAgain = () => {}
  const answer = new Promise<Answer>((answered, failed) => {
    sendAgain = () => {
      underWay++
      send().then(answered, (error) => {
        underWay--
        if (!underWay) failed(error)
      })
    }
  })
  sendAgain()
  return { answer, sendAgain }
}
