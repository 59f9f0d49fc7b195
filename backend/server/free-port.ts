import { type AddressInfo, createServer } from 'node:net'

/** Found by taking one and giving it back, so somebody else may be quicker. */
export function findFreePort(): Promise<number> {
  return new Promise((found, failed) => {
    const probe = createServer()
    probe.once('error', failed)
    probe.listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo
      probe.close(() => found(port))
    })
  })
}
