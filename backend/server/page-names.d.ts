/** What code that pages share with the server looks for, and finds in pages alone. */
interface Location {
  hostname: string
  port: string
  origin: string
  search: string
}

declare var location: Location | undefined
declare var localStorage: { getItem(name: string): string | null } | undefined
