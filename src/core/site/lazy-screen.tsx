import { type ComponentType, lazy, useState } from 'react'

/** Its code is fetched when it is first drawn; what was fetched before is drawn without a moment of waiting. */
export function lazyScreen(load: () => Promise<{ default: ComponentType }>) {
  let Known: ComponentType = lazy(load)

  // biome-ignore lint/correctness/noComponentHookFactories: each address makes its own once, when the page starts
  function Screen() {
    const [Shown] = useState(() => Known)
    return <Shown />
  }
  return Object.assign(Screen, {
    load,
    async fetch() {
      Known = (await load()).default
    },
  })
}

export type LazyScreen = ReturnType<typeof lazyScreen>
