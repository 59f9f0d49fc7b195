import { type ComponentType, lazy, useState } from 'react'

interface ScreenModule<Props> {
  default: ComponentType<Props>
  /** Fetches what the screen itself would fetch as soon as it is drawn. */
  prepare?(): Promise<unknown> | undefined
}

/** Its code is fetched when it is first drawn; what was fetched before is drawn without a moment of waiting. */
export function lazyScreen<Props extends object = object>(load: () => Promise<ScreenModule<Props>>) {
  let Known: ComponentType<Props> = lazy(load)

  // biome-ignore lint/correctness/noComponentHookFactories: each address makes its own once, when the page starts
  function Screen(props: Props) {
    const [Shown] = useState(() => Known)
    return <Shown {...props} />
  }
  return Object.assign(Screen, {
    async fetch() {
      const screen = await load()
      await screen.prepare?.()
      Known = screen.default
    },
  })
}

export type LazyScreen = ReturnType<typeof lazyScreen>
