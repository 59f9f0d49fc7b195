import { useAddress } from '@/core/site/use-address.ts'

/** The tournament, the part that is open, and what is switched on there. */
interface OpenTools {
  tournament?: string
  tool?: string
  tv?: 'on'
  bubble?: 'on'
}

/** All of it is kept in the address, so that a television shows the same again after a restart. */
export function useOpenTools() {
  const { search, change } = useAddress()
  const open: OpenTools = Object.fromEntries(search)
  return [
    open,
    (changes: OpenTools) =>
      change(
        (next) => {
          for (const [name, value] of Object.entries(changes)) {
            if (value) next.set(name, value)
            else next.delete(name)
          }
        },
        { replace: true },
      ),
  ] as const
}
